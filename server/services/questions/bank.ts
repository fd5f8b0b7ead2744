import type { Interview, InterviewCompany, InterviewInfo, InterviewInfoCollect, User } from '@domain/records'
import type { Provides } from '..'
import type { Store } from '../../store'
import type { Mark } from '../community/marks'
import type { Jobs } from '../jobs/jobs'
import type { InterviewRecords } from './records'
import type { InterviewReplies } from './replies'
import { industryTree, mainIndustry } from '@domain/tables/industries'
import { grouped } from '@domain/tables/rows'
import { Refusal } from '../../refusals'
import { Marks } from '../community/marks'
import { callsAJob, jobsMeant } from '../professions/professions'
import { shareOf, TextIndex } from '../textIndex'

declare module '../../store' {
  interface Kinds { interviewFollow: Mark }
}

declare module '..' {
  interface Services { bank: Bank }
}

export const provides: Provides = {
  bank: ({ store, interviewRecords, interviewReplies, jobs }) =>
    new Bank(store, interviewRecords, interviewReplies, jobs),
}

/** Questions that everybody may read. */
const open = { status: 1, auditStatus: 1 } as const

/** What people write behind what they look for. */
const around = /(?:常见|高频|经典)?(?:结构化)?(?:(?:面试|笔试)(?:真题|问题|题目|题库|题|经验)?|真题|题库|结构化)$/

/** 护士面试题 is 护士: everything here is asked in interviews. */
export const lookedFor = (typed: string) => typed.replace(around, '').trim()

/** What a search looks through. */
const searched = ({ question, companyName, jobName, topics }: InterviewInfo) => [question, companyName, jobName, ...topics].join(' ')

/** What is asked in interviews, and the sets of companies. */
export class Bank {
  readonly followed: Marks
  private texts: TextIndex

  constructor(
    private store: Store,
    private all: InterviewRecords,
    private replies: InterviewReplies,
    private jobs: Jobs,
  ) {
    this.followed = new Marks(store, 'interviewFollow')
    this.texts = new TextIndex(store, 'interviewText')
  }

  get records() {
    return this.all.questions
  }

  get sets() {
    return this.all.sets
  }

  /** A question that the caller may read: their own at any time. */
  get(id: unknown, user?: { id: number }): InterviewInfo {
    const question = this.records.get(id)
    if (!question || !(question.userId === user?.id || (question.status === 1 && question.auditStatus === 1)))
      throw new Refusal('面试题不存在或已删除', 404)
    return question
  }

  latest({ industryId, companyName }: Record<string, any>, asked: Record<string, any>, user?: User) {
    const where = {
      ...open,
      ...(Number(industryId) && { jobOneId: Number(industryId) }),
      ...(companyName && { companyName }),
    }
    return this.records.page(where, asked, { show: question => this.shown(question, user) })
  }

  /** How many everybody may read. */
  count() {
    return this.records.count(open)
  }

  shown(question: InterviewInfo, user?: User): Interview {
    const company = question.companyId ? this.jobs.companies.get(question.companyId) : undefined
    const [replyFriendNum, replySkillsNum] = ([1, 2] as const).map(type => this.replies.count(question.id, type))
    return {
      ...question,
      companyNickName: company?.companyNickName ?? '',
      companyLogo: company?.companyLogo ?? '',
      replyFriendNum,
      replySkillsNum,
      replyNum: replyFriendNum + replySkillsNum,
      followNum: this.followed.count(question.id),
      ifFollow: this.followed.has(user, question.id),
    }
  }

  read(id: unknown) {
    const question = this.records.get(id)
    if (question)
      this.records.note(question, { views: question.views + 1 })
  }

  // Search

  /**
   * Questions for the job that a text names, and those with all its words in them, in their company or their job; where
   * these are few, also what comes close.
   */
  search(typed: string, limit = 50) {
    this.indexAll()
    const text = lookedFor(typed)
    if (!text)
      return this.records.find(open, { latestFirst: true, limit: typed.trim() ? limit : 0 })
    const jobId = callsAJob(text) ? jobsMeant(text).map(({ id }) => id) : []
    const ofJob = jobId.length ? this.records.find({ ...open, jobId }, { latestFirst: true, limit }) : []
    const others = this.readable(this.texts.find(text, limit))
    const found = [...ofJob, ...others.filter(({ id }) => !ofJob.some(question => question.id === id))].slice(0, limit)
    const near
      = found.length < 5 ? this.similar(text, 20).filter(question => shareOf(text, searched(question)) > 0.5) : []
    return [...found, ...near.filter(({ id }) => !found.some(question => question.id === id))]
  }

  /** Questions that ask nearly the same. */
  similar(text: string, limit = 10) {
    this.indexAll()
    return this.readable(this.texts.similar(text, limit))
  }

  private readable(ids: number[]) {
    const found = new Map((ids.length ? this.records.find({ id: ids }) : []).map(question => [question.id, question]))
    return ids
      .map(id => found.get(id))
      .filter(question => question?.status === 1 && question.auditStatus === 1) as InterviewInfo[]
  }

  /** What was added since the last search is indexed by the next one. */
  private indexAll() {
    this.all.fill()
    this.store.transaction(() => {
      for (let more = true; more;) {
        const added = this.store
          .prepared('select id, data from "interviewInfo" where id > ? order by id limit 5000')
          .all(this.texts.last()) as { id: number, data: string }[]
        added.forEach(({ id, data }) => this.texts.add(id, searched(JSON.parse(data))))
        more = added.length === 5000
      }
    })
  }

  // Writing

  /** Opens a question to everybody, or refuses it. */
  decide(id: number, reason?: string) {
    const question = this.records.update(id, {
      auditStatus: 1,
      status: reason === undefined ? 1 : 0,
      rejectionReason: reason ?? '',
    })
    this.indexAll()
    this.texts.change(question.id, searched(question))
    return question
  }

  /** Takes a question away, as long as nobody else has answered it. */
  remove(question: InterviewInfo) {
    const replies = this.replies.records.find({ questionId: question.id })
    if (replies.some(({ userId, status }) => ![0, question.userId].includes(userId) && status !== -1))
      throw new Refusal('问题已有作答，无法删除!')
    replies.forEach(reply => this.replies.remove(reply))
    this.records.remove({ id: question.id })
    this.followed.forget(question.id)
    this.texts.remove(question.id)
  }

  // Exam sets

  /** Companies with exam sets; `industryId` is one of the main industries. */
  companiesWithSets(industryId?: unknown): InterviewCompany[] {
    const industry = industryTree.find(({ id }) => id === Number(industryId))?.label
    const sets = grouped(this.sets.find(), 'companyId')
    return sets.flatMap(([companyId, own]) => {
      const { companyName, companyNickName, companyLogo, industryName } = this.jobs.company(companyId)
      if (industry && mainIndustry(industryName) !== industry)
        return []
      const sum = (field: 'questionNum' | 'views') => own.reduce((all, set) => all + set[field], 0)
      return {
        companyId,
        companyName,
        companyNickName,
        companyLogo,
        questionNum: sum('questionNum'),
        views: sum('views'),
        jobNum: own.length,
      }
    })
  }

  questionsOf(set: InterviewInfoCollect) {
    return this.records.find({ collectId: set.id }, { by: 'sort' })
  }
}
