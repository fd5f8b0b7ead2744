import type PptxGenJS from 'pptxgenjs'
import JSZip from 'jszip'
import Pptx from 'pptxgenjs'
import { withoutControlCharacters } from '../../resumes/word/units'

/** The font of slides and documents. Office programs have it, or know a similar one. */
export const font = 'Microsoft YaHei'
export const darkText = '2B3038'
export const greyText = '5A6069'

interface Scores { labels: string[], values: number[], colour: string, size?: number }

/** Adds an editable radar chart of scores from 0 to 100. */
export function addRadarChart(
  slide: PptxGenJS.Slide,
  { labels, values, colour, size = 14 }: Scores,
  place: PptxGenJS.PositionProps,
) {
  slide.addChart('radar', [{ name: '得分', labels, values }], {
    ...place,
    radarStyle: 'filled',
    chartColors: [colour],
    chartColorsOpacity: 50,
    valAxisMinVal: 0,
    valAxisMaxVal: 100,
    valAxisMajorUnit: 25,
    valAxisLabelFontSize: 9,
    valAxisLabelColor: '9AA1AB',
    valGridLine: { color: 'DDE1E6', size: 0.75 },
    catAxisLabelFontFace: font,
    catAxisLabelFontSize: size,
    catAxisLabelColor: darkText,
    showLegend: false,
    showTitle: false,
  })
}

export function addColumnChart(
  slide: PptxGenJS.Slide,
  { labels, values, colour, size = 18 }: Scores,
  place: PptxGenJS.PositionProps,
  maximum?: number,
) {
  slide.addChart('bar', [{ name: '数量', labels, values }], {
    ...place,
    barDir: 'col',
    barGapWidthPct: 60,
    chartColors: [colour],
    valAxisMinVal: 0,
    valAxisMaxVal: maximum,
    valAxisHidden: true,
    valGridLine: { style: 'none' },
    catAxisLabelFontFace: font,
    catAxisLabelFontSize: size,
    catAxisLabelColor: darkText,
    showValue: true,
    dataLabelFontFace: font,
    dataLabelFontSize: size + 4,
    dataLabelColor: darkText,
    dataLabelPosition: 'outEnd',
    showLegend: false,
    showTitle: false,
  })
}

export interface ChartParts { chart: string, relations: string, workbook: Uint8Array, workbookName: string }

/** Removes the round frame of a chart, and parts that are invalid and rejected by some programs. */
const withoutInvalidParts = (chart: string) => chart.replace('<c:roundedCorners val="1"/>', '<c:roundedCorners val="0"/>')
  // 2D charts have two axes, but the library also refers to a third one.
  .replace(/<c:axId val="\d+"\/>(?=<\/c:(?:bar|radar)Chart>)/, third => chart.includes('<c:serAx>') ? third : '')
  .replace(/<c:radarChart>.*<\/c:radarChart>/s, radar => radar.replace(/<c:invertIfNegative[^>]*>/g, ''))

/**
 * Corrects mistakes of the library that make PowerPoint offer to repair the file: missing slide masters, and a notes
 * master in the wrong place and without a theme of its own.
 */
async function repair(zip: JSZip) {
  const change = async (path: string, changed: (xml: string) => string, to = path) =>
    zip.file(to, changed(await zip.file(path)!.async('string')))
  await change('ppt/theme/theme1.xml', theme => theme, 'ppt/theme/theme2.xml')
  await change('ppt/notesMasters/_rels/notesMaster1.xml.rels', relations => relations.replace('theme1', 'theme2'))
  await change('ppt/presentation.xml', presentation =>
    presentation.replace(/(<p:sldIdLst>.*)(<p:notesMasterIdLst>.*<\/p:notesMasterIdLst>)/s, '$2$1'))
  await change('[Content_Types].xml', types => types
    .replace(/<Override PartName="\/([^"]+)"[^>]*>/g, (type, part) => zip.file(part) ? type : '')
    .replace(/<Override[^>]+theme1\.xml"[^>]*>/, type => type + type.replace('theme1', 'theme2')))
}

export async function createFile(deck: PptxGenJS) {
  const zip = await JSZip.loadAsync(await deck.write({ outputType: 'uint8array' }) as Uint8Array)
  await repair(zip)
  // If the text were marked as English, the spelling check would underline all Chinese words.
  for (const part of zip.file(/^(?:ppt|docProps)\/.*\.xml$/))
    zip.file(part.name, withoutControlCharacters(withoutInvalidParts(await part.async('string'))).replaceAll('lang="en-US"', 'lang="zh-CN" altLang="en-US"'))
  return zip.generateAsync({ type: 'uint8array', compression: 'DEFLATE' })
}

/** Creates a PowerPoint chart and returns its files. Word documents can use these files, too. */
export async function chartParts(draw: (slide: PptxGenJS.Slide) => void): Promise<ChartParts> {
  const deck = new Pptx()
  draw(deck.addSlide())
  const zip = await JSZip.loadAsync(await createFile(deck))
  const [chart] = zip.file(/^ppt\/charts\/chart\d+\.xml$/)
  const [relations] = zip.file(/^ppt\/charts\/_rels\//)
  const [workbook] = zip.file(/^ppt\/embeddings\/.*\.xlsx$/)
  return {
    chart: await chart.async('string'),
    relations: await relations.async('string'),
    workbook: await workbook.async('uint8array'),
    workbookName: workbook.name.split('/').at(-1)!,
  }
}
