import type { ReportCover } from '@domain/career/reportCovers'
import type { CareerPlan, StoredSubjectTest } from '@domain/records'
import type { ITableCellOptions } from 'docx'
import type { ChartParts } from './charts'
import type { WrittenReport } from './writer'
import { coverTitle, wordCovers } from '@domain/career/reportCovers'
import { degrees } from '@domain/career/subjects'
import { AlignmentType, BorderStyle, Document, Footer, HeadingLevel, HeightRule, LevelFormat, LineRuleType, Packer, PageNumber, Paragraph, ShadingType, Table, TableCell, TableRow, TextRun, VerticalAlign, WidthType } from 'docx'
import JSZip from 'jszip'
import { chartParts, face, ink, radar, soft } from './charts'

const paper = { width: 11906, height: 16838 }
const margin = 1300
const width = paper.width - 2 * margin

const none = { style: BorderStyle.NONE, size: 0, color: 'auto' }
const borderless = { top: none, bottom: none, left: none, right: none, insideHorizontal: none, insideVertical: none }
const rule = { style: BorderStyle.SINGLE, size: 4, color: 'DDE1E6' }
const ruled = { top: rule, bottom: rule, left: none, right: none, insideHorizontal: rule, insideVertical: none }

const text = (words: string, look: { bold?: boolean, color?: string, size?: number } = {}) =>
  new TextRun({ text: words, ...look })
const line = (words: string, look = {}) => new Paragraph({ children: [text(words, look)] })
const small = { size: 18, color: soft }
const heading = (words: string) => new Paragraph({ heading: HeadingLevel.HEADING_1, children: [text(words)] })
const subheading = (words: string, more = '') => new Paragraph({ heading: HeadingLevel.HEADING_2, children: [text(words), ...more ? [text(`  ${more}`, { ...small, bold: false })] : []] })
const items = (list: string[]) => list.map(words => new Paragraph({ numbering: { reference: 'dots', level: 0 }, children: [text(words)] }))

interface Cell { children: Paragraph[], share: number }

/** A table whose head stands again on each page. */
function table(head: string[], shares: number[], rows: Paragraph[][][]) {
  const widths = shares.map(share => Math.round(width * share / 100))
  const cell = ({ children, share }: Cell, more: Partial<ITableCellOptions> = {}) =>
    new TableCell({
      width: { size: share, type: WidthType.DXA },
      margins: { top: 80, bottom: 80, left: 80, right: 80 },
      ...more,
      children,
    })
  return new Table({
    width: { size: width, type: WidthType.DXA },
    columnWidths: widths,
    borders: ruled,
    rows: [
      new TableRow({
        tableHeader: true,
        cantSplit: true,
        children: head.map((words, index) =>
          cell(
            { children: [line(words, { ...small, bold: true })], share: widths[index] },
            { shading: { type: ShadingType.CLEAR, color: 'auto', fill: 'F2F4F6' } },
          ),
        ),
      }),
      ...rows.map(
        cells =>
          new TableRow({
            cantSplit: true,
            children: cells.map((children, index) => cell({ children, share: widths[index] })),
          }),
      ),
    ],
  })
}

/** The first page: one table as high as the paper, coloured as the cover is. */
function coverPage({ form, dark, accent, paper: ground }: ReportCover, plan: CareerPlan, job: string, date: string) {
  const isDark = form === 'full'
  const [onDark, onPaper] = ['FFFFFF', ink]
  const words = (colour: string, quiet: string) => [
    new Paragraph({
      spacing: { after: 240, line: 240, lineRule: LineRuleType.AUTO },
      children: [text(coverTitle(plan.userName), { size: 60, bold: true, color: colour })],
    }),
    new Paragraph({ spacing: { after: 900 }, children: [text(`目标：${job}`, { size: 32, color: colour })] }),
    ...[plan.schoolName, degrees.find(({ id }) => id === plan.eduBackground)?.name ?? '', plan.gradeName, date]
      .filter(Boolean)
      .map(fact => new Paragraph({ spacing: { after: 60 }, children: [text(fact, { size: 24, color: quiet })] })),
  ]
  const cell = (size: number, fill: string, children: Paragraph[] = [new Paragraph({})]) => new TableCell({
    width: { size, type: WidthType.DXA },
    verticalAlign: VerticalAlign.CENTER,
    shading: { type: ShadingType.CLEAR, color: 'auto', fill },
    margins: { left: 900, right: 600 },
    children,
  })
  // The last line of the page belongs to the paragraph that Word wants behind a table.
  const height = paper.height - 24
  const row = (value: number, children: TableCell[]) =>
    new TableRow({ height: { value, rule: HeightRule.EXACT }, children })
  const band = Math.round(paper.width * 0.16)
  const frame = 420
  const forms = {
    band: [
      [band, paper.width - band],
      [row(height, [cell(band, dark), cell(paper.width - band, ground, words(onPaper, soft))])],
    ],
    top: [
      [paper.width],
      [
        row(Math.round(height * 0.3), [cell(paper.width, dark)]),
        row(120, [cell(paper.width, accent)]),
        row(height - Math.round(height * 0.3) - 120, [cell(paper.width, ground, words(onPaper, soft))]),
      ],
    ],
    full: [[paper.width], [row(height, [cell(paper.width, dark, words(isDark ? onDark : onPaper, accent))])]],
    frame: [
      [frame, paper.width - 2 * frame, frame],
      [
        row(
          frame,
          [frame, paper.width - 2 * frame, frame].map(size => cell(size, dark)),
        ),
        row(height - 2 * frame, [
          cell(frame, dark),
          cell(paper.width - 2 * frame, ground, words(onPaper, soft)),
          cell(frame, dark),
        ]),
        row(
          frame,
          [frame, paper.width - 2 * frame, frame].map(size => cell(size, dark)),
        ),
      ],
    ],
  } satisfies Record<ReportCover['form'], [number[], TableRow[]]>
  const [columnWidths, rows] = forms[form]
  return new Table({ width: { size: paper.width, type: WidthType.DXA }, columnWidths, borders: borderless, rows })
}

