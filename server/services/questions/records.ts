/*
 * Keeps interview questions, replies and company sets in the store and brings the house's own
 * texts into them. The getters call `fill`, which looks in `seeded` for a digest of the texts and
 * returns if it is there. Otherwise one transaction matches the house's questions, those of user
 * 0, with the current ones, retires those that are gone, and then renews tips and adds members'
 * answers. Tips and answers come last because they need the ids of the questions.
 */
import type { Draft, InterviewInfo, InterviewInfoCollect, InterviewReply } from '@domain/records'
import type { Provides, Services } from '..'
import { createHash } from 'node:crypto'
import { formatLongDate } from '@domain/dates'
import { escapeHtml } from '@domain/richText'
import { lazy } from '../../lazy'
import { canSignIn } from '../people/users'
import { TextIndex } from '../textIndex'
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
/**
 * Numeric strings count too, while `undefined` becomes NaN and gives false. The limit itself is no
 * reply.
 */
export const isInterviewReply = (id: unknown) => Number(id) > repliesAfter

/**
 * Only the texts enter the digest: new companies or jobs alone don't make `fill` run again.
 */
const edition = lazy(() => {
  const texts = [
    jobQuestions,
    generalQuestions,
    englishQuestions,
    admissionQuestions,
    schoolQuestions,
    examQuestions,
    membersAnswers,
  ]
  return createHash('sha256').update(JSON.stringify(texts.map(read => read()))).digest('hex').slice(0, 12)
})

/** Several companies may ask the same. */
const placeIn = ({ question, companyName, jobName }: Pick<InterviewInfo, 'question' | 'companyName' | 'jobName'>) =>
  [question, companyName, jobName].join('\n')

/** Questions of interviews, their answers and the sets of companies. */
export class InterviewRecords {
  constructor(private services: Pick<Services, 'jobs' | 'profiles' | 'store' | 'users'>) {}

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
   * have changed, a server of before has those of now.
   */
  fill() {
    const { jobs, profiles, store, users } = this.services
    const seeded = store.records('seeded')
    const name = `interviewQuestions ${edition()}`
    if (seeded.count({ name }))
      return
    store.transaction(() => {
      // This must come first: `this.questions` and the other getters below call `fill` again, and
      // only this record makes those inner calls return at once.
      seeded.insert({ name })
      const before = this.questions.find({ userId: 0 })
      const known = new Map(before.map(one => [placeIn(one), one]))
      if (before.length)
        new TextIndex(store, 'questionText').clear()
      else
        this.replies.countFrom(repliesAfter)
      const own = ownQuestions(jobs.companies.find(), jobs.records.find({ jobStatus: 1 }))
      const sets = own.sets.map(({ question, year, ...set }) =>
        this.sets.put({ question, year }, { questionNum: set.questionNum }, set).id)
      // `collectId` comes as a position in `own.sets` that starts at 1, and becomes the id of the
      // stored set: 3 turns into `sets[2]`. A question without a set keeps its empty value.
      const questions = own.questions.map(one => ({ ...one, collectId: one.collectId && sets[one.collectId - 1] }))
      let next = this.questions.insertAll(questions.filter(one => !known.has(placeIn(one))))
      // Ids must stay in the order of `questions`, as tips are matched by index. If only the
      // second of three questions is new, it takes `next` and the others keep their ids. `views`
      // is left out so that an update doesn't reset what was counted.
      const ids = questions.map(({ views: _, ...one }) => {
        const same = known.get(placeIn(one))
        return same ? this.questions.note(same, one).id : next++
      })
      // Sets stay whole, also where nobody asks for them any more.
      const isOver = ({ id, collectId }: InterviewInfo) => !ids.includes(id) && (!collectId || sets.includes(collectId))
      before.filter(isOver).forEach(one => this.retire(one))

      const now = formatLongDate(store.now())
      this.renewTips(own.tips.map((text, index) => ownReply(ids[index], text, now)))
      const places = new Map(questions.map(({ question }, index) => [question, ids[index]]))
      // Others may bear the same name.
      const invented = profiles.records.find({ ifLogOff: 0 })
        .filter(({ userId }) => !canSignIn(users.records.get(userId)!))
      const members = new Map(invented.map(({ name, userId }) => [name, userId]))
      for (const { fields: [question], lines } of membersAnswers()) {
        for (const [name, text] of lines['>'].map(line => line.split(' | '))) {
          const [questionId, userId] = [places.get(question), members.get(name)]
          // Answers to unknown questions or by unknown names are skipped, and a member who has
          // already replied to the question gets no second reply.
          if (questionId && userId && !this.replies.count({ questionId, userId }))
            this.replies.insert({ ...ownReply(questionId, escapeHtml(text), now), userId, replyType: 1 })
        }
      }
    })
  }

  /** Takes a question out that the house asks no more, unless somebody has answered or kept it. */
  retire(question: InterviewInfo) {
    const { id } = question
    const isKept = this.services.store.records('interviewFollow').count({ linkId: id })
      || this.replies.find({ questionId: id }).some(({ userId }) => userId)
    // The question only leaves its set. Its id stays, so that replies and follows still find it.
    if (isKept)
      return void this.questions.note(question, { collectId: 0 })
    // Only replies without a user are left at this point.
    this.replies.remove({ questionId: id })
    this.questions.remove({ id })
  }

  private renewTips(tips: Draft<InterviewReply>[]) {
    // Tips are matched by question, so a changed one is rewritten under its old id.
    const before = new Map(this.replies.find({ userId: 0, replyType: 2 }).map(tip => [tip.questionId, tip]))
    this.replies.insertAll(tips.filter(({ questionId }) => !before.has(questionId)))
    for (const { questionId, replyInfo, wordsNum } of tips) {
      const tip = before.get(questionId)
      if (tip && tip.replyInfo !== replyInfo)
        this.replies.update(tip.id, { replyInfo, wordsNum })
    }
  }
}
