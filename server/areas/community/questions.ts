/*
 * Connects the community's question and answer calls to the `questions` service, which keeps the
 * records and their states. The calls check limits, profiles and ownership, then let the service
 * find the record and shape it for the reader, so the same page can show an author more than a
 * guest. Staff decisions arrive through queues added to `desk.queues`, change the same records and
 * send the author a message. A question's status decides whether it can be answered and whether
 * its waiting answers reach the staff.
 */
import type { CallInput } from '@domain/calls'
import type { QuestionReply, User } from '@domain/records'
import type { Area, GuestCall } from '../../api'
import { resubmittedReason } from '@domain/community/review'
import { answerStates, askedInCommunity, questionStates } from '@domain/community/states'
import { communityQuestionFault, mostTopics } from '@domain/community/writing'
import { formatDate } from '@domain/dates'
import { Refusal, refuseIf, removeOwn, requireOwn } from '../../refusals'
import { textWithPictures } from '../../services/community/posts'
import { textAndPictures } from '../../services/desk'
import { Since } from '../../store'
import { paginate } from '../../utils/pagination'

/** How many questions a user with a resume membership can ask per month. Other users can ask one in total. */
const questionsAMonth = 10
/** Answers with more than `words` characters earn `points` if the staff approve them. */
const rewarded = { words: 200, points: 50 }

/**
 * Needs a stored answer, since the link carries both its id and the id of its question.
 */
const pageOf = ({ id, questionId }: QuestionReply) =>
  `/pages/community/answerInfo?replyId=${id}&questionId=${questionId}`

/** Asking questions in the community. */
export const ownQuestions: Area = ({ get, post }, { communityMembers, profiles, questions, store, topics, users }) => {
  /** Why the user can't ask another question now, or empty. */
  function limitMessage({ id: userId, ifMember, askQuestionNum }: User) {
    // `askQuestionNum` also rises when members ask, so someone whose membership has ended has no
    // free question left if they asked any before.
    if (!ifMember)
      return askQuestionNum ? '免费提问次数已用完，开通会员后可以继续提问' : ''
    // The first seven characters of the date are the year and month, so the count starts again
    // each month.
    const month = formatDate(store.now()).slice(0, 7)
    const thisMonth = { projectType: askedInCommunity, gmtCreate: new Since(month) }
    const askedThisMonth = questions.records.count({ userId, ...thisMonth })
    // With nine questions this month the tenth is accepted, and with ten the next one is refused.
    return askedThisMonth < questionsAMonth ? '' : `本月已提问${questionsAMonth}次，下个月再来吧`
  }

  // Used for new and changed questions alike, so both follow the same rules. Topics are chosen
  // before the check, which therefore sees the list that will be stored. Throws if the text has a
  // fault.
  function fieldsOf({
    question,
    questionDesc,
    ifAnonymous,
    tagList,
  }: CallInput<'app/project/questioninfo/askQuestionFromCommunityV3'>) {
    const fields = { question, questionDesc, ifAnonymous, topics: topics.chosen(tagList, mostTopics) }
    refuseIf(communityQuestionFault(fields))
    return fields
  }

  get('app/project/questioninfo/checkAskQuestionFromCommunityNum', ({ user }) => ({
    ifCanAsk: !limitMessage(user),
    reason: limitMessage(user),
  }))

  // The input and the profile are checked before anything is written, so a refused question
  // doesn't use up the user's allowance.
  post('app/project/questioninfo/askQuestionFromCommunityV3', ({ user, body, ipTerritory }) => {
    const fields = fieldsOf(body)
    if (!profiles.isComplete(user))
      throw new Refusal('请先完善社区身份')
    const { begun } = body
    // Must come before the limit: when a request is repeated, the first one has already been
    // counted. A user with one free question would otherwise get a refusal instead of the id of
    // the question just asked.
    const before = questions.askedBefore(user, begun, fields)
    if (before)
      return { questionId: before.id }
    refuseIf(limitMessage(user))
    const question = questions.ask(user, { ...fields, begun, ipTerritory, projectType: askedInCommunity })
    // Counted only after the question is stored, and for members too, although their limit is
    // taken from the records.
    users.records.update(user.id, { askQuestionNum: user.askQuestionNum + 1 })
    topics.countUses(question.topics)
    communityMembers.invite(question)
    return { questionId: question.id }
  })
  post('app/project/questioninfo/askQuestionFromCommunityUpdate', ({ user, body: { id, ...changes } }) => {
    // `open` gets the user as well, because authors must be able to reach their own refused
    // question to correct it.
    const question = requireOwn(questions.open(id, user), user)
    // The stored values come first and the changes replace them, so a call with just an id and a
    // new title keeps the description, the anonymity and the topics. The merged result is checked
    // as a whole. Stored topics are passed as `tagList`, the name that `fieldsOf` reads.
    questions.change(question, fieldsOf({ ...question, tagList: question.topics, ...changes }))
  })
  // Does nothing: questions are counted when they are asked.
  post('app/project/questioninfo/addAskQuestionFromCommunityNum', () => {})
  // Goes through `questions.remove` rather than deleting the record directly, because answers stay
  // readable and still refer to their question.
  get('app/project/questioninfo/deleteQuestion/:id', ({ user, params }) =>
    removeOwn(questions.records.get(params.id), user, question => questions.remove(question)))
}

