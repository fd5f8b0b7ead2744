import type { Line } from '../line'
import type { Page } from './drawings'
import type { Piece } from './pieces'
import type { Node, PlacedText } from './tagged'
import { resolve } from 'node:path'
import { Refusal } from '../../../../../refusals'
import { topicOf } from '../../words/headings'
import { normalized } from '../clean'
import { isPageNumber } from '../line'
import { columnsOf } from './columns'
import { drawnOn } from './drawings'
import { joinLetters } from './letters'
import { joinLines, rightEdge } from './paragraphs'
import { rowsOf, textsOf } from './pieces'
import { splitTables } from './tables'
import { taggedLines } from './tagged'

/** Normalizes a text. Control characters become a character that stands for an icon. */
const readable = (text: string) => normalized(text).replace(/\p{Cc}/gu, '\uE000')

/** The texts of a page by their direction. Rotated ones have the coordinates that they would have upright. */
interface Texts { upright: Piece[], rotated: Piece[], tagged: Map<string, PlacedText[]> }

/**
 * Marks icons. Some fonts encode icons as letters. Unlike the letters of a word, such icons never stand next to each
 * other.
 */
function markIcons(pieces: Piece[]): Piece[] {
  const isLetter = ({ text }: Piece) => /^[a-z\u00C0-\u024F]$/.test(text)
  const isInWord = (piece: Piece) => !isLetter(piece) || pieces.some(({ end, y, size }) =>
    Math.abs(y - piece.y) < 1 && Math.abs(piece.x - end) < size * 0.3)
  const fonts = new Set(pieces.filter(isInWord).map(({ font }) => font))
  return pieces.map(piece => fonts.has(piece.font) ? piece : { ...piece, text: '\uE000' })
}

async function textsOn(page: Page): Promise<Texts> {
  const texts: Texts = { upright: [], rotated: [], tagged: new Map() }
  const tags: string[] = []
  const links = await page.getAnnotations().catch(() => [])
  let size = 0
  for (const item of (await page.getTextContent({ includeMarkedContent: true })).items) {
    if (!('str' in item)) {
      item.type === 'endMarkedContent' ? tags.pop() : tags.push(item.id ?? tags.at(-1) ?? '')
      continue
    }
    // Small capitals have a little space between them, which doesn't separate words.
    if (item.str === ' ' && item.width < size * 0.2)
      continue
    const tag = tags.at(-1) ?? ''
    const [across, up, back, high, x, y] = item.transform as number[]
    // An email address that is broken over two lines, as "xi-" and "aowen@example.com", is complete in the link behind
    // it.
    const link = links.find(({ url, rect: [left, bottom, right, top] }) => item.str && x > left - 1 && x < right
      && y > bottom - 1 && y < top && url?.startsWith('mailto:') && url.includes(item.str.replace(/-$/, '')))
    const mail = /:([^?]+)/.exec(link?.url ?? '')?.[1]
    if (mail && !item.str.includes('@'))
      continue
    const text = readable(mail ?? item.str)
    if (!texts.tagged.has(tag))
      texts.tagged.set(tag, [])
    texts.tagged.get(tag)!.push({ text: text + (item.hasEOL ? '\n' : ''), x, y })
    const isRotated = Math.abs(up) > Math.abs(across)
    size = Math.abs(isRotated ? back : high) || item.height || 10
    const place = isRotated ? { x: y * Math.sign(up), y: -x * Math.sign(up) } : { x, y }
    const all = texts[isRotated ? 'rotated' : 'upright']
    // Some programs write a text twice to make it bold.
    const isDuplicate = all.some(one => one.text === text && Math.hypot(one.x - place.x, one.y - place.y) < size * 0.1)
    if (text.trim() && !isDuplicate)
      all.push({ text, ...place, end: place.x + item.width, size, font: item.fontName })
  }
  return { ...texts, upright: markIcons(texts.upright) }
}

interface Row { row: Piece[], text: string }

/**
 * Removes page numbers, and the headers and footers that several pages share. Returns these headers and footers once.
 * Only rows at the edge of a page count: the same text at the same height within two pages may belong to two projects.
 */
