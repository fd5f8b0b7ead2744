import type { ITableCellOptions } from 'docx'
import { BorderStyle, HeadingLevel, Paragraph, ShadingType, Table, TableCell, TableRow, TextRun, WidthType } from 'docx'
import { withoutControlCharacters } from '../../resumes/word/units'
import { greyText } from './charts'

export const paper = { width: 11906, height: 16838 }
export const margin = 1300
const width = paper.width - 2 * margin

export const noBorder = { style: BorderStyle.NONE, size: 0, color: 'auto' }
const thinBorder = { style: BorderStyle.SINGLE, size: 4, color: 'DDE1E6' }
const rowBorders = {
  top: thinBorder,
  bottom: thinBorder,
  left: noBorder,
  right: noBorder,
  insideHorizontal: thinBorder,
  insideVertical: noBorder,
}

export const textRun = (words: string, look: { bold?: boolean, color?: string, size?: number } = {}) =>
  new TextRun({ text: withoutControlCharacters(words), ...look })
export const paragraph = (words: string, look = {}) => new Paragraph({ children: [textRun(words, look)] })
export const smallText = { size: 18, color: greyText }
export const heading = (words: string) => new Paragraph({ heading: HeadingLevel.HEADING_1, children: [textRun(words)] })
export const subheading = (words: string, more = '') =>
  new Paragraph({
    heading: HeadingLevel.HEADING_2,
    children: [textRun(words), ...(more ? [textRun(`  ${more}`, { ...smallText, bold: false })] : [])],
  })
export const bulletList = (list: string[]) => list.map(words => new Paragraph({ numbering: { reference: 'dots', level: 0 }, children: [textRun(words)] }))

const cell = (children: Paragraph[], share: number, more: Partial<ITableCellOptions> = {}) => new TableCell({
  width: { size: share, type: WidthType.DXA },
  margins: { top: 80, bottom: 80, left: 80, right: 80 },
  ...more,
  children,
})
const shaded = { shading: { type: ShadingType.CLEAR, color: 'auto', fill: 'F2F4F6' } }

/** A table that repeats its header on each page. */
export function table(head: string[], shares: number[], rows: Paragraph[][][]) {
  const widths = shares.map(share => Math.round(width * share / 100))
  return new Table({
    width: { size: width, type: WidthType.DXA },
    columnWidths: widths,
    borders: rowBorders,
    rows: [
      new TableRow({
        tableHeader: true,
        cantSplit: true,
        children: head.map((words, index) =>
          cell([paragraph(words, { ...smallText, bold: true })], widths[index], shaded)),
      }),
      ...rows.map(cells => new TableRow({
        cantSplit: true,
        children: cells.map((children, index) => cell(children, widths[index])),
      })),
    ],
  })
}
