import { expect, it } from 'vitest'
import { saturate } from './saturate'

it.each([
  [-100, [150, 150, 150, 9]],
  [0, [200, 150, 100, 9]],
  [50, [228, 150, 72, 9]],
  [100, [255, 150, 45, 9]],
])('changes the saturation of a colour by %i', (change, colour) => {
  const pixels = new Uint8ClampedArray([200, 150, 100, 9, 80, 80, 80, 255])
  saturate(pixels, change)
  expect([...pixels]).toEqual([...colour, 80, 80, 80, 255])
})
