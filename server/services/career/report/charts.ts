import type PptxGenJS from 'pptxgenjs'
import JSZip from 'jszip'
import Pptx from 'pptxgenjs'
import { clean } from '../../resumes/word/units'

/** The same face in slides and documents: every office program has it, or knows what stands in for it. */
export const face = 'Microsoft YaHei'
export const ink = '2B3038'
export const soft = '5A6069'

interface Scores { labels: string[], values: number[], colour: string, size?: number }

/** A radar of scores from 0 to 100, as its reader can change it. */
export function radar(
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
    catAxisLabelFontFace: face,
    catAxisLabelFontSize: size,
    catAxisLabelColor: ink,
    showLegend: false,
    showTitle: false,
  })
}

/** Columns of a few numbers, each with its value on it. */
export function columns(
  slide: PptxGenJS.Slide,
  { labels, values, colour, size = 18 }: Scores,
  place: PptxGenJS.PositionProps,
  most?: number,
) {
  slide.addChart('bar', [{ name: '数量', labels, values }], {
    ...place,
    barDir: 'col',
    barGapWidthPct: 60,
    chartColors: [colour],
    valAxisMinVal: 0,
    valAxisMaxVal: most,
    valAxisHidden: true,
    valGridLine: { style: 'none' },
    catAxisLabelFontFace: face,
    catAxisLabelFontSize: size,
    catAxisLabelColor: ink,
    showValue: true,
    dataLabelFontFace: face,
    dataLabelFontSize: size + 4,
    dataLabelColor: ink,
    dataLabelPosition: 'outEnd',
    showLegend: false,
    showTitle: false,
  })
}

export interface ChartParts { chart: string, relations: string, workbook: Uint8Array, workbookName: string }

/** What strict readers would mend or complain of: a radar has no negative values to invert, and no round frame. */
const strict = (chart: string) => chart.replace('<c:roundedCorners val="1"/>', '<c:roundedCorners val="0"/>')
  // Flat charts have two axes; the third is named and never drawn.
  .replace(/<c:axId val="\d+"\/>(?=<\/c:(?:bar|radar)Chart>)/, third => chart.includes('<c:serAx>') ? third : '')
  .replace(/<c:radarChart>.*<\/c:radarChart>/s, radar => radar.replace(/<c:invertIfNegative[^>]*>/g, ''))

/**
 * What PowerPoint would repair: masters that are named and not there, and notes whose master stands in the wrong place
 * and has no theme of its own.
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

/** The slides as a file. */
export async function finished(deck: PptxGenJS) {
  const zip = await JSZip.loadAsync(await deck.write({ outputType: 'uint8array' }) as Uint8Array)
  await repair(zip)
  // All of it is in Chinese: as English it would be underlined in red.
  for (const part of zip.file(/^(?:ppt|docProps)\/.*\.xml$/))
    zip.file(part.name, clean(strict(await part.async('string'))).replaceAll('lang="en-US"', 'lang="zh-CN" altLang="en-US"'))
  return zip.generateAsync({ type: 'uint8array', compression: 'DEFLATE' })
}

/** A chart by itself, to be put into another document of the office family: they all know the same charts. */
export async function chartParts(draw: (slide: PptxGenJS.Slide) => void): Promise<ChartParts> {
  const deck = new Pptx()
  draw(deck.addSlide())
  const zip = await JSZip.loadAsync(await finished(deck))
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
