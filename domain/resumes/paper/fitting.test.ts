/*
 * Checks which settings `fitOnePage` picks, with a simulated height in place of a real layout. The
 * rows share one starting style and differ in the number of lines, so longer resumes reach the
 * later, smaller steps of the search.
 */
import { expect, it } from 'vitest'
import { fitOnePage } from './fitting'

/** Simulates the height of a resume with the given number of lines. */
const height = (lines: number) => async (settings: Record<string, number>) => {
  const { fontSize, lineHeight, moduleMargins, pageMargins } = settings
  return lines * fontSize * lineHeight / 10 + 5 * moduleMargins + 8 * pageMargins
}

const style = { fontSize: 12, lineHeight: 16, moduleMargins: 20, pageMargins: 15 }

// The height must stay below 1123, not reach it. With 45 lines, spacing 17 gives 918 + 85 + 120 =
// 1123 and fails, while 16 gives 864 + 80 + 120 = 1064.
it.each([
  ['a short resume gets the widest spacing', 10, { ...style, lineHeight: 25, moduleMargins: 25 }],
  ['a normal one gets the widest spacing that fits into 1123 px', 45, { ...style, lineHeight: 16, moduleMargins: 16 }],
  ['a long one gets smaller text', 70, { ...style, fontSize: 11, lineHeight: 12, moduleMargins: 12 }],
  ['a longer one gets smaller margins before the smallest text', 75, { ...style, fontSize: 11, lineHeight: 12, moduleMargins: 12, pageMargins: 5 }],
  ['a very long one gets the smallest settings', 82, { ...style, fontSize: 10, lineHeight: 12, moduleMargins: 12, pageMargins: 5 }],
  ['one that never fits returns nothing', 200, undefined],
])('%s', async (_, lines, expected) => {
  const fitted = await fitOnePage(style, height(lines))
  expect(fitted).toEqual(expected)
  if (fitted)
    expect(await fitOnePage(fitted, height(lines))).toEqual(fitted)
})
