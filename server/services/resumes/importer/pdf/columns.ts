import type { Box, Piece } from './pieces'
import { isLoneDate } from '../dates'
import { isSection, topicOf } from '../headings'
import { tellsContact } from '../line'
import { rowsOf, runsOf, textOf } from './pieces'

const textIn = (row: Piece[]) => textOf(row).join(' ')
const tellsTitle = (row: Piece[]) => isSection(topicOf(textIn(row)))

/**
 * Whether texts make sense without what stands beside them: they have titles or contacts of their own. Where titles and
 * dates follow each other, what they belong to is beside them.
 */
function isWhole(side: Piece[], hasBegun = false) {
  const texts = rowsOf(side).map(textIn)
  const announces = (text = '') => !text || !!topicOf(text) || isLoneDate(text)
  const announced = texts.flatMap((text, index) => announces(text) ? [texts[index + 1]] : [])
  return announced.length
    ? announced.filter(announces).length * 2 <= announced.length
    : hasBegun || texts.some(tellsContact)
}

/** Texts that stand together in a row. */
interface Run { x: number, end: number, y: number, size: number, pieces: Piece[], isTitle: boolean, isDate: boolean }

function runWith(pieces: Piece[], boxes: Box[]): Run {
  const [{ x, y, size }] = pieces
  const isTitle = tellsTitle(pieces)
  // A title reaches about as far as the line below it.
  const lines = isTitle
    ? boxes.filter(({ left, bottom, top }) => left < x + 1 && Math.abs((bottom + top) / 2 - y) < size)
    : []
  const end = Math.max(pieces.at(-1)!.end, ...lines.map(({ right }) => right - size * 2))
  return { x, end, y, size, pieces, isTitle, isDate: isLoneDate(textIn(pieces)) }
}

/** Whether something stands on both sides of a place, or has its date at the other edge. */
function reachesOver(x: number, runs: Run[]) {
  const left = runs.filter(run => run.x < x)
  const beside = runs[left.length]
  return left.some(({ end }) => end > x) || (!!left.length && beside?.isDate && beside.x > x + beside.size * 5)
}

/** What stands on both sides of a place across the page, from one thing that reaches over to the next. */
function dividedAt(x: number, rows: Run[][]) {
  const bands: Piece[][] = [[]]
  const over = rows.map(runs => reachesOver(x, runs))
  rows.forEach((runs, index) => {
    // A title goes with what reaches over below it.
    if (over[index] || (over[index + 1] && runs.length === 1 && runs[0].isTitle))
      bands.push([])
    else
      bands.at(-1)!.push(...runs.flatMap(({ pieces }) => pieces))
  })
  return bands.map(band => ({ band, sides: [band.filter(piece => piece.x < x), band.filter(piece => piece.x >= x)] }))
}

/** A part of a page: one of two columns, or what stands above or below both. */
interface Part { pieces: Piece[], isColumn: boolean }

/**
 * The parts of a page that are read one after the other. A column begins where titles or contacts do, nothing reaches
 * into it from the other one, and each makes sense alone or goes on where it has `begun` on the page before.
 */
export function columnsOf(pieces: Piece[], boxes: Box[], begun: number[]): Part[] {
  // What nearly touches its neighbour at another height is none of it.
  const heights = new Set(pieces.map(({ y }) => Math.round(y)))
  const flat = boxes.filter(({ bottom, top }) => top - bottom < 30)
  const rows = [...heights].sort((a, b) => b - a).map((height) => {
    const row = pieces.filter(({ y }) => Math.round(y) === height).sort((a, b) => a.x - b.x)
    return runsOf(row, 0.9).map(run => runWith(run, flat))
  })
  const runs = rows.flat()
  // A small picture may stand before a title.
  const placeOf = ({ x, y, size }: Run) =>
    ({ x: Math.floor(Math.min(...runs.map(run => run.x).filter(one => one <= x && one > x - size * 2))), y })
  const titles = runs.filter(run => run.isTitle).map(placeOf)
  const contacts = runs.filter(run => tellsContact(textIn(run.pieces))).map(placeOf)
  const beginnings = [...titles, ...contacts]
  const whole = [...new Set(beginnings.map(({ x }) => x))]
    .flatMap(x => dividedAt(x, rows).filter(({ band }) => band.length >= pieces.length * 0.6
      && beginnings.some(one => one.x === x && one.y <= band[0].y + 1 && one.y >= band.at(-1)!.y - 1)))
    .sort((one, other) => other.band.length - one.band.length)
  // Two sections may stand side by side in a part of the page alone.
  const beside = titles.find(({ x, y }) => titles.some(left => left.x < x && Math.abs(left.y - y) < 2))
  const below = beside ? dividedAt(beside.x, rows.filter(([{ y }]) => y < beside.y + 2)).slice(0, 1) : []
  const on = begun.flatMap(x => dividedAt(x - 1, rows).filter(({ band, sides: [, right] }) =>
    band.length >= pieces.length * 0.6 && Math.min(...right.map(piece => piece.x)) < x + 1))
  const found = on.find(({ sides }) => sides.every(side => side.length && isWhole(side, true)))
    ?? [...whole, ...below].find(({ sides }) => sides.every(side => isWhole(side)))
  const { band, sides } = found ?? { band: pieces, sides: [pieces] }
  const [top, bottom] = [Math.max(...band.map(({ y }) => y)), Math.min(...band.map(({ y }) => y))]
  const isPerson = (side: Piece[]) => Number(!rowsOf(side).some(tellsTitle))
  return [
    { pieces: pieces.filter(({ y }) => y > top), isColumn: false },
    ...sides.sort((one, other) => isPerson(other) - isPerson(one)).map(pieces => ({ pieces, isColumn: !!found })),
    { pieces: pieces.filter(({ y }) => y < bottom), isColumn: false },
  ].filter(({ pieces }) => pieces.length)
}
