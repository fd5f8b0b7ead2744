import type { Box, Piece } from './pieces'
import { hasContact } from '../../words/contacts'
import { isLoneDate } from '../../words/dates'
import { isSection, topicOf } from '../../words/headings'
import { rowsOf, runsOf, textsOf } from './pieces'

const textIn = (row: Piece[]) => textsOf(row).join(' ')
const hasTitle = (row: Piece[]) => isSection(topicOf(textIn(row)))

/**
 * Whether a column can be read alone, because it has titles or contacts with text below them. If it only has titles and
 * dates, their text is in the other column, so that both must be read row by row.
 */
function isIndependent(side: Piece[], hasBegun = false) {
  const texts = rowsOf(side).map(textIn)
  const isAnnouncement = (text = '') => !text || !!topicOf(text) || isLoneDate(text)
  const announced = texts.flatMap((text, index) => isAnnouncement(text) ? [texts[index + 1]] : [])
  return announced.length
    ? announced.filter(isAnnouncement).length * 2 <= announced.length
    : hasBegun || texts.some(hasContact)
}

/** Texts that are close together in a row. */
interface Run { x: number, end: number, y: number, size: number, pieces: Piece[], isTitle: boolean, isDate: boolean }

function runWith(pieces: Piece[], boxes: Box[]): Run {
  const [{ x, y, size }] = pieces
  const isTitle = hasTitle(pieces)
  // The line that is drawn below a title shows how wide its column is.
  const lines = isTitle
    ? boxes.filter(({ left, bottom, top }) => left < x + 1 && Math.abs((bottom + top) / 2 - y) < size)
    : []
  const end = Math.max(pieces.at(-1)!.end, ...lines.map(({ right }) => right - size * 2))
  return { x, end, y, size, pieces, isTitle, isDate: isLoneDate(textIn(pieces)) }
}

/**
 * Whether a row extends across this position, and so belongs to no column. A row with a date at the right margin counts
 * as such, too.
 */
function crosses(x: number, runs: Run[]) {
  const left = runs.filter(run => run.x < x)
  const next = runs[left.length]
  return left.some(({ end }) => end > x) || (!!left.length && next?.isDate && next.x > x + next.size * 5)
}

/** Splits a page at this position into two sides. Rows that cross it divide the page into bands with two sides each. */
function bandsAt(x: number, rows: Run[][]) {
  const bands: Piece[][] = [[]]
  const isCrossing = rows.map(runs => crosses(x, runs))
  rows.forEach((runs, index) => {
    // A title directly above a row that crosses both columns belongs to that row.
    if (isCrossing[index] || (isCrossing[index + 1] && runs.length === 1 && runs[0].isTitle))
      bands.push([])
    else
      bands.at(-1)!.push(...runs.flatMap(({ pieces }) => pieces))
  })
  return bands.map(band => ({ band, sides: [band.filter(piece => piece.x < x), band.filter(piece => piece.x >= x)] }))
}

/** A part of a page: one of two columns, or what is above or below both. */
interface Part { pieces: Piece[], isColumn: boolean }

/**
 * The parts of a page in reading order. A column begins with titles or contacts, and no text extends from one column
 * into the other. The page is only split if each column can be read alone, or continues a column of the previous page.
 * `previousColumns` has the positions of the columns there.
 */
export function columnsOf(pieces: Piece[], boxes: Box[], previousColumns: number[]): Part[] {
  // Only texts at the same height are neighbours, even if others nearly touch them.
  const heights = new Set(pieces.map(({ y }) => Math.round(y)))
  const flat = boxes.filter(({ bottom, top }) => top - bottom < 30)
  const rows = [...heights].sort((a, b) => b - a).map((height) => {
    const row = pieces.filter(({ y }) => Math.round(y) === height).sort((a, b) => a.x - b.x)
    return runsOf(row, 0.9).map(run => runWith(run, flat))
  })
  const runs = rows.flat()
  // A title or contact may have an icon to its left. Its column then begins at the icon.
  const placeOf = ({ x, y, size }: Run) =>
    ({ x: Math.floor(Math.min(...runs.map(run => run.x).filter(one => one <= x && one > x - size * 2))), y })
  const titles = runs.filter(run => run.isTitle).map(placeOf)
  const contacts = runs.filter(run => hasContact(textIn(run.pieces))).map(placeOf)
  const beginnings = [...titles, ...contacts]
  const wholePage = [...new Set(beginnings.map(({ x }) => x))]
    .flatMap(x => bandsAt(x, rows).filter(({ band }) => band.length >= pieces.length * 0.6
      && beginnings.some(one => one.x === x && one.y <= band[0].y + 1 && one.y >= band.at(-1)!.y - 1)))
    .sort((one, other) => other.band.length - one.band.length)
  // Two sections may be side by side in only one part of the page.
  const rightTitle = titles.find(({ x, y }) => titles.some(left => left.x < x && Math.abs(left.y - y) < 2))
  const lowerPart = rightTitle ? bandsAt(rightTitle.x, rows.filter(([{ y }]) => y < rightTitle.y + 2)).slice(0, 1) : []
  const continued = previousColumns.flatMap(x => bandsAt(x - 1, rows).filter(({ band, sides: [, right] }) =>
    band.length >= pieces.length * 0.6 && Math.min(...right.map(piece => piece.x)) < x + 1))
  const found = continued.find(({ sides }) => sides.every(side => side.length && isIndependent(side, true)))
    ?? [...wholePage, ...lowerPart].find(({ sides }) => sides.every(side => isIndependent(side)))
  const { band, sides } = found ?? { band: pieces, sides: [pieces] }
  const [top, bottom] = [Math.max(...band.map(({ y }) => y)), Math.min(...band.map(({ y }) => y))]
  const isPerson = (side: Piece[]) => Number(!rowsOf(side).some(hasTitle))
  return [
    { pieces: pieces.filter(({ y }) => y > top), isColumn: false },
    ...sides.sort((one, other) => isPerson(other) - isPerson(one)).map(pieces => ({ pieces, isColumn: !!found })),
    { pieces: pieces.filter(({ y }) => y < bottom), isColumn: false },
  ].filter(({ pieces }) => pieces.length)
}
