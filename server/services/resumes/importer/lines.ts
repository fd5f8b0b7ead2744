import type { Line } from './line'
import type { Piece } from './tables'
import type { Node, Tagged } from './tagged'
import { escapeHtml } from '@domain/richText'
import { Refusal } from '../../../refusals'
import { markBoxes, placeBoxes } from './boxes'
import { topicOf } from './headings'
import { line, nested } from './line'
import { isMarkdown, ofMarkdown } from './markdown'
import { besideTitles, boxesOn } from './tables'
import { taggedLines } from './tagged'

const columnNames = /^(?:起止|起讫|工作|学习|就读|毕业|获奖)?(?:时间|年月|日期|单位|公司|职务|职位|岗位|部门|学校|院校|专业|学历|内容|名称|证明人)$/

/** What a reader sees. The names of a table's columns aren't among it. */
const written = (lines: Line[]) => lines
  .filter(({ text, cells }) => text && !(cells.length > 1 && cells.every(cell => columnNames.test(cell))))
  .slice(0, 1000)

/** The lines of a Word document, a PDF or a plain text. */
export async function linesOf(bytes: Buffer, type: string): Promise<Line[]> {
  if (type === '.docx')
    return written(placeBoxes(await ofWord(await markBoxes(bytes))))
  if (type === '.pdf') {
    const lines = written(await ofPdf(bytes))
    if (!lines.length)
      throw new Refusal('这个PDF是扫描件或图片，里面没有文字，请上传Word或能选中文字的PDF')
    return lines
  }
  if (type === '.txt')
    return written(ofText(bytes))
  throw new Refusal('暂不支持此格式，请另存为docx、PDF或TXT后再导入')
}

function ofText(bytes: Buffer) {
  const utf8 = new TextDecoder().decode(bytes)
  // Older Windows programs write Chinese in another code.
  const text = utf8.includes('\uFFFD') ? new TextDecoder('gb18030').decode(bytes) : utf8
  return isMarkdown(text) ? ofMarkdown(text) : text.split(/\r?\n/).map(one => line([one]))
}

async function ofWord(bytes: Buffer) {
  const { default: mammoth } = await import('mammoth')
  const { value } = await mammoth.convertToHtml({ buffer: bytes }, {
    convertImage: mammoth.images.imgElement(async () => ({ src: '' })),
    styleMap: ['p[style-name=\'Title\'] => p.name:fresh', 'p[style-name=\'Subtitle\'] => p.job:fresh'],
  })
  const document = withDepth(value)
  if (/<p class="name">.*<h1>.*<h2>/s.test(document) && !document.includes('<table>'))
    return styled(document)
  // Tables from the inside out, until none is left.
  let html = document
  for (let before = ''; before !== html;) {
    before = html
    html = html.replace(/<table>((?:(?!<table>).)*?)<\/table>/gs, (_, rows: string) => rows.split('</tr>').map(rowOf).join(''))
  }
  return paragraphs(html).map(text => line([text]))
}

/** Says of each point how deep it stands in lists. */
function withDepth(html: string) {
  let depth = 0
  return html.replace(/<(\/?)(?:ul|ol)>|<li>/g, (tag, closing) => {
    if (tag === '<li>')
      return tag + nested.repeat(depth - 1)
    depth += closing ? -1 : 1
    return tag
  })
}

const plain = (html: string) => html.replace(/<[^<>]+>/g, '').replace(/&lt;/g, '<').replace(/&gt;/g, '>').replace(/&quot;/g, '"').replace(/&amp;/g, '&')

const parts: Record<string, Line['part']> = { 'h1': 'section', 'h2': 'entry', 'p class="name"': 'name', 'p class="job"': 'job' }

/** A document whose styles tell what its lines are, such as our own. Blanks as wide as a letter set facts apart. */
function styled(html: string): Line[] {
  const lines: Line[] = []
  for (const [, tag, written] of html.matchAll(/<(p|li|h1|h2|p class="(?:name|job)")>(.*?)(?=<\/?(?:p|li|h1|h2|ul|ol)\b|$)/gs)) {
    // A heading in one run has a dash between its parts.
    const text = plain(written.replace(/<\/strong>-<strong>/g, '\t'))
    const before = lines.at(-1)?.part
    const part = parts[tag] ?? (text.includes('\t') && (before === 'entry' || before === 'title') ? 'title' : undefined)
    const cells = tag === 'li' ? [text.replace(/^\u2001*/, '$&• ')] : part ? text.split(/[\t\u2002]/) : text.split(/\t| {2}\| {2}/)
    const next = line(cells)
    if (next.text)
      lines.push(part ? { ...next, isPoint: false, part } : next)
  }
  return lines
}

