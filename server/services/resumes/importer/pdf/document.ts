import type { Line } from '../line'
import type { Piece } from './pieces'
import type { Page } from './tables'
import type { Node, Tagged } from './tagged'
import { resolve } from 'node:path'
import { Refusal } from '../../../../refusals'
import { usual } from '../clean'
import { topicOf } from '../headings'
import { isPageNumber } from '../line'
import { columnsOf } from './columns'
import { closed } from './letters'
import { endOf, joined } from './paragraphs'
import { rowsOf, textOf } from './pieces'
import { drawnOn, tableRows } from './tables'
import { taggedLines } from './tagged'

/** What is written, with a sign for a picture among the letters. */
const readable = (text: string) => usual(text).replace(/\p{Cc}/gu, '\uE000')

/** The texts of a page by the direction in which they are read, each as if it stood upright. */
interface Texts { upright: Piece[], turned: Piece[], tagged: Map<string, Tagged[]> }

/** Fonts of pictures may call them letters. Each stands before a text, and no word is written in its font. */
function withoutPictures(pieces: Piece[]): Piece[] {
  const isLetter = ({ text }: Piece) => /^[a-z\u00C0-\u024F]$/.test(text)
  const isInWord = (piece: Piece) => !isLetter(piece) || pieces.some(({ end, y, size }) =>
    Math.abs(y - piece.y) < 1 && Math.abs(piece.x - end) < size * 0.3)
  const fonts = new Set(pieces.filter(isInWord).map(({ font }) => font))
  return pieces.map(piece => fonts.has(piece.font) ? piece : { ...piece, text: '\uE000' })
}

async function textsOn(page: Page): Promise<Texts> {
  const texts: Texts = { upright: [], turned: [], tagged: new Map() }
  const tags: string[] = []
  const links = await page.getAnnotations().catch(() => [])
  let size = 0
  for (const item of (await page.getTextContent({ includeMarkedContent: true })).items) {
    if (!('str' in item)) {
      item.type === 'endMarkedContent' ? tags.pop() : tags.push(item.id ?? tags.at(-1) ?? '')
      continue
    }
    // Small capitals stand a little apart, which is no blank.
    if (item.str === ' ' && item.width < size * 0.2)
      continue
    const tag = tags.at(-1) ?? ''
    const [across, up, back, high, x, y] = item.transform as number[]
    // A mail address that is broken, "xi-" above "aowen@example.com", stands whole behind its link.
    const link = links.find(({ url, rect: [left, bottom, right, top] }) => item.str && x > left - 1 && x < right
      && y > bottom - 1 && y < top && url?.startsWith('mailto:') && url.includes(item.str.replace(/-$/, '')))
    const mail = /:([^?]+)/.exec(link?.url ?? '')?.[1]
    if (mail && !item.str.includes('@'))
      continue
    const text = readable(mail ?? item.str)
    if (!texts.tagged.has(tag))
      texts.tagged.set(tag, [])
    texts.tagged.get(tag)!.push({ text: text + (item.hasEOL ? '\n' : ''), x, y })
    const isTurned = Math.abs(up) > Math.abs(across)
    size = Math.abs(isTurned ? back : high) || item.height || 10
    const place = isTurned ? { x: y * Math.sign(up), y: -x * Math.sign(up) } : { x, y }
    const all = texts[isTurned ? 'turned' : 'upright']
    // Some programs write a text twice to make it bold.
    const isAgain = all.some(one => one.text === text && Math.hypot(one.x - place.x, one.y - place.y) < size * 0.1)
    if (text.trim() && !isAgain)
      all.push({ text, ...place, end: place.x + item.width, size, font: item.fontName })
  }
  return { ...texts, upright: withoutPictures(texts.upright) }
}

interface Row { row: Piece[], text: string }

/**
 * Takes the heads and feet that stand at the same height on other pages, too, and the numbers of pages from each. Two
 * projects that are told in the same words may happen to do so, but have more of their page above and below them.
 */
