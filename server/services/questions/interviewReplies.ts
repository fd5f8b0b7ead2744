import type { ListPage } from '@domain/calls'
import type { InterviewInfo, InterviewReply, ShownInterviewReply, User } from '@domain/records'
import type { Provides, Services } from '..'
import type { Mark } from '../community/marks'
import { createHash } from 'node:crypto'
import { formatLongDate } from '@domain/dates'
import { answerTypes, bankAnswerStates, bankQuestionStates, unlockPrices } from '@domain/questions/bank'
import { escapeHtml, plainLines } from '@domain/richText'
import { Refusal } from '../../refusals'
import { pageRange } from '../../utils/pagination'
import { Marks } from '../community/marks'
import { anonymousAuthor } from '../community/posts'

declare module '../../store' {
  interface Kinds { interviewUnlock: Mark, interviewReward: Mark }
}

declare module '..' {
  interface Services { interviewReplies: InterviewReplies }
}

export const provides: Provides = {
  interviewReplies: services => new InterviewReplies(services),
}

/** The author of tips. */
const tipAuthor = { ...anonymousAuthor, name: 'Velto面试指南', ifFollow: false, ifTutor: 0, ifMember: 0, ifLifeMember: 0 } as const

/** The code in a shared link to an answer. Users with this link can read the answer, even if it is locked. */
const codeOf = ({ id, userId, gmtCreate }: InterviewReply) =>
  createHash('sha256').update([id, userId, gmtCreate].join()).digest('hex').slice(0, 12)

/** How many answers to a question are free. */
const freeAnswers = 2

/** Users' answers to interview questions, and built-in tips. */
export class InterviewReplies {
  private unlocked: Marks
  /** Users who got AI points for an answer before deleting it. Another answer to the same question earns nothing. */
  private rewarded: Marks

  constructor(private services: Pick<Services, 'interviewRecords' | 'points' | 'profiles' | 'reactions' | 'store'>) {
    const { store } = services
    this.unlocked = new Marks(store, 'interviewUnlock')
    this.rewarded = new Marks(store, 'interviewReward')
  }

  get records() {
    return this.services.interviewRecords.replies
  }

  /** The number of public answers by users, or of tips. */
  count(questionId: number, replyType: 1 | 2) {
    return this.records.count({ questionId, replyType, status: bankAnswerStates.published })
  }

  tipFor({ id }: InterviewInfo): InterviewReply | undefined {
    const where = { questionId: id, replyType: answerTypes.tip, status: bankAnswerStates.published } as const
    return this.records.first(where, { latestFirst: true })
  }

  /** The user's own answer. Each user has one per question. */
  of(user: { id: number }, questionId: number) {
    return this.records.first({ questionId, userId: user.id })
  }

  /** Whether the user has got AI points for an answer to this question, even if it was deleted. */
  hasEarned(user: { id: number }, questionId: number) {
    return !!this.of(user, questionId)?.ifGiveIntegral || this.rewarded.has(user, questionId)
  }

  /** Returns the answer, or throws if it isn't public. */
  getPublic(id: unknown) {
    const reply = this.records.get(id)
    if (reply?.status !== bankAnswerStates.published)
      throw new Refusal('回答已删除，或者正在修改和审核', 404)
    return reply
  }

  /**
   * Saves the user's answer, and replaces an earlier one. Without `status`, the answer stays private if the earlier one
   * was private, or if the question isn't public.
   */
  answer(
    user: User,
    question: InterviewInfo,
    text: string,
    { status, ipTerritory }: Partial<Pick<InterviewReply, 'status' | 'ipTerritory'>> = {},
  ) {
    this.services.profiles.of(user)
    const before = this.of(user, question.id)
    // Compares plain text, because that is what users edit.
    if (before)
      this.services.store.checkVersions({ replyInfo: plainLines(before.replyInfo) }, { replyInfo: text })
    const isPrivate = before?.status === bankAnswerStates.private || question.status !== bankQuestionStates.submitted
    const written = {
      replyInfo: escapeHtml(text),
      wordsNum: text.length,
      ipTerritory,
      status: status ?? (isPrivate ? bankAnswerStates.private : bankAnswerStates.inReview),
      gmtReply: formatLongDate(this.services.store.now()),
    }
    return before
      ? this.records.update(before.id, written)
      : this.records.insert({
          ...written,
          questionId: question.id,
          userId: user.id,
          replyType: answerTypes.answer,
          ifGiveIntegral: this.rewarded.has(user, question.id) ? 1 : 0,
          views: 0,
        })
  }

  /** Makes users' answers private when their question is taken down. */
  makePrivate(questionId: number) {
    this.records
      .find({ questionId, replyType: answerTypes.answer })
      .forEach(reply => this.records.updateQuietly(reply, { status: bankAnswerStates.private }))
  }

  remove({ id, userId, questionId, ifGiveIntegral }: InterviewReply) {
    if (ifGiveIntegral)
      this.rewarded.add({ id: userId }, questionId)
    this.records.remove({ id })
    this.services.reactions.forget('interviewAnswer', id)
  }

