import type { Piece } from './pieces'
import { isLonePeriod } from '../dates'
import { isSection, topicOf } from '../headings'
import { tellsContact } from '../line'
import { rowsOf, runsOf, textOf } from './pieces'

/** The texts of a row, and what stands next to the other side. */
interface Row { y: number, text: string, edge: string }

const written = (pieces: Piece[], edge = 0): Row[] => rowsOf(pieces).map((row) => {
  const cells = textOf(row)
  return { y: row[0].y, text: cells.join(' '), edge: cells.at(edge)! }
})
const isTitle = ({ text }: Row) => isSection(topicOf(text))
const isTitled = (rows: Row[]) => rows.some(isTitle)

/** How many of the dates at the edge of one side stand beside what they may belong to on the other: no date. */
function datesBeside(own: Row[], other: Row[]) {
  // Among texts below titles on both sides, a date in a row of its own is at home there.
  const titled = Math.min(...[own, other].map(rows => rows.find(isTitle)?.y ?? -Infinity))
  const periods = own.filter(({ edge }) => isLonePeriod(edge))
  const isAmongTexts = periods.length * 2 < own.filter(row => !isTitle(row)).length
  const dated = periods.filter(({ y, text }) => !(isAmongTexts && y < titled && isLonePeriod(text)))
  const beside = dated.filter(({ y }) => other.some(row =>
    Math.abs(row.y - y) < 4 && !topicOf(row.edge) && !tellsContact(row.edge) && !isLonePeriod(row.edge)))
  return { count: beside.length, isMost: beside.length > 1 && beside.length > dated.length * 0.6 }
}

/**
 * Whether texts side by side are columns of their own. Each has headings, or contacts, and most rows stand at heights
 * of their own.
 */
function areColumns([left, right]: Row[][]) {
  // Titles that stand beside their texts
  const areTitles = (rows: Row[]) => rows.filter(({ text }, index) =>
    topicOf(text) && topicOf(rows[index + 1]?.text ?? '')).length > 1
  if (areTitles(left) || areTitles(right))
    return false
  // By chance, few dates are as high as something beside them.
  if (datesBeside(left, right).isMost || datesBeside(right, left).isMost)
    return false
  return [left, right].every((own, index) => {
    const other = [right, left][index]
    const beside = own.filter(({ y }) => other.some(row => Math.abs(row.y - y) < 2))
    return ((isTitled(left) && isTitled(right)) || beside.length < own.length * 0.7)
      // Centred titles alone are none.
      && own.some(({ text }, index) => tellsContact(text)
        || (topicOf(text) && own[index + 1] && !topicOf(own[index + 1].text)))
  })
}

/** What stands on both sides of a place across the page, as far as nothing reaches over. */
function dividedAt(x: number, runs: Piece[][]) {
  const heights = runs.filter(run => run[0].x < x && run.at(-1)!.end > x).map(([{ y }]) => y)
  const bounds = [Infinity, ...heights, -Infinity]
  const bands = bounds.slice(1)
    .map((bottom, index) => runs.filter(([{ y }]) => y < bounds[index] - 1 && y > bottom + 1).flat())
  const band = bands.reduce((most, one) => one.length > most.length ? one : most)
  const sides = [band.filter(({ end }) => end <= x), band.filter(piece => piece.x >= x)]
  const room = Math.min(...sides[1].map(piece => piece.x)) - Math.max(...sides[0].map(({ end }) => end))
  const rows = [written(sides[0], -1), written(sides[1])]
  return { band, sides, rows, room, cuts: datesBeside(rows[0], rows[1]).count + datesBeside(rows[1], rows[0]).count }
}

/** Two sections that stand side by side down to the foot of a page, below all others. */
function footOf(pieces: Piece[], runs: Piece[][]): Piece[][] | undefined {
  const titles = runs
    .map(run => ({ x: run[0].x, y: run[0].y, topic: topicOf(textOf(run).join(' ')) }))
    .filter(({ topic }) => isSection(topic))
  const right = titles.find(({ x, y, topic }) =>
    titles.some(left => left.x < x && Math.abs(left.y - y) < 2 && left.topic !== topic))
  if (!right || pieces.some(({ x, y, end }) => y < right.y && x < right.x - 2 && end > right.x))
    return
  const isBelow = ({ y }: Piece) => y < right.y + 2
  const isRight = ({ x }: Piece) => x >= right.x - 2
  return [
    pieces.filter(piece => !isBelow(piece)),
    pieces.filter(piece => isBelow(piece) && !isRight(piece)),
    pieces.filter(piece => isBelow(piece) && isRight(piece)),
  ].filter(part => part.length)
}

/** The parts of a page that are read one after the other: a column at its side, what stands above and below both. */
export function columnsOf(pieces: Piece[]): Piece[][] {
  const right = Math.max(0, ...pieces.map(({ end }) => end))
  const left = Math.min(right, ...pieces.map(({ x }) => x))
  // What nearly touches its neighbour at another height is none of it.
  const heights = new Set(pieces.map(({ y }) => Math.round(y)))
  const runs = [...heights].sort((a, b) => b - a).flatMap(height =>
    runsOf(pieces.filter(({ y }) => Math.round(y) === height).sort((a, b) => a.x - b.x), 0.9))
  const places = Array.from({ length: 70 }, (_, step) => left + (right - left) * (0.15 + step / 100))
  const found = places.map(x => dividedAt(x, runs))
    .filter(({ band, sides }) => band.length >= pieces.length * 0.6 && sides.every(side => side.length > 0))
    .filter(({ rows }) => areColumns(rows))
    .sort((one, other) => {
      const more = other.band.length - one.band.length
      return Math.abs(more) > pieces.length * 0.05 ? more : one.cuts - other.cuts || more || other.room - one.room
    })[0]
  if (!found)
    return footOf(pieces, runs) ?? [pieces]
  const { band, sides } = found
  const [top, bottom] = [Math.max(...band.map(({ y }) => y)), Math.min(...band.map(({ y }) => y))]
  const isPerson = (side: Piece[]) => Number(!isTitled(written(side)))
  return [
    pieces.filter(({ y }) => y > top),
    ...sides.sort((one, other) => isPerson(other) - isPerson(one)),
    pieces.filter(({ y }) => y < bottom),
  ].filter(part => part.length)
}
