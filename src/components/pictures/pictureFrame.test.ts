import { expect, it } from 'vitest'
import { constrain, coveredPart, fingerPosition, followFingers } from './pictureFrame'

const frame = { width: 200, height: 300 }
const picture = { width: 800, height: 600 }
const unchanged = { x: 0, y: 0, scale: 0, angle: 0 }
const rounded = (transform: object) =>
  Object.fromEntries(Object.entries(transform).map(([key, value]) => [key, Math.round(value * 100) / 100 + 0]))

it.each([
  ['a new picture just fills the frame', unchanged, {}, { x: 0, y: 0, scale: 0.5, angle: 0 }],
  ['rotated by 90 degrees, it fills the frame at a smaller scale', { angle: 90 }, {}, { scale: 0.38, angle: 90 }],
  ['its edges can\'t be moved into the frame', { x: 900, y: -900, scale: 1 }, {}, { x: 300, y: -150 }],
  ['nor can those of a rotated picture', { x: 900, y: 900, scale: 1, angle: 90 }, {}, { x: 200, y: 250 }],
  ['the largest scale is four times the smallest', { scale: 99 }, {}, { scale: 2 }],
  ['a loose one may be smaller than the frame', { scale: 0.1 }, { loose: true }, { scale: 0.1 }],
])('%s', (_, transform, { loose }: { loose?: boolean }, expected) => {
  expect(rounded(constrain(frame, picture, { ...unchanged, ...transform }, loose))).toMatchObject(expected)
})

it('two fingers move, scale and rotate the picture', () => {
  const at = (clientX: number, clientY: number) => ({ clientX, clientY })
  const before = { x: 10, y: 0, scale: 1, angle: 0 }
  const [start, end] = [fingerPosition([at(90, 100), at(110, 100)]), fingerPosition([at(150, 80), at(150, 120)])]
  const after = followFingers(before, { x: 100, y: 100 }, start, end)
  expect(rounded(after)).toEqual({ x: 50, y: 20, scale: 2, angle: 90 })
})

it('the empty part around a loose picture is cut off', () => {
  const badge = { width: 660, height: 206 }
  expect(coveredPart(badge, { width: 412, height: 412 }, { x: 0, y: 0, scale: 0.5, angle: 90 })).toEqual({
    left: 227,
    top: 0,
    width: 206,
    height: 206,
  })
  expect(coveredPart(badge, picture, constrain(badge, picture, unchanged))).toEqual({ left: 0, top: 0, ...badge })
})
