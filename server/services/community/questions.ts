import type { Answer, Draft, Question, QuestionInfo, QuestionReply, User } from '@domain/records'
import type { Provides, Services } from '..'
import type { Records } from '../../store'
import { inReview } from '@domain/community/review'
import { answerFault, wordsIn } from '@domain/community/writing'
import { formatLongDate } from '@domain/dates'
import { escapeHtml } from '@domain/richText'
import { check, Refusal } from '../../refusals'
import { isRevised } from '../textIndex'
import { stranger } from './posts'

declare module '../../store' {
  interface Kinds {
    questionInfo: QuestionInfo
    questionReply: QuestionReply
  }
}

declare module '..' {
  interface Services { questions: Questions }
}

export const provides: Provides = {
  questions: services => new Questions(services),
}

/** Stands for a question that whoever asked it once took along when they left. */
const gone: Draft<QuestionInfo> = {
  userId: 0,
  question: '原问题已删除',
  questionDesc: '',
  ifAnonymous: true,
  topics: [],
  projectType: -1,
  status: -1,
  rejectionReason: '',
  ifReviewed: 1,
  views: 0,
}

const textOf = ({ question, questionDesc }: Pick<QuestionInfo, 'question' | 'questionDesc'>) =>
  `${question} ${questionDesc}`

/** Whoever asks without a name stays unknown where they answer themselves. */
const isNameless = (answer: QuestionReply, { ifAnonymous, userId }: QuestionInfo) =>
  ifAnonymous && userId === answer.userId

/** How the answers to a question can stand. */
const orders = { worth: 0, latest: 1 }

/** Questions and what members answer. */
export class Questions {
  readonly records: Records<QuestionInfo>
  readonly answers: Records<QuestionReply>

  constructor(private services: Pick<Services, 'messages' | 'posts' | 'profiles' | 'reactions' | 'store' | 'topics'>) {
    const { store } = services
    this.records = store.records('questionInfo')
    this.answers = store.records('questionReply')
  }

  /** A question that everybody may read, or one's own. */
  open(id: unknown, user?: User) {
    const question = this.records.get(id)
    if (!question || question.status === -1 || (question.status === 0 && question.userId !== user?.id))
      throw new Refusal('问题已删除，或者正在修改和审核', 404)
    return question
  }

  /** A question for whoever answers it: what they have begun stays theirs, whatever becomes of the question. */
  toAnswer(id: unknown, user: User) {
    const question = this.records.get(id)
    const hasBegun = question && this.answers.count({ userId: user.id, questionId: question.id, ifReply: [-1, -2] })
    return hasBegun ? question : this.open(id, user)
  }

  /** An answer that everybody may read. */
  published(id: unknown) {
    const answer = this.answers.get(id)
    if (answer?.ifReply !== 1)
      throw new Refusal('回答已删除，或者正在修改和审核', 404)
    return answer
  }

  /** An answer for this reader: its author keeps it, also when the staff have taken its question down. */
  readable(id: unknown, user?: User) {
    const answer = this.answers.get(id)
    return answer?.ifReply === -3 && answer.userId === user?.id ? answer : this.published(id)
  }

  /** What an answer answers. */
  of({ questionId: id }: QuestionReply): QuestionInfo {
    return this.records.get(id) ?? { ...gone, id, gmtCreate: '', gmtModify: '' }
  }

  /** The question that was answered. What the staff have taken down isn't repeated. */
  answered(answer: QuestionReply, answers: QuestionReply[], user?: User): Question {
    const question = this.shown(this.of(answer), answers, user)
    const { status, rejectionReason } = question
    const isTakenDown = answer.ifReply === -3
      || (answer.ifReply !== 1 && (status === 0 || (status === -1 && rejectionReason)))
    if (!isTakenDown && status !== -1)
      return question
    // Of what was taken back the answers need no more than the question itself.
    const gone = { ...question, userId: 0, userHomepageVo: stranger, questionDesc: '' }
    return isTakenDown ? { ...gone, question: '原问题没有通过审核', tagList: [] } : gone
  }

  /** The ids of the answers to a question. */
  to({ id }: QuestionInfo, sortType: number = orders.worth) {
    const latest = this.answers.ids({ questionId: id, ifReply: 1 }, 'gmtReply')
    if (sortType === orders.latest)
      return latest
    const worth = this.services.reactions.worth('answer', latest)
    return latest.sort((a, b) => worth(b) - worth(a))
  }

  /** The user's own answer to a question, or the draft of one. */
  answerOf(user: { id: number }, questionId: number, ifReply: QuestionReply['ifReply'] = 1) {
    return this.answers.first({ userId: user.id, questionId, ifReply })
  }

  /** The answer that the user's changes are meant for, also while its question is taken down. */
  changedAnswer(user: { id: number }, questionId: number) {
    return this.answerOf(user, questionId) ?? this.answerOf(user, questionId, -3)
  }

