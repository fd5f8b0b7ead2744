import { expect, it } from 'vitest'
import { covered, follow, grip, placeIn } from './pictureFrame'

const frame = { width: 200, height: 300 }
const picture = { width: 800, height: 600 }
const still = { x: 0, y: 0, scale: 0, angle: 0 }
const rounded = (place: object) =>
  Object.fromEntries(Object.entries(place).map(([key, value]) => [key, Math.round(value * 100) / 100 + 0]))

it.each([
  ['a new picture just fills the frame', still, {}, { x: 0, y: 0, scale: 0.5, angle: 0 }],
  ['a quarter turn needs less of it', { angle: 90 }, {}, { scale: 0.38, angle: 90 }],
  ['no edge is drawn into the frame', { x: 900, y: -900, scale: 1 }, {}, { x: 300, y: -150 }],
  ['nor that of a turned picture', { x: 900, y: 900, scale: 1, angle: 90 }, {}, { x: 200, y: 250 }],
  ['it grows to four times', { scale: 99 }, {}, { scale: 2 }],
  ['a loose one may be smaller than the frame', { scale: 0.1 }, { loose: true }, { scale: 0.1 }],
])('%s', (_, wanted, { loose }: { loose?: boolean }, expected) => {
  expect(rounded(placeIn(frame, picture, { ...still, ...wanted }, loose))).toMatchObject(expected)
})

it('two fingers carry, enlarge and turn what lies between them', () => {
  const at = (clientX: number, clientY: number) => ({ clientX, clientY })
  const place = { x: 10, y: 0, scale: 1, angle: 0 }
  const moved = follow(place, { x: 100, y: 100 }, grip([at(90, 100), at(110, 100)]), grip([at(150, 80), at(150, 120)]))
  expect(rounded(moved)).toEqual({ x: 50, y: 20, scale: 2, angle: 90 })
})

it('what a loose picture leaves empty is cut off', () => {
  const badge = { width: 660, height: 206 }
  expect(covered(badge, { width: 412, height: 412 }, { x: 0, y: 0, scale: 0.5, angle: 90 })).toEqual({
    left: 227,
    top: 0,
    width: 206,
    height: 206,
  })
  expect(covered(badge, picture, placeIn(badge, picture, still))).toEqual({ left: 0, top: 0, ...badge })
})
