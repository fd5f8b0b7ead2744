import type { Interview, InterviewCompany, InterviewInfo, InterviewInfoCollect, InterviewReply, ShownInterviewReply, User } from '@domain/records'
import type { Provides } from '..'
import type { Store } from '../../store'
import type { Mark } from '../community/marks'
import type { Reactions } from '../community/reactions'
import type { Jobs } from '../jobs/jobs'
import type { Ledger } from '../money/ledger'
import type { Profiles } from '../people/profiles'
import { formatLongDate } from '@domain/dates'
import { unlockPrices } from '@domain/questions/bank'
import { escapeHtml } from '@domain/richText'
import { industries, industryTree } from '@domain/tables/industries'
import { grouped } from '@domain/tables/rows'
import { pageAsked } from '../../listPage'
import { Refusal } from '../../refusals'
import { Marks } from '../community/marks'
import { shareOf, TextIndex } from '../textIndex'
import { membersAnswers } from './content'
import { ownQuestions, ownReply } from './ownQuestions'

declare module '../../store' {
  interface Kinds {
    interviewInfo: InterviewInfo
    interviewReply: InterviewReply
    interviewInfoCollect: InterviewInfoCollect
    interviewFollow: Mark
    interviewUnlock: Mark
  }
}

declare module '..' {
  interface Services { bank: Bank }
}

export const provides: Provides = {
  bank: ({ store, jobs, profiles, reactions, points }) => new Bank(store, jobs, profiles, reactions, points),
}

/** Questions that everybody may read. */
const open = { status: 1, auditStatus: 1 } as const
/** Somebody who hasn't unlocked a question reads so many of its answers. */
const free = 2

/** What a search looks through. */
const searched = ({ question, companyName, jobName, topics }: InterviewInfo) => [question, companyName, jobName, ...topics].join(' ')

/** What is asked in interviews, and how others have answered. */
export class Bank {
  readonly followed: Marks
  private unlocked: Marks
  private texts: TextIndex

  constructor(
    private store: Store,
    private jobs: Jobs,
    private profiles: Profiles,
    private reactions: Reactions,
    private points: Ledger,
  ) {
    this.followed = new Marks(store, 'interviewFollow')
    this.unlocked = new Marks(store, 'interviewUnlock')
    this.texts = new TextIndex(store, 'interviewText')
  }

  get records() {
    this.fill()
    return this.store.records('interviewInfo')
  }

  get replies() {
    this.fill()
    return this.store.records('interviewReply')
  }

  get sets() {
    this.fill()
    return this.store.records('interviewInfoCollect')
  }

