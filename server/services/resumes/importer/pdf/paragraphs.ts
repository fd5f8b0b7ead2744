import type { Topic } from '../headings'
import type { Line } from '../line'
import type { Box, Piece } from './pieces'
import { monthOf } from '../dates'
import { topicOf } from '../headings'
import { line } from '../line'
import { chineseEnd, chineseStart, rowsOf, textOf } from './pieces'

/** The marks of a list are often drawn instead of written: small boxes or circles before the text. */
const isMarked = ({ x, y, size }: Piece, boxes: Box[]) => boxes.some(({ left, right, bottom, top }) => {
  const [width, height, middle] = [right - left, top - bottom, (top + bottom) / 2]
  return Math.min(width, height) > 1 && Math.max(width, height) < size * 0.8
    && right <= x + 1 && right > x - size * 2.5
    && middle > y - size * 0.2 && middle < y + size
})

function lookOf(row: Piece[]) {
  const { font, size } = row.reduce((longest, piece) => piece.text.length > longest.text.length ? piece : longest)
  return font && `${font} ${Math.round(size)}`
}

/** Whether a row ended only because there was no more room. In a table it is known how far it could reach. */
function goesOn(row: Piece[], nextX: number, [{ text, isPoint }, next]: Line[], right: number, isCell: boolean) {
  const [{ x, size }, { end }] = [row[0], row.at(-1)!]
  // Nothing below a list's point begins left of it, and nothing else right of where it goes on: that is centred.
  if (isPoint ? nextX < x - size / 2 : nextX > x + size / 2)
    return false
  if (isCell)
    return end > right - size - 7
  // In a narrow column, many things nearly reach its end.
  if (end > right + size * 1.5 || end < right - size * (right - x > size * 30 ? 2.5 : 1.5))
    return false
  const isSentence = isPoint || /[，、；]/.test(text) || /^[a-z]/.test(next.text)
  const isWhole = /@|。$/.test(text) || /@|^\+?[\d\s-]+$/.test(next.text)
  return right - x > size * 16 || (isSentence && !isWhole && right - x > size * 6)
}

const brokenMail = /\w@(?![^\s@]+\.(?:com|cn|net|org|edu)$)[^\s@]*$/

const beginsWithYear = /^(?:19|20)\d{2}/
const openPeriod = /^((?:19|20)\d{2}\S*[-–—~至])(?: (\S.*))?$/
const endOfPeriod = /^((?:(?:19|20)\d{2}|至今|现在|今)\S*)(?: (\S.*))?$/
const isMonth = (text: string) => /^(?:19|20)\d{2}[年./-]\d{1,2}月?$/.test(text)

/**
 * A period in a narrow column goes on below: "2022.09-" and "2026.06". What it belongs to may stand between them. Takes
 * the end to its beginning, and gives what is left of the row.
 */
function withoutEnd(cells: string[], lines: Line[]): string[] {
  const isOpen = ([line]: Line[]) => !!line && openPeriod.test(line.cells[0])
  const [begun, between] = [lines.slice(-1), lines.slice(-2)].find(isOpen) ?? []
  const ended = begun && endOfPeriod.exec(cells[0].replace(/\s+/g, ' ').trim())
  if (!begun || !ended)
    return cells
  const [, start, more = ''] = openPeriod.exec(begun.cells[0])!
  Object.assign(begun, line([start + ended[1], more, ...begun.cells.slice(1), ...between?.cells ?? []]))
  if (between)
    lines.pop()
  return [ended[2] ?? '', ...cells.slice(1)]
}

/** The same beside a line of time, where nothing but their places says that "2021.09" and "至今" belong together. */
function withoutMonthBelow(cells: string[], last?: Line): string[] {
  const [start = '', ...more] = last?.cells ?? []
  const isEnd = /^(?:至今|现在|今)$/.test(cells[0]) || (isMonth(cells[0]) && cells.length > 1 && monthOf(cells[0]) > monthOf(start))
  if (!last || !more.length || !isMonth(start) || !isEnd)
    return cells
  Object.assign(last, line([`${start}-${cells[0]}`, ...more]))
  return cells.slice(1)
}

/**
 * How far lines reach before they go on below: as far as several do. On a page of this `width` they come near its right
 * side. Where all are short, each ends where its text does.
 */
export function endOf(pieces: Piece[], width = 0) {
  const ends = rowsOf(pieces).map(row => row.at(-1)!).toSorted((one, other) => other.end - one.end)
  const left = Math.min(...pieces.map(({ x }) => x))
  const margin = width ? width - left : Infinity
  const far = left + (ends[0]?.end - left) * 0.7
  const full = ends.find(({ end, size }, index) =>
    end > margin - size * 2 || (end > far && ends[index + 2]?.end > end - size))
  return full?.end ?? Infinity
}

/** Lines that end only because the page or a table's cell does are put together again. */
export function joined(pieces: Piece[], boxes: Box[], right = endOf(pieces), isCell = false): Line[] {
  const lines: Line[] = []
  let before: Piece[] = []
  let topic: Topic | undefined
  for (const row of rowsOf(pieces)) {
    const cells = withoutEnd(textOf(row), lines)
    const last = lines.at(-1)
    // Each certificate has a month of its own.
    const next = line(topic === 'cert' ? cells : withoutMonthBelow(cells, last))
    topic = topicOf(next.text) ?? topic
    const isPoint = next.isPoint || isMarked(row[0], boxes)
    const isText = last?.cells.length === 1 && next.cells.length === 1 && !isPoint && row[0].size === before[0].size
      && !beginsWithYear.test(next.text) && ![last, next].some(({ text }) => topicOf(text))
    const isMail = !!last && brokenMail.test(last.text) && /^[\w.-]+$/.test(next.text)
    if (isMail || (isText && goesOn(before, row[0].x, [last, next], right, isCell))) {
      const glue = isMail || chineseEnd.test(last.text) || chineseStart.test(next.text) ? '' : ' '
      last.text = last.cells[0] = last.text + glue + next.text
    }
    else {
      lines.push({ ...next, isPoint, look: lookOf(row) })
    }
    before = row
  }
  return lines
}
