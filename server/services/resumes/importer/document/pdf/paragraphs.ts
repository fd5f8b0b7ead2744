import type { PartTopic } from '../../words/headings'
import type { Line } from '../line'
import type { Box, Piece } from './pieces'
import { periodIn } from '../../words/dates'
import { topicOf } from '../../words/headings'
import { personFieldFor } from '../../words/labels'
import { looksLike } from '../../words/looksLike'
import { toLine } from '../line'
import { isPeriodContinued, joinPeriod, joinTimeline } from './brokenPeriods'
import { chineseEnd, chineseStart, rowsOf, textsOf } from './pieces'

/** Whether a bullet is drawn before a text, as a small box or circle. */
const hasDrawnBullet = ({ x, y, size }: Piece, boxes: Box[]) => boxes.some(({ left, right, bottom, top }) => {
  const [width, height, middle] = [right - left, top - bottom, (top + bottom) / 2]
  return Math.min(width, height) > 1 && Math.max(width, height) < size * 0.8
    && right <= x + 1 && right > x - size * 2.5
    && middle > y - size * 0.2 && middle < y + size
})

/** The font and size of a row's longest text. */
function formatOf(row: Piece[]) {
  const { font, size } = row.reduce((longest, piece) => piece.text.length > longest.text.length ? piece : longest)
  return font && `${font} ${Math.round(size)}`
}

/** The approximate width of a text's first word, relative to the font size. Punctuation belongs to it: "月-2013". */
function firstWidth(text: string) {
  const [word] = /^[（(《“「【]*(?:[\x21-\x7E]+|.(?:-[\x21-\x7E]*)?)[，。、；：）》”」】！？]*/u.exec(text) ?? ['']
  return [...word].reduce((sum, letter) => sum + (letter < '\u0100' ? 0.6 : 2), 0)
}

/** The first text of a row that isn't an icon. */
const firstText = (row: Piece[]) => row.find(({ text }) => !/^\p{Co}$/u.test(text)) ?? row[0]

const isAddress = (text: string) => !text.includes(' ') && /@|www\.|\.[a-z]+\//i.test(text)

/** Whether a text goes on in the next row, because the next word didn't fit. `right` is how far texts may reach. */
function isContinued(row: Piece[], below: Piece[], [{ text, isPoint }, next]: Line[], right: number, isCell: boolean) {
  const [{ x, size }, { end }] = [firstText(row), row.at(-1)!]
  // The next row of a list item may begin further left, but only in the same format. The next row of another text can't
  // begin further right, unless both rows are centred in a table's cell.
  const isCentred = isCell && Math.abs(below[0].x + below.at(-1)!.end - x - end) < size / 2
  const isElsewhere = isPoint
    ? below[0].x < x - size / 2 && formatOf(below) !== formatOf(row)
    : below[0].x > x + size / 2 && !isCentred
  if (isElsewhere)
    return false
  // An email or web address begins a new line, unless its label is above it.
  if (!personFieldFor(text) && [text, next.text].some(isAddress))
    return false
  // A lowercase letter continues a sentence, wherever the line ends. A capital may begin something else.
  if ((isPoint || text.length > 40) && /^[a-z]{2}/.test(next.text) && !/[.;:]$/.test(text))
    return true
  if (end + firstWidth(next.text) * size < right - 1)
    return false
  // In a table's cell, a line with a period is complete if a description or another period follows.
  if (isCell)
    return /[，；]/.test(text) || !periodIn(text) || !(looksLike.activity(next.text) || periodIn(next.text))
  const isSentence = isPoint || text.length > 40 || /[，、；]/.test(text) || /^[a-z]/.test(next.text)
  const isWhole = /[。.]$/.test(text) || text.split(' ').at(-1)!.includes('@') || [text, next.text].some(one => /^\+?[\d\s.-]+$/.test(one))
  return isSentence && !isWhole && right - x > size * 6
}

/** The beginning of an email address that goes on in the next line: "li@exam". */
const brokenMail = /\w@(?![^\s@]+\.(?:com|cn|net|org|edu)$)[^\s@]*$/

const beginsWithYear = /^(?:[A-Z][a-z]{2,8}\.? )?(?:19|20)\d{2}/
/** How far texts on a drawn background or line may reach, if they keep the same distance from both of its ends. */
function drawnEnd({ left, right, bottom, top }: Box, pieces: Piece[]) {
  const own = pieces.filter(({ x, y, size }) =>
    x > left - size * 2 && (top - bottom < size * 3 || (y > bottom && y < top)))
  return right - Math.max(Math.min(...own.map(({ x }) => x)) - left, 0)
}

/**
 * How far lines may reach: to the end of a line or background that is drawn for them, to the right margin of a page of
 * this `width`, or as far as several lines do. Otherwise there is no limit.
 */
export function rightEdge(pieces: Piece[], boxes: Box[], width = 0) {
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

/** Separates a title from the first text of its section, if both share a row in different font sizes. */
function splitTitle(row: Piece[]): Piece[][] {
  const next = row.findIndex(({ x, size }, index) =>
    index && size !== row[0].size && x - row[index - 1].end > Math.min(size, row[0].size) * 0.5)
  const title = row.slice(0, Math.max(next, 0))
  return title.length && topicOf(textsOf(title).join(' '), true) ? [title, row.slice(next)] : [row]
}

/**
 * The lines in a column, page or cell. Rows that were only broken because there was no more room become one line.
 * `right` is how far texts may reach there.
 */
export function joinLines(pieces: Piece[], boxes: Box[], right = rightEdge(pieces, boxes), isCell = false): Line[] {
  const lines: Line[] = []
  let before: Piece[] = []
  let topic: PartTopic | undefined
  for (const row of rowsOf(pieces).flatMap(splitTitle)) {
    const cells = joinPeriod(textsOf(row), lines)
    const last = lines.at(-1)
    const next = toLine(joinTimeline(cells, topic, last))
    topic = topicOf(next.text) ?? topic
    const isPoint = next.isPoint || hasDrawnBullet(row[0], boxes)
    const isText = last?.cells.length === 1 && next.cells.length === 1 && !isPoint
      && firstText(row) === row[0] && row[0].size === firstText(before).size
      && !beginsWithYear.test(next.text) && (isCell || ![last, next].some(({ text }) => topicOf(text)))
    const isMail = !!last && brokenMail.test(last.text) && /^[\w.-]+$/.test(next.text)
    const isPeriod = !!last && isPeriodContinued(last.text, next.text)
    // Brackets that are broken over two rows: "数据分析师（可实习6个" and "月）".
    const isInBrackets = !!last && /[（(][^（()）]{1,20}$/.test(last.text) && /^[^（()）]{1,20}[）)]/.test(next.text)
    if (isMail || isPeriod || isInBrackets || (isText && isContinued(before, row, [last, next], right, isCell))) {
      const glue = isMail || isPeriod || chineseEnd.test(last.text) || chineseStart.test(next.text) ? '' : ' '
      last.text = last.cells[0] = last.text + glue + next.text
    }
    else {
      lines.push({ ...next, isPoint, format: formatOf(row) })
    }
    before = row
  }
  return lines
}