const chartPlace = (name: string) => new Paragraph({ alignment: AlignmentType.CENTER, keepNext: true, children: [text(`chart:${name}`)] })

/** Puts charts where their names stand. Office programs draw them themselves, and let their reader change them. */
async function withCharts(document: Buffer, charts: Record<string, { parts: ChartParts, label: string }>) {
  const zip = await JSZip.loadAsync(document)
  const read = (path: string) => zip.file(path)!.async('string')
  let [body, relations, types] = await Promise.all(['word/document.xml', 'word/_rels/document.xml.rels', '[Content_Types].xml'].map(read))
  for (const [index, [name, { parts, label }]] of Object.entries(charts).entries()) {
    const number = index + 1
    const [wide, high] = [5_400_000, 3_700_000]
    const drawing = `<w:r><w:drawing><wp:inline distT="0" distB="0" distL="0" distR="0"><wp:extent cx="${wide}" cy="${high}"/><wp:docPr id="${900 + number}" name="图表${number}" descr="${label}"/><wp:cNvGraphicFramePr/><a:graphic xmlns:a="http://schemas.openxmlformats.org/drawingml/2006/main"><a:graphicData uri="http://schemas.openxmlformats.org/drawingml/2006/chart"><c:chart xmlns:c="http://schemas.openxmlformats.org/drawingml/2006/chart" xmlns:r="http://schemas.openxmlformats.org/officeDocument/2006/relationships" r:id="chart${number}"/></a:graphicData></a:graphic></wp:inline></w:drawing></w:r>`
    body = body.replace(new RegExp(`<w:r>(?:(?!</w:r>).)*chart:${name}</w:t></w:r>`), drawing)
    relations = relations.replace('</Relationships>', `<Relationship Id="chart${number}" Type="http://schemas.openxmlformats.org/officeDocument/2006/relationships/chart" Target="charts/chart${number}.xml"/></Relationships>`)
    types = types.replace('</Types>', `<Override PartName="/word/charts/chart${number}.xml" ContentType="application/vnd.openxmlformats-officedocument.drawingml.chart+xml"/></Types>`)
    const workbook = `scores${number}.xlsx`
    zip.file(`word/charts/chart${number}.xml`, parts.chart)
    zip.file(`word/charts/_rels/chart${number}.xml.rels`, parts.relations.replace(parts.workbookName, workbook))
    zip.file(`word/embeddings/${workbook}`, parts.workbook)
  }
  if (!types.includes('Extension="xlsx"'))
    types = types.replace(/<Types[^>]*>/, '$&<Default Extension="xlsx" ContentType="application/vnd.openxmlformats-officedocument.spreadsheetml.sheet"/>')
  // The paragraph that ends the cover would need a page of its own.
  zip.file('word/document.xml', body.replace('<w:pPr><w:sectPr', '<w:pPr><w:spacing w:before="0" w:after="0" w:line="20" w:lineRule="exact"/><w:sectPr'))
  zip.file('word/_rels/document.xml.rels', relations)
  zip.file('[Content_Types].xml', types)
  return zip.generateAsync({ type: 'nodebuffer', compression: 'DEFLATE' })
}

const states = { shown: '简历里有', named: '只写了名字', missing: '还没有' }

