import type { Line } from './line'
import type { Piece } from './pieces'
import type { Page } from './tables'
import type { Node, Tagged } from './tagged'
import { resolve } from 'node:path'
import { Refusal } from '../../../refusals'
import { columnsOf } from './columns'
import { joined, rowsOf, textOf } from './pieces'
import { boxesOn, tableRows } from './tables'
import { taggedLines } from './tagged'

/** Some PDFs hold the radicals ⼯ and ⻓ where 工 and 长 were written. */
const radicals = '⺠⺟⻁⻄⻅⻆⻉⻋⻑⻓⻔⻘⻙⻚⻛⻜⻝⻢⻣⻤⻥⻦⻨⻩⻬⻮⻰⻳'
const characters = '民母虎西见角贝车长长门青韦页风飞食马骨鬼鱼鸟麦黄齐齿龙龟'
const readable = (text: string) => text
  .replace(/[\u2E80-\u2FDF]/g, one => characters[radicals.indexOf(one)] ?? one.normalize('NFKC'))
  // A picture among the letters
  .replace(/\p{Cc}/gu, '\uE000')

/** Letters that are set apart to fill more room: "1 3 9 9 8 8" */
const closed = (text: string) => /^\S(?: \S){2,}$|^[\u4E00-\u9FFF] [\u4E00-\u9FFF]$/.test(text) ? text.replace(/ /g, '') : text

/** The texts of a page by the direction in which they are read, each as if it stood upright. */
interface Texts { upright: Piece[], turned: Piece[], tagged: Map<string, Tagged[]> }

async function textsOn(page: Page): Promise<Texts> {
  const texts: Texts = { upright: [], turned: [], tagged: new Map() }
  const tags: string[] = []
  for (const item of (await page.getTextContent({ includeMarkedContent: true })).items) {
    if (!('str' in item)) {
      item.type === 'endMarkedContent' ? tags.pop() : tags.push(item.id ?? tags.at(-1) ?? '')
      continue
    }
    const tag = tags.at(-1) ?? ''
    const [across, up, back, high, x, y] = item.transform as number[]
    texts.tagged.set(tag, [...texts.tagged.get(tag) ?? [], { text: readable(item.str) + (item.hasEOL ? '\n' : ''), x, y }])
    if (!item.str.trim())
      continue
    const isTurned = Math.abs(up) > Math.abs(across)
    const [start, height] = isTurned ? [y * Math.sign(up), -x * Math.sign(up)] : [x, y]
    const size = Math.abs(isTurned ? back : high) || item.height || 10
    texts[isTurned ? 'turned' : 'upright'].push({ text: closed(readable(item.str)), x: start, end: start + item.width, y: height, size, font: item.fontName })
  }
  return texts
}

const pageNumber = /^\D{0,3}\d{1,2}\D{0,3}$|^第?\s*\d+\s*页|^page \d+/i

/** What stands at the same height on each page is read once, above all, and numbers of pages not at all. */
function withoutRepeated(pages: Texts[]): Piece[] {
  if (pages.length < 2)
    return []
  const rows = pages.map(({ upright }) => rowsOf(upright).map(row => ({ row, text: textOf(row).join(' ') })))
  const repeated: Piece[][] = []
  for (const [index, page] of pages.entries()) {
    const [top, bottom] = [rows[index][0], rows[index].at(-1)]
    const edge = rows[index].filter(({ row, text }) => {
      const isNumber = (row === top?.row || row === bottom?.row) && pageNumber.test(text)
      return isNumber || rows.some((other, number) => number !== index && other.some(one => one.text === text && Math.abs(one.row[0].y - row[0].y) < 2))
    })
    page.upright = page.upright.filter(piece => !edge.some(({ row }) => row.includes(piece)))
    if (!index)
      repeated.push(...edge.filter(({ text }) => !pageNumber.test(text)).map(({ row }) => row))
  }
  return repeated.flat()
}

/** The lines of a PDF. */
export async function linesOfPdf(bytes: Buffer): Promise<Line[]> {
  const { getDocumentProxy } = await import('unpdf')
  const document = await getDocumentProxy(new Uint8Array(bytes), {
    // Pictures take long, and tell nothing here.
    maxImageSize: 0,
    // Which letters the codes of a Chinese font mean that the file names and doesn't hold
    cMapUrl: `${resolve('node_modules/pdfjs-dist/cmaps')}/`,
    cMapPacked: true,
  }).catch(() => {
    throw new Refusal('无法打开这个PDF，可能已加密或损坏')
  })
  const pages = await Promise.all(Array.from({ length: Math.min(document.numPages, 20) }, (_, index) => document.getPage(index + 1)))
  const texts = await Promise.all(pages.map(textsOn))
  const trees = await Promise.all(pages.map(async (page, index) => {
    const tree = await page.getStructTree() as Node | null
    return tree && taggedLines(tree, texts[index].tagged)
  }))
  const repeated = trees.some(Boolean) ? [] : withoutRepeated(texts)
  const lines = repeated.length ? joined(repeated, []) : []
  for (const [index, { upright, turned }] of texts.entries()) {
    // A page whose drawings are broken still has its texts.
    const boxes = trees[index] ? [] : await boxesOn(pages[index]).catch(() => [])
    const parts = trees[index] ? [] : tableRows(upright, boxes)
    lines.push(
      ...trees[index] ?? (turned.length ? joined(turned, []) : []),
      ...parts.flatMap(part => 'row' in part ? part.row : columnsOf(part.free).flatMap(column => joined(column, boxes))),
    )
  }
  return lines
}