/** Reading questions and answers. */
export const questionsArea: Area = ({ get, guest }, { posts, questions }) => {
  // Serves the calls with and without a login. The answers are put in order as ids first, and the
  // ids on the requested page are then turned into answers. The caller's paging follows the
  // default of 100 and so overrides it.
  const withAnswers = ({
    user,
    query: { questionId, sortType = 0, ...paging },
  }: GuestCall<'app/project/questioninfo/getQuestionAndAnswerByQuestionIdNoLogin'>) => {
    const question = questions.open(questionId, user)
    const answers = questions.answerIds(question, sortType)
    const { records } = paginate(answers, { pageSize: 100, ...paging }, id => questions.published(id))
    return { questionInfo: questions.shown(question, records, user) }
  }
  get('app/project/questioninfo/getQuestionAndAnswerByQuestionIdLogin', withAnswers)
  guest.get('app/project/questioninfo/getQuestionAndAnswerByQuestionIdNoLogin', withAnswers)
  // Opens the question without passing a user, so an author's access to their own hidden question
  // plays no part in counting views.
  guest.get('app/project/questioninfo/addQuestionViewByQuestionId', ({ query }) => {
    const question = questions.open(query.questionId)
    questions.records.updateQuietly(question, { views: question.views + 1 })
  })

  /** A single answer with its question, also if the question was deleted. */
  const singleAnswer = ({
    user,
    query,
  }: GuestCall<'app/project/questioninfo/getQuestionAndAnswerByQuestionIdLoginFromAnswerNoLogin'>) => {
    // Authors can read their own hidden answer here, which `published` would not allow.
    const answer = questions.readable(query.replyId, user)
    const questionInfo = questions.shownQuestionOf(answer, [answer], user)
    // True for a refused question as well as a deleted one, because anything but the open state
    // counts.
    return { questionInfo, ifDel: questionInfo.status !== questionStates.open }
  }
  get('app/project/questioninfo/getQuestionAndAnswerByQuestionIdLoginFromAnswer', singleAnswer)
  guest.get('app/project/questioninfo/getQuestionAndAnswerByQuestionIdLoginFromAnswerNoLogin', singleAnswer)
  guest.get('app/project/questioninfo/addReplyViewByReplyId', ({ query }) => {
    const answer = questions.published(query.replyId)
    // The score is worked out from the updated answer, so it includes the view just counted.
    posts.updateScoreByViews('answer', questions.answers.updateQuietly(answer, { views: answer.views + 1 }))
  })

  /** Answers to read next: to the same question, then to similar questions, then the best of all other answers. */
  const furtherAnswers = ({
    user,
    query,
  }: GuestCall<'app/project/questioninfo/getRecommendQuestionAndAnswerByQuestionIdLoginFromAnswerNoLogin'>) => {
    const answer = questions.published(query.replyId)
    const question = questions.of(answer)
    const similarAnswers = posts.similar(question).filter(({ kind }) => kind === 'answer').map(({ linkId }) => linkId)
    // A set keeps the first position of each id, so an answer found in several lists appears once,
    // in its best place. For example, 7, 3 from the same question, 3, 9 from similar ones and 9,
    // 7, 4 from the best give 7, 3, 9, 4.
    const ids = new Set([...questions.answerIds(question), ...similarAnswers, ...posts.bestAnswers(50)])
    // The answer being read belongs to the same question and would otherwise be recommended to its
    // own reader.
    ids.delete(answer.id)
    // Adds the question's text to each answer, because the list mixes answers to different
    // questions.
    const show = (id: number) => {
      const answer = questions.published(id)
      return { ...questions.shownAnswer(answer, user), question: questions.of(answer).question }
    }
    return { list: paginate([...ids], query, show) }
  }
  get('app/project/questioninfo/getRecommendQuestionAndAnswerByQuestionIdLoginFromAnswer', furtherAnswers)
  guest.get('app/project/questioninfo/getRecommendQuestionAndAnswerByQuestionIdLoginFromAnswerNoLogin', furtherAnswers)
}

