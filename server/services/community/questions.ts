import type { Answer, Draft, Question, QuestionInfo, QuestionReply, User } from '@domain/records'
import type { Provides, Services } from '..'
import type { Records } from '../../store'
import { resubmittedReason } from '@domain/community/review'
import { answerStates, askedInCommunity, questionStates } from '@domain/community/states'
import { answerFault, editorTextLength } from '@domain/community/writing'
import { formatLongDate } from '@domain/dates'
import { escapeHtml } from '@domain/richText'
import { Refusal, refuseIf } from '../../refusals'
import { isRevised } from '../textIndex'
import { anonymousAuthor } from './posts'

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

/** Shown above answers whose question no longer exists. */
const missingQuestion: Draft<QuestionInfo> = {
  userId: 0,
  question: '原问题已删除',
  questionDesc: '',
  ifAnonymous: true,
  topics: [],
  projectType: askedInCommunity,
  status: questionStates.deleted,
  rejectionReason: '',
  ifReviewed: 1,
  views: 0,
}

const textOf = ({ question, questionDesc }: Pick<QuestionInfo, 'question' | 'questionDesc'>) =>
  `${question} ${questionDesc}`

/** Whether an answer is by the author of an anonymous question, who must not be revealed by it. */
const isByAnonymousAsker = (answer: QuestionReply, { ifAnonymous, userId }: QuestionInfo) =>
  ifAnonymous && userId === answer.userId

const sortTypes = { best: 0, latest: 1 }

/** Questions and their answers. */
export class Questions {
  readonly records: Records<QuestionInfo>
  readonly answers: Records<QuestionReply>

  constructor(private services: Pick<Services, 'messages' | 'posts' | 'profiles' | 'reactions' | 'store' | 'topics'>) {
    const { store } = services
    this.records = store.records('questionInfo')
    this.answers = store.records('questionReply')
  }

  /** Returns a question that the user may read, or throws. Rejected questions can only be read by their author. */
  open(id: unknown, user?: User) {
    const question = this.records.get(id)
    const isReadable = question?.status === questionStates.open
      || (question?.status === questionStates.rejected && question.userId === user?.id)
    if (!isReadable)
      throw new Refusal('问题已删除，或者正在修改和审核', 404)
    return question
  }

  /** Returns a question for editing an answer. Users with a draft can go on after the question was taken down. */
  openForAnswering(id: unknown, user: User) {
    const question = this.records.get(id)
    const drafts = [answerStates.draft, answerStates.changes]
    const hasBegun = question && this.answers.count({ userId: user.id, questionId: question.id, ifReply: drafts })
    return hasBegun ? question : this.open(id, user)
  }

  /** Returns a published answer, or throws. */
  published(id: unknown) {
    const answer = this.answers.get(id)
    if (answer?.ifReply !== answerStates.published)
      throw new Refusal('回答已删除，或者正在修改和审核', 404)
    return answer
  }

  /** Returns an answer that the user may read, or throws. Authors may read theirs even if its question is hidden. */
  readable(id: unknown, user?: User) {
    const answer = this.answers.get(id)
    return answer?.ifReply === answerStates.hidden && answer.userId === user?.id ? answer : this.published(id)
  }

  /** The question of an answer. */
  of({ questionId: id }: QuestionReply): QuestionInfo {
    return this.records.get(id) ?? { ...missingQuestion, id, gmtCreate: '', gmtModify: '' }
  }

  /**
   * The question of an answer, with `answers` as its list of answers. The text of a question that was taken down is
   * hidden.
   */
  shownQuestionOf(answer: QuestionReply, answers: QuestionReply[], user?: User): Question {
    const question = this.shown(this.of(answer), answers, user)
    const { status, rejectionReason } = question
    const isDeleted = status === questionStates.deleted
    const isRejected = status === questionStates.rejected || (isDeleted && rejectionReason)
    const isTakenDown = answer.ifReply === answerStates.hidden
      || (answer.ifReply !== answerStates.published && isRejected)
    if (!isTakenDown && !isDeleted)
      return question
    // The author has deleted the question: its title still appears above the answers, but not its author and
    // description.
    const bare = { ...question, userId: 0, userHomepageVo: anonymousAuthor, questionDesc: '' }
    return isTakenDown ? { ...bare, question: '原问题没有通过审核', tagList: [] } : bare
  }

  /** The ids of the published answers to a question, in the given order. */
  answerIds({ id }: QuestionInfo, sortType: number = sortTypes.best) {
    const latest = this.answers.ids({ questionId: id, ifReply: answerStates.published }, 'gmtReply')
    if (sortType === sortTypes.latest)
      return latest
    const scoreOf = this.services.reactions.scores('answer', latest)
    return latest.sort((a, b) => scoreOf(b) - scoreOf(a))
  }

  /** The user's answer to a question in a certain state. */
  answerOf(user: { id: number }, questionId: number, ifReply: QuestionReply['ifReply'] = answerStates.published) {
    return this.answers.first({ userId: user.id, questionId, ifReply })
  }

