import type { Line } from './line'
import { periodIn } from './dates'
import { topicOf } from './headings'
import { line } from './line'

/** A text on a page of a PDF. */
export interface Piece {
  text: string
  x: number
  end: number
  y: number
  size: number
  font?: string
}

/** What is drawn on a page, as boxes. A line is a narrow one. */
export interface Box { left: number, right: number, bottom: number, top: number }

/** Pieces on one height, from left to right, from the top to the bottom. */
export function rowsOf(pieces: Piece[]): Piece[][] {
  const rows: Piece[][] = []
  for (const piece of [...pieces].sort((a, b) => b.y - a.y)) {
    const row = rows.at(-1)
    if (row && Math.abs(row[0].y - piece.y) < Math.min(row[0].size, piece.size) * 0.5)
      row.push(piece)
    else
      rows.push([piece])
  }
  return rows.map(row => row.sort((a, b) => a.x - b.x))
}

const chineseEnd = /[\u3000-\u9FFF\uFF00-\uFFEF]$/
const chineseStart = /^[\u3000-\u9FFF\uFF00-\uFFEF]/

/** How wide a gap must be to part two words: in some rows all letters stand apart. */
function gapOf(row: Piece[]) {
  const between = row.slice(1).flatMap((piece, index) =>
    chineseEnd.test(row[index].text) && chineseStart.test(piece.text) ? [(piece.x - row[index].end) / piece.size] : [])
  const usual = between.sort((a, b) => a - b)[Math.floor(between.length / 2)] ?? 0
  return between.length > 1 && usual > 0.1 && usual < 0.7 ? usual * 1.6 : 0.15
}

/** The texts that stand apart in a row. */
export function textOf(row: Piece[]): string[] {
  const cells: string[] = []
  const least = gapOf(row)
  row.forEach((piece, index) => {
    const before = row[index - 1]
    const gap = before ? (piece.x - before.end) / piece.size : Infinity
    // Chinese and Latin letters stand a little apart by themselves.
    const isMixed = before && chineseEnd.test(before.text) !== chineseStart.test(piece.text)
    if (gap > 1.6)
      cells.push(piece.text)
    else
      cells[cells.length - 1] += (gap > Math.max(least, isMixed ? 0.23 : 0) ? ' ' : '') + piece.text
  })
  return cells
}

/** The marks of a list are often drawn instead of written: small boxes or circles before the text. */
const isMarked = ({ x, y, size }: Piece, boxes: Box[]) => boxes.some(({ left, right, bottom, top }) =>
  right <= x + 1 && x - right < size * 2.5 && right - left < size * 0.8 && top - bottom < size * 0.8 && right - left > 1 && top - bottom > 1
  && (bottom + top) / 2 > y - size * 0.2 && (bottom + top) / 2 < y + size)

const lookOf = (row: Piece[]) => {
  const { font, size } = row.reduce((longest, piece) => piece.text.length > longest.text.length ? piece : longest)
  return font && `${font} ${Math.round(size)}`
}

const beginsWithYear = /^(?:19|20)\d{2}/

/** Whether a row ended only because there was no more room. In a table it is known how far it could reach. */
function goesOn(row: Piece[], { text, isPoint }: Line, next: Line, right: number, isCell: boolean) {
  const [{ x, size }, { end }] = [row[0], row.at(-1)!]
  if (isCell)
    return end > right - size - 7
  if (end < right - size * 2.5)
    return false
  // In a narrow column, many things nearly reach its end.
  const isSentence = isPoint || /[，、；：]/.test(text) || /^[a-z]/.test(next.text)
  return right - x > size * 16 || (isSentence && !/[@。]/.test(text) && right - x > size * 6)
}

/** Lines that end only because the page or a table's cell does are put together again. */
export function joined(pieces: Piece[], boxes: Box[], cellEnd?: number): Line[] {
  const right = cellEnd ?? Math.max(...pieces.map(({ end }) => end))
  const lines: Line[] = []
  let before: Piece[] = []
  for (const row of rowsOf(pieces)) {
    const cells = textOf(row)
    const last = lines.at(-1)
    // A period in a narrow column goes on below: "2022.09-" and "2026.06".
    const begun = /^((?:19|20)\d{2}\S*[-–—~至])(?: (\S.*))?$/.exec(last?.cells[0] ?? '')
    const ended = begun && /^((?:(?:19|20)\d{2}|至今|现在|今)\S*)(?: (\S.*))?$/.exec(cells[0].replace(/\s+/g, ' ').trim())
    if (last && ended) {
      Object.assign(last, line([begun[1] + ended[1], begun[2] ?? '', ...last.cells.slice(1)]))
      cells[0] = ended[2] ?? ''
    }
    const next = line(cells)
    const isPoint = next.isPoint || isMarked(row[0], boxes)
    const isAlone = last?.cells.length === 1 && next.cells.length === 1 && !isPoint && row[0].size === before[0].size
    if (isAlone && goesOn(before, last, next, right, !!cellEnd) && !beginsWithYear.test(next.text) && ![last, next].some(({ text }) => topicOf(text))) {
      const glue = chineseEnd.test(last.text) || chineseStart.test(next.text) ? '' : ' '
      last.text = last.cells[0] = last.text + glue + next.text
    }
    else {
      lines.push({ ...next, isPoint, look: lookOf(row) })
    }
    before = row
  }
  return lines
}

export const isLonePeriod = (text: string) => periodIn(text)?.rest.trim() === ''
