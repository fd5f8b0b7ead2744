import type { ChartParts } from './charts'
import { AlignmentType, Paragraph } from 'docx'
import JSZip from 'jszip'
import { addRadarChart, chartParts } from './charts'
import { textRun } from './wordParts'

interface Chart { parts: ChartParts, label: string }

/** A placeholder, which `withCharts` replaces by the chart. */
export const chartPlaceholder = (name: string) =>
  new Paragraph({ alignment: AlignmentType.CENTER, keepNext: true, children: [textRun(`chart:${name}`)] })

/** A radar chart of scores, with a text for screen readers. */
export async function radarChart(scores: { name: string, score: number }[], colour: string): Promise<Chart> {
  const labels = scores.map(({ name, score }) => `${name} ${score}`)
  const values = scores.map(({ score }) => score)
  return {
    parts: await chartParts(slide =>
      addRadarChart(slide, { labels, values, colour, size: 11 }, { x: 0, y: 0, w: 6, h: 4 }),
    ),
    label: scores.map(({ name, score }) => `${name}${score}分`).join('，'),
  }
}

const size = { wide: 5_400_000, high: 3_700_000 }
const schemaRoot = 'http://schemas.openxmlformats.org'
const chartType = 'application/vnd.openxmlformats-officedocument.drawingml.chart+xml'
const workbooks = '<Default Extension="xlsx" ContentType="application/vnd.openxmlformats-officedocument.spreadsheetml.sheet"/>'

const drawing = (number: number, label: string) =>
  `<w:r><w:drawing><wp:inline distT="0" distB="0" distL="0" distR="0"><wp:extent cx="${size.wide}" cy="${size.high}"/>`
  + `<wp:docPr id="${900 + number}" name="图表${number}" descr="${label}"/><wp:cNvGraphicFramePr/>`
  + `<a:graphic xmlns:a="${schemaRoot}/drawingml/2006/main"><a:graphicData uri="${schemaRoot}/drawingml/2006/chart">`
  + `<c:chart xmlns:c="${schemaRoot}/drawingml/2006/chart" xmlns:r="${schemaRoot}/officeDocument/2006/relationships" r:id="chart${number}"/>`
  + `</a:graphicData></a:graphic></wp:inline></w:drawing></w:r>`
const relationship = (number: number) =>
  `<Relationship Id="chart${number}" Type="${schemaRoot}/officeDocument/2006/relationships/chart" Target="charts/chart${number}.xml"/>`
const override = (number: number) =>
  `<Override PartName="/word/charts/chart${number}.xml" ContentType="${chartType}"/>`

/** Adds the files of a chart, including the workbook with its numbers. */
function addChart(zip: JSZip, number: number, { chart, relations, workbook, workbookName }: ChartParts) {
  const name = `scores${number}.xlsx`
  zip.file(`word/charts/chart${number}.xml`, chart)
  zip.file(`word/charts/_rels/chart${number}.xml.rels`, relations.replace(workbookName, name))
  zip.file(`word/embeddings/${name}`, workbook)
}

/** Replaces the placeholders by charts, which can be edited in Word. */
export async function withCharts(document: Buffer, charts: Record<string, Chart>) {
  const zip = await JSZip.loadAsync(document)
  const change = async (path: string, changed: (xml: string) => string) =>
    zip.file(path, changed(await zip.file(path)!.async('string')))
  const numbered = Object.entries(charts).map(([name, chart], index) => ({ name, number: index + 1, ...chart }))
  const all = (xml: (number: number) => string) => numbered.map(({ number }) => xml(number)).join('')

  for (const { number, parts } of numbered)
    addChart(zip, number, parts)
  await change('word/document.xml', body => numbered
    .reduce((xml, { name, number, label }) =>
      xml.replace(new RegExp(`<w:r>(?:(?!</w:r>).)*chart:${name}</w:t></w:r>`), drawing(number, label)), body)
    // The paragraph after the cover must be tiny, or it would need a page of its own.
    .replace('<w:pPr><w:sectPr', '<w:pPr><w:spacing w:before="0" w:after="0" w:line="20" w:lineRule="exact"/><w:sectPr'))
  await change('word/_rels/document.xml.rels', relations =>
    relations.replace('</Relationships>', `${all(relationship)}</Relationships>`))
  await change('[Content_Types].xml', types => types
    .replace('</Types>', `${all(override)}</Types>`)
    .replace(/<Types[^>]*>/, start => types.includes('Extension="xlsx"') ? start : start + workbooks))
  return zip.generateAsync({ type: 'nodebuffer', compression: 'DEFLATE' })
}
