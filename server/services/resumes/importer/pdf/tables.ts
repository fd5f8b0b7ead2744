import type { getDocumentProxy } from 'unpdf'
import type { Line } from '../line'
import type { Box, Piece } from './pieces'
import { isSection, topicOf } from '../headings'
import { line } from '../line'
import { linesOfRow } from '../rows'
import { joined } from './paragraphs'
import { rowsOf, textOf } from './pieces'

export type Page = Awaited<ReturnType<Awaited<ReturnType<typeof getDocumentProxy>>['getPage']>>

type Matrix = number[]
const within = ([a, b, c, d, e, f]: Matrix, [g, h, i, j, k, l]: Matrix): Matrix =>
  [a * g + c * h, b * g + d * h, a * i + c * j, b * i + d * j, a * k + c * l + e, b * k + d * l + f]

/** What is drawn on a page: lines and boxes, where its texts stand, and all letters one after the other. */
export async function drawnOn(page: Page): Promise<{ boxes: Box[], written: string }> {
  // Node.js 20 lacks it.
  const buffer = ArrayBuffer.prototype as { transferToFixedLength?: (length: number) => ArrayBuffer, slice: ArrayBuffer['slice'] }
  buffer.transferToFixedLength ??= function (length) {
    return this.slice(0, length)
  }
  const { OPS } = await (await import('unpdf')).getResolvedPDFJS()
  const { fnArray, argsArray } = await page.getOperatorList()
  const boxes: Box[] = []
  const letters: string[] = []
  const outer: Matrix[] = []
  let place: Matrix = [1, 0, 0, 1, 0, 0]
  fnArray.forEach((step, index) => {
    const given = argsArray[index]
    if (step === OPS.save || step === OPS.paintFormXObjectBegin)
      outer.push(place)
    if (step === OPS.restore || step === OPS.paintFormXObjectEnd)
      place = outer.pop() ?? place
    if (step === OPS.transform)
      place = within(place, given)
    if (step === OPS.paintFormXObjectBegin && given[0])
      place = within(place, given[0])
    if (step === OPS.showText)
      letters.push(...given[0].map((letter: { unicode?: string }) => letter?.unicode ?? ''))
    // What is no more than a frame for something else isn't seen.
    if (step === OPS.constructPath && given[0] !== OPS.endPath && given[2]) {
      const [x, y, toX, toY] = given[2]
      const [left, right] = [x, toX].map(one => place[0] * one + place[4]).sort((a, b) => a - b)
      const [bottom, top] = [y, toY].map(one => place[3] * one + place[5]).sort((a, b) => a - b)
      boxes.push({ left, right, bottom, top })
    }
  })
  return { boxes, written: letters.join('') }
}

type Cell = Box & { pieces: Piece[] }

/**
 * The texts of each cell that drawn lines surround. The marks of a list surround nothing, and what begins at the edge
 * of the page only colours it.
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

/** Whether two cells have a side in common. */
const isBeside = (one: Box, other: Box) => other.top > one.bottom && other.bottom < one.top
  && (Math.abs(other.right - one.left) < 4 || Math.abs(other.left - one.right) < 4)

/** A part of a page: texts that stand free, or the lines of a table's row. */
export type PagePart = { free: Piece[] } | { row: Line[] }

/**
 * The rows of tables on a page and what stands between them, from the top to the bottom. Boxes that hold whole sections
 * only colour the page.
 */
export function tableRows(pieces: Piece[], boxes: Box[]): PagePart[] {
  const cells = cellsOf(pieces, boxes).filter((cell) => {
    const rows = rowsOf(cell.pieces).map(row => textOf(row).join(' '))
    return /[\p{L}\p{N}]/u.test(rows.join('')) && !(rows.length > 3 && rows.some(text => isSection(topicOf(text))))
  })
  const widthOf = (parts: { left: number, right: number }[]) =>
    Math.max(...parts.map(({ right }) => right)) - Math.min(...parts.map(({ left }) => left))
  const width = widthOf(pieces.map(({ x, end }) => ({ left: x, right: end })))
  const rowOf = ({ top }: Cell, among: Cell[]) => among.filter(other => Math.round(other.top) === Math.round(top))
  // Words on small grounds side by side are no table.
  const inTable = cells.filter(cell => cells.some(other => isBeside(cell, other)))
    .filter((cell, _, beside) => widthOf(rowOf(cell, beside)) > width * 0.4)
  const parts: PagePart[] = []
  let left = pieces.filter(piece => !inTable.some(({ pieces }) => pieces.includes(piece)))
  for (const top of new Set(inTable.map(({ top }) => Math.round(top)).sort((a, b) => b - a))) {
    const row = inTable.filter(cell => Math.round(cell.top) === top).sort((a, b) => a.left - b.left)
    parts.push({ free: left.filter(({ y }) => y >= top) })
    left = left.filter(({ y }) => y < top)
    // So much room parts texts, but not the letters of a label that is spread.
    const texts = row.map(({ pieces, right }) =>
      joined(pieces, boxes, right, true).map(({ cells, isPoint }) => (isPoint ? '• ' : '') + cells.join('   ')))
    parts.push({ row: linesOfRow(texts).map(text => line([text])) })
  }
  return [...parts, { free: left }].filter(part => 'row' in part || part.free.length)
}
