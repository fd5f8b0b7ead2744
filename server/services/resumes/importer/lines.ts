import type { Line } from './line'
import { isUtf8 } from 'node:buffer'
import { Refusal } from '../../../refusals'
import { periodIn } from './dates'
import { isHeader, isUnasked, ofForm } from './forms'
import { topicOf } from './headings'
import { askedIn, factNamed, fieldNamed } from './labels'
import { line, nested } from './line'
import { linesOfPdf } from './pdf/document'
import { isTwoTitles } from './rows'
import { linesOfWord } from './word'

const isOpen = (cell = '') => /[:：]$/.test(cell)

/** A label in a cell of its own with what it tells: "职位：" and "会计" */
const withValues = (cells: string[]) => cells.flatMap((cell, index) => {
  if (isOpen(cell) || !isOpen(cells[index - 1]))
    return isOpen(cell) && index + 1 < cells.length && !isOpen(cells[index + 1]) ? [] : [cell]
  return [cells[index - 1] + cell]
})

/** Why somebody left, what they earned and who can tell so is for an employer that asks. */
const isForEmployer = (name: string) => isUnasked(name) || ['expectSalary', 'phone'].includes(fieldNamed(name) ?? '')

const withName = (name: string, cell: string) =>
  factNamed(name) === 'when' || askedIn(name).length > 1 ? cell : `${name}：${cell}`

function columnsOf(names: string[], cells: string[]) {
  // "时间 | 培训内容 | 培训机构": where no column is known to name an entry, the first one does.
  const title = names.some(name => factNamed(name) === 'name') ? undefined : names.find(name => !factNamed(name))
  const told = cells.flatMap((cell, index) =>
    isForEmployer(names[index]) ? [] : names[index] === title ? cell : withName(names[index], cell))
  // "开始时间 | 结束时间 | 单位"
  const isPeriod = names.slice(0, 2).every(name => factNamed(name) === 'when')
  return isPeriod ? [told.slice(0, 2).join('-'), ...told.slice(2)] : told
}

/** "2008-2015 麦田公司 店员；2015-2023 永辉超市 店长" */
function atPeriods(one: Line): Line[] {
  const pieces = one.text.split(/[；;] ?(?=(?:19|20)\d{2})/)
  const isSeveral = !one.isPoint && pieces.length > 1 && pieces.every(piece => periodIn(piece)?.period.startTime)
  return isSeveral ? pieces.map(piece => line([piece])) : [one]
}

/** Some lines are only drawn: ---- or ════. Around what is pasted from a website, Word hides 窗体顶端 and 窗体底端. */
const isWritten = ({ text }: Line) => !!text && !/^[-–—=_*~.·|:\u2500-\u257F\s]{2,}$|^窗体[顶底]端$|^(?:Top|Bottom) of Form$/.test(text)

/** What a reader sees. The names of a table's columns go to what stands below them. */
function written(lines: Line[]) {
  let names: string[] = []
  const isName = ({ cells, part }: Line) => !part && cells.length === 1 && !!factNamed(cells[0]) && !isOpen(cells[0])
  const filled = ofForm(lines.filter(isWritten).slice(0, 1000).flatMap(one => isTwoTitles(one.cells)
    ? [line(one.cells.slice(0, 2)), line(one.cells.slice(2))]
    : atPeriods(one)))
  const namesFrom = (index: number) => index >= 0 && filled.slice(index, index + 3).filter(isName).length === 3
  return filled.flatMap((line, index) => {
    // Where each cell has a line of its own, the names of the columns stand one below the other.
    if (namesFrom(index) || namesFrom(index - 1) || namesFrom(index - 2))
      return []
    if (isHeader(line.cells, filled[index + 1]?.cells)
      && line.cells.every(cell => factNamed(cell) || !fieldNamed(cell) || isForEmployer(cell))) {
      names = line.cells
      return []
    }
    if (line.part)
      return [line]
    if (line.cells.length === 1 && topicOf(line.text))
      names = []
    // Nobody fills in all that an employer asks.
    const least = names.findLastIndex(name => !isForEmployer(name)) + 1
    const isInTable = line.cells.length >= least && line.cells.length <= names.length && !line.isPoint
    const cells = isInTable ? columnsOf(names, line.cells) : withValues(line.cells)
    return [{ ...line, cells, text: cells.join(' ') }]
  })
}

/** Some PDFs draw letters without saying which: one sees them, but nobody can copy them. Single ones are icons. */
const isUnreadable = (text: string) => text.replace(/[\p{Cc}\p{Co}\uFFFD]/gu, '').length < text.length * 0.75

/** The lines of a Word document, a PDF or a plain text. */
export async function linesOf(bytes: Buffer, type: string): Promise<Line[]> {
  if (type === '.docx')
    return written(await linesOfWord(bytes))
  if (type === '.pdf') {
    const lines = written(await linesOfPdf(bytes))
    if (!lines.length)
      throw new Refusal('这个文件里没有认出文字，请上传Word、能选中文字的PDF，或更清楚的图片')
    if (isUnreadable(lines.map(({ text }) => text).join('')))
      throw new Refusal('这个PDF里的文字无法识别，请上传Word，或重新导出PDF后再试')
    return lines
  }
  if (type === '.txt')
    return written(ofText(bytes))
  throw new Refusal('暂不支持此格式，请另存为docx、PDF、TXT或图片后再导入')
}

/** What Windows calls Unicode begins with a mark of its own. Older programs write Chinese in another code. */
const codes: Record<string, string> = { fffe: 'utf-16le', feff: 'utf-16be' }
const codeOf = (bytes: Buffer) => codes[bytes.toString('hex', 0, 2)] ?? (isUtf8(bytes) ? 'utf-8' : 'gb18030')

/** Writing assistants hand texts out with the marks of Markdown. */
const unmarked = (text: string) => text
  .replace(/^\s*```\w*\s*$/, '')
  .replace(/^[#>]+ [\p{So}\uFE0F\s]*/u, '')
  .replace(/^(?: {2,}|\t)(?=[-*+] )/, nested)
  // A title is a company's name or a project's, and no address. Elsewhere some names are the address themselves.
  .replace(/\[([^[\]]+)\]\((?:mailto:|tel:|(?=https?:))([^()\s]+)\)/g, (_, name: string, address: string) =>
    /^(?:#|\*\*\[)/.test(text) || (/[@.]|^\+?\d/.test(name) && address.endsWith(name.slice(-4))) ? name : `${name} ${address}`)
  // No 1920*1080 or 长*宽*高.
  .replace(/(\*\*|(?<![\p{L}\p{N}*])\*|`)(?=\S)(.{1,200}?)(?<=\S)\1/gu, '$2')
  .replaceAll('\\_', '_')

function ofText(bytes: Buffer) {
  return new TextDecoder(codeOf(bytes)).decode(bytes).split(/\r?\n/).map((row): Line => ({
    ...line(/^\s*\|.*\|\s*$/.test(row) ? unmarked(row).split('|') : [unmarked(row)]),
    look: /^#+(?= )/.exec(row)?.[0],
  }))
}
