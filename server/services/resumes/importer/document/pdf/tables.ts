import type { Line } from '../line'
import type { Box, Piece } from './pieces'
import { isSection, topicOf } from '../../words/headings'
import { toLine } from '../line'
import { linesOfRow } from '../tableRows'
import { joinLines } from './paragraphs'
import { rowsOf, textsOf } from './pieces'

type Cell = Box & { pieces: Piece[] }

/**
 * The cells of tables whose borders are drawn, with their texts. Ignores small boxes, which are bullets, and those that
 * begin at the edge of the page, which are backgrounds.
 */
function cellsOf(pieces: Piece[], drawn: Box[]): Cell[] {
  const boxes = drawn.filter(({ left, right, bottom, top }) => left > 0 && Math.max(right - left, top - bottom) > 15)
  const cells = new Map<string, Cell>()
  for (const piece of pieces) {
    const [x, y] = [piece.x + piece.size / 4, piece.y + piece.size / 4]
    const heights = boxes.filter(box => box.left <= x && box.right >= x).flatMap(({ bottom, top }) => [bottom, top])
    const widths = boxes.filter(box => box.bottom <= y && box.top >= y).flatMap(({ left, right }) => [left, right])
    const cell = {
      left: Math.max(...widths.filter(one => one < x)),
      right: Math.min(...widths.filter(one => one > x)),
      bottom: Math.max(...heights.filter(one => one < y)),
      top: Math.min(...heights.filter(one => one > y)),
    }
    const key = Object.values(cell).map(Math.round).join()
    if (!key.includes('Infinity'))
      cells.set(key, { ...cell, pieces: [...cells.get(key)?.pieces ?? [], piece] })
  }
  return [...cells.values()]
}

/** Whether two cells share a side. */
const isBeside = (one: Box, other: Box) => other.top > one.bottom && other.bottom < one.top
  && (Math.abs(other.right - one.left) < 4 || Math.abs(other.left - one.right) < 4)

/** A part of a page: texts outside of tables, or the lines of a table row. */
export type PagePart = { free: Piece[] } | { row: Line[] }

/**
 * The table rows of a page and the texts between them, from top to bottom. Boxes around whole sections are backgrounds.
 */
export function splitTables(pieces: Piece[], boxes: Box[]): PagePart[] {
  const cells = cellsOf(pieces, boxes).filter((cell) => {
    const rows = rowsOf(cell.pieces).map(row => textsOf(row).join(' '))
    return /[\p{L}\p{N}]/u.test(rows.join('')) && !(rows.length > 3 && rows.some(text => isSection(topicOf(text))))
  })
  const widthOf = (parts: { left: number, right: number }[]) =>
    Math.max(...parts.map(({ right }) => right)) - Math.min(...parts.map(({ left }) => left))
  const width = widthOf(pieces.map(({ x, end }) => ({ left: x, right: end })))
  const rowOf = ({ top }: Cell, among: Cell[]) => among.filter(other => Math.round(other.top) === Math.round(top))
  // Words on small backgrounds side by side are no table.
  const inTable = cells.filter(cell => cells.some(other => isBeside(cell, other)))
    .filter((cell, _, beside) => widthOf(rowOf(cell, beside)) > width * 0.4)
  const parts: PagePart[] = []
  let remaining = pieces.filter(piece => !inTable.some(({ pieces }) => pieces.includes(piece)))
  for (const top of new Set(inTable.map(({ top }) => Math.round(top)).sort((a, b) => b - a))) {
    const row = inTable.filter(cell => Math.round(cell.top) === top).sort((a, b) => a.left - b.left)
    parts.push({ free: remaining.filter(({ y }) => y >= top) })
    remaining = remaining.filter(({ y }) => y < top)
    // `toLine` splits texts at three spaces, but not a label such as "姓   名".
    const texts = row.map(({ pieces, right }) =>
      joinLines(pieces, boxes, right, true).map(({ cells, isPoint }) => (isPoint ? '• ' : '') + cells.join('   ')))
    parts.push({ row: linesOfRow(texts).map(text => toLine([text])) })
  }
  return [...parts, { free: remaining }].filter(part => 'row' in part || part.free.length)
}
