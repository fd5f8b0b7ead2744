import type { Line } from './line'
import { Refusal } from '../../../../refusals'
import { periodIn } from '../words/dates'
import { arrangeForm } from './forms'
import { toLine } from './line'
import { linesOfPdf } from './pdf/pages'
import { labelColumns } from './tableColumns'
import { isTwoTitles } from './tableRows'
import { linesOfText } from './text'
import { linesOfWord } from './word'

/** Splits a line with several periods: "2008-2015 麦田公司 店员；2015-2023 永辉超市 店长". */
function splitAtPeriods(one: Line): Line[] {
  const pieces = one.text.split(/[；;] ?(?=(?:19|20)\d{2})/)
  const isSeveral = !one.isPoint && pieces.length > 1 && pieces.every(piece => periodIn(piece)?.period.startTime)
  return isSeveral ? pieces.map(piece => toLine([piece])) : [one]
}

/** Whether a line has text. Lines such as ---- and ════ don't, and Word adds 窗体顶端 and 窗体底端 to text from websites. */
const hasText = ({ text }: Line) => !!text && !/^[-–—=_*~.·|:\u2500-\u257F\s]{2,}$|^窗体[顶底]端$|^(?:Top|Bottom) of Form$/.test(text)

/** Splits a line with two titles or several periods. */
const splitLine = (line: Line) => isTwoTitles(line.cells)
  ? [toLine(line.cells.slice(0, 2)), toLine(line.cells.slice(2))]
  : splitAtPeriods(line)

/** Makes lines understandable without the table or form that they come from, by putting each label beside its value. */
const readable = (lines: Line[]) =>
  labelColumns(arrangeForm(lines.filter(hasText).slice(0, 1000).flatMap(splitLine)))

/**
 * Some PDFs don't say which characters they show, so that their text can't be read. If only a few characters are
 * unreadable, they are icons.
 */
const isUnreadable = (text: string) => text.replace(/[\p{Cc}\p{Co}\uFFFD]/gu, '').length < text.length * 0.75

/** Reads the lines of a Word document, a PDF or a plain text. `type` is the ending of the file's name, such as .pdf. */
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