  /** The house's own questions come in when the bank is first used: a start needn't wait for them. */
  private fill() {
    const seeded = this.store.records('seeded')
    const name = 'moreInterviewQuestions'
    if (seeded.count({ name }))
      return
    this.store.transaction(() => {
      seeded.insert({ name })
      const own = ownQuestions(this.jobs.companies.find(), this.jobs.records.find())
      // A server of before has the first of them, and its sets.
      const known = new Set(this.records.find({ userId: 0 }).map(({ question }) => question))
      const isNew = own.questions.map(({ question }) => !known.has(question))
      const questions = own.questions.filter((_, index) => isNew[index])
      const tips = own.tips.filter((_, index) => isNew[index])
      if (!known.size)
        this.sets.insertAll(own.sets)
      const first = this.records.insertAll(questions)
      const now = formatLongDate(this.store.now())
      const places = new Map(questions.map(({ question }, index) => [question, first + index]))
      const members = new Map(this.profiles.records.find({ ifLogOff: 0 }).map(({ name, userId }) => [name, userId]))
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
    const [replyFriendNum, replySkillsNum] = [1, 2].map(
      replyType => this.repliesTo(question.id, replyType, { limit: 1 }).total,
    )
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

  private repliesTo(questionId: number, replyType: number, asked: Record<string, any>) {
    return this.replies.page({ questionId, replyType, status: 1 }, asked)
  }

  /** The house's own way to answer. */
  tipTo({ id }: InterviewInfo): InterviewReply | undefined {
    return this.repliesTo(id, 2, { limit: 1 }).records[0]
  }

  read(id: unknown) {
    const question = this.records.get(id)
    if (question)
      this.records.note(question, { views: question.views + 1 })
  }

  // Search

  /**
   * Questions with all words of a text in them, in their company or their job; where these are few, also what comes
   * close.
   */
  search(text: string, limit = 50) {
    this.indexAll()
    const found = this.readable(this.texts.find(text, limit))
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
    this.fill()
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
    const replies = this.replies.find({ questionId: question.id })
    if (replies.some(({ userId, status }) => ![0, question.userId].includes(userId) && status !== -1))
      throw new Refusal('问题已有作答，无法删除!')
    replies.forEach(reply => this.removeReply(reply))
    this.records.remove({ id: question.id })
    this.followed.forget(question.id)
    this.texts.remove(question.id)
  }

  // Answers

  /** The user's own answer: each has one for a question. */
  replyOf(user: { id: number }, questionId: number) {
    return this.replies.first({ questionId, userId: user.id })
  }

  /** An answer that is open to others. */
  publishedReply(id: unknown) {
    const reply = this.replies.get(id)
    if (reply?.status !== 1)
      throw new Refusal('回答不存在或已删除', 404)
    return reply
  }

  /** Writes the user's answer down, in the place of an earlier one. */
  answer(user: User, question: InterviewInfo, text: string, status: InterviewReply['status'] = 0) {
    this.profiles.of(user)
    const before = this.replyOf(user, question.id)
    const written = {
      replyInfo: escapeHtml(text),
      wordsNum: text.length,
      status,
      gmtReply: formatLongDate(this.store.now()),
    }
    return before
      ? this.replies.update(before.id, written)
      : this.replies.insert({
          ...written,
          questionId: question.id,
          userId: user.id,
          replyType: 1,
          ifGiveIntegral: 0,
          views: 0,
        })
  }

  removeReply({ id }: InterviewReply) {
    this.replies.remove({ id })
    this.reactions.forget('interviewAnswer', id)
  }

  shownReply(reply: InterviewReply, user?: User): ShownInterviewReply {
    const { helpNum, ifHelp, commentNum } = this.reactions.to('interviewAnswer', reply.id, user)
    // Nobody needs a name in the community to answer.
    const profile = reply.userId ? this.profiles.shown(reply.userId, user) : undefined
    return {
      ...reply,
      helpNum,
      ifHelp,
      commentNum,
      userHomepageVo: profile && { ...profile, name: profile.name || '职友' },
    }
  }

  /** Members read everything; others unlock the answers of one question. */
  hasUnlocked(user: User | undefined, questionId: number) {
    return !!user && (!!user.ifMember || this.unlocked.has(user, questionId))
  }

  /**
   * Answers of others. Whoever hasn't unlocked them gets the first ones and the number of all: the rest doesn't leave
   * the server.
   */
  answers(questionId: number, asked: Record<string, any>, user?: User) {
    const where = { questionId, replyType: 1, status: 1 }
    const ifUnlock = this.hasUnlocked(user, questionId)
    const list = this.replies.page(where, ifUnlock ? asked : { page: 1, limit: free }, {
      show: reply => this.shownReply(reply, user),
    })
    if (!ifUnlock) {
      Object.assign(list, { pages: 1, totalPage: 1 })
      if (pageAsked(asked).current > 1)
        list.records = list.list = []
    }
    // The answer that somebody has pointed at stands first.
    const place = list.records.findIndex(({ id }) => id === Number(asked.replyId))
    list.records.unshift(...(place > 0 ? list.records.splice(place, 1) : []))
    return { list, ifUnlock, lockedNum: ifUnlock ? 0 : Math.max(list.total - free, 0), boutiqueAnswerNum: 0 }
  }

  /** Ways to answer, free for everybody. */
  tips(questionId: number, asked: Record<string, any>, user?: User) {
    return this.replies.page({ questionId, replyType: 2, status: 1 }, asked, {
      show: reply => this.shownReply(reply, user),
    })
  }

  /** Takes the points that the user has agreed to, once. */
  unlock(user: User, questionId: number, spend: unknown) {
    if (this.hasUnlocked(user, questionId))
      return
    if (this.repliesTo(questionId, 1, { limit: 1 }).total <= free)
      throw new Refusal('目前的回答都可以直接看，不需要解锁')
    if (!Object.values<unknown>(unlockPrices).includes(Number(spend)))
      throw new Refusal('价格已变化，请刷新后再试')
    this.points.spend(user, Number(spend), '解锁面试题回答')
    this.unlocked.add(user, questionId)
  }

  // Exam sets

  /** Companies with exam sets; `industryId` is one of the main industries. */
  companiesWithSets(industryId?: unknown): InterviewCompany[] {
    const industry = industryTree.find(({ id }) => id === Number(industryId))?.label
    const sets = grouped(this.sets.find(), 'companyId')
    return sets.flatMap(([companyId, own]) => {
      const { companyName, companyNickName, companyLogo, industryName } = this.jobs.company(companyId)
      if (industry && industries.find(({ name }) => name === industryName)?.main !== industry)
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
