import type { Piece } from './pieces'
import { chineseEnd, chineseStart, rowsOf } from './pieces'

/** Letters with spaces between them: "1 3 9 9". */
const spreadLetters = /^\S(?: \S)+$/
/** Whether a title has spaces between its letters. Some letters may stay together: "E D U C AT I O N". */
const isSpreadTitle = (text: string) => /^[A-Z]{1,3}(?: [A-Z]{1,3}){3,}$/.test(text)
  && text.split(' ').filter(({ length }) => length === 1).length > text.split(' ').length * 0.6

/** The usual gap between the Chinese characters of a row, or 0 if they have no extra space between them. */
function gapIn(row: Piece[]) {
  const chinese = row.filter(({ text }) => chineseEnd.test(text))
  if (!chinese.every(({ text }) => text.length === 1 || spreadLetters.test(text)))
    return 0
  const between = row.slice(1).flatMap((piece, index) =>
    chineseEnd.test(row[index].text) && chineseStart.test(piece.text) ? [piece.x - row[index].end] : [])
  const usual = between.toSorted((a, b) => a - b)[Math.floor(between.length / 2)]
  return between.length > 1 && usual < row[0].size ? usual : 0
}

/** Joins the letters of "D A N I E L O K A F O R", with only those spaces that were typed. */
function withTypedSpaces(text: string, written: string) {
  const letters = text.replace(/ /g, '')
  if (!/^[\x20-\x7E]+$/.test(letters))
    return letters
  const withBlanks = [...letters].map(letter => letter.replace(/\W/, '\\$&')).join(' ?')
  const [found = ''] = new RegExp(withBlanks).exec(written) ?? []
  return found && !spreadLetters.test(found) ? found : letters
}

/**
 * Joins letters with extra space between them, such as "1 3 9 9 8 8". `written` is the text of the whole page in the
 * order in which the file draws it, where the typed spaces are.
 */
export function joinLetters(pieces: Piece[], written = ''): Piece[] {
  const rows = rowsOf(pieces).map(row => ({ row, gap: gapIn(row) }))
  const wide = rows.filter(({ gap, row }) => gap > row[0].size * 0.05)
  const isUsual = wide.length > rows.length * 0.3
  const least = isUsual ? Math.min(...wide.map(({ gap }) => gap)) : 0
  const pattern = isUsual ? spreadLetters : /^\S(?: \S){3,}$|^[\u4E00-\u9FFF](?: [\u4E00-\u9FFF])+$/
  return rows.flatMap(({ row, gap }) => row.map(piece => ({
    ...piece,
    end: piece.end + Math.max(gap, least),
    text: pattern.test(piece.text) || isSpreadTitle(piece.text) ? withTypedSpaces(piece.text, written) : piece.text,
  })))
}
