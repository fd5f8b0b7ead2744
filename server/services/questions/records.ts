import type { InterviewInfo, InterviewInfoCollect, InterviewReply } from '@domain/records'
import type { Provides, Services } from '..'
import { createHash } from 'node:crypto'
import { formatLongDate } from '@domain/dates'
import { escapeHtml } from '@domain/richText'
import { once } from '../../once'
import { admissionQuestions, englishQuestions, examQuestions, generalQuestions, jobQuestions, membersAnswers, schoolQuestions } from './content'
import { ownQuestions, ownReply } from './ownQuestions'

declare module '../../store' {
  interface Kinds {
    interviewInfo: InterviewInfo
    interviewReply: InterviewReply
    interviewInfoCollect: InterviewInfoCollect
  }
}

declare module '..' {
  interface Services { interviewRecords: InterviewRecords }
}

export const provides: Provides = {
  interviewRecords: services => new InterviewRecords(services),
}

/**
 * Answers to interview questions have ids above this one, and those of the community below: some calls take either.
 */
export const repliesAfter = 1_000_000_000
export const isInterviewReply = (id: unknown) => Number(id) > repliesAfter

const edition = once(() => {
  const texts = [jobQuestions, generalQuestions, englishQuestions, admissionQuestions, schoolQuestions, examQuestions]
  return createHash('sha256').update(JSON.stringify(texts.map(read => read()))).digest('hex').slice(0, 12)
})

/** Several companies may ask the same. */
const placeIn = ({ question, companyName, jobName }: Pick<InterviewInfo, 'question' | 'companyName' | 'jobName'>) =>
  [question, companyName, jobName].join('\n')

/** Questions of interviews, their answers and the sets of companies. */
export class InterviewRecords {
  constructor(private services: Pick<Services, 'jobs' | 'profiles' | 'store'>) {}

  get questions() {
    this.fill()
    return this.services.store.records('interviewInfo')
  }

  get replies() {
    this.fill()
    return this.services.store.records('interviewReply')
  }

  get sets() {
    this.fill()
    return this.services.store.records('interviewInfoCollect')
  }

  /**
   * The house's own questions come in when the bank is first used: a start needn't wait for them. Whenever their texts
   * have changed, a server of before gets the questions that it lacks, and the ways to answer as they read now.
   */
  fill() {
    const seeded = this.services.store.records('seeded')
    const name = `interviewQuestions ${edition()}`
    if (seeded.count({ name }))
      return
    this.services.store.transaction(() => {
      seeded.insert({ name })
      const own = ownQuestions(this.services.jobs.companies.find(), this.services.jobs.records.find())
      // A server of before has its sets, too.
      const before = this.questions.find({ userId: 0 })
      this.renewTips(before, own)
      const known = new Set(before.map(({ question }) => question))
      const isNew = own.questions.map(({ question }) => !known.has(question))
      const questions = own.questions.filter((_, index) => isNew[index])
      const tips = own.tips.filter((_, index) => isNew[index])
      if (!known.size) {
        this.replies.countFrom(repliesAfter)
        this.sets.insertAll(own.sets)
      }
      const first = this.questions.insertAll(questions)
      const now = formatLongDate(this.services.store.now())
      const places = new Map(questions.map(({ question }, index) => [question, first + index]))
      const members = new Map(
        this.services.profiles.records.find({ ifLogOff: 0 }).map(({ name, userId }) => [name, userId]),
      )
      this.replies.insertAll([
        ...tips.map((text, index) => ownReply(first + index, text, now)),
        ...membersAnswers().flatMap(({ fields: [question], lines }) =>
          lines['>']
            .map(line => line.split(' | '))
            .flatMap(([name, text]) =>
              members.has(name) && places.has(question)
                ? {
                    ...ownReply(places.get(question)!, escapeHtml(text), now),
                    userId: members.get(name)!,
                    replyType: 1 as const,
                  }
                : [],
            ),
        ),
      ])
    })
  }

  private renewTips(before: InterviewInfo[], { questions, tips }: ReturnType<typeof ownQuestions>) {
    const now = new Map(questions.map((question, index) => [placeIn(question), tips[index]]))
    const places = new Map(before.map(question => [question.id, placeIn(question)]))
    for (const { id, questionId, replyInfo } of before.length ? this.replies.find({ userId: 0, replyType: 2 }) : []) {
      const text = now.get(places.get(questionId) ?? '')
      if (text && text !== replyInfo)
        this.replies.update(id, { replyInfo: text, wordsNum: text.length })
    }
  }
}