function removeRepeated(pages: Texts[]): Piece[] {
  const rows = pages.map(({ upright }) => rowsOf(upright).map((row): Row => ({ row, text: textsOf(row).join(' ') })))
  const numbers = rows.flatMap(list => [list.at(0), list.at(-1)].filter(row => !!row && isPageNumber(row.text)))
  const isRepeated = ({ row: [{ y }], text }: Row, page: number, all: Row[][]) => all.some((others, index) =>
    index !== page && others.some(other => other.text === text && Math.abs(other.row[0].y - y) < 2))
  const edges = rows.map((pageRows, page) => {
    const isOwn = (row: Row) => !numbers.includes(row) && !isRepeated(row, page, rows)
    const [first, last] = [pageRows.findIndex(isOwn), pageRows.findLastIndex(isOwn)]
    return pageRows.filter((row, place) => !numbers.includes(row) && (place < first || place > last))
  })
  return pages.flatMap((page, index) => {
    const repeated = edges[index].filter(row => isRepeated(row, index, edges))
    const taken = new Set([...numbers, ...repeated].flatMap(row => row!.row))
    page.upright = page.upright.filter(piece => !taken.has(piece))
    return index ? [] : repeated.flatMap(({ row }) => row)
  })
}

/** Lines that are read one after the other, such as a column, and the horizontal range that they cover. */
interface Stream { x: number, end?: number, lines: Line[], isColumn?: boolean }

/** Reads a page without tags by the positions of its texts. */
async function streamsOn(page: Page, { upright, rotated }: Texts, previousColumns: number[]): Promise<Stream[]> {
  // If the drawings of a page are broken, its texts can still be read.
  const { boxes, written } = await drawnOn(page).catch(() => ({ boxes: [], written: '' }))
  const bar = rotated.length ? [{ x: -1, lines: joinLines(joinLetters(rotated, written), []) }] : []
  return [...bar, ...splitTables(joinLetters(upright, written), boxes).flatMap((part): Stream[] => {
    if ('row' in part)
      return [{ x: -1, lines: part.row }]
    const margin = rightEdge(upright, boxes, page.view[2])
    // A background as wide as the page doesn't mark a column.
    const narrow = boxes.filter(({ left, right }) => right - left < page.view[2] * 0.9)
    return columnsOf(part.free, boxes, previousColumns).map(({ pieces, isColumn }) => ({
      x: Math.min(...pieces.map(({ x }) => x)),
      end: Math.max(...pieces.map(({ end }) => end)),
      lines: joinLines(pieces, boxes, isColumn ? Math.min(rightEdge(pieces, narrow), margin) : margin),
      isColumn,
    }))
  })]
}

/** Moves the lines above the first title of each column to the front, as they are about the person. */
function personFirst(streams: Stream[]) {
  const heads = streams.filter(({ isColumn }) => isColumn).flatMap(({ lines }) =>
    lines.splice(0, Math.max(lines.findIndex(({ text }) => topicOf(text)), 0)))
  return streams.toSpliced(streams.findIndex(({ isColumn }) => isColumn), 0, { x: -1, lines: heads })
}

async function openPdf(bytes: Buffer) {
  const { getDocumentProxy } = await import('unpdf')
  return getDocumentProxy(new Uint8Array(bytes), {
    // Images take long to decode, and aren't needed.
    maxImageSize: 0,
    // Character maps for Chinese fonts that aren't embedded in the file.
    cMapUrl: `${resolve('node_modules/pdfjs-dist/cmaps')}/`,
    cMapPacked: true,
  }).catch(() => {
    throw new Refusal('无法打开这个PDF，可能已加密或损坏')
  })
}

/** The lines of a PDF, in the order in which people read them: one column after the other, across all pages. */
export async function linesOfPdf(bytes: Buffer): Promise<Line[]> {
  const document = await openPdf(bytes)
  const numbers = Array.from({ length: Math.min(document.numPages, 20) }, (_, index) => index + 1)
  const pages = await Promise.all(numbers.map(number => document.getPage(number)))
  const texts = await Promise.all(pages.map(textsOn))
  const tagged = await Promise.all(pages.map(async (page, index) => {
    const tree = await page.getStructTree() as Node | null
    return tree ? taggedLines(tree, texts[index].tagged) : undefined
  }))
  const repeated = tagged.some(Boolean) ? [] : removeRepeated(texts)
  const read: Stream[] = repeated.length ? [{ x: -1, lines: joinLines(joinLetters(repeated), []) }] : []
  for (const [index, page] of pages.entries()) {
    // Columns with text below them don't continue on the next page.
    const previousColumns = read.at(-1)?.isColumn ? read.filter(({ isColumn }) => isColumn) : []
    const lines = tagged[index]
    const streams = lines ? [{ x: -1, lines }] : await streamsOn(page, texts[index], previousColumns.map(({ x }) => x))
    for (const stream of index ? streams : personFirst(streams)) {
      // A column continues at the same position on the next page.
      const column = previousColumns.find(({ x, end = 0 }) =>
        Math.abs(x - stream.x) < 10 || (stream.x > x && stream.end! < end + 10))
      if (column)
        column.lines.push(...stream.lines)
      else
        read.push(stream)
    }
  }
  return read.flatMap(({ lines }) => lines)
}