  /** A question with these of its answers. Who asked anonymously is told to nobody. */
  shown(question: QuestionInfo, answers: QuestionReply[], user?: User): Question {
    const { topics, linkApplyId: _, ...rest } = question
    const hidden = question.ifAnonymous && question.userId !== user?.id
    const { collectNum, ifCollect } = this.services.reactions.to('question', question.id, user)
    const published = { questionId: question.id, ifReply: 1 } as const
    return {
      ...rest,
      userId: hidden ? 0 : question.userId,
      // In a small class it would tell who has asked.
      ipTerritory: question.ifAnonymous ? '' : question.ipTerritory ?? '',
      tagList: topics.map(tagName => ({ tagName })),
      userHomepageVo: question.ifAnonymous ? stranger : this.services.profiles.shown(question.userId, user),
      ifFollow: ifCollect,
      followNum: collectNum,
      replyNum: this.answers.count(published),
      replyViews: this.answers.sum(published, 'views'),
      questionReplyList: answers.map(answer => this.shownAnswer(answer, user)),
    }
  }

  shownAnswer(answer: QuestionReply, user?: User): Answer {
    const { userId } = answer
    const isHidden = isNameless(answer, this.of(answer))
    return {
      ...answer,
      userId: isHidden && userId !== user?.id ? 0 : userId,
      ipTerritory: isHidden ? '' : answer.ipTerritory ?? '',
      ...this.services.reactions.to('answer', answer.id, user),
      userHomepageVo: isHidden ? stranger : this.services.profiles.author(userId, user),
    }
  }

  ask(
    user: User,
    fields: Pick<
      QuestionInfo,
      | 'question' | 'questionDesc' | 'ifAnonymous' | 'topics' | 'projectType' | 'linkApplyId' | 'linkProjectInfo'
      | 'begun' | 'ipTerritory'
    >,
  ) {
    const question = this.records.insert({
      ...fields,
      userId: user.id,
      status: 1,
      rejectionReason: '',
      ifReviewed: 0,
      views: 0,
    })
    this.show(question)
    return question
  }

  /**
   * Where a call that got no answer has asked it already, what was written since belongs to the same question. It may
   * also be the next one: the page didn't know that it was to begin anew.
   */
  askedBefore(
    { id: userId }: User,
    begun: string | undefined,
    fields: Pick<QuestionInfo, 'question' | 'questionDesc'> & Partial<Draft<QuestionInfo>>,
  ) {
    const before = begun ? this.records.first({ userId, begun, status: [0, 1] }, { latestFirst: true }) : undefined
    if (!before || !isRevised(textOf(fields), textOf(before)))
      return
    this.change(before, fields)
    return before
  }

  /** What the staff have taken down comes back once they agree to the changes. */
  change({ id, status }: QuestionInfo, fields: Partial<Draft<QuestionInfo>>) {
    const rejectionReason = status ? '' : inReview
    const question = this.records.update(id, { ...fields, rejectionReason, ifReviewed: 0 })
    if (status)
      this.showWhole(question)
  }

  /** The staff have nothing against it. */
  accept(question: QuestionInfo) {
    const accepted = this.records.note(question, { status: 1, rejectionReason: '', ifReviewed: 1 })
    this.services.topics.add(question.topics)
    if (!question.status)
      this.showWhole(accepted)
  }

  /** Takes a question down until its changes are accepted. Its answers wait as long: they would repeat what it says. */
  refuse({ id, topics }: QuestionInfo, rejectionReason: string) {
    this.records.update(id, { status: 0, rejectionReason, ifReviewed: 1 })
    this.services.topics.drop(topics)
    this.services.posts.remove('question', id)
    this.answers.find({ questionId: id, ifReply: 1 }).forEach((answer) => {
      this.answers.note(answer, { ifReply: -3 })
      this.services.posts.remove('answer', answer.id)
    })
  }

  /** Takes a question back. What others have answered stays theirs, and readable. */
  remove({ id, status }: QuestionInfo) {
    this.services.posts.remove('question', id)
    this.services.reactions.forget('question', id)
    // What waits for the staff would repeat what they have taken down: it stays hidden with the other answers.
    if (!status)
      this.answers.find({ questionId: id, ifReply: -1, reason: inReview }).forEach(answer => this.answers.note(answer, { ifReply: -3, reason: '' }))
    if (this.answers.count({ questionId: id }))
      this.records.update(id, { status: -1 })
    else this.records.remove({ id })
  }

  /** Whoever leaves won't change what the staff have sent back to them. */
  erase({ id: userId }: { id: number }) {
    this.records.find({ userId, status: 0 }).forEach(question => this.remove(question))
  }

  /** Whoever has taken an answer back was told that it is the last. */
  refusalFor(user: User, questionId: number) {
    return this.answerOf(user, questionId, 0) ? '您已删除对这个问题的回答，无法重新回答' : ''
  }

  /** What is written goes over the draft of a published answer, where there is one. */
  private checkLatest(user: User, questionId: number, replyInfo: string) {
    const latest = this.answerOf(user, questionId, -2) ?? this.changedAnswer(user, questionId)
    if (latest)
      this.services.store.checkVersions(latest, { replyInfo })
  }

