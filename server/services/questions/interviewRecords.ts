import type { Draft, InterviewInfo, InterviewInfoCollect, InterviewReply } from '@domain/records'
import type { Provides, Services } from '..'
import { createHash } from 'node:crypto'
import { formatLongDate } from '@domain/dates'
import { positionStates } from '@domain/jobs/states'
import { answerTypes } from '@domain/questions/bank'
import { escapeHtml } from '@domain/richText'
import { lazy } from '../../utils/lazy'
import { canSignIn } from '../people/users'
import { TextIndex } from '../textIndex'
import { builtInAnswer, builtInQuestions } from './builtInQuestions'
import { admissionQuestions, englishQuestions, examQuestions, generalQuestions, jobQuestions, membersAnswers, schoolQuestions } from './content'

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
 * Answers to interview questions have ids above this number, answers in the community have lower ids. Some calls accept
 * both.
 */
export const maxCommunityAnswerId = 1_000_000_000
export const isInterviewReply = (id: unknown) => Number(id) > maxCommunityAnswerId

/** A hash of the built-in questions and answers. It shows whether an upgrade has changed any of them. */
const contentHash = lazy(() => {
  const texts = [
    jobQuestions,
    generalQuestions,
    englishQuestions,
    admissionQuestions,
    schoolQuestions,
    examQuestions,
    membersAnswers,
  ]
  return createHash('sha256').update(JSON.stringify(texts.map(load => load()))).digest('hex').slice(0, 12)
})

/** Identifies a built-in question. The text isn't enough, as several companies may ask the same question. */
const keyOf = ({ question, companyName, jobName }: Pick<InterviewInfo, 'question' | 'companyName' | 'jobName'>) =>
  [question, companyName, jobName].join('\n')

/** Interview questions, answers and exam sets, including the built-in ones. */
export class InterviewRecords {
  constructor(private services: Pick<Services, 'positions' | 'profiles' | 'store' | 'users'>) {}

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
   * Adds the built-in questions when the bank is first used, which makes the server start faster. Updates the questions
   * after an upgrade that has changed their texts.
   */
  fill() {
    const { positions, profiles, store, users } = this.services
    const seeded = store.records('seeded')
    const name = `interviewQuestions ${contentHash()}`
    if (seeded.count({ name }))
      return
    store.transaction(() => {
      seeded.insert({ name })
      const before = this.questions.find({ userId: 0 })
      const known = new Map(before.map(question => [keyOf(question), question]))
      if (before.length)
        new TextIndex(store, 'questionText').clear()
      else
        this.replies.startIdsAfter(maxCommunityAnswerId)
      const openPositions = positions.records.find({ jobStatus: positionStates.open })
      const builtIn = builtInQuestions(positions.companies.find(), openPositions)
      const sets = builtIn.sets.map(({ question, year, ...set }) =>
        this.sets.put({ question, year }, { questionNum: set.questionNum }, set).id)
      const questions = builtIn.questions.map(question =>
        ({ ...question, collectId: question.collectId && sets[question.collectId - 1] }))
      let next = this.questions.insertAll(questions.filter(question => !known.has(keyOf(question))))
      const ids = questions.map(({ views: _, ...question }) => {
        const existing = known.get(keyOf(question))
        return existing ? this.questions.updateQuietly(existing, question).id : next++
      })
      // Exam sets that are no longer built in keep all their questions.
      const isGone = ({ id, collectId }: InterviewInfo) => !ids.includes(id) && (!collectId || sets.includes(collectId))
      before.filter(isGone).forEach(question => this.retire(question))

      const now = formatLongDate(store.now())
      this.updateTips(builtIn.tips.map((text, index) => builtInAnswer(ids[index], text, now)))
      const idsByQuestion = new Map(questions.map(({ question }, index) => [question, ids[index]]))
      // The answers are by sample users, who can't sign in. Real users may have the same names.
      const sampleUsers = profiles.records.find({ ifLogOff: 0 })
        .filter(({ userId }) => !canSignIn(users.records.get(userId)!))
      const members = new Map(sampleUsers.map(({ name, userId }) => [name, userId]))
      for (const { fields: [question], lines } of membersAnswers()) {
        for (const [name, text] of lines['>'].map(line => line.split(' | '))) {
          const [questionId, userId] = [idsByQuestion.get(question), members.get(name)]
          if (questionId && userId && !this.replies.count({ questionId, userId })) {
            const answer = builtInAnswer(questionId, escapeHtml(text), now)
            this.replies.insert({ ...answer, userId, replyType: answerTypes.answer })
          }
        }
      }
    })
  }

  /**
   * Deletes an obsolete built-in question. If users have answered or followed the question, it is only removed from its
   * exam set.
   */
  retire(question: InterviewInfo) {
    const { id } = question
    const isKept = this.services.store.records('interviewFollow').count({ linkId: id })
      || this.replies.find({ questionId: id }).some(({ userId }) => userId)
    if (isKept)
      return void this.questions.updateQuietly(question, { collectId: 0 })
    this.replies.remove({ questionId: id })
    this.questions.remove({ id })
  }

  private updateTips(tips: Draft<InterviewReply>[]) {
    const before = new Map(
      this.replies.find({ userId: 0, replyType: answerTypes.tip }).map(tip => [tip.questionId, tip]),
    )
    this.replies.insertAll(tips.filter(({ questionId }) => !before.has(questionId)))
    for (const { questionId, replyInfo, wordsNum } of tips) {
      const tip = before.get(questionId)
      if (tip && tip.replyInfo !== replyInfo)
        this.replies.update(tip.id, { replyInfo, wordsNum })
    }
  }
}