  /** The user's answer to which a draft of changes belongs. It may be hidden with its question. */
  changedAnswer(user: { id: number }, questionId: number) {
    return this.answerOf(user, questionId) ?? this.answerOf(user, questionId, answerStates.hidden)
  }

  /**
   * A question with `answers` as its list of answers. Only the author of an anonymous question can see that it is
   * theirs.
   */
  shown(question: QuestionInfo, answers: QuestionReply[], user?: User): Question {
    const { topics, linkApplyId: _, ...rest } = question
    const hidden = question.ifAnonymous && question.userId !== user?.id
    const { collectNum, ifCollect } = this.services.reactions.of('question', question.id, user)
    const published = { questionId: question.id, ifReply: answerStates.published } as const
    return {
      ...rest,
      userId: hidden ? 0 : question.userId,
      // In the small class of a project, the region would reveal the author.
      ipTerritory: question.ifAnonymous ? '' : question.ipTerritory ?? '',
      tagList: topics.map(tagName => ({ tagName })),
      userHomepageVo: question.ifAnonymous ? anonymousAuthor : this.services.profiles.shown(question.userId, user),
      ifFollow: ifCollect,
      followNum: collectNum,
      replyNum: this.answers.count(published),
      replyViews: this.answers.sum(published, 'views'),
      questionReplyList: answers.map(answer => this.shownAnswer(answer, user)),
    }
  }

