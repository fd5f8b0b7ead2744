import { expect, it } from 'vitest'
import { fitOnePage } from './fitting'

/** A page on which every line takes room by its settings. */
const page = (lines: number) => async ({ fontSize, lineHeight, moduleMargins, pageMargins }: Record<string, number>) =>
  lines * fontSize * lineHeight / 10 + 5 * moduleMargins + 8 * pageMargins

const style = { fontSize: 12, lineHeight: 16, moduleMargins: 20, pageMargins: 15 }

it.each([
  ['a short resume gets the widest spacing', 10, { ...style, lineHeight: 25, moduleMargins: 25 }],
  ['an ordinary one the widest at which it is lower than 1123', 45, { ...style, lineHeight: 16, moduleMargins: 16 }],
  ['a long one smaller text', 70, { ...style, fontSize: 11, lineHeight: 12, moduleMargins: 12 }],
  ['a longer one smaller margins, before its text gets small', 75, { ...style, fontSize: 11, lineHeight: 12, moduleMargins: 12, pageMargins: 5 }],
  ['a very long one the smallest of all', 82, { ...style, fontSize: 10, lineHeight: 12, moduleMargins: 12, pageMargins: 5 }],
  ['and one that never fits stays as it is', 200, undefined],
])('%s', async (_, lines, expected) => {
  const fitted = await fitOnePage(style, page(lines))
  expect(fitted).toEqual(expected)
  if (fitted)
    expect(await fitOnePage(fitted, page(lines))).toEqual(fitted)
})