/** Paragraphs as plain texts, points with their mark. */
function paragraphs(html: string) {
  return html
    .replace(/<li>(\u2001*)/g, '<p>$1• ')
    .replace(/<br ?\/?>/g, '</p>')
    .split(/<\/(?:p|li|h\d)>/)
    .map(plain)
}

/**
 * A row as lines: its cells side by side, or one below the other where the table only arranges the page. A section may
 * stand beside its title, which is often written downwards.
 */
function rowOf(html: string): string {
  const cells = html.split('</td>').map(cell => paragraphs(cell).filter(text => text.trim()))
  const filled = cells.filter(cell => cell.length)
  const title = filled[0]?.join('').replace(/\s/g, '') ?? ''
  if (filled.length > 1 && title.length <= 8 && title !== '学历' && ![undefined, 'basic'].includes(topicOf(title)))
    return `<p>${title}</p>${rowOf(html.slice(html.indexOf('</td>') + 5))}`
  const isLayout = cells.filter(cell => cell.length > 1).length > 1
  const first = isLayout ? [] : [cells.map(cell => cell[0] ?? '').join('\t')]
  return [...first, ...cells.flatMap(cell => cell.slice(isLayout ? 0 : 1))].map(text => `<p>${escapeHtml(text)}</p>`).join('')
}

const sectionTitle = (text: string) => ![undefined, 'basic'].includes(topicOf(text))
const isBeside = (text: string) => !/学历|程度/.test(text) && sectionTitle(text)

/** Some PDFs hold the radicals ⼯ and ⻓ where 工 and 长 were written. */
const radicals = '⺠⺟⻁⻄⻅⻆⻉⻋⻑⻓⻔⻘⻙⻚⻛⻜⻝⻢⻣⻤⻥⻦⻨⻩⻬⻮⻰⻳'
const characters = '民母虎西见角贝车长长门青韦页风飞食马骨鬼鱼鸟麦黄齐齿龙龟'
const readable = (text: string) => text.replace(/[\u2E80-\u2FDF]/g, one => characters[radicals.indexOf(one)] ?? one.normalize('NFKC'))

async function ofPdf(bytes: Buffer) {
  const { getDocumentProxy } = await import('unpdf')
  // Pictures take long, and tell nothing here.
  const document = await getDocumentProxy(new Uint8Array(bytes), { maxImageSize: 0 }).catch(() => {
    throw new Refusal('无法打开这个PDF，可能已加密或损坏')
  })
  const lines: Line[] = []
  for (let number = 1; number <= Math.min(document.numPages, 20); number++) {
    const page = await document.getPage(number)
    const texts = new Map<string, Tagged[]>()
    const tags: string[] = []
    const pieces: Piece[] = []
    for (const item of (await page.getTextContent({ includeMarkedContent: true })).items) {
      if (!('str' in item)) {
        item.type === 'endMarkedContent' ? tags.pop() : tags.push(item.id ?? tags.at(-1) ?? '')
        continue
      }
      const tag = tags.at(-1) ?? ''
      texts.set(tag, [...texts.get(tag) ?? [], { text: readable(item.str) + (item.hasEOL ? '\n' : ''), x: item.transform[4], y: item.transform[5] }])
      if (item.str.trim()) {
        pieces.push({
          text: readable(item.str),
          x: item.transform[4],
          end: item.transform[4] + item.width,
          y: item.transform[5],
          size: Math.abs(item.transform[3]) || item.height || 10,
        })
      }
    }
    const tree = await page.getStructTree() as Node | null
    const tagged = tree && taggedLines(tree, texts)
    // A page whose drawings are broken still has its texts.
    const parts = tagged ? [] : besideTitles(pieces, await boxesOn(page).catch(() => []), isBeside)
    lines.push(
      ...(tagged
        ?? parts.flatMap(({ pieces, right }) =>
          right ? joined(pieces, right) : columnsOf(pieces).flatMap(column => joined(column)),
        )),
    )
  }
  return lines
}