  shownAnswer(answer: QuestionReply, user?: User): Answer {
    const { userId } = answer
    const isHidden = isByAnonymousAsker(answer, this.of(answer))
    return {
      ...answer,
      userId: isHidden && userId !== user?.id ? 0 : userId,
      ipTerritory: isHidden ? '' : answer.ipTerritory ?? '',
      ...this.services.reactions.of('answer', answer.id, user),
      userHomepageVo: isHidden ? anonymousAuthor : this.services.profiles.author(userId, user),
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
      status: questionStates.open,
      rejectionReason: '',
      ifReviewed: 0,
      views: 0,
    })
    this.show(question)
    return question
  }

  /**
   * Finds the question that an earlier request with the same idempotency key created, and updates it. Returns undefined
   * if the new text isn't a revision of that question: the user then asks a new one, on a page that never got the first
   * reply.
   */
  askedBefore(
    { id: userId }: User,
    begun: string | undefined,
    fields: Pick<QuestionInfo, 'question' | 'questionDesc'> & Partial<Draft<QuestionInfo>>,
  ) {
    const status = [questionStates.rejected, questionStates.open]
    const before = begun ? this.records.first({ userId, begun, status }, { latestFirst: true }) : undefined
    if (!before || !isRevised(textOf(fields), textOf(before)))
      return
    this.change(before, fields)
    return before
  }

  /** Changes a question. One that was taken down is published again once the staff approve the changes. */
  change({ id, status }: QuestionInfo, fields: Partial<Draft<QuestionInfo>>) {
    const rejectionReason = status ? '' : resubmittedReason
    const question = this.records.update(id, { ...fields, rejectionReason, ifReviewed: 0 })
    if (status)
      this.showWithAnswers(question)
  }

  /** Approves a question, and publishes it again if it was taken down. */
  accept(question: QuestionInfo) {
    const accepted = this.records.updateQuietly(question, { status: questionStates.open, rejectionReason: '', ifReviewed: 1 })
    this.services.topics.add(question.topics)
    if (!question.status)
      this.showWithAnswers(accepted)
  }

  /** Takes a question down until its changes are approved. Its answers are hidden too, as they may quote it. */
  refuse({ id, topics }: QuestionInfo, rejectionReason: string) {
    this.records.update(id, { status: questionStates.rejected, rejectionReason, ifReviewed: 1 })
    this.services.topics.drop(topics)
    this.services.posts.remove('question', id)
    this.answers.find({ questionId: id, ifReply: answerStates.published }).forEach((answer) => {
      this.answers.updateQuietly(answer, { ifReply: answerStates.hidden })
      this.services.posts.remove('answer', answer.id)
    })
  }

  /** Deletes a question. If it has answers, they stay readable together with its title. */
  remove({ id, status }: QuestionInfo) {
    this.services.posts.remove('question', id)
    this.services.reactions.forget('question', id)
    // Rejecting a question hides its published answers. Answers that wait for approval are only hidden when the
    // question is deleted.
    if (status === questionStates.rejected) {
      this.answers
        .find({ questionId: id, ifReply: answerStates.draft, reason: resubmittedReason })
        .forEach(answer => this.answers.updateQuietly(answer, { ifReply: answerStates.hidden, reason: '' }))
    }
    if (this.answers.count({ questionId: id }))
      this.records.update(id, { status: questionStates.deleted })
    else this.records.remove({ id })
  }

  /** Deletes the rejected questions of a closed account. */
  erase({ id: userId }: { id: number }) {
    this.records.find({ userId, status: questionStates.rejected }).forEach(question => this.remove(question))
  }

  /** Why a user can't answer a question, or '' if they can. Users who deleted their answer can't write another one. */
  refusalFor(user: User, questionId: number) {
    return this.answerOf(user, questionId, answerStates.deleted) ? '您已删除对这个问题的回答，无法重新回答' : ''
  }

  /** Throws if the stored text has changed since the user began to edit. The draft, if any, has the latest text. */
  private checkLatest(user: User, questionId: number, replyInfo: string) {
    const latest = this.answerOf(user, questionId, answerStates.changes) ?? this.changedAnswer(user, questionId)
    if (latest)
      this.services.store.checkVersions(latest, { replyInfo })
  }

  /** Saves a draft: of a new answer, or of changes to a published one. */
  saveDraft(user: User, questionId: number, replyInfo: string) {
    refuseIf(this.refusalFor(user, questionId))
    this.checkLatest(user, questionId, replyInfo)
    const published = this.changedAnswer(user, questionId)
    const ifReply = published ? answerStates.changes : answerStates.draft
    // Withdraws an answer from review, so that the staff don't approve half of an edit.
    const isInReview = this.answerOf(user, questionId, answerStates.draft)?.reason === resubmittedReason
    const fields = { replyInfo, wordsNum: editorTextLength(replyInfo), ...isInReview && { reason: '改好后请重新提交。' } }
    return this.answers.put({ userId: user.id, questionId, ifReply }, fields, {
      ...fields,
      linkId: published?.id ?? 0,
      gmtReply: '',
      ifReviewed: 0,
      views: 0,
    })
  }

  /**
   * Publishes an answer. Each user has one answer per question: it is only replaced if `changes` is its id. An answer
   * that was taken down is submitted for approval.
   */
  answer(user: User, question: QuestionInfo, replyInfo: string, changes: unknown, ipTerritory?: string) {
    refuseIf(this.refusalFor(user, question.id) || answerFault(replyInfo))
    const published = this.answerOf(user, question.id)
    if (published && published.id !== Number(changes) && published.replyInfo !== replyInfo)
      throw new Refusal('您已经回答过这个问题，再次发布会替换原来的回答', 409)
    this.checkLatest(user, question.id, replyInfo)
    const written = { replyInfo, wordsNum: editorTextLength(replyInfo), ipTerritory }
    const draft = published ?? this.answerOf(user, question.id, answerStates.draft)
    if (!published && draft?.gmtReply)
      return this.answers.update(draft.id, { ...written, reason: resubmittedReason })
    const fields = { ...written, ifReply: answerStates.published, linkId: 0 }
    // An answer that wasn't rewarded with points is judged again after a change.
    const isChangedAfterJudgement = published?.ifReviewed === -1 && published.replyInfo !== replyInfo
    const answer = draft
      ? this.answers.update(draft.id, {
          ...fields,
          gmtReply: draft.gmtReply || formatLongDate(this.services.store.now()),
          ...isChangedAfterJudgement && { ifReviewed: 0 },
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

  /** Takes an answer down: it becomes a draft again, with the unpublished changes. */
  returnToAuthor({ id, userId, questionId }: QuestionReply, reason: string) {
    const { replyInfo, wordsNum } = this.answerOf({ id: userId }, questionId, answerStates.changes) ?? {}
    this.services.posts.remove('answer', id)
    this.answers.remove({ linkId: id })
    this.answers.update(id, { ifReply: answerStates.draft, reason, ...(replyInfo && { replyInfo, wordsNum }) })
  }

  /** Publishes an answer again that was taken down. The staff can then reward it with points. */
  acceptAnswer({ id, ifReviewed }: QuestionReply) {
    const answer = this.answers.update(id, { ifReply: answerStates.published, reason: '', ifReviewed: ifReviewed === 1 ? 1 : 0 })
    this.showAnswer(answer, this.of(answer))
  }

  removeAnswer(answer: QuestionReply) {
    this.services.posts.remove('answer', answer.id)
    this.services.reactions.forget('answer', answer.id)
    this.answers.remove({ linkId: answer.id })
    // Published answers leave an empty record, so that the user can't answer the question again.
    if (answer.gmtReply)
      this.answers.update(answer.id, { replyInfo: '', wordsNum: 0, ifReply: answerStates.deleted })
    else this.answers.remove({ id: answer.id })
  }

  /** Adds a question and its answers to the community's lists, including the answers that were hidden with it. */
  private showWithAnswers(question: QuestionInfo) {
    this.show(question)
    this.answers
      .find({ questionId: question.id, ifReply: [answerStates.published, answerStates.hidden] })
      .map(answer => this.answers.updateQuietly(answer, { ifReply: answerStates.published }))
      .forEach(answer => this.showAnswer(answer, question))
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
      userId: isByAnonymousAsker(answer, question) ? 0 : answer.userId,
      questionId: question.id,
      title: question.question,
      html: answer.replyInfo,
      topics: question.topics,
      published: answer.gmtReply,
    })
  }
}