  shown(reply: InterviewReply, user?: User): ShownInterviewReply {
    const { helpNum, ifHelp, commentNum } = this.services.reactions.of('interviewAnswer', reply.id, user)
    const profile = reply.userId ? this.services.profiles.author(reply.userId, user) : tipAuthor
    return {
      ipTerritory: '',
      ...reply,
      replyCode: codeOf(reply),
      helpNum,
      ifHelp,
      commentNum,
      // Users without a name in the community can answer questions, too.
      userHomepageVo: profile && { ...profile, name: profile.name || '职友' },
    }
  }

  /** Whether the user can read all answers: as a paid member, after unlocking them, or because all are free. */
  hasUnlocked(user: User | undefined, questionId: number) {
    if (!user)
      return false
    // The user's own answer doesn't count towards the free answers.
    const isOwnPublic = this.of(user, questionId)?.status === bankAnswerStates.published
    const others = this.count(questionId, answerTypes.answer) - (isOwnPublic ? 1 : 0)
    return !!user.ifMember || others <= freeAnswers || this.unlocked.has(user, questionId)
  }

  /**
   * Whether the user may read an answer. `code` is from a link to the answer. Tips for a private question may quote the
   * resume from which the question was predicted, so that only its owner can read them.
   */
  isOpen(reply: InterviewReply, user?: User, code?: string) {
    const { id, questionId, replyType, userId } = reply
    const question = this.services.interviewRecords.questions.get(questionId)
    if (question?.status === bankQuestionStates.private)
      return question.userId === user?.id
    return replyType === answerTypes.tip
      || userId === user?.id
      || code === codeOf(reply)
      || this.hasUnlocked(user, questionId)
      || this.records
        .find(
          { questionId, replyType: answerTypes.answer, status: bankAnswerStates.published },
          { latestFirst: true, limit: freeAnswers },
        )
        .some(first => first.id === id)
  }

  /**
   * A page of users' answers. If they are locked, it has only the free ones, and `lockedNum` is the number of others.
   */
  answers(questionId: number, query: Record<string, any>, user?: User) {
    const where = { questionId, replyType: answerTypes.answer, status: bankAnswerStates.published } as const
    const ifUnlock = this.hasUnlocked(user, questionId)
    const list = this.records.page(where, ifUnlock ? query : { page: 1, limit: freeAnswers }, {
      show: reply => this.shown(reply, user),
    })
    const linked = this.records.first({ ...where, id: query.replyId ?? 0 })
    const isOpen = !!linked && this.isOpen(linked, user, query.replyCode)
    const seen = new Set([...list.records.map(({ id }) => id), ...isOpen ? [linked.id] : []])
    const ownAnswer = user && this.of(user, questionId)
    if (ownAnswer?.status === bankAnswerStates.published)
      seen.add(ownAnswer.id)
    const lockedNum = ifUnlock ? 0 : list.total - seen.size
    if (!ifUnlock) {
      Object.assign(list, { pages: 1, totalPage: 1 })
      if (pageRange(query).current > 1)
        list.records = list.list = []
    }
    const shown = this.linkedFirst(list, query, isOpen ? linked : undefined, user)
    return { list: this.countViews(shown, query, user), ifUnlock, lockedNum, boutiqueAnswerNum: 0 }
  }

  /** Moves the answer that was opened by a link to the top. */
  private linkedFirst(
    list: ListPage<ShownInterviewReply>,
    query: Record<string, any>,
    linked: InterviewReply | undefined,
    user?: User,
  ) {
    if (!linked)
      return list
    const first = pageRange(query).current === 1 ? [this.shown(linked, user)] : []
    const records = [...first, ...list.records.filter(({ id }) => id !== linked.id)]
    return { ...list, records, list: records }
  }

  /** A page of tips, which are free. */
  tips(questionId: number, query: Record<string, any>, user?: User) {
    const where = { questionId, replyType: answerTypes.tip, status: bankAnswerStates.published } as const
    const list = this.records.page(where, query, { show: reply => this.shown(reply, user) })
    const linked = this.records.first({ ...where, id: query.replyId ?? 0 })
    return this.countViews(this.linkedFirst(list, query, linked, user), query, user)
  }

  /** Counts a view for each answer in a list, except for the user's own. */
  private countViews(list: ListPage<ShownInterviewReply>, { ifRead }: Record<string, any>, user?: User) {
    for (const reply of ifRead ? [] : list.records.filter(({ userId }) => userId !== user?.id))
      reply.views = this.records.updateQuietly(reply, { views: reply.views + 1 }).views
    return list
  }

  /** Unlocks all answers for the price in points to which the user has agreed. */
  unlock(user: User, questionId: number, spend: unknown) {
    if (this.hasUnlocked(user, questionId))
      return
    if (!Object.values<unknown>(unlockPrices).includes(Number(spend)))
      throw new Refusal('价格已变化，请刷新后再试')
    this.services.points.spend(user, Number(spend), '解锁面试题回答')
    this.unlocked.add(user, questionId)
  }
}
