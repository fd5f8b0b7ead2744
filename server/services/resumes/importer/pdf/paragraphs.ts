import type { Topic } from '../headings'
import type { Line } from '../line'
import type { Box, Piece } from './pieces'
import { sections } from '@domain/resumes/sections'
import { isLonePeriod, monthOf, periodIn } from '../dates'
import { isSection, topicOf } from '../headings'
import { fieldNamed } from '../labels'
import { line } from '../line'
import { looks } from '../looks'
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

/** About how wide the first word of a text is, in sizes of its letters. Signs stay with it: "月-2013". */
function firstWord(text: string) {
  const [word] = /^[（(《“「【]*(?:[\x21-\x7E]+|.(?:-[\x21-\x7E]*)?)[，。、；：）》”」】！？]*/u.exec(text) ?? ['']
  return [...word].reduce((sum, letter) => sum + (letter < '\u0100' ? 0.6 : 2), 0)
}

/** Where the text of a row begins: a small picture may stand before it. */
const startOf = (row: Piece[]) => row.find(({ text }) => !/^\p{Co}$/u.test(text)) ?? row[0]

const isAddress = (text: string) => !text.includes(' ') && /@|www\.|\.[a-z]+\//i.test(text)

/** Whether a row ended only because the next word had no room in it. */
function goesOn(row: Piece[], below: Piece[], [{ text, isPoint }, next]: Line[], right: number, isCell: boolean) {
  const [{ x, size }, { end }] = [startOf(row), row.at(-1)!]
  // A list's point goes on left of it in the same letters alone, and nothing else further right: that is centred, as
  // the text of a cell may be.
  const isCentred = isCell && Math.abs(below[0].x + below.at(-1)!.end - x - end) < size / 2
  if (isPoint ? below[0].x < x - size / 2 && lookOf(below) !== lookOf(row) : below[0].x > x + size / 2 && !isCentred)
    return false
  // Each address has a line of its own, below its label at most.
  if (!fieldNamed(text) && [text, next.text].some(isAddress))
    return false
  // A sentence goes on with a small letter, wherever it ends, while a capital may begin something else.
  if ((isPoint || text.length > 40) && /^[a-z]{2}/.test(next.text) && !/[.;:]$/.test(text))
    return true
  if (end + firstWord(next.text) * size < right - 1)
    return false
  // An entry has a line of its own in a table, too, whose work or neighbour begins below.
  if (isCell)
    return /[，；]/.test(text) || !periodIn(text) || !(looks.deed(next.text) || periodIn(next.text))
  const isSentence = isPoint || text.length > 40 || /[，、；]/.test(text) || /^[a-z]/.test(next.text)
  const isWhole = /[。.]$/.test(text) || text.split(' ').at(-1)!.includes('@') || [text, next.text].some(one => /^\+?[\d\s.-]+$/.test(one))
  return isSentence && !isWhole && right - x > size * 6
}

const brokenMail = /\w@(?![^\s@]+\.(?:com|cn|net|org|edu)$)[^\s@]*$/

const beginsWithYear = /^(?:[A-Z][a-z]{2,8}\.? )?(?:19|20)\d{2}/
const openPeriod = /^((?:[A-Z][a-z]{2,8}\.? )?(?:19|20)\d{2}(?:\S*至|\S* ?[-–—~](?: 至)?))(?: ((?!(?:[A-Z][a-z]{2,8}\.? )?(?:19|20)\d{2}|Present|至今|现在|今)\S.*))?$/
const endOfPeriod = /^((?:(?:[A-Z][a-z]{2,8}\.? )?(?:19|20)\d{2}|Present|至今|现在|今)\S*)(?: (\S.*))?$/
/** "麦田公司 会计 2019.03-" */
const endsOpen = /(?:19|20)\d{2}(?:[年./-]\d{1,2}月?)? ?[-–—~至]$/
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
function withoutMonthBelow(cells: string[], topic?: Topic, last?: Line): string[] {
  const [start = '', ...more] = last?.cells ?? []
  // Each certificate and each training has a month of its own.
  const isSingle = isSection(topic) && (topic === 'custom' || sections[topic].form !== 'dated')
  const isLater = isMonth(cells[0]) && cells.length > 1 && monthOf(cells[0]) > monthOf(start)
  const isEnd = /^(?:至今|现在|今)$/.test(cells[0]) || (isLater && !isSingle)
  const isYears = [start, cells[0]].every(cell => /^(?:19|20)\d{2}$/.test(cell)) && cells.length === 1 && cells[0] > start
  // "2021.09" and "- 至今"
  const isRest = !last?.isPoint && /^[-–—~]/.test(cells[0]) && isLonePeriod(start + cells[0])
  if (!last || !more.length || !(isYears || isRest || (isMonth(start) && isEnd)))
    return cells
  Object.assign(last, line([`${start}${isRest ? '' : '-'}${cells[0]}`, ...more]))
  return cells.slice(1)
}

/** How far texts on a drawn ground or line may reach: they stand as far from its end as from its beginning. */
function drawnEnd({ left, right, bottom, top }: Box, pieces: Piece[]) {
  const own = pieces.filter(({ x, y, size }) =>
    x > left - size * 2 && (top - bottom < size * 3 || (y > bottom && y < top)))
  return right - Math.max(Math.min(...own.map(({ x }) => x)) - left, 0)
}

/**
 * How far lines may reach: as far as a line or ground that is drawn for them, on a page of this `width` to its margin,
 * or as far as several do. Otherwise, each ends where its text does.
 */
export function endOf(pieces: Piece[], boxes: Box[], width = 0) {
  const [first, , third] = rowsOf(pieces).map(row => row.at(-1)!).toSorted((one, other) => other.end - one.end)
  const left = Math.min(...pieces.map(({ x }) => x))
  const drawn = boxes
    .filter(box => box.left < left + first.size * 2 && box.right - box.left > first.end - left - first.size * 2)
    .map(box => drawnEnd(box, pieces))
    .filter(end => end > first.end - first.size / 2)
  if (drawn.length)
    return Math.min(...drawn)
  if (width)
    return Math.max(first.end, width - left)
  return third?.end > first.end - first.size ? first.end : Infinity
}

/** A title may stand before the first text of its section, in letters of its own size. */
function withoutTitle(row: Piece[]): Piece[][] {
  const next = row.findIndex(({ x, size }, index) =>
    index && size !== row[0].size && x - row[index - 1].end > Math.min(size, row[0].size) * 0.5)
  const title = row.slice(0, Math.max(next, 0))
  return title.length && topicOf(textOf(title).join(' '), true) ? [title, row.slice(next)] : [row]
}

/** Lines that end only because the page or a table's cell does are put together again. */
export function joined(pieces: Piece[], boxes: Box[], right = endOf(pieces, boxes), isCell = false): Line[] {
  const lines: Line[] = []
  let before: Piece[] = []
  let topic: Topic | undefined
  for (const row of rowsOf(pieces).flatMap(withoutTitle)) {
    const cells = withoutEnd(textOf(row), lines)
    const last = lines.at(-1)
    const next = line(withoutMonthBelow(cells, topic, last))
    topic = topicOf(next.text) ?? topic
    const isPoint = next.isPoint || isMarked(row[0], boxes)
    const isText = last?.cells.length === 1 && next.cells.length === 1 && !isPoint
      && startOf(row) === row[0] && row[0].size === startOf(before).size
      && !beginsWithYear.test(next.text) && (isCell || ![last, next].some(({ text }) => topicOf(text)))
    const isMail = !!last && brokenMail.test(last.text) && /^[\w.-]+$/.test(next.text)
    const isPeriod = !!last && endsOpen.test(last.text) && endOfPeriod.test(next.text)
    if (isMail || isPeriod || (isText && goesOn(before, row, [last, next], right, isCell))) {
      const glue = isMail || isPeriod || chineseEnd.test(last.text) || chineseStart.test(next.text) ? '' : ' '
      last.text = last.cells[0] = last.text + glue + next.text
    }
    else {
      lines.push({ ...next, isPoint, look: lookOf(row) })
    }
    before = row
  }
  return lines
}
