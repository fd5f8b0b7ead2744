import { html } from '@domain/marked'
import { lazy } from '../../lazy'
import admissions from './texts/admissions.md?raw'
import answers from './texts/answers.md?raw'
import course from './texts/course.md?raw'
import english from './texts/english.md?raw'
import examSets from './texts/exam-sets.md?raw'
import general from './texts/general.md?raw'
import moreJobs from './texts/more-jobs.md?raw'
import prediction from './texts/prediction.md?raw'
import school from './texts/school.md?raw'

/** A question with the headings that it stands under. `lines` are what is written below it, by their marks. */
export interface Written { one: string[], two: string[], fields: string[], lines: Record<string, string[]> }

/** Lines of a mark, a blank and fields between " | ": "#" and "##" are headings, "*" is a question. */
function read(text: string): Written[] {
  const items: Written[] = []
  let one: string[] = []
  let two: string[] = []
  for (const line of text.split('\n').filter(Boolean)) {
    const [, mark, rest] = /^(\S+) (.+)$/.exec(line)!
    const fields = rest.split(' | ')
    if (mark === '#')
      [one, two] = [fields, []]
    else if (mark === '##')
      two = fields
    else if (mark === '*')
      items.push({ one, two, fields, lines: {} })
    else
      (items.at(-1)!.lines[mark] ??= []).push(rest)
  }
  return items
}

/** For everybody: `one` is the group. */
export const generalQuestions = lazy(() => read(general))
/** For those who apply at a school: `one` is the level. */
export const admissionQuestions = lazy(() => read(admissions))
/** More of them: `two` is the part of the interview, the language, and what has to be known for its {facts}. */
export const schoolQuestions = lazy(() => read(school))
export const englishQuestions = lazy(() => read(english))
/** What members of the community have answered to some of them: behind ">" stand a name and the text. */
export const membersAnswers = lazy(() => read(answers))
/** By job: `one` and `two` are its categories, the second field is the job that a question suits best. */
export const jobQuestions = lazy(() =>
  Object.values(import.meta.glob<string>('./texts/jobs/*.md', { eager: true, query: '?raw', import: 'default' })).concat(moreJobs).flatMap(read))
/**
 * What companies ask: `one` is the company, `two` the position and the year, the fields are 笔试 or 面试 and the
 * question.
 */
export const examQuestions = lazy(() => read(examSets))
/** Patterns with {facts} of a resume: `one` is the group, the language and the condition. */
export const patterns = lazy(() => read(prediction))

/** Parts of an interview, in their order. */
export type Part = '开场' | '经历' | '专业' | '行为' | '动机' | '收尾'
/** By question: its part of an interview, and what has to be known before it is asked. */
export const courseOf = lazy(() => new Map(read(course).map(({ fields: [question, part, needs] }) =>
  [question, { part: part as Part, needs: needs?.split('、') ?? [] }])))

const parts = { '?': '面试官想了解', '-': '回答思路', '>': '参考回答', '!': '常见失误' }

/** Whose life a sample answer tells of: a student's, a pupil's, of work with one's hands or at a desk. */
export type Voice = '>' | '›' | '»' | '§'

/** How a question can be answered, as its readers see it: by somebody like them, where there is such an answer. */
export const tipsOf = ({ lines }: Pick<Written, 'lines'>, voice: Voice = '>') => Object.entries(parts)
  .map(([mark, name]) => mark === '>'
    // Where several lives have an answer each, none of them is the reader's.
    ? { mark, name: lines['»'] ? '回答示例（换成你自己的经历）' : name, said: lines[voice] ?? lines[mark] }
    : { mark, name, said: lines[mark] })
  .filter(({ said }) => said)
  .map(({ mark, name, said }) =>
    `<p><strong>${name}</strong></p>${html(said.map(line => mark === '-' ? `- ${line}` : line).join('\n'))}`)
  .join('')
