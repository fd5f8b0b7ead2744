interface Size { width: number, height: number }

/** Where a picture lies: its centre as seen from the frame's, its scale, and its turn in degrees. */
export interface Place { x: number, y: number, scale: number, angle: number }

const within = (value: number, limit: number) => Math.min(Math.max(value, -limit), limit)

/** How wide and how high something reaches once it is turned. */
function extentOf({ width, height }: Size, angle: number) {
  const [cos, sin] = [Math.cos(angle * Math.PI / 180), Math.sin(angle * Math.PI / 180)].map(Math.abs)
  return [width * cos + height * sin, width * sin + height * cos]
}

/** The place nearest to `place` at which the picture fills the frame; or, when `loose`, does not leave it. */
export function placeIn(frame: Size, picture: Size, { x, y, scale, angle }: Place, loose = false): Place {
  const turn = angle * Math.PI / 180
  const [cos, sin] = [Math.cos(turn), Math.sin(turn)]
  const [across, down] = extentOf(frame, angle)
  const [least, most] = [across / picture.width, down / picture.height].sort((a, b) => a - b)
  const size = Math.min(Math.max(scale, loose ? least * 0.3 : most), most * 4)

  const right = within(x * cos + y * sin, Math.abs(picture.width * size - across) / 2)
  const below = within(y * cos - x * sin, Math.abs(picture.height * size - down) / 2)
  return { x: right * cos - below * sin, y: right * sin + below * cos, scale: size, angle }
}

/** The part of the frame that the picture reaches: all of it, unless the picture lies there loosely. */
export function covered(frame: Size, picture: Size, { x, y, scale, angle }: Place) {
  const [across, down] = extentOf(picture, angle)
  const reach = (middle: number, length: number, end: number) =>
    [middle - length / 2, middle + length / 2].map(edge => Math.min(Math.max(Math.round(edge), 0), end))
  const [left, right] = reach(frame.width / 2 + x, across * scale, frame.width)
  const [top, bottom] = reach(frame.height / 2 + y, down * scale, frame.height)
  return { left, top, width: right - left, height: bottom - top }
}

/** What the fingers hold: the middle between them, their distance and their direction. */
export function grip(fingers: { clientX: number, clientY: number }[]) {
  const [one, two = one] = fingers
  const [across, down] = [two.clientX - one.clientX, two.clientY - one.clientY]
  return {
    x: one.clientX + across / 2,
    y: one.clientY + down / 2,
    length: Math.hypot(across, down) || 1,
    angle: Math.atan2(down, across) * 180 / Math.PI,
  }
}

/** The picture follows the fingers: `centre` is the frame's, on the same plane as the fingers. */
export function follow(
  place: Place,
  centre: { x: number, y: number },
  before: ReturnType<typeof grip>,
  now: ReturnType<typeof grip>,
): Place {
  const zoom = now.length / before.length
  const turned = now.angle - before.angle
  const [cos, sin] = [Math.cos((turned * Math.PI) / 180) * zoom, Math.sin((turned * Math.PI) / 180) * zoom]
  const [x, y] = [centre.x + place.x - before.x, centre.y + place.y - before.y]
  return {
    x: now.x + x * cos - y * sin - centre.x,
    y: now.y + x * sin + y * cos - centre.y,
    scale: place.scale * zoom,
    angle: place.angle + turned,
  }
}