/**
 * A page with a column at its side is read column by column: each has headings or contacts of its own, and lines at
 * heights of its own.
 */
function columnsOf(pieces: Piece[]): Piece[][] {
  const right = Math.max(0, ...pieces.map(({ end }) => end))
  const isColumn = (side: Piece[], _: number, [one, other]: Piece[][]) => {
    const rows = rowsOf(side).map(row => ({ y: row[0].y, text: textOf(row).join('') }))
    const beside = rows.filter(({ y }) => (side === one ? other : one).some(piece => Math.abs(piece.y - y) < 2))
    return beside.length < rows.length * 0.7 && rows.some(({ text }) => topicOf(text) || /@|1[3-9]\d{9}/.test(text))
  }
  for (let x = right * 0.2; x < right * 0.8; x += 5) {
    const sides = [pieces.filter(({ end }) => end <= x), pieces.filter(piece => piece.x >= x)]
    if (sides[0].length + sides[1].length === pieces.length && sides.every(isColumn)) {
      // Who it is about comes first, on whichever side.
      const isPerson = (side: Piece[]) => Number(!rowsOf(side).some(row => sectionTitle(textOf(row).join(''))))
      return sides.sort((one, other) => isPerson(other) - isPerson(one))
    }
  }
  return [pieces]
}

/** Pieces on one height, from left to right, from the top to the bottom. */
function rowsOf(pieces: Piece[]): Piece[][] {
  const rows: Piece[][] = []
  for (const piece of [...pieces].sort((a, b) => b.y - a.y)) {
    const row = rows.at(-1)
    if (row && Math.abs(row[0].y - piece.y) < Math.min(row[0].size, piece.size) * 0.5)
      row.push(piece)
    else
      rows.push([piece])
  }
  return rows.map(row => row.sort((a, b) => a.x - b.x))
}

/** The texts that stand apart in a row. */
function textOf(row: Piece[]): string[] {
  const cells: string[] = []
  row.forEach((piece, index) => {
    const gap = index ? piece.x - row[index - 1].end : Infinity
    if (gap > piece.size * 1.6)
      cells.push(piece.text)
    else
      cells[cells.length - 1] += (gap > piece.size * 0.15 ? ' ' : '') + piece.text
  })
  return cells
}

/** Lines that end only because the page does are put together again. */
function joined(pieces: Piece[], right = Math.max(...pieces.map(({ end }) => end))): Line[] {
  const rows = rowsOf(pieces)
  const left = Math.min(...pieces.map(({ x }) => x))
  const lines: Line[] = []
  rows.forEach((row, index) => {
    const cells = textOf(row)
    // A period in a narrow column goes on below: "2022.09-" and "2026.06".
    const last = lines.at(-1)
    const begun = /^((?:19|20)\d{2}\S*[-–—~至])(?: (\S.*))?$/.exec(last?.cells[0] ?? '')
    const ended = begun && /^((?:(?:19|20)\d{2}|至今|现在|今)\S*)(?: (\S.*))?$/.exec(cells[0].replace(/\s+/g, ' ').trim())
    if (last && ended) {
      Object.assign(last, line([begun[1] + ended[1], begun[2] ?? '', ...last.cells.slice(1)]))
      cells[0] = ended[2] ?? ''
    }
    const next = line(cells)
    const before = index > 0 ? rows[index - 1] : []
    const wasFull
      = before.length > 0
        && before.at(-1)!.end > right - before[0].size * 2.5
        && right - before[0].x > before[0].size * 16
    if (last && wasFull && last.cells.length === 1 && next.cells.length === 1 && !next.isPoint && !/^(?:19|20)\d{2}/.test(next.text) && !topicOf(next.text) && row[0].size === before[0].size) {
      const glue = /[\u4E00-\u9FFF，。；、：）]$/.test(last.text) || /^[\u4E00-\u9FFF，。；、]/.test(next.text) ? '' : ' '
      last.text = last.cells[0] = last.text + glue + next.text
    }
    else {
      // The marks of a list are often drawn instead of written.
      lines.push({
        ...next,
        isPoint:
          next.isPoint || (next.cells.length === 1 && row[0].x > left + row[0].size * 1.2 && !topicOf(next.text)),
      })
    }
  })
  return lines
}