/** Writing answers. */
export const ownAnswers: Area = ({ get, post }, { profiles, questions }) => {
  // Gives the user's answer, or null, together with the reason why they can't answer, so both can
  // be shown at once.
  get('app/project/questioninfo/checkIfAnswerUser', ({ user, query }) => {
    const answer = questions.answerOf(user, query.questionId)
    return {
      questionReply: answer ? questions.shownAnswer(answer, user) : null,
      refusal: questions.refusalFor(user, query.questionId),
    }
  })

  get('app/project/questioninfo/getQuestionByQuestionIdAndUserId', ({ user, query }) => {
    const question = questions.openForAnswering(query.questionId, user)
    // Refuses before the user begins to write an answer that can't be published.
    refuseIf(questions.refusalFor(user, question.id))
    // Decides what is edited: with a published answer, the draft to look for holds changes to it,
    // and without one it is an answer that was never published.
    const published = questions.changedAnswer(user, question.id)
    const draft = questions.answerOf(user, question.id, published ? answerStates.changes : answerStates.draft)
    // The published text wins over the draft, and without either the fields fall back to an empty
    // text of 0 words.
    const { id: replyId, replyInfo = '', wordsNum = 0 } = published ?? draft ?? {}
    // With a published answer, its text is in `questionInfo` and pending changes are in
    // `questionReplyDraft`. With only a first draft, the draft's text is in `questionInfo` and
    // `questionReplyDraft` is null, so the same text isn't returned twice.
    return {
      questionInfo: {
        ...draft ? questions.shownQuestionOf(draft, [], user) : questions.shown(question, [], user),
        replyId,
        replyInfo,
        wordsNum,
        ifReply: published ? (1 as const) : (0 as const),
        reason: draft?.reason,
      },
      questionReplyDraft: (published && draft) ?? null,
    }
  })

  /** Returns the question if the user can publish an answer to it, or throws. Drafts are saved without this check. */
  function answerable(id: unknown, user: User) {
    const question = questions.records.get(id)
    // An id without a record gives the same refusal as a deleted question. Only a refused question
    // gets the other message, because it may open again.
    if (question?.status !== questionStates.open)
      throw new Refusal(question?.status === questionStates.rejected ? '这个问题在修改或审核中，通过后可以回答' : '提问者已删除这个问题，暂时无法回答', 404)
    if (!profiles.isComplete(user))
      throw new Refusal('请先完善社区身份')
    return question
  }
  // Drafts need neither a complete profile nor an open question by the rules of `answerable`, so a
  // text can be kept before it can be published.
  post('app/project/questioninfo/answerQuestionTemp', ({ user, body }) => {
    const { id } = questions.openForAnswering(body.questionId, user)
    const text = textWithPictures(body.replyInfo)
    const { id: replyId, reason } = questions.saveDraft(user, id, text)
    return { replyId, reason }
  })
  post('app/project/questioninfo/answerQuestion', ({ user, body, ipTerritory }) => {
    const question = answerable(body.questionId, user)
    const text = textWithPictures(body.replyInfo)
    // With `ifDraft`, 0 replaces the id, so the service handles the call like one that names no
    // earlier answer. If the user has already published one, it can then warn before replacing it.
    const { id, ifReply } = questions.answer(user, question, text, body.ifDraft ? 0 : body.id, ipTerritory)
    return { replyId: id, ifReply }
  })
  // Uses `removeAnswer`, after which `refusalFor` keeps the user from answering this question
  // again.
  get('app/project/questioninfo/deleteQuestionreply/:id', ({ user, params }) =>
    removeOwn(questions.answers.get(params.id), user, answer => questions.removeAnswer(answer)))
}

