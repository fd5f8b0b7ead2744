/*
 * Draws a table of text cells onto a canvas, in the colours of a given look and at a given stage
 * of its animation. Sizes are settled first: the font shrinks until the rows fit, and the columns
 * then share spare width. After that the cells are drawn row by row, each with its own degree of
 * visibility. Measuring also sets the font that the drawing uses, so it has to come first.
 */
import type { Look } from './lessonLook'
import { fontFamily, secondaryTextColour, textColour } from './lessonLook'

/** Prefixes in a cell: "*" highlights it, "'" turns a number into text, and "#40" is a bar of 40 percent. */
const withoutPrefixes = (cell: string) => cell.replace(/^\*?'?/, '')
const barOf = (cell: string) => Number(/^\*?#(\d+)$/.exec(cell)?.[1] ?? 0)
/**
 * A number with an apostrophe in front doesn't match, so it is aligned like text.
 */
const isNumber = (cell: string) => /^\*?-?[\d.,]+%?$/.test(cell)

const barWidth = 9

interface Place {
  x: number
  y: number
  maxWidth: number
  maxHeight: number
  look: Look
  /** How far a cell has appeared, from 0 to 1. */
  share: (line: number, place: number) => number
}

/**
 * Draws a table as large as possible. With an empty first cell it looks like a spreadsheet with row and column heads.
 */
export function drawTable(context: CanvasRenderingContext2D, rows: string[][], at: Place) {
  const { x, y, maxWidth, maxHeight, look, share } = at
  const font = (size: number) => context.font = `700 ${size}px ${fontFamily}`
  const measured = (size: number) => {
    font(size)
    const widthOf = (cell: string) => barOf(cell) ? size * barWidth : context.measureText(withoutPrefixes(cell)).width
    // The extra 1.2 font sizes are the gaps of 0.6 on both sides of a cell.
    return rows[0].map((_, place) => Math.max(...rows.map(cells => widthOf(cells[place]))) + size * 1.2)
  }
  const sum = (widths: number[]) => widths.reduce((total, width) => total + width)
  let size = 48
  while (size > 26 && (sum(measured(size)) > maxWidth || rows.length * size * 1.7 > maxHeight))
    size -= 2

  const narrow = measured(size)
  const needed = sum(narrow)
  // Columns grow by 40 percent, or until the table fills 60 percent of the space, if there is
  // room: with 1000 available, 300 becomes 600, and 500 becomes 700. If the text is too wide even
  // at the smallest size, this is negative and narrows the columns to fit.
  const more = Math.min(maxWidth - needed, Math.max(needed * 0.4, maxWidth * 0.6 - needed)) / narrow.length
  const columns = narrow.map(width => width + more)
  const gap = size * 0.6
  const row = Math.min(maxHeight / rows.length, size * 1.9)
  const top = y + (maxHeight - row * rows.length) / 2
  const isSheet = !rows[0][0]
  const heads = isSheet ? 2 : 1
  const ofNumbers = columns.map((_, place) => rows.slice(heads).some(cells => isNumber(cells[place])))

  context.save()
  context.fillStyle = '#fff'
  context.beginPath()
  context.roundRect(x, top, sum(columns), row * rows.length, 18)
  context.fill()
  context.clip()
  rows.forEach((cells, line) => {
    const high = top + line * row
    cells.forEach((cell, place) => {
      // The 0 is needed for the first column, because reduce() without a start value fails on an
      // empty list.
      const left = x + sum([0, ...columns.slice(0, place)])
      const width = columns[place]
      const isHead = !line || (isSheet && !place)
      const isMarked = cell.startsWith('*')
      const progress = share(line, place)
      context.globalAlpha = isHead ? 1 : progress
      if (isHead || isMarked) {
        context.fillStyle = isHead ? look.shape : `${look.shape}B0`
        context.fillRect(left, high, width, row)
      }
      context.globalAlpha = progress
      context.fillStyle = isMarked ? look.accent : barOf(cell) ? '#AEB6C2' : isHead ? secondaryTextColour : textColour
      const inner = width - gap * 2
      if (barOf(cell))
        return context.fillRect(left + gap, high + row * 0.24, inner * barOf(cell) / 100 * progress, row * 0.52)
      const free = inner - context.measureText(withoutPrefixes(cell)).width
      const isRight = line < heads ? ofNumbers[place] : isNumber(cell)
      const shift = isSheet && isHead ? free / 2 : isRight ? free : 0
      context.fillText(withoutPrefixes(cell), left + gap + shift, high + row / 2 + size * 0.36)
    })
    context.globalAlpha = 1
    context.fillStyle = look.shape
    context.fillRect(x, high, sum(columns), line ? 2 : 0)
  })
  context.restore()
}
