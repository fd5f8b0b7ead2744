import type { ReportContent } from '@domain/career/report'
import type { CareerPlan, StoredSubjectTest } from '@domain/records'
import type { IPropertiesOptions, ISectionOptions } from 'docx'
import type { WrittenReport } from './writer'
import { scoreNote } from '@domain/career/report'
import { coverTitle, wordCovers } from '@domain/career/reportCovers'
import { AlignmentType, Document, Footer, LevelFormat, LineRuleType, Packer, PageNumber, Paragraph, TextRun } from 'docx'
import { language, withoutControlCharacters } from '../../resumes/word/units'
import { darkText, font } from './charts'
import { chartPlaceholder, radarChart, withCharts } from './wordCharts'
import { coverPage } from './wordCover'
import { bulletList, heading, margin, paper, paragraph, smallText, subheading, table } from './wordParts'

const jobChapter = ({ job, parts }: ReportContent) => [
  heading(job),
  ...parts.flatMap(({ title, text: words, items: list }) => [
    subheading(title),
    ...words ? [paragraph(words)] : [],
    ...bulletList(list),
  ]),
]

const scoresChapter = ({ axes }: ReportContent) => [
  heading('八项得分'),
  chartPlaceholder('scores'),
  table(
    ['项目', '分', '怎么来的'],
    [24, 10, 66],
    axes.map(({ name, score, counted }) => [
      [paragraph(name, { bold: true })],
      [paragraph(String(score), { bold: true })],
      [paragraph(counted)],
    ]),
  ),
  paragraph(scoreNote, smallText),
]

const interestsChapter = ({ job, interests: { wanted } }: ReportContent) => [
  heading(`兴趣和${job}`),
  chartPlaceholder('interests'),
  ...wanted.length ? [paragraph(`${job}最用得上${wanted.join('、')}`)] : [],
]

const planChapter = ({ stages }: ReportContent, advice: WrittenReport['advice']) => [
  heading('规划'),
  ...advice.flatMap(({ name, score, text: words }) => [subheading(name, `${score}分`), paragraph(words)]),
  ...stages.flatMap(({ title, items: list }) => [subheading(title), ...bulletList(list)]),
]

const answersTable = ({ questions, answers }: Pick<StoredSubjectTest, 'questions' | 'answers'>) => table(
  ['题目', '你的答案', '正确答案'],
  [46, 27, 27],
  questions.map(({ question, options, right }, index) => {
    const chosen = answers[index]
    return [
      [paragraph(question)],
      [paragraph(options[chosen - 1] ?? '没有作答', chosen === right ? {} : { color: 'A83224' })],
      [paragraph(options[right - 1])],
    ]
  }),
)

const testsChapter = (content: ReportContent, tests: StoredSubjectTest[]) => [
  heading('答题回顾'),
  ...content.tests.flatMap(({ name, right }, index) => [
    subheading(name, `答对${right}题`),
    answersTable(tests[index] ?? { questions: [], answers: [] }),
  ]),
]

const styling = (colour: string): Pick<IPropertiesOptions, 'styles' | 'numbering'> => ({
  styles: {
    default: {
      document: {
        run: { font, size: 21, color: darkText, language },
        paragraph: { spacing: { after: 100, line: 300, lineRule: LineRuleType.AUTO } },
      },
      heading1: {
        run: { size: 34, bold: true, color: colour },
        paragraph: { keepNext: true, spacing: { before: 480, after: 160 } },
      },
      heading2: {
        run: { size: 24, bold: true, color: darkText },
        paragraph: { keepNext: true, spacing: { before: 260, after: 60 } },
      },
    },
  },
  numbering: {
    config: [{
      reference: 'dots',
      levels: [{
        level: 0,
        format: LevelFormat.BULLET,
        text: '•',
        alignment: AlignmentType.LEFT,
        style: { run: { color: colour }, paragraph: { indent: { left: 320, hanging: 320 } } },
      }],
    }],
  },
})

const withoutMargins: ISectionOptions['properties'] = {
  page: { size: paper, margin: { top: 0, bottom: 0, left: 0, right: 0, header: 0, footer: 0 } },
}
const withMargins: ISectionOptions['properties'] = {
  page: {
    size: paper,
    margin: { top: margin, bottom: margin, left: margin, right: margin },
    pageNumbers: { start: 1 },
  },
}
const pageNumber = () => new Footer({
  children: [
    new Paragraph({
      alignment: AlignmentType.CENTER,
      children: [new TextRun({ children: [PageNumber.CURRENT], ...smallText })],
    }),
  ],
})

/** The report as a Word document, with real headings, tables and charts. */
export async function writeWord(
  plan: CareerPlan,
  { content, advice }: WrittenReport,
  coverId: number,
  tests: StoredSubjectTest[],
) {
  const cover = wordCovers.find(({ id }) => id === coverId) ?? wordCovers[0]
  const date = content.date.replace(/^(\d+)-0?(\d+)-0?(\d+)$/, '$1年$2月$3日')
  const document = new Document({
    title: withoutControlCharacters(coverTitle(plan.userName)),
    creator: withoutControlCharacters(plan.userName),
    lastModifiedBy: withoutControlCharacters(plan.userName),
    ...styling(cover.dark),
    sections: [
      { properties: withoutMargins, children: [coverPage(cover, plan, content.job, date)] },
      {
        properties: withMargins,
        footers: { default: pageNumber() },
        children: [
          ...jobChapter(content),
          ...planChapter(content, advice),
          ...scoresChapter(content),
          ...interestsChapter(content),
          ...testsChapter(content, tests),
          paragraph(content.note, smallText),
        ],
      },
    ],
  })
  return withCharts(await Packer.toBuffer(document), {
    scores: await radarChart(content.axes, cover.dark),
    interests: await radarChart(content.interests.all, cover.dark),
  })
}
