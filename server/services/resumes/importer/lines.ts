import type { Line } from './line'
import { Refusal } from '../../../refusals'
import { factNamed } from './labels'
import { line } from './line'
import { isMarkdown, ofMarkdown } from './markdown'
import { linesOfPdf } from './pdf'
import { linesOfWord } from './word'

/** A label in a cell of its own with what it tells: "职位：" and "会计" */
function withValues(cells: string[]) {
  const isAlone = (cell = '') => /[:：]$/.test(cell)
  return cells.flatMap((cell, index) => isAlone(cells[index - 1]) && !isAlone(cell) ? [] : isAlone(cell) && !isAlone(cells[index + 1]) ? [cell + (cells[index + 1] ?? '')] : [cell])
}

/** What a reader sees. The names of a table's columns go to what stands below them. */
function written(lines: Line[]) {
  let names: string[] = []
  return lines.filter(({ text }) => text).slice(0, 1000).flatMap((one) => {
    if (one.cells.length > 1 && one.cells.every(cell => factNamed(cell))) {
      names = one.cells
      return []
    }
    if (one.part)
      return [one]
    if (one.cells.length !== names.length || one.isPoint) {
      const cells = withValues(one.cells)
      return [{ ...one, cells, text: cells.join(' ') }]
    }
    const cells = one.cells.map((cell, index) => factNamed(names[index]) === 'when' ? cell : `${names[index]}：${cell}`)
    return [{ ...one, cells, text: cells.join(' ') }]
  })
}

/** The lines of a Word document, a PDF or a plain text. */
export async function linesOf(bytes: Buffer, type: string): Promise<Line[]> {
  if (type === '.docx')
    return written(await linesOfWord(bytes))
  if (type === '.pdf') {
    const lines = written(await linesOfPdf(bytes))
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