function takeRepeated(pages: Texts[]): Piece[] {
  const rows = pages.map(({ upright }) => rowsOf(upright).map((row): Row => ({ row, text: textOf(row).join(' ') })))
  const numbers = rows.flatMap(own => [own.at(0), own.at(-1)].filter(row => !!row && isPageNumber(row.text)))
  const isRepeated = ({ row: [{ y }], text }: Row, page: number, all: Row[][]) => all.some((others, index) =>
    index !== page && others.some(other => other.text === text && Math.abs(other.row[0].y - y) < 2))
  const edges = rows.map((own, page) => {
    const isOwn = (row: Row) => !numbers.includes(row) && !isRepeated(row, page, rows)
    const [first, last] = [own.findIndex(isOwn), own.findLastIndex(isOwn)]
    return own.filter((row, place) => !numbers.includes(row) && (place < first || place > last))
  })
  return pages.flatMap((page, index) => {
    const repeated = edges[index].filter(row => isRepeated(row, index, edges))
    const taken = new Set([...numbers, ...repeated].flatMap(row => row!.row))
    page.upright = page.upright.filter(piece => !taken.has(piece))
    return index ? [] : repeated.flatMap(({ row }) => row)
  })
}

/** Lines that are read one after the other, and from where to where they reach. */
interface Stream { x: number, end?: number, lines: Line[], isColumn?: boolean }

/** A page without tags, by where its texts stand. */
async function streamsOn(page: Page, { upright, turned }: Texts, begun: number[]): Promise<Stream[]> {
  // A page whose drawings are broken still has its texts.
  const { boxes, written } = await drawnOn(page).catch(() => ({ boxes: [], written: '' }))
  const bar = turned.length ? [{ x: -1, lines: joined(closed(turned, written), []) }] : []
  return [...bar, ...tableRows(closed(upright, written), boxes).flatMap((part): Stream[] => {
    if ('row' in part)
      return [{ x: -1, lines: part.row }]
    const margin = endOf(upright, boxes, page.view[2])
    // A ground as wide as the page is drawn for no column.
    const narrow = boxes.filter(({ left, right }) => right - left < page.view[2] * 0.9)
    return columnsOf(part.free, boxes, begun).map(({ pieces, isColumn }) => ({
      x: Math.min(...pieces.map(({ x }) => x)),
      end: Math.max(...pieces.map(({ end }) => end)),
      lines: joined(pieces, boxes, isColumn ? Math.min(endOf(pieces, narrow), margin) : margin),
      isColumn,
    }))
  })]
}

/** The lines of a PDF. */
export async function linesOfPdf(bytes: Buffer): Promise<Line[]> {
  const { getDocumentProxy } = await import('unpdf')
  const document = await getDocumentProxy(new Uint8Array(bytes), {
    // Pictures take long, and tell nothing here.
    maxImageSize: 0,
    // What the codes of a Chinese font mean that the file names and doesn't hold
    cMapUrl: `${resolve('node_modules/pdfjs-dist/cmaps')}/`,
    cMapPacked: true,
  }).catch(() => {
    throw new Refusal('无法打开这个PDF，可能已加密或损坏')
  })
  const numbers = Array.from({ length: Math.min(document.numPages, 20) }, (_, index) => index + 1)
  const pages = await Promise.all(numbers.map(number => document.getPage(number)))
  const texts = await Promise.all(pages.map(textsOn))
  const tagged = await Promise.all(pages.map(async (page, index) => {
    const tree = await page.getStructTree() as Node | null
    return tree ? taggedLines(tree, texts[index].tagged) : undefined
  }))
  /** What stands above the titles of a column tells of the person, on whichever side. */
  const personFirst = (streams: Stream[]) => {
    const heads = streams.filter(({ isColumn }) => isColumn).flatMap(({ lines }) =>
      lines.splice(0, Math.max(lines.findIndex(({ text }) => topicOf(text)), 0)))
    return streams.toSpliced(streams.findIndex(({ isColumn }) => isColumn), 0, { x: -1, lines: heads })
  }
  const repeated = tagged.some(Boolean) ? [] : takeRepeated(texts)
  const read: Stream[] = repeated.length ? [{ x: -1, lines: joined(closed(repeated), []) }] : []
  for (const [index, page] of pages.entries()) {
    // What stands below columns ends them.
    const begun = read.at(-1)?.isColumn ? read.filter(({ isColumn }) => isColumn) : []
    const lines = tagged[index]
    const streams = lines ? [{ x: -1, lines }] : await streamsOn(page, texts[index], begun.map(({ x }) => x))
    for (const stream of index ? streams : personFirst(streams)) {
      // A column goes on at its place on the next page.
      const column = begun.find(({ x, end = 0 }) =>
        Math.abs(x - stream.x) < 10 || (stream.x > x && stream.end! < end + 10))
      if (column)
        column.lines.push(...stream.lines)
      else
        read.push(stream)
    }
  }
  return read.flatMap(({ lines }) => lines)
}
