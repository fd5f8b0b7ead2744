import type { ReportCover } from '@domain/career/reportCovers'
import type { CareerPlan } from '@domain/records'
import { coverTitle } from '@domain/career/reportCovers'
import { degreeOptions } from '@domain/career/subjects'
import { HeightRule, LineRuleType, Paragraph, ShadingType, Table, TableCell, TableRow, VerticalAlign, WidthType } from 'docx'
import { darkText, greyText } from './charts'
import { noBorder, paper, textRun } from './wordParts'

const borderless = {
  top: noBorder,
  bottom: noBorder,
  left: noBorder,
  right: noBorder,
  insideHorizontal: noBorder,
  insideVertical: noBorder,
}

// Leaves room for the empty paragraph that Word needs after a table.
const height = paper.height - 24
const topHeight = Math.round(height * 0.3)
const stripeHeight = 120
const band = Math.round(paper.width * 0.16)
const frame = 420

const cell = (size: number, fill: string, children: Paragraph[] = [new Paragraph({})]) => new TableCell({
  width: { size, type: WidthType.DXA },
  verticalAlign: VerticalAlign.CENTER,
  shading: { type: ShadingType.CLEAR, color: 'auto', fill },
  margins: { left: 900, right: 600 },
  children,
})
const row = (value: number, children: TableCell[]) =>
  new TableRow({ height: { value, rule: HeightRule.EXACT }, children })

/** Creates the texts of the cover in two colours: one for the title, a softer one for the rest. */
type CreateTexts = (colour: string, softColour: string) => Paragraph[]

/** The widths of columns, and the rows, for each form of the cover. */
const forms: Record<ReportCover['form'], (cover: ReportCover, texts: CreateTexts) => [number[], TableRow[]]> = {
  band: ({ dark, paper: ground }, texts) => {
    const columns = [band, paper.width - band]
    return [columns, [row(height, [cell(columns[0], dark), cell(columns[1], ground, texts(darkText, greyText))])]]
  },
  top: ({ dark, accent, paper: ground }, texts) => [
    [paper.width],
    [
      row(topHeight, [cell(paper.width, dark)]),
      row(stripeHeight, [cell(paper.width, accent)]),
      row(height - topHeight - stripeHeight, [cell(paper.width, ground, texts(darkText, greyText))]),
    ],
  ],
  full: ({ dark, accent }, texts) => [[paper.width], [row(height, [cell(paper.width, dark, texts('FFFFFF', accent))])]],
  frame: ({ dark, paper: ground }, texts) => {
    const columns = [frame, paper.width - 2 * frame, frame]
    const edge = () => row(frame, columns.map(size => cell(size, dark)))
    const middle = [cell(frame, dark), cell(columns[1], ground, texts(darkText, greyText)), cell(frame, dark)]
    return [columns, [edge(), row(height - 2 * frame, middle), edge()]]
  },
}

/** The cover page: a table that fills the paper. */
export function coverPage(cover: ReportCover, plan: CareerPlan, job: string, date: string) {
  const degree = degreeOptions.find(({ id }) => id === plan.eduBackground)?.name ?? ''
  const [columnWidths, rows] = forms[cover.form](cover, (colour, softColour) => [
    new Paragraph({
      spacing: { after: 240, line: 240, lineRule: LineRuleType.AUTO },
      children: [textRun(coverTitle(plan.userName), { size: 60, bold: true, color: colour })],
    }),
    new Paragraph({ spacing: { after: 900 }, children: [textRun(`目标：${job}`, { size: 32, color: colour })] }),
    ...[plan.schoolName, degree, plan.gradeName, date]
      .filter(Boolean)
      .map(fact =>
        new Paragraph({ spacing: { after: 60 }, children: [textRun(fact, { size: 24, color: softColour })] })),
  ])
  return new Table({ width: { size: paper.width, type: WidthType.DXA }, columnWidths, borders: borderless, rows })
}
