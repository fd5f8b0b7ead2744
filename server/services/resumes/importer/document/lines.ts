import type { Line } from './line'
import { isUtf8 } from 'node:buffer'
import { Refusal } from '../../../../refusals'
import { periodIn } from '../words/dates'
import { topicOf } from '../words/headings'
import { entryFieldFor, personFieldFor, splitLabel } from '../words/labels'
import { arrangeForm, isHeader, isIrrelevant } from './forms'
import { nested, toLine } from './line'
import { linesOfPdf } from './pdf/pages'
import { isTwoTitles } from './tableRows'
import { linesOfWord } from './word'

const hasColon = (cell = '') => /[:：]$/.test(cell)

/** Joins labels with the value in the next cell: "职位：" and "会计". */
const joinValues = (cells: string[]) => cells.flatMap((cell, index) => {
  if (hasColon(cell) || !hasColon(cells[index - 1]))
    return hasColon(cell) && index + 1 < cells.length && !hasColon(cells[index + 1]) ? [] : [cell]
  return [cells[index - 1] + cell]
})

/** Whether a column only concerns employers: reasons for leaving, salaries, references. */
const isForEmployer = (name: string) => isIrrelevant(name) || ['expectSalary', 'phone'].includes(personFieldFor(name) ?? '')

const withLabel = (name: string, cell: string) =>
  entryFieldFor(name) === 'when' || splitLabel(name).length > 1 ? cell : `${name}：${cell}`

function columnsOf(names: string[], cells: string[]) {
  // If no column is known to hold the entry's name, it is in the first unknown one: "时间 | 培训内容 | 培训机构".
  const title = names.some(name => entryFieldFor(name) === 'name') ? undefined : names.find(name => !entryFieldFor(name))
  const values = cells.flatMap((cell, index) =>
    isForEmployer(names[index]) ? [] : names[index] === title ? cell : withLabel(names[index], cell))
  // Two columns make up the period: "开始时间 | 结束时间 | 单位".
  const isPeriod = names.slice(0, 2).every(name => entryFieldFor(name) === 'when')
  return isPeriod ? [values.slice(0, 2).join('-'), ...values.slice(2)] : values
}

/** Splits a line with several periods: "2008-2015 麦田公司 店员；2015-2023 永辉超市 店长". */
function splitAtPeriods(one: Line): Line[] {
  const pieces = one.text.split(/[；;] ?(?=(?:19|20)\d{2})/)
  const isSeveral = !one.isPoint && pieces.length > 1 && pieces.every(piece => periodIn(piece)?.period.startTime)
  return isSeveral ? pieces.map(piece => toLine([piece])) : [one]
}

/** Whether a line has text. Some are drawn (----, ════), and Word hides 窗体顶端 and 窗体底端 in text from websites. */
const hasText = ({ text }: Line) => !!text && !/^[-–—=_*~.·|:\u2500-\u257F\s]{2,}$|^窗体[顶底]端$|^(?:Top|Bottom) of Form$/.test(text)

/** The lines as a reader understands them. The names of a table's columns become labels in its rows. */
function readable(lines: Line[]) {
  let names: string[] = []
  const isName = ({ cells, markedAs }: Line) =>
    !markedAs && cells.length === 1 && !!entryFieldFor(cells[0]) && !hasColon(cells[0])
  const filled = arrangeForm(lines.filter(hasText).slice(0, 1000).flatMap(one => isTwoTitles(one.cells)
    ? [toLine(one.cells.slice(0, 2)), toLine(one.cells.slice(2))]
    : splitAtPeriods(one)))
  const namesFrom = (index: number) => index >= 0 && filled.slice(index, index + 3).filter(isName).length === 3
  return filled.flatMap((line, index) => {
    // Where each cell has its own line, the column names follow one another.
    if (namesFrom(index) || namesFrom(index - 1) || namesFrom(index - 2))
      return []
    if (isHeader(line.cells, filled[index + 1]?.cells)
      && line.cells.every(cell => entryFieldFor(cell) || !personFieldFor(cell) || isForEmployer(cell))) {
      names = line.cells
      return []
    }
    if (line.markedAs)
      return [line]
    if (line.cells.length === 1 && topicOf(line.text))
      names = []
    // Columns that only concern employers may be empty.
    const minLength = names.findLastIndex(name => !isForEmployer(name)) + 1
    const isInTable = line.cells.length >= minLength && line.cells.length <= names.length && !line.isPoint
    const cells = isInTable ? columnsOf(names, line.cells) : joinValues(line.cells)
    return [{ ...line, cells, text: cells.join(' ') }]
  })
}

/** Some PDFs don't say which characters they show, so that their text can't be copied. Single ones are icons. */
const isUnreadable = (text: string) => text.replace(/[\p{Cc}\p{Co}\uFFFD]/gu, '').length < text.length * 0.75

/** The lines of a Word document, a PDF or a plain text. */
export async function readLines(bytes: Buffer, type: string): Promise<Line[]> {
  if (type === '.docx')
    return readable(await linesOfWord(bytes))
  if (type === '.pdf') {
    const lines = readable(await linesOfPdf(bytes))
    if (!lines.length)
      throw new Refusal('这个文件里没有认出文字，请上传Word、能选中文字的PDF，或更清楚的图片')
    if (isUnreadable(lines.map(({ text }) => text).join('')))
      throw new Refusal('这个PDF里的文字无法识别，请上传Word，或重新导出PDF后再试')
    return lines
  }
  if (type === '.txt')
    return readable(linesOfText(bytes))
  throw new Refusal('暂不支持此格式，请另存为docx、PDF、TXT或图片后再导入')
}

/** UTF-16 begins with a byte order mark. Older Chinese programs use GB18030. */
const byteOrderMarks: Record<string, string> = { fffe: 'utf-16le', feff: 'utf-16be' }
const encodingOf = (bytes: Buffer) => byteOrderMarks[bytes.toString('hex', 0, 2)] ?? (isUtf8(bytes) ? 'utf-8' : 'gb18030')

/** Removes Markdown, which writing assistants put into their texts. */
const withoutMarkdown = (text: string) => text
  .replace(/^\s*```\w*\s*$/, '')
  .replace(/^[#>]+ [\p{So}\uFE0F\s]*/u, '')
  .replace(/^(?: {2,}|\t)(?=[-*+] )/, nested)
  // A link becomes its text and its address. In titles, or if the text is the address already, the text is enough.
  .replace(/\[([^[\]]+)\]\((?:mailto:|tel:|(?=https?:))([^()\s]+)\)/g, (_, name: string, address: string) =>
    /^(?:#|\*\*\[)/.test(text) || (/[@.]|^\+?\d/.test(name) && address.endsWith(name.slice(-4))) ? name : `${name} ${address}`)
  // The asterisks in 1920*1080 and 长*宽*高 stay.
  .replace(/(\*\*|(?<![\p{L}\p{N}*])\*|`)(?=\S)(.{1,200}?)(?<=\S)\1/gu, '$2')
  .replaceAll('\\_', '_')

function linesOfText(bytes: Buffer) {
  return new TextDecoder(encodingOf(bytes)).decode(bytes).split(/\r?\n/).map((row): Line => ({
    ...toLine(/^\s*\|.*\|\s*$/.test(row) ? withoutMarkdown(row).split('|') : [withoutMarkdown(row)]),
    format: /^#+(?= )/.exec(row)?.[0],
  }))
}
