import type { Course, CourseFile } from '@domain/records'
import type { Provides, Services } from '..'
import { Buffer } from 'node:buffer'
import { createHash } from 'node:crypto'
import { setImmediate } from 'node:timers/promises'
import { operator } from '@domain/operator'
import { parseOutline, simpleHtml } from '@domain/outline'
import { escapeHtml } from '@domain/richText'
import JSZip from 'jszip'
import { lazy } from '../../utils/lazy'
import { language } from '../resumes/word/units'
import { bakeryOrders } from './bakery'
import { bikeRides, bikeStations } from './bikes'
import texts from './texts/materials.md?raw'

declare module '..' {
  interface Services { materials: Materials }
}

export const provides: Provides = { materials: services => new Materials(services) }

/** All materials, each with the name of its course. */
const allMaterials = lazy(() => parseOutline(texts, '#').map(({ fields: [course, name, suffix], text }) => ({ course, name, suffix, text })))
type Material = ReturnType<typeof allMaterials>[number]

/** A hash for the file name, so that a new file is created when the text changes. */
const digest = (material: Material) => createHash('sha256').update(JSON.stringify(material)).digest('hex').slice(0, 16)

/** Splits a text into tables, which begin with their header, and other text. Extra blanks in cells are intended. */
function blocksOf(text: string) {
  return text.split('\n').reduce<(string | string[][])[]>((blocks, line) => {
    const cells = /^\|(.*)$/.exec(line)?.[1].split('|').map(cell => cell.replace(/^ | $/g, ''))
    const last = blocks.at(-1)
    if (cells && Array.isArray(last))
      last.push(cells)
    else if (cells)
      blocks.push([cells])
    else if (typeof last === 'string')
      blocks[blocks.length - 1] += `\n${line}`
    else
      blocks.push(line)
    return blocks
  }, [])
}

function page({ name, text }: Material) {
  const row = (cells: string[], cell: string) => `<tr>${cells.map(value => `<${cell}>${escapeHtml(value) || '&nbsp;'}</${cell}>`).join('')}</tr>`
  const blocks = blocksOf(text).map(block => typeof block === 'string'
    ? simpleHtml(escapeHtml(block))
    : `<table>${row(block[0], 'th')}${block.slice(1).map(cells => row(block[0].map((_, place) => cells[place] ?? ''), 'td')).join('')}</table>`)
  const style = 'table{width:100%;border-collapse:collapse;margin:3mm 0}th,td{border:.3mm solid #c9ced6;padding:2mm;text-align:left;vertical-align:top}th{background:#f3f5f8}tr{break-inside:avoid}'
  return `<style>.document ${style.replace(/\}(?=.)/g, '}.document ')}</style><h1>${escapeHtml(name)}</h1>${blocks.join('')}`
}

/** A document that users can edit. */
async function wordDocument({ name, text }: Material) {
  const { Document, HeadingLevel, Packer, Paragraph, ShadingType, Table, TableCell, TableRow, WidthType } = await import('docx')
  const line = (value: string) => value.startsWith('## ')
    ? new Paragraph({ text: value.slice(3), heading: HeadingLevel.HEADING_2, spacing: { before: 240, after: 80 } })
    : new Paragraph({ text: value.replace(/^- /, ''), spacing: { after: 100 }, ...value.startsWith('- ') && { bullet: { level: 0 } } })
  const table = ([heading, ...rows]: string[][]) => new Table({
    width: { size: 100, type: WidthType.PERCENTAGE },
    rows: [heading, ...rows].map((cells, index) => new TableRow({
      tableHeader: !index || undefined,
      cantSplit: true,
      children: heading.map((_, place) => new TableCell({
        margins: { top: 90, bottom: 90, left: 110, right: 110 },
        ...!index && { shading: { type: ShadingType.CLEAR, fill: 'F3F5F8' } },
        children: [new Paragraph(cells[place] ?? '')],
      })),
    })),
  })
  const children = blocksOf(text).flatMap(block => typeof block === 'string' ? block.split('\n').filter(Boolean).map(line) : [table(block)])
  return Packer.toBuffer(
    new Document({
      title: name,
      creator: operator.company,
      lastModifiedBy: operator.company,
      styles: { default: { document: { run: { font: 'Microsoft YaHei', size: 22, language } } } },
      sections: [
        {
          children: [new Paragraph({ text: name, heading: HeadingLevel.TITLE, spacing: { after: 240 } }), ...children],
        },
      ],
    }),
  )
}

/** Functions that generate the tables which are too large for a text file. */
const tableGenerators: Record<string, () => Iterable<(string | number)[]>> = {
  面包店的流水: bakeryOrders,
  小城的骑行记录: bikeRides,
  小城的单车站点: bikeStations,
}

/** A CSV file. Without the byte order mark, spreadsheet programs can't read Chinese. */
async function csvFile({ name, text }: Material) {
  const cell = (value: string | number) => /[",\n]/.test(String(value)) ? `"${String(value).replace(/"/g, '""')}"` : String(value)
  const lines = [Buffer.from('\uFEFF')]
  for (const row of blocksOf(text).find(block => Array.isArray(block)) ?? tableGenerators[name]()) {
    // The largest table takes seconds. Pauses let the server handle other requests.
    if (lines.push(Buffer.from(`${row.map(cell).join(',')}\r\n`)) % 2000 === 0)
      await setImmediate()
  }
  return Buffer.concat(lines)
}

/** Files of courses to print, fill in or practise with. They are made at the first request, and then kept. */
export class Materials {
  constructor(private services: Pick<Services, 'files' | 'printer'>) {}

  of({ id, name: course }: Pick<Course, 'id' | 'name'>): CourseFile[] {
    return allMaterials()
      .filter(material => material.course === course)
      .map(({ name, suffix }, index) => ({ id: index, name, suffix, materialUrl: `/file/course/${id}/${index}` }))
  }

  /** A material with its file name. */
  async read(course: Pick<Course, 'name'>, index: number) {
    const material = allMaterials().filter(material => material.course === course.name)[index]
    if (!material)
      return
    const make = {
      pdf: () => this.services.printer.document(material.name, page(material), ''),
      docx: () => wordDocument(material),
      csv: () => csvFile(material),
    }[material.suffix]!
    return {
      name: `${material.name}.${material.suffix}`,
      bytes: await this.services.files.generateOnce(`material-${digest(material)}.${material.suffix}`, make),
    }
  }

  /** All materials of a course as one archive. */
  async archive(course: Pick<Course, 'id' | 'name'>) {
    const zip = new JSZip()
    for (const { id } of this.of(course)) {
      const { name, bytes } = (await this.read(course, id))!
      zip.file(name, bytes)
    }
    return zip.generateAsync({ type: 'uint8array' })
  }
}
