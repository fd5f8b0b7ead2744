/*
 * Turns the parsed question texts into draft records for the bank, without storing anything. Exam
 * questions are first matched with the given companies and positions and gathered into sets, then
 * mixed with the other groups. The result has parallel lists of questions and tips, and sets to
 * which the questions refer by number. The caller has to replace these numbers by stored ids.
 */
import type { CompanyEntity, Draft, InterviewInfo, InterviewInfoCollect, InterviewReply, Position } from '@domain/records'
import type { QuestionText } from './content'
import { answerTypes, bankAnswerStates, bankQuestionStates, publishedStates } from '@domain/questions/bank'
import { jobCategories } from '@domain/tables/jobs'
import { groupBy } from '@domain/tables/rows'
import { jobMeant } from '../professions/jobsMeant'
import { admissionQuestions, englishQuestions, examQuestions, generalQuestions, jobQuestions, schoolQuestions, tipsOf } from './content'

/**
 * Defaults for any new question: private and not yet reviewed. `userId` 0 marks a question as
 * built-in, and `fill` may update or retire such questions, so a user's question needs its own
 * `userId`.
 */
export const newQuestion: Draft<InterviewInfo> = {
  userId: 0,
  question: '',
  questionDesc: '',
  companyId: 0,
  companyName: '',
  jobId: 0,
  jobName: '',
  jobOneId: 0,
  collectId: 0,
  sort: 0,
  topics: [],
  views: 0,
  status: bankQuestionStates.private,
  auditStatus: 0,
  rejectionReason: '',
}

const categories = new Map(jobCategories.map(({ nameOne, id }) => [nameOne, id]))
/** The ids of a job and its main category, or 0. */
export function jobIds(jobName: string) {
  const job = jobMeant(jobName)
  return job ? { jobId: job.id, jobOneId: categories.get(job.nameOne)! } : { jobId: 0, jobOneId: 0 }
}

/** The built-in questions with tips, and the exam sets of companies that have sample positions. */
export function builtInQuestions(companies: CompanyEntity[], positions: Position[], firstSet = 1) {
  // `fields` come last and replace the defaults. Topics given there therefore replace the heading,
  // they aren't added to it.
  const question = (written: QuestionText, fields: Partial<Draft<InterviewInfo>>) => ({
    written,
    entry: {
      ...newQuestion,
      question: written.fields[0],
      topics: [written.heading[0]],
      ...publishedStates,
      ...fields,
    } as Draft<InterviewInfo>,
  })

  const employers = new Map(companies.map(company => [company.companyNickName, company]))
  // The key joins the company id and the position's own name, the value is the name of the job in
  // the table.
  const kinds = new Map(positions.map(({ companyId, jobName, jobThree }) => [companyId + jobName, jobThree]))
  const sets: Draft<InterviewInfoCollect>[] = []
  const exams = examQuestions().flatMap((written) => {
    const { heading: [name], subheading: [position, year], fields: [topic, text] } = written
    const company = employers.get(name)
    const jobName = company && kinds.get(company.id + position)
    // Skips exam questions whose company or position isn't among the given ones, so no empty set
    // is created for them.
    if (!jobName)
      return []
    const place = { companyId: company.id, companyName: company.companyName, jobName, ...jobIds(jobName) }
    const title = `${name}${jobName}真题`
    // Only the last set is compared, so the questions of a set must stand together in the text.
    if (sets.at(-1)?.question !== title) {
      const { jobOneId, ...names } = place
      sets.push({ ...names, question: title, year, questionNum: 0, views: 0 })
    }
    // Counts the question in its set and uses the new count as its place, starting at 1. With
    // `firstSet` 1, questions of the second set get `collectId` 2, while 0 means no set.
    const sort = ++sets.at(-1)!.questionNum
    return question(written, { ...place, question: text, topics: [topic], collectId: firstSet + sets.length - 1, sort })
  })

  const groups = [
    exams,
    englishQuestions().map(written => question(written, { topics: ['英文面试'] })),
    admissionQuestions().map(written => question(written, { topics: ['升学面试', written.heading[0]] })),
    schoolQuestions().filter(({ subheading: [,, needs] }) => !needs).map(written => question(written, { topics: ['升学面试', written.heading[0]] })),
    // Each category of jobs is a group of its own, so that the questions of different categories are mixed, too.
    ...groupBy(jobQuestions().map(written => ({ category: written.heading[0], written })), 'category').map(([, own]) =>
      own.map(({ written }) => question(written, { jobName: written.fields[1], ...jobIds(written.fields[1]) }))),
    generalQuestions().map(written => question(written, {})),
  ]
  // Mixes the groups, so that each screen of the list has questions from all of them. The list shows the last questions
  // first.
  const mixed = groups
    .flatMap(group => group.map((question, index) => ({ ...question, place: index / group.length })))
    .sort((a, b) => b.place - a.place)
  // Questions and tips must keep the same order, as `fill` joins them by index. In the mix, a
  // group of four has the places 0, 0.25, 0.5 and 0.75, a group of two 0 and 0.5. The highest
  // places come first, so each group's first question ends up near the end.
  return { sets, questions: mixed.map(({ entry }) => entry), tips: mixed.map(({ written }) => tipsOf(written)) }
}

/**
 * Makes a tip by default. For answers of sample users, `fill` replaces `userId` and `replyType`.
 * `replyInfo` is HTML, so plain text must be escaped before, and `wordsNum` counts the markup too.
 */
export const builtInAnswer = (questionId: number, replyInfo: string, gmtReply: string): Draft<InterviewReply> => ({
  questionId,
  userId: 0,
  replyType: answerTypes.tip,
  replyInfo,
  wordsNum: replyInfo.length,
  status: bankAnswerStates.published,
  ifGiveIntegral: 0,
  gmtReply,
  views: 0,
})
