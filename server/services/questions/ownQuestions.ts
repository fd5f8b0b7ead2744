/*
 * Turns the written texts from `./content` into drafts: sets of exam questions, one mixed list of
 * questions, and a tip for each question. Every text stays paired with its draft until the mixed
 * list is sorted, so that questions and tips come out in the same order. The drafts have no ids,
 * which is why `ownReply` takes the id of the question as an argument.
 */
import type { CompanyEntity, Draft, InterviewInfo, InterviewInfoCollect, InterviewReply, Position } from '@domain/records'
import type { Written } from './content'
import { jobCategories } from '@domain/tables/jobs'
import { grouped } from '@domain/tables/rows'
import { jobMeant } from '../professions/professions'
import { admissionQuestions, englishQuestions, examQuestions, generalQuestions, jobQuestions, schoolQuestions, tipsOf } from './content'

/**
 * Copies made by spreading share this `topics` array, so replace it in a copy instead of pushing
 * to it.
 */
export const newInterview: Draft<InterviewInfo> = {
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
  status: -1,
  auditStatus: 0,
  rejectionReason: '',
}

const categories = new Map(jobCategories.map(({ nameOne, id }) => [nameOne, id]))
/** Where a job stands in the table of jobs, whatever people call it. */
export function placeOf(jobName: string) {
  const job = jobMeant(jobName)
  // Zeros stand for a job that the table doesn't know. The assertion relies on every job's
  // `nameOne` being in `jobCategories`.
  return job ? { jobId: job.id, jobOneId: categories.get(job.nameOne)! } : { jobId: 0, jobOneId: 0 }
}

/** The questions of the house, each with a way to answer it, and what the companies of the house's positions ask. */
export function ownQuestions(companies: CompanyEntity[], positions: Position[], firstSet = 1) {
  // `fields` comes last, so a group can override the question, topics and status that are set
  // here.
  const question = (written: Written, fields: Partial<Draft<InterviewInfo>>) => ({
    written,
    entry: {
      ...newInterview,
      question: written.fields[0],
      topics: [written.one[0]],
      status: 1,
      auditStatus: 1,
      ...fields,
    } as Draft<InterviewInfo>,
  })

  const employers = new Map(companies.map(company => [company.companyNickName, company]))
  // The key is the company's id followed directly by the job name, and the lookup below must build
  // it the same way.
  const kinds = new Map(positions.map(({ companyId, jobName, jobThree }) => [companyId + jobName, jobThree]))
  const sets: Draft<InterviewInfoCollect>[] = []
  const exams = examQuestions().flatMap((written) => {
    const { one: [name], two: [position, year], fields: [topic, text] } = written
    const company = employers.get(name)
    const jobName = company && kinds.get(company.id + position)
    // An exam question is dropped if its company is unknown or has no such position.
    if (!jobName)
      return []
    const place = { companyId: company.id, companyName: company.companyName, jobName, ...placeOf(jobName) }
    const title = `${name}${jobName}真题`
    // Only the latest set is compared, so the questions of one company and job must follow each
    // other in the text. The set takes its year from its first question.
    if (sets.at(-1)?.question !== title) {
      const { jobOneId, ...names } = place
      sets.push({ ...names, question: title, year, questionNum: 0, views: 0 })
    }
    // Counts up in the set itself: the third question gets `sort` 3, and the set ends with its
    // total. `collectId` assumes that the sets are stored in this order with consecutive ids from
    // `firstSet`: with 1, the second set is 1 + 2 - 1 = 2.
    const sort = ++sets.at(-1)!.questionNum
    return question(written, { ...place, question: text, topics: [topic], collectId: firstSet + sets.length - 1, sort })
  })

  const groups = [
    exams,
    englishQuestions().map(written => question(written, { topics: ['英文面试'] })),
    admissionQuestions().map(written => question(written, { topics: ['升学面试', written.one[0]] })),
    schoolQuestions().filter(({ two: [,, needs] }) => !needs).map(written => question(written, { topics: ['升学面试', written.one[0]] })),
    // Each category by itself, so that no screen is all about accounting.
    ...grouped(jobQuestions().map(written => ({ category: written.one[0], written })), 'category').map(([, own]) =>
      own.map(({ written }) => question(written, { jobName: written.fields[1], ...placeOf(written.fields[1]) }))),
    generalQuestions().map(written => question(written, {})),
  ]
  // So that each screen of the list shows a bit of everything, the questions that everybody gets first: the latest
  // stand on top.
  const all = groups
    .flatMap(group => group.map((one, index) => ({ ...one, place: index / group.length })))
    .sort((a, b) => b.place - a.place)
  // Both lists come from the same sorted array, so the tip at an index belongs to the question at
  // that index. A group of four has the places 0, 0.25, 0.5 and 0.75, and a group of two has 0 and
  // 0.5, so the first question of each group ends up at the end of the list.
  return { sets, questions: all.map(({ entry }) => entry), tips: all.map(({ written }) => tipsOf(written)) }
}

/**
 * With `userId` 0, `InterviewReplies.shown` uses the author of tips instead of a profile.
 */
export const ownReply = (questionId: number, replyInfo: string, gmtReply: string): Draft<InterviewReply> => ({
  questionId,
  userId: 0,
  replyType: 2,
  replyInfo,
  wordsNum: replyInfo.length,
  status: 1,
  ifGiveIntegral: 0,
  gmtReply,
  views: 0,
})
