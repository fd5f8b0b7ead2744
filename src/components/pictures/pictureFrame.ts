interface Size { width: number, height: number }

/** How a picture is moved, scaled and rotated. `x` and `y` lead from the centre of the frame to that of the picture. */
export interface Transform { x: number, y: number, scale: number, angle: number }

const clamp = (value: number, limit: number) => Math.min(Math.max(value, -limit), limit)

/** The width and height of the bounding box of a rotated rectangle. The angle is in degrees. */
function boundingBox({ width, height }: Size, angle: number) {
  const [cos, sin] = [Math.cos(angle * Math.PI / 180), Math.sin(angle * Math.PI / 180)].map(Math.abs)
  return [width * cos + height * sin, width * sin + height * cos]
}

/** Limits a transform so that the picture fills the frame. If `loose`, the picture may be smaller, but stays within. */
export function constrain(frame: Size, picture: Size, { x, y, scale, angle }: Transform, loose = false): Transform {
  const radians = angle * Math.PI / 180
  const [cos, sin] = [Math.cos(radians), Math.sin(radians)]
  const [frameWidth, frameHeight] = boundingBox(frame, angle)
  const [fitting, filling] = [frameWidth / picture.width, frameHeight / picture.height].sort((a, b) => a - b)
  const newScale = Math.min(Math.max(scale, loose ? fitting * 0.3 : filling), filling * 4)

  // The offset along the axes of the rotated picture
  const right = clamp(x * cos + y * sin, Math.abs(picture.width * newScale - frameWidth) / 2)
  const down = clamp(y * cos - x * sin, Math.abs(picture.height * newScale - frameHeight) / 2)
  return { x: right * cos - down * sin, y: right * sin + down * cos, scale: newScale, angle }
}

/** The part of the frame that the picture covers. */
export function coveredPart(frame: Size, picture: Size, { x, y, scale, angle }: Transform) {
  const [width, height] = boundingBox(picture, angle)
  const edges = (centre: number, length: number, end: number) =>
    [centre - length / 2, centre + length / 2].map(edge => Math.min(Math.max(Math.round(edge), 0), end))
  const [left, right] = edges(frame.width / 2 + x, width * scale, frame.width)
  const [top, bottom] = edges(frame.height / 2 + y, height * scale, frame.height)
  return { left, top, width: right - left, height: bottom - top }
}

/** The centre of the fingers, their distance, and the angle of the line between them. */
export function fingerPosition(fingers: { clientX: number, clientY: number }[]) {
  const [first, second = first] = fingers
  const [dx, dy] = [second.clientX - first.clientX, second.clientY - first.clientY]
  return {
    x: first.clientX + dx / 2,
    y: first.clientY + dy / 2,
    length: Math.hypot(dx, dy) || 1,
    angle: Math.atan2(dy, dx) * 180 / Math.PI,
  }
}

/** Moves, scales and rotates the picture with the fingers. `centre` is that of the frame, in screen coordinates. */
export function followFingers(
  transform: Transform,
  centre: { x: number, y: number },
  before: ReturnType<typeof fingerPosition>,
  now: ReturnType<typeof fingerPosition>,
): Transform {
  const zoom = now.length / before.length
  const rotation = now.angle - before.angle
  const [cos, sin] = [Math.cos((rotation * Math.PI) / 180) * zoom, Math.sin((rotation * Math.PI) / 180) * zoom]
  const [x, y] = [centre.x + transform.x - before.x, centre.y + transform.y - before.y]
  return {
    x: now.x + x * cos - y * sin - centre.x,
    y: now.y + x * sin + y * cos - centre.y,
    scale: transform.scale * zoom,
    angle: transform.angle + rotation,
  }
}
