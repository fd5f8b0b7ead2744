interface Size { width: number, height: number }

/** Where a picture lies: its centre as seen from the frame's, its scale, and its turn in degrees. */
export interface Place { x: number, y: number, scale: number, angle: number }

const within = (value: number, limit: number) => Math.min(Math.max(value, -limit), limit)

/** The place nearest to `place` at which the picture fills the frame; or, when `loose`, does not leave it. */
export function placeIn(frame: Size, picture: Size, { x, y, scale, angle }: Place, loose = false): Place {
  const turn = angle * Math.PI / 180
  const [cos, sin] = [Math.cos(turn), Math.sin(turn)]
  // The frame measured along the edges of the turned picture.
  const across = frame.width * Math.abs(cos) + frame.height * Math.abs(sin)
  const down = frame.width * Math.abs(sin) + frame.height * Math.abs(cos)
  const [least, most] = [across / picture.width, down / picture.height].sort((a, b) => a - b)
  const size = Math.min(Math.max(scale, loose ? least * 0.3 : most), most * 4)

  const right = within(x * cos + y * sin, Math.abs(picture.width * size - across) / 2)
  const below = within(y * cos - x * sin, Math.abs(picture.height * size - down) / 2)
  return { x: right * cos - below * sin, y: right * sin + below * cos, scale: size, angle }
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
export function follow(place: Place, centre: { x: number, y: number }, before: ReturnType<typeof grip>, now: ReturnType<typeof grip>): Place {
  const zoom = now.length / before.length
  const turned = now.angle - before.angle
  const [cos, sin] = [Math.cos(turned * Math.PI / 180) * zoom, Math.sin(turned * Math.PI / 180) * zoom]
  const [x, y] = [centre.x + place.x - before.x, centre.y + place.y - before.y]
  return {
    x: now.x + x * cos - y * sin - centre.x,
    y: now.y + x * sin + y * cos - centre.y,
    scale: place.scale * zoom,
    angle: place.angle + turned,
  }
}