/** The report as a Word document, with real headings, tables and charts. */
export async function writeWord(
  plan: CareerPlan,
  { content, advice }: WrittenReport,
  coverId: number,
  tests: StoredSubjectTest[],
) {
  const cover = wordCovers.find(({ id }) => id === coverId) ?? wordCovers[0]
  const { job, date, axes, demands, demandNote, interests, parts, stages, check, closing, note } = content
  const day = date.replace(/^(\d+)-0?(\d+)-0?(\d+)$/, '$1年$2月$3日')

  const document = new Document({
    title: coverTitle(plan.userName),
    creator: plan.userName,
    styles: {
      default: {
        document: {
          run: { font: face, size: 21, color: ink },
          paragraph: { spacing: { after: 100, line: 300, lineRule: LineRuleType.AUTO } },
        },
        heading1: {
          run: { size: 34, bold: true, color: cover.dark },
          paragraph: { keepNext: true, spacing: { before: 480, after: 160 } },
        },
        heading2: {
          run: { size: 24, bold: true, color: ink },
          paragraph: { keepNext: true, spacing: { before: 260, after: 60 } },
        },
      },
    },
    numbering: {
      config: [
        {
          reference: 'dots',
          levels: [
            {
              level: 0,
              format: LevelFormat.BULLET,
              text: '•',
              alignment: AlignmentType.LEFT,
              style: { run: { color: cover.dark }, paragraph: { indent: { left: 320, hanging: 320 } } },
            },
          ],
        },
      ],
    },
    sections: [
      {
        properties: { page: { size: paper, margin: { top: 0, bottom: 0, left: 0, right: 0, header: 0, footer: 0 } } },
        children: [coverPage(cover, plan, job, day)],
      },
      {
        properties: {
          page: {
            size: paper,
            margin: { top: margin, bottom: margin, left: margin, right: margin },
            pageNumbers: { start: 1 },
          },
        },
        footers: {
          default: new Footer({
            children: [
              new Paragraph({
                alignment: AlignmentType.CENTER,
                children: [new TextRun({ children: [PageNumber.CURRENT], ...small })],
              }),
            ],
          }),
        },
        children: [
          heading('结论'),
          ...parts.flatMap(({ title, text: words, items: list }) => [
            subheading(title),
            ...(words ? [line(words)] : []),
            ...items(list),
          ]),
          heading('先做这几件事'),
          ...advice.flatMap(({ name, score, text: words }, index) => [
            subheading(name ? `${index + 1}. ${name}` : `第${index + 1}件`, name && `${score}分`),
            line(words),
          ]),
          heading(`${job}要什么，我有什么`),
          table(
            ['要求', '现在', '写在哪里，怎样补'],
            [24, 16, 60],
            demands.map(({ name, state, place, line: shown, next, by }) => [
              [line(name, { bold: true })],
              [line(states[state]), ...(by ? [line(`${by}补`, small)] : [])],
              [
                ...(place ? [line(place, small)] : []),
                ...(shown ? [line(shown)] : []),
                ...(next ? [line(next)] : []),
                ...(place || shown || next ? [] : [line('—')]),
              ],
            ]),
          ),
          ...(demandNote ? [line(demandNote, small)] : []),
          heading('八项得分'),
          chartPlace('scores'),
          table(
            ['项目', '分', '说明什么，怎么来的'],
            [24, 10, 66],
            axes.map(({ name, score, said, counted }) => [
              [line(name, { bold: true })],
              [line(String(score), { bold: true })],
              [line(said), line(counted, small)],
            ]),
          ),
          heading(`我的兴趣和${job}`),
          chartPlace('interests'),
          line(interests.text),
          line(
            `${job}最用得上：${interests.wanted.map(({ name, rank }) => `${name}（第${rank}强）`).join('、')}`,
            small,
          ),
          heading('规划'),
          ...stages.flatMap(({ title, until, items: list }) => [subheading(title, `到${until}`), ...items(list)]),
          ...(check ? [subheading('到时候回头看'), line(check)] : []),
          heading('答题回顾'),
          ...content.tests.flatMap(({ name, right, question, text: words }, index) => [
            subheading(name, `答对${right}题`),
            line(`${question}${words}`),
            table(
              ['题目', '我的答案', '正确答案'],
              [46, 27, 27],
              (tests[index]?.questions ?? []).map(({ question, options, right }, place) => {
                const chosen = tests[index].answers[place]
                return [
                  [line(question)],
                  [line(options[chosen - 1] ?? '没有作答', chosen === right ? {} : { color: 'A83224' })],
                  [line(options[right - 1])],
                ]
              }),
            ),
          ]),
          new Paragraph({ spacing: { before: 480 }, children: [text(closing)] }),
          line(note, small),
        ],
      },
    ],
  })

  const chart = async (scores: { name: string, score: number }[]) => ({
    parts: await chartParts(slide =>
      radar(
        slide,
        {
          labels: scores.map(({ name, score }) => `${name} ${score}`),
          values: scores.map(({ score }) => score),
          colour: cover.dark,
          size: 11,
        },
        { x: 0, y: 0, w: 6, h: 4 },
      ),
    ),
    label: scores.map(({ name, score }) => `${name}${score}分`).join('，'),
  })
  return withCharts(await Packer.toBuffer(document), {
    scores: await chart(axes),
    interests: await chart(interests.all),
  })
}
