import type { ReportCover } from '@domain/career/reportCovers'
import type { CareerPlan } from '@domain/records'
import { coverTitle } from '@domain/career/reportCovers'
import { degrees } from '@domain/career/subjects'
import { HeightRule, LineRuleType, Paragraph, ShadingType, Table, TableCell, TableRow, VerticalAlign, WidthType } from 'docx'
import { ink, soft } from './charts'
import { none, paper, text } from './wordParts'

const borderless = { top: none, bottom: none, left: none, right: none, insideHorizontal: none, insideVertical: none }

// The last line of the page belongs to the paragraph that Word wants behind a table.
const height = paper.height - 24
const top = Math.round(height * 0.3)
const line = 120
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

/** What stands on the cover, in a colour for what matters and one for the rest. */
type Words = (colour: string, quiet: string) => Paragraph[]

/** The columns and rows of each form that a cover can have. */
const forms: Record<ReportCover['form'], (cover: ReportCover, words: Words) => [number[], TableRow[]]> = {
  band: ({ dark, paper: ground }, words) => {
    const columns = [band, paper.width - band]
    return [columns, [row(height, [cell(columns[0], dark), cell(columns[1], ground, words(ink, soft))])]]
  },
  top: ({ dark, accent, paper: ground }, words) => [
    [paper.width],
    [
      row(top, [cell(paper.width, dark)]),
      row(line, [cell(paper.width, accent)]),
      row(height - top - line, [cell(paper.width, ground, words(ink, soft))]),
    ],
  ],
  full: ({ dark, accent }, words) => [[paper.width], [row(height, [cell(paper.width, dark, words('FFFFFF', accent))])]],
  frame: ({ dark, paper: ground }, words) => {
    const columns = [frame, paper.width - 2 * frame, frame]
    const edge = () => row(frame, columns.map(size => cell(size, dark)))
    const middle = [cell(frame, dark), cell(columns[1], ground, words(ink, soft)), cell(frame, dark)]
    return [columns, [edge(), row(height - 2 * frame, middle), edge()]]
  },
}

/** The first page: one table as high as the paper, coloured as the cover is. */
export function coverPage(cover: ReportCover, plan: CareerPlan, job: string, date: string) {
  const degree = degrees.find(({ id }) => id === plan.eduBackground)?.name ?? ''
  const [columnWidths, rows] = forms[cover.form](cover, (colour, quiet) => [
    new Paragraph({
      spacing: { after: 240, line: 240, lineRule: LineRuleType.AUTO },
      children: [text(coverTitle(plan.userName), { size: 60, bold: true, color: colour })],
    }),
    new Paragraph({ spacing: { after: 900 }, children: [text(`目标：${job}`, { size: 32, color: colour })] }),
    ...[plan.schoolName, degree, plan.gradeName, date]
      .filter(Boolean)
      .map(fact => new Paragraph({ spacing: { after: 60 }, children: [text(fact, { size: 24, color: quiet })] })),
  ])
  return new Table({ width: { size: paper.width, type: WidthType.DXA }, columnWidths, borders: borderless, rows })
}
