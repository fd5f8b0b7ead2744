import { expect, it } from 'vitest'
import { repaintBackground } from './photoBackground'

const [width, height] = [100, 130]
const blue = [67, 142, 219] as const

/** Dark hair with a soft edge before the given wall, above clothes, with the noise of a camera. */
function photo(wall: (x: number, y: number) => number, clothes = 60) {
  const data = new Uint8ClampedArray(width * height * 4)
  for (let place = 0; place < width * height; place++) {
    const [x, y] = [place % width, Math.floor(place / width)]
    const hair = Math.min(Math.max((32 - Math.hypot(x - 50, y - 70)) / 3, 0), 1)
    const behind = y > 110 && x > 20 && x < 80 ? clothes : wall(x, y)
    data.set([0, 1, 2].map(i => hair * 30 + (1 - hair) * behind + (place * 7 + i * 3) % 9 - 4), place * 4)
  }
  const at = (x: number, y: number) => [...data.slice((y * width + x) * 4, (y * width + x) * 4 + 3)]
  return { data, width, height, at }
}

it('a softly lit wall takes the colour, up to the hair', () => {
  const picture = photo((x, y) => 235 - x / 4 - y / 4)
  const hair = picture.at(50, 70)
  expect(repaintBackground(picture, blue)).toBe(true)
  for (const [x, y] of [[0, 0], [99, 129], [50, 30], [10, 70]])
    expect(picture.at(x, y)).toEqual([...blue])
  expect(picture.at(50, 70)).toEqual(hair)
  // No bright rim is left between both.
  for (let x = 10; x < 50; x++)
    expect(picture.at(x, 70)[0]).toBeLessThan(80)
})

it.each([
  ['before a bookshelf', photo(x => x % 20 < 10 ? 230 : 90)],
  ['of white clothes before a white wall', photo(() => 240, 235)],
])('a photo %s stays as it is', (_, picture) => {
  const before = [...picture.data]
  expect(repaintBackground(picture, blue)).toBe(false)
  expect([...picture.data]).toEqual(before)
})
