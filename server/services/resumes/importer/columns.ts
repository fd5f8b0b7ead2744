import type { Piece } from './pieces'
import { isLonePeriod } from './dates'
import { isSection, topicOf } from './headings'
import { rowsOf, runsOf, textOf } from './pieces'

interface Row { y: number, text: string }

const written = (pieces: Piece[]): Row[] => rowsOf(pieces).map(row => ({ y: row[0].y, text: textOf(row).join(' ') }))
const isTitled = (rows: Row[]) => rows.some(({ text }) => isSection(topicOf(text)))

/**
 * Whether texts side by side are columns of their own. Each has headings, or contacts; most rows stand at heights of
 * their own, and no dates beside what they belong to.
 */
function areColumns(sides: Piece[][]) {
  const rows = sides.map(written)
  const isBeside = ({ y }: Row, other: Row[]) => other.some(row => Math.abs(row.y - y) < 2)
  return rows.every((own, index) => {
    const other = rows[1 - index]
    const beside = own.filter(row => isBeside(row, other))
    return !beside.some(({ text }) => isLonePeriod(text))
      && (rows.every(isTitled) || beside.length < own.length * 0.7)
      && own.some(({ text }) => topicOf(text) || /@|1[3-9]\d{9}/.test(text))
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
  return { band, sides, room }
}

/** The parts of a page that are read one after the other: a column at its side, what stands above and below both. */
export function columnsOf(pieces: Piece[]): Piece[][] {
  const right = Math.max(0, ...pieces.map(({ end }) => end))
  const left = Math.min(right, ...pieces.map(({ x }) => x))
  const runs = rowsOf(pieces).flatMap(runsOf)
  const places = Array.from({ length: 70 }, (_, step) => left + (right - left) * (0.15 + step / 100))
  const found = places.map(x => dividedAt(x, runs))
    .filter(({ band, sides }) => band.length >= pieces.length * 0.6 && sides.every(side => side.length > 0))
    .filter(({ sides }) => areColumns(sides))
    .sort((one, other) => {
      const more = other.band.length - one.band.length
      return Math.abs(more) > pieces.length * 0.05 ? more : other.room - one.room
    })[0]
  if (!found)
    return [pieces]
  const { band, sides } = found
  const [top, bottom] = [Math.max(...band.map(({ y }) => y)), Math.min(...band.map(({ y }) => y))]
  const isPerson = (side: Piece[]) => Number(!isTitled(written(side)))
  return [
    pieces.filter(({ y }) => y > top),
    ...sides.sort((one, other) => isPerson(other) - isPerson(one)),
    pieces.filter(({ y }) => y < bottom),
  ].filter(part => part.length)
}
