import type { Piece } from './pieces'
import { chineseEnd, chineseStart, rowsOf } from './pieces'

const spread = /^\S(?: \S)+$/
/** Letters that are drawn closer to each other stay together: "E D U C AT I O N". */
const spreadTitle = (text: string) => /^[A-Z]{1,3}(?: [A-Z]{1,3}){3,}$/.test(text)
  && text.split(' ').filter(({ length }) => length === 1).length > text.split(' ').length * 0.6

/** How far the Chinese letters of a row stand apart, where each stands alone. */
function roomIn(row: Piece[]) {
  const chinese = row.filter(({ text }) => chineseEnd.test(text))
  if (!chinese.every(({ text }) => text.length === 1 || spread.test(text)))
    return 0
  const between = row.slice(1).flatMap((piece, index) =>
    chineseEnd.test(row[index].text) && chineseStart.test(piece.text) ? [piece.x - row[index].end] : [])
  const usual = between.toSorted((a, b) => a - b)[Math.floor(between.length / 2)]
  return between.length > 1 && usual < row[0].size ? usual : 0
}

/** "D A N I E L O K A F O R" with the blanks that were written. */
function asWritten(text: string, written: string) {
  const letters = text.replace(/ /g, '')
  if (!/^[\x20-\x7E]+$/.test(letters))
    return letters
  const withBlanks = [...letters].map(letter => letter.replace(/\W/, '\\$&')).join(' ?')
  const [found = ''] = new RegExp(withBlanks).exec(written) ?? []
  return found && !spread.test(found) ? found : letters
}

/**
 * Letters that are set apart to fill more room, "1 3 9 9 8 8", without the room between them. `written` holds all of
 * the page as it was typed.
 */
export function closed(pieces: Piece[], written = ''): Piece[] {
  const rows = rowsOf(pieces).map(row => ({ row, room: roomIn(row) }))
  const wide = rows.filter(({ room, row }) => room > row[0].size * 0.05)
  const isUsual = wide.length > rows.length * 0.3
  const least = isUsual ? Math.min(...wide.map(({ room }) => room)) : 0
  const pattern = isUsual ? spread : /^\S(?: \S){3,}$|^[\u4E00-\u9FFF](?: [\u4E00-\u9FFF])+$/
  return rows.flatMap(({ row, room }) => row.map(piece => ({
    ...piece,
    end: piece.end + Math.max(room, least),
    text: pattern.test(piece.text) || spreadTitle(piece.text) ? asWritten(piece.text, written) : piece.text,
  })))
}
