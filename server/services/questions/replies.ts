import type { ListPage } from '@domain/calls'
import type { InterviewInfo, InterviewReply, ShownInterviewReply, User } from '@domain/records'
import type { Provides, Services } from '..'
import type { Mark } from '../community/marks'
import { createHash } from 'node:crypto'
import { formatLongDate } from '@domain/dates'
import { unlockPrices } from '@domain/questions/bank'
import { escapeHtml, plainLines } from '@domain/richText'
import { pageRange } from '../../pagination'
import { Refusal } from '../../refusals'
import { Marks } from '../community/marks'
import { stranger } from '../community/posts'

declare module '../../store' {
  interface Kinds { interviewUnlock: Mark, interviewReward: Mark }
}

declare module '..' {
  interface Services { interviewReplies: InterviewReplies }
}

export const provides: Provides = {
  interviewReplies: services => new InterviewReplies(services),
}

/** Who shows ways to answer. */
const house = { ...stranger, name: 'Velto面试指南', ifFollow: false, ifTutor: 0, ifMember: 0, ifLifeMember: 0 } as const

/** Who has read an answer can show it to others, also where it is locked: only they know this, and links say it. */
const codeOf = ({ id, userId, gmtCreate }: InterviewReply) =>
  createHash('sha256').update([id, userId, gmtCreate].join()).digest('hex').slice(0, 12)

/** Somebody who hasn't unlocked a question reads so many of its answers. */
const free = 2

/** How others have answered the questions of interviews, and how the house would. */
export class InterviewReplies {
  private unlocked: Marks
  /** For which questions somebody was rewarded whose answer is gone: another one earns nothing more. */
  private rewarded: Marks

  constructor(private services: Pick<Services, 'interviewRecords' | 'points' | 'profiles' | 'reactions' | 'store'>) {
    const { store } = services
    this.unlocked = new Marks(store, 'interviewUnlock')
    this.rewarded = new Marks(store, 'interviewReward')
  }

  get records() {
    return this.services.interviewRecords.replies
  }

  /** How many everybody may read: of members (1), or of the house (2). */
  count(questionId: number, replyType: 1 | 2) {
    return this.records.count({ questionId, replyType, status: 1 })
  }

  /** The house's own way to answer. */
  tipTo({ id }: InterviewInfo): InterviewReply | undefined {
    return this.records.first({ questionId: id, replyType: 2, status: 1 }, { latestFirst: true })
  }

  /** The user's own answer: each has one for a question. */
  of(user: { id: number }, questionId: number) {
    return this.records.first({ questionId, userId: user.id })
  }

  /** Whether an answer has earned its points already, also one that is gone. */
  hasEarned(user: { id: number }, questionId: number) {
    return !!this.of(user, questionId)?.ifGiveIntegral || this.rewarded.has(user, questionId)
  }

  /** An answer that is open to others. */
  published(id: unknown) {
    const reply = this.records.get(id)
    if (reply?.status !== 1)
      throw new Refusal('回答已删除，或者正在修改和审核', 404)
    return reply
  }

  /**
   * Writes the user's answer down, in the place of an earlier one. Where `status` doesn't say it, what only its writer
   * sees stays so, and so does an answer to a question that nobody else sees.
   */
  answer(
    user: User,
    question: InterviewInfo,
    text: string,
    { status, ipTerritory }: Partial<Pick<InterviewReply, 'status' | 'ipTerritory'>> = {},
  ) {
    this.services.profiles.of(user)
    const before = this.of(user, question.id)
    // Its writer has read it as plain text: in a program <int> is a word.
    if (before)
      this.services.store.checkVersions({ replyInfo: plainLines(before.replyInfo) }, { replyInfo: text })
    const isPrivate = before?.status === 2 || question.status !== 1
    const written = {
      replyInfo: escapeHtml(text),
      wordsNum: text.length,
      ipTerritory,
      status: status ?? (isPrivate ? 2 : 0),
      gmtReply: formatLongDate(this.services.store.now()),
    }
    return before
      ? this.records.update(before.id, written)
      : this.records.insert({
          ...written,
          questionId: question.id,
          userId: user.id,
          replyType: 1,
          ifGiveIntegral: this.rewarded.has(user, question.id) ? 1 : 0,
          views: 0,
        })
  }

  /** Nobody reads a question any more: what members have answered is left to them alone. */
  close(questionId: number) {
    this.records.find({ questionId, replyType: 1 }).forEach(reply => this.records.note(reply, { status: 2 }))
  }

  remove({ id, userId, questionId, ifGiveIntegral }: InterviewReply) {
    if (ifGiveIntegral)
      this.rewarded.add({ id: userId }, questionId)
    this.records.remove({ id })
    this.services.reactions.forget('interviewAnswer', id)
  }

