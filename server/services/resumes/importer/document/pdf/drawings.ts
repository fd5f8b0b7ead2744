import type { getDocumentProxy } from 'unpdf'
import type { Box } from './pieces'

export type Page = Awaited<ReturnType<Awaited<ReturnType<typeof getDocumentProxy>>['getPage']>>

/** A transformation of coordinates, as PDFs write it. */
type Matrix = number[]
const multiplied = ([a, b, c, d, e, f]: Matrix, [g, h, i, j, k, l]: Matrix): Matrix =>
  [a * g + c * h, b * g + d * h, a * i + c * j, b * i + d * j, a * k + c * l + e, b * k + d * l + f]

/** The lines and boxes that are drawn on a page, and its text in the order in which the file draws it. */
export async function drawnOn(page: Page): Promise<{ boxes: Box[], written: string }> {
  // Node.js 20 lacks `transferToFixedLength`.
  const buffer = ArrayBuffer.prototype as { transferToFixedLength?: (length: number) => ArrayBuffer, slice: ArrayBuffer['slice'] }
  buffer.transferToFixedLength ??= function (length) {
    return this.slice(0, length)
  }
  const { OPS } = await (await import('unpdf')).getResolvedPDFJS()
  const { fnArray, argsArray } = await page.getOperatorList()
  const boxes: Box[] = []
  const letters: string[] = []
  const outer: Matrix[] = []
  let matrix: Matrix = [1, 0, 0, 1, 0, 0]
  fnArray.forEach((step, index) => {
    const args = argsArray[index]
    if (step === OPS.save || step === OPS.paintFormXObjectBegin)
      outer.push(matrix)
    if (step === OPS.restore || step === OPS.paintFormXObjectEnd)
      matrix = outer.pop() ?? matrix
    if (step === OPS.transform)
      matrix = multiplied(matrix, args)
    if (step === OPS.paintFormXObjectBegin && args[0])
      matrix = multiplied(matrix, args[0])
    if (step === OPS.showText)
      letters.push(...args[0].map((letter: { unicode?: string }) => letter?.unicode ?? ''))
    // Paths that only clip something else aren't visible.
    if (step === OPS.constructPath && args[0] !== OPS.endPath && args[2]) {
      const [x, y, toX, toY] = args[2]
      const [left, right] = [x, toX].map(one => matrix[0] * one + matrix[4]).sort((a, b) => a - b)
      const [bottom, top] = [y, toY].map(one => matrix[3] * one + matrix[5]).sort((a, b) => a - b)
      boxes.push({ left, right, bottom, top })
    }
  })
  return { boxes, written: letters.join('') }
}
