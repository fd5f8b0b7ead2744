import type { Piece } from './pieces'
import { isLoneDate } from '../dates'
import { isSection, topicOf } from '../headings'
import { tellsContact } from '../line'
import { rowsOf, runsOf, textOf } from './pieces'

const textIn = (row: Piece[]) => textOf(row).join(' ')
const isTitle = (row: Piece[]) => isSection(topicOf(textIn(row)))

/**
 * Whether texts make sense without what stands beside them: they have titles or contacts of their own. Where titles and
 * dates follow each other, what they belong to is beside them.
 */
function isWhole(side: Piece[]) {
  const texts = rowsOf(side).map(textIn)
  const announces = (text = '') => !text || !!topicOf(text) || isLoneDate(text)
  const announced = texts.flatMap((text, index) => announces(text) ? [texts[index + 1]] : [])
  return announced.length ? announced.filter(announces).length * 2 <= announced.length : texts.some(tellsContact)
}

/** What stands on both sides of a place across the page, as long as nothing reaches over. */
function dividedAt(x: number, rows: Piece[][][]) {
  const bands: Piece[][] = [[]]
  for (const runs of rows) {
    if (runs.some(run => run[0].x < x && run.at(-1)!.end > x))
      bands.push([])
    else
      bands.at(-1)!.push(...runs.flat())
  }
  const band = bands.reduce((most, one) => one.length > most.length ? one : most)
  return { band, sides: [band.filter(piece => piece.x < x), band.filter(piece => piece.x >= x)] }
}

/**
 * The parts of a page that are read one after the other: two columns, and what stands above and below both. A column
 * begins where titles or contacts do, nothing reaches into it from the other one, and each makes sense alone.
 */
export function columnsOf(pieces: Piece[]): Piece[][] {
  // What nearly touches its neighbour at another height is none of it.
  const heights = new Set(pieces.map(({ y }) => Math.round(y)))
  const rows = [...heights].sort((a, b) => b - a).map(height =>
    runsOf(pieces.filter(({ y }) => Math.round(y) === height).sort((a, b) => a.x - b.x), 0.9))
  const runs = rows.flat()
  // A small picture may stand before a title.
  const placeOf = ([{ x, y, size }]: Piece[]) =>
    ({ x: Math.floor(Math.min(...runs.map(([first]) => first.x).filter(one => one <= x && one > x - size * 2))), y })
  const titles = runs.filter(isTitle).map(placeOf)
  const contacts = runs.filter(run => tellsContact(textIn(run))).map(placeOf)
  const whole = [...new Set([...titles, ...contacts].map(({ x }) => x))]
    .map(x => dividedAt(x, rows))
    .filter(({ band }) => band.length >= pieces.length * 0.6)
    .sort((one, other) => other.band.length - one.band.length)
  // Two sections may stand side by side at the foot of the page alone.
  const beside = titles.find(({ x, y }) => titles.some(left => left.x < x && Math.abs(left.y - y) < 2))
  const foot = rows.filter(([[{ y }]]) => beside && y < beside.y + 2)
  const below = beside ? [dividedAt(beside.x, foot)].filter(({ band }) => band.length === foot.flat(2).length) : []
  const found = [...whole, ...below].find(({ sides }) => sides.every(isWhole))
  const { band, sides } = found ?? { band: pieces, sides: [pieces] }
  const [top, bottom] = [Math.max(...band.map(({ y }) => y)), Math.min(...band.map(({ y }) => y))]
  const isPerson = (side: Piece[]) => Number(!rowsOf(side).some(isTitle))
  return [
    pieces.filter(({ y }) => y > top),
    ...sides.sort((one, other) => isPerson(other) - isPerson(one)),
    pieces.filter(({ y }) => y < bottom),
  ].filter(part => part.length)
}