/** Reviews of questions and answers by the staff. */
export const questionsDesk: Area = (_, { desk, messages, points, questions }) => {
  // Lists new questions and corrected ones alike. `byId` comes last in the filter and narrows it
  // to one entry. Empty details are dropped, so a hidden question, whose status is 0, has no link
  // and one without topics leaves no blank line.
  desk.queues.push({
    title: '新提问',
    choices: ['没有问题', '退回'],
    waiting: (byId, limit) =>
      questions.records
        .find({ ifReviewed: 0, status: [questionStates.rejected, questionStates.open], ...byId }, limit)
        .map(({ id, question, questionDesc, topics, linkProjectInfo, status }) => ({
          id,
          title: question,
          details: [
            linkProjectInfo && `关于：${linkProjectInfo.projectName}`,
            topics.map(topic => `#${topic}`).join(' '),
            questionDesc,
            status && `/pages/community/questionInfo?questionId=${id}`,
          ].filter(Boolean).join('\n'),
        })),
    decide(id, choice, remark) {
      const question = questions.records.get(id)!
      // The status is read before the decision changes it, because the message below depends on
      // whether the question was hidden.
      const { userId, status } = question
      if (choice === '没有问题') {
        questions.accept(question)
        // A question that was public all along stays as it was, so its author isn't told that it
        // is public again.
        if (!status)
          messages.notify(userId, '审核通过', `您的提问“${question.question}”已重新公开`, `/pages/community/questionInfo?questionId=${id}`)
        return
      }
      // Reached for the other choice. An empty remark leaves out the colon too, and the message
      // then ends after `需要修改`.
      questions.refuse(question, remark)
      const text = `您的提问“${question.question}”需要修改${remark && `：${remark}`}`
      messages.notify(userId, '提问未通过审核', text, `/pages/community/askQuestion?questionId=${id}`)
    },
  })
  // Shared by both queues of answers, so the staff see the same entry whether the answer is hidden
  // or public.
  const deskEntry = (answer: QuestionReply) => ({
    id: answer.id,
    title: questions.of(answer).question,
    // Only published answers get a link, because the page of a hidden answer can't be opened.
    details: `${textAndPictures(answer.replyInfo)}${answer.ifReply === answerStates.published ? `\n${pageOf(answer)}` : ''}`,
  })
  // The limit is applied before answers to hidden questions are filtered out, so a page can hold
  // fewer entries than the limit.
  desk.queues.push({
    title: '下架后重新提交的回答',
    choices: ['通过', '退回'],
    // Answers to questions that were taken down wait until the question is approved.
    waiting: (byId, limit) =>
      questions.answers
        .find({ ifReply: answerStates.draft, reason: resubmittedReason, ...byId }, limit)
        .filter(answer => questions.of(answer).status)
        .map(deskEntry),
    decide(id, choice, remark) {
      const answer = questions.answers.get(id)!
      const name = `您对“${questions.of(answer).question}”的回答`
      if (choice === '通过') {
        // Makes the answer public before the message is sent, because the message links to its
        // page.
        questions.acceptAnswer(answer)
        return messages.notify(answer.userId, '审核通过', `${name}已重新公开`, pageOf(answer))
      }
      questions.returnToAuthor(answer, remark)
      // Links to the page for writing, not to the answer, which can't be opened by others until it
      // is corrected.
      const page = `/pages/community/questionReply?questionId=${answer.questionId}`
      messages.notify(answer.userId, '回答未通过审核', `${name}需要修改：${remark}`, page)
    },
  })
  // The comparison is strict: 200 characters earn nothing and 201 are enough to be listed.
  desk.queues.push({
    title: `${rewarded.words}字以上的回答，通过后奖励${rewarded.points}积分`,
    choices: ['通过', '不奖励'],
    // Lists the hundred longest answers, because short answers can't earn points.
    waiting: (byId, limit = { limit: 100 }) =>
      questions.answers
        .page({ ifReviewed: 0, ifReply: answerStates.published, ...byId }, limit, { by: 'wordsNum' })
        .records
        .filter(({ wordsNum }) => wordsNum > rewarded.words)
        .map(deskEntry),
    decide(id, choice, reason) {
      const answer = questions.answers.get(id)!
      const isRewarded = choice === '通过'
      // Either value takes the answer out of this queue, which lists 0 only. They stay distinct
      // because a refused answer can be reviewed again after a change, while a rewarded one must
      // not earn points twice.
      questions.answers.updateQuietly(answer, { ifReviewed: isRewarded ? 1 : -1 })
      if (isRewarded)
        points.add({ id: answer.userId }, rewarded.points, '回答通过审核')
      // The staff's reason opens the second text, so an empty reason still leaves a complete
      // sentence. The answer itself stays public in both cases.
      const [title, text] = isRewarded
        ? ['回答通过审核', `感谢您的认真回答，${rewarded.points}积分已到账`]
        : ['这次回答没有积分奖励', `${reason}回答照常公开，修改后会重新评审`]
      messages.notify(answer.userId, title, text, pageOf(answer))
    },
  })
}
