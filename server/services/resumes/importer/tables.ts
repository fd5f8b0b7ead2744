import type { getDocumentProxy } from 'unpdf'

type Page = Awaited<ReturnType<Awaited<ReturnType<typeof getDocumentProxy>>['getPage']>>

/** A text on a page of a PDF. */
export interface Piece { text: string, x: number, end: number, y: number, size: number }

/** What is drawn on a page, as boxes. A line is a narrow one. */
interface Box { left: number, right: number, bottom: number, top: number }

type Matrix = number[]
const within = ([a, b, c, d, e, f]: Matrix, [g, h, i, j, k, l]: Matrix): Matrix =>
  [a * g + c * h, b * g + d * h, a * i + c * j, b * i + d * j, a * k + c * l + e, b * k + d * l + f]

/** The lines and boxes of a page, where its texts stand. */
export async function boxesOn(page: Page): Promise<Box[]> {
  // Node.js 20 lacks it.
  const buffer = ArrayBuffer.prototype as { transferToFixedLength?: (length: number) => ArrayBuffer, slice: ArrayBuffer['slice'] }
  buffer.transferToFixedLength ??= function (length) {
    return this.slice(0, length)
  }
  const { OPS } = await (await import('unpdf')).getResolvedPDFJS()
  const { fnArray, argsArray } = await page.getOperatorList()
  const boxes: Box[] = []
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
    // What is no more than a frame for something else isn't seen.
    if (step === OPS.constructPath && given[0] !== OPS.endPath && given[2]) {
      const [x, y, toX, toY] = given[2]
      const [left, right] = [x, toX].map(one => place[0] * one + place[4]).sort((a, b) => a - b)
      const [bottom, top] = [y, toY].map(one => place[3] * one + place[5]).sort((a, b) => a - b)
      boxes.push({ left, right, bottom, top })
    }
  })
  return boxes
}

/** The texts of each cell that drawn lines surround, and how high it is. */
function cellsOf(pieces: Piece[], boxes: Box[]) {
  const cells = new Map<string, Box & { pieces: Piece[] }>()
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

/** Texts that are read one below the other. In a table it is known how far a line may reach. */
export interface PagePart { pieces: Piece[], right?: number }

/**
 * The parts of a page with a table in which sections stand beside their titles, one after the other. Such a title often
 * stands in the middle of its height, and its section begins above it.
 */
export function besideTitles(pieces: Piece[], boxes: Box[], isTitle: (text: string) => boolean): PagePart[] {
  const parts: PagePart[] = []
  let left = pieces
  const cells = cellsOf(pieces, boxes).sort((a, b) => b.top - a.top)
  for (const { top, bottom, pieces: cell } of cells) {
    const text = [...cell].sort((a, b) => Math.abs(a.y - b.y) < a.size / 2 ? a.x - b.x : b.y - a.y).map(piece => piece.text).join('').replace(/\s/g, '')
    const beside = left.filter(
      piece => !cell.includes(piece) && piece.y > bottom && piece.y < top && piece.x > cell[0].x,
    )
    if (text.length > 8 || !beside.length || !isTitle(text))
      continue
    const { right } = cells.find(({ pieces }) => pieces.includes(beside[0])) ?? {}
    parts.push(
      { pieces: left.filter(piece => piece.y >= top) },
      { pieces: [{ ...cell[0], text }] },
      { pieces: beside, right },
    )
    left = left.filter(piece => piece.y <= bottom)
  }
  return [...parts, { pieces: left }].filter(part => part.pieces.length)
}