  shown(reply: InterviewReply, user?: User): ShownInterviewReply {
    const { helpNum, ifHelp, commentNum } = this.services.reactions.to('interviewAnswer', reply.id, user)
    const profile = reply.userId ? this.services.profiles.author(reply.userId, user) : house
    return {
      ipTerritory: '',
      ...reply,
      replyCode: codeOf(reply),
      helpNum,
      ifHelp,
      commentNum,
      // Nobody needs a name in the community to answer.
      userHomepageVo: profile && { ...profile, name: profile.name || '职友' },
    }
  }

  /** Members read everything; others unlock the answers of one question, where there are more than the first ones. */
  hasUnlocked(user: User | undefined, questionId: number) {
    if (!user)
      return false
    // Nobody pays for their own.
    const others = this.count(questionId, 1) - (this.of(user, questionId)?.status === 1 ? 1 : 0)
    return !!user.ifMember || others <= free || this.unlocked.has(user, questionId)
  }

  /**
   * Whether somebody may read an answer. The first ones are free, and a link with its code shows the one it names. How
   * to answer what was asked out of a resume may quote that: it is for the resume's owner alone.
   */
  isOpen(reply: InterviewReply, user?: User, code?: string) {
    const { id, questionId, replyType, userId } = reply
    const question = this.services.interviewRecords.questions.get(questionId)
    if (question?.status === -1)
      return question.userId === user?.id
    return replyType === 2
      || userId === user?.id
      || code === codeOf(reply)
      || this.hasUnlocked(user, questionId)
      || this.records
        .find({ questionId, replyType: 1, status: 1 }, { latestFirst: true, limit: free })
        .some(first => first.id === id)
  }

  /**
   * Answers of others. Whoever hasn't unlocked them gets the first ones and the number of all: the rest doesn't leave
   * the server.
   */
  answers(questionId: number, asked: Record<string, any>, user?: User) {
    const where = { questionId, replyType: 1, status: 1 } as const
    const ifUnlock = this.hasUnlocked(user, questionId)
    const list = this.records.page(where, ifUnlock ? asked : { page: 1, limit: free }, {
      show: reply => this.shown(reply, user),
    })
    const pointed = this.records.first({ ...where, id: asked.replyId ?? 0 })
    const isOpen = !!pointed && this.isOpen(pointed, user, asked.replyCode)
    const seen = new Set([...list.records.map(({ id }) => id), ...isOpen ? [pointed.id] : []])
    const own = user && this.of(user, questionId)
    if (own?.status === 1)
      seen.add(own.id)
    const lockedNum = ifUnlock ? 0 : list.total - seen.size
    if (!ifUnlock) {
      Object.assign(list, { pages: 1, totalPage: 1 })
      if (pageRange(asked).current > 1)
        list.records = list.list = []
    }
    const shown = this.pointedFirst(list, asked, isOpen ? pointed : undefined, user)
    return { list: this.read(shown, asked, user), ifUnlock, lockedNum, boutiqueAnswerNum: 0 }
  }

  /** The answer that a link points at stands first, and nowhere else. */
  private pointedFirst(
    list: ListPage<ShownInterviewReply>,
    asked: Record<string, any>,
    pointed: InterviewReply | undefined,
    user?: User,
  ) {
    if (!pointed)
      return list
    const first = pageRange(asked).current === 1 ? [this.shown(pointed, user)] : []
    const records = [...first, ...list.records.filter(({ id }) => id !== pointed.id)]
    return { ...list, records, list: records }
  }

  /** Ways to answer, free for everybody. */
  tips(questionId: number, asked: Record<string, any>, user?: User) {
    const where = { questionId, replyType: 2, status: 1 } as const
    const list = this.records.page(where, asked, { show: reply => this.shown(reply, user) })
    const pointed = this.records.first({ ...where, id: asked.replyId ?? 0 })
    return this.read(this.pointedFirst(list, asked, pointed, user), asked, user)
  }

  /** They are sent whole: whoever gets them reads them, unless they are their own. */
  private read(list: ListPage<ShownInterviewReply>, { ifRead }: Record<string, any>, user?: User) {
    for (const reply of ifRead ? [] : list.records.filter(({ userId }) => userId !== user?.id))
      reply.views = this.records.note(reply, { views: reply.views + 1 }).views
    return list
  }

  /** Takes the points that the user has agreed to, once. */
  unlock(user: User, questionId: number, spend: unknown) {
    if (this.hasUnlocked(user, questionId))
      return
    if (!Object.values<unknown>(unlockPrices).includes(Number(spend)))
      throw new Refusal('价格已变化，请刷新后再试')
    this.services.points.spend(user, Number(spend), '解锁面试题回答')
    this.unlocked.add(user, questionId)
  }
}