  /** Keeps a draft, of an answer or of changes to a published one. */
  keep(user: User, questionId: number, replyInfo: string) {
    check(this.refusalFor(user, questionId))
    this.checkLatest(user, questionId, replyInfo)
    const published = this.changedAnswer(user, questionId)
    const ifReply = published ? -2 : -1
    // The staff shall not publish half of it.
    const isInReview = this.answerOf(user, questionId, -1)?.reason === inReview
    const fields = { replyInfo, wordsNum: wordsIn(replyInfo), ...isInReview && { reason: '改好后请重新提交。' } }
    return this.answers.put({ userId: user.id, questionId, ifReply }, fields, {
      ...fields,
      linkId: published?.id ?? 0,
      gmtReply: '',
      ifReviewed: 0,
      views: 0,
    })
  }

  /**
   * Publishes an answer. Each member has one to a question: a second one changes the first only where `changes` names
   * it.
   */
  answer(user: User, question: QuestionInfo, replyInfo: string, changes: unknown, ipTerritory?: string) {
    check(this.refusalFor(user, question.id) || answerFault(replyInfo))
    const published = this.answerOf(user, question.id)
    if (published && published.id !== Number(changes) && published.replyInfo !== replyInfo)
      throw new Refusal('您已经回答过这个问题，再次发布会替换原来的回答', 409)
    this.checkLatest(user, question.id, replyInfo)
    const written = { replyInfo, wordsNum: wordsIn(replyInfo), ipTerritory }
    const draft = published ?? this.answerOf(user, question.id, -1)
    if (!published && draft?.gmtReply)
      return this.answers.update(draft.id, { ...written, reason: inReview })
    const fields = { ...written, ifReply: 1 as const, linkId: 0 }
    // What earned no points may do so in better words.
    const isJudgedAgain = published?.ifReviewed === -1 && published.replyInfo !== replyInfo
    const answer = draft
      ? this.answers.update(draft.id, {
          ...fields,
          gmtReply: draft.gmtReply || formatLongDate(this.services.store.now()),
          ...isJudgedAgain && { ifReviewed: 0 },
        })
      : this.answers.insert({
          ...fields,
          userId: user.id,
          questionId: question.id,
          gmtReply: formatLongDate(this.services.store.now()),
          ifReviewed: 0,
          views: 0,
        })
    this.answers.remove({ linkId: answer.id })
    this.showAnswer(answer, question)
    if (!published)
      this.services.messages.tell('answer', { to: question.userId, by: user, about: 'answer', linkId: answer.id })
    return answer
  }

  /** Takes an answer down: it is a draft again, with the changes that were under way. */
  giveBack({ id, userId, questionId }: QuestionReply, reason: string) {
    const { replyInfo, wordsNum } = this.answerOf({ id: userId }, questionId, -2) ?? {}
    this.services.posts.remove('answer', id)
    this.answers.remove({ linkId: id })
    this.answers.update(id, { ifReply: -1, reason, ...(replyInfo && { replyInfo, wordsNum }) })
  }

  /** The staff have nothing against an answer any more that they had taken down. Now it may earn points, too. */
  acceptAnswer({ id, ifReviewed }: QuestionReply) {
    const answer = this.answers.update(id, { ifReply: 1, reason: '', ifReviewed: ifReviewed === 1 ? 1 : 0 })
    this.showAnswer(answer, this.of(answer))
  }

  removeAnswer(answer: QuestionReply) {
    this.services.posts.remove('answer', answer.id)
    this.services.reactions.forget('answer', answer.id)
    this.answers.remove({ linkId: answer.id })
    // That one was published stays known, however often it is deleted: its author was told that it is the last.
    if (answer.gmtReply)
      this.answers.update(answer.id, { replyInfo: '', wordsNum: 0, ifReply: 0 })
    else this.answers.remove({ id: answer.id })
  }

  /** Puts a question among the community's posts with its answers, also those that were hidden with it. */
  private showWhole(question: QuestionInfo) {
    this.show(question)
    this.answers
      .find({ questionId: question.id, ifReply: [1, -3] })
      .forEach(answer => this.showAnswer(this.answers.note(answer, { ifReply: 1 }), question))
  }

  show({ id, userId, ifAnonymous, question, questionDesc, topics, gmtCreate }: QuestionInfo) {
    this.services.posts.put('question', {
      id,
      userId: ifAnonymous ? 0 : userId,
      title: question,
      html: escapeHtml(questionDesc),
      topics,
      published: gmtCreate,
    })
  }

  private showAnswer(answer: QuestionReply, question: QuestionInfo) {
    this.services.posts.put('answer', {
      id: answer.id,
      userId: isNameless(answer, question) ? 0 : answer.userId,
      questionId: question.id,
      title: question.question,
      html: answer.replyInfo,
      topics: question.topics,
      published: answer.gmtReply,
    })
  }
}
