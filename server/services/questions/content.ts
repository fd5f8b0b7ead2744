import { simpleHtml } from '@domain/outline'
import { lazy } from '../../utils/lazy'
import admissions from './texts/admissions.md?raw'
import answers from './texts/answers.md?raw'
import course from './texts/course.md?raw'
import english from './texts/english.md?raw'
import examSets from './texts/exam-sets.md?raw'
import general from './texts/general.md?raw'
import moreJobs from './texts/more-jobs.md?raw'
import prediction from './texts/prediction.md?raw'
import school from './texts/school.md?raw'

/**
 * A question in a text file, with the fields of its headings. `lines` are the lines below the question, by their first
 * character.
 */
export interface QuestionText {
  heading: string[]
  subheading: string[]
  fields: string[]
  lines: Record<string, string[]>
}

/** Parses lines such as "* question | field". "#" and "##" begin headings, "*" begins a question. */
function parse(text: string): QuestionText[] {
  const items: QuestionText[] = []
  let heading: string[] = []
  let subheading: string[] = []
  for (const line of text.split('\n').filter(Boolean)) {
    const [, mark, rest] = /^(\S+) (.+)$/.exec(line)!
    const fields = rest.split(' | ')
    if (mark === '#')
      [heading, subheading] = [fields, []]
    else if (mark === '##')
      subheading = fields
    else if (mark === '*')
      items.push({ heading, subheading, fields, lines: {} })
    else
      (items.at(-1)!.lines[mark] ??= []).push(rest)
  }
  return items
}

/** Questions for every job. The heading is their topic. */
export const generalQuestions = lazy(() => parse(general))
/** Questions for admission interviews. The heading is the level of the school. */
export const admissionQuestions = lazy(() => parse(admissions))
/**
 * More questions for admission interviews. The subheading has the part of the interview, the language, and the
 * conditions for asking.
 */
export const schoolQuestions = lazy(() => parse(school))
export const englishQuestions = lazy(() => parse(english))
/** Answers by sample users: "> name | text". */
export const membersAnswers = lazy(() => parse(answers))
/** Questions by job. The headings are its categories, the second field is the job. */
export const jobQuestions = lazy(() =>
  Object.values(import.meta.glob<string>('./texts/jobs/*.md', { eager: true, query: '?raw', import: 'default' })).concat(moreJobs).flatMap(parse))
/**
 * Questions of companies. The heading is the company, the subheading has the position and the year, and the fields are
 * 笔试 or 面试, and the question.
 */
export const examQuestions = lazy(() => parse(examSets))
/** Questions with placeholders for {facts} of a resume. The heading has their group and the language. */
export const questionTemplates = lazy(() => parse(prediction))

/** The parts of an interview, in order. */
export type InterviewPart = '开场' | '经历' | '专业' | '行为' | '动机' | '收尾'
/** For each question its part of the interview, and the conditions for asking it. */
export const interviewParts = lazy(() => new Map(parse(course).map(({ fields: [question, part, needs] }) =>
  [question, { part: part as InterviewPart, needs: needs?.split('、') ?? [] }])))

const tipHeadings = { '?': '面试官想了解', '-': '回答思路', '>': '参考回答', '!': '常见失误' }

/** The characters that begin a sample answer: by a student, a pupil, a manual worker and an office worker. */
export type SampleMark = '>' | '›' | '»' | '§'

/** The tips for a question as HTML. `sampleMark` selects the sample answer, if there is one for it. */
export const tipsOf = ({ lines }: Pick<QuestionText, 'lines'>, sampleMark: SampleMark = '>') => Object.entries(tipHeadings)
  .map(([mark, name]) => mark === '>'
    // If there are several sample answers, users are asked to replace the experience by their own.
    ? { mark, name: lines['»'] ? '回答示例（换成你自己的经历）' : name, texts: lines[sampleMark] ?? lines[mark] }
    : { mark, name, texts: lines[mark] })
  .filter(({ texts }) => texts)
  .map(({ mark, name, texts }) =>
    `<p><strong>${name}</strong></p>${simpleHtml(texts.map(line => mark === '-' ? `- ${line}` : line).join('\n'))}`)
  .join('')
