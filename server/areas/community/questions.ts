import type { Taken } from '@domain/calls'
import type { QuestionReply, User } from '@domain/records'
import type { Area, GuestCall } from '../../api'
import { inReview } from '@domain/community/review'
import { mostTopics, questionFault } from '@domain/community/writing'
import { formatDate } from '@domain/dates'
import { paginate } from '../../pagination'
import { check, own, Refusal, removeOwn } from '../../refusals'
import { textWithPictures } from '../../services/community/posts'
import { textAndPictures } from '../../services/desk'
import { Since } from '../../store'

/** What a member of the resume membership may ask in a month; everybody else may ask once. */
const questionsAMonth = 10
/** A long answer earns points once the staff have read it. */
const rewarded = { words: 200, points: 50 }

const pageOf = ({ id, questionId }: QuestionReply) =>
  `/pages/community/answerInfo?replyId=${id}&questionId=${questionId}`

/** Asking the community. */
export const asking: Area = ({ get, post }, { homepages, profiles, questions, store, topics, users }) => {
  /** Why the user can ask no more for now. */
  function limit({ id: userId, ifMember, askQuestionNum }: User) {
    if (!ifMember)
      return askQuestionNum ? '免费提问次数已用完，开通会员后可以继续提问' : ''
    const month = formatDate(store.now()).slice(0, 7)
    const asked = questions.records.count({ userId, projectType: -1, gmtCreate: new Since(month) })
    return asked < questionsAMonth ? '' : `本月已提问${questionsAMonth}次，下个月再来吧`
  }

  function asked({
    question,
    questionDesc,
    ifAnonymous,
    tagList,
  }: Taken<'app/project/questioninfo/askQuestionFromCommunityV3'>) {
    const fields = { question, questionDesc, ifAnonymous, topics: topics.chosen(tagList, mostTopics) }
    check(questionFault(fields))
    return fields
  }

  get('app/project/questioninfo/checkAskQuestionFromCommunityNum', ({ user }) => ({
    ifCanAsk: !limit(user),
    reason: limit(user),
  }))

  post('app/project/questioninfo/askQuestionFromCommunityV3', ({ user, body, ipTerritory }) => {
    const fields = asked(body)
    if (!profiles.isComplete(user))
      throw new Refusal('请先完善社区身份')
    const { begun } = body
    const before = questions.askedBefore(user, begun, fields)
    if (before)
      return { questionId: before.id }
    check(limit(user))
    const question = questions.ask(user, { ...fields, begun, ipTerritory, projectType: -1 })
    users.records.update(user.id, { askQuestionNum: user.askQuestionNum + 1 })
    topics.use(question.topics)
    homepages.invite(question)
    return { questionId: question.id }
  })
  post('app/project/questioninfo/askQuestionFromCommunityUpdate', ({ user, body: { id, ...changes } }) => {
    const question = own(questions.open(id, user), user)
    questions.change(question, asked({ ...question, tagList: question.topics, ...changes }))
  })
  // Counted where the question is asked.
  post('app/project/questioninfo/addAskQuestionFromCommunityNum', () => {})
  get('app/project/questioninfo/deleteQuestion/:id', ({ user, params }) =>
    removeOwn(questions.records.get(params.id), user, question => questions.remove(question)))
}

/** Questions with their answers, for everybody. */
export const questionsArea: Area = ({ get, guest }, { posts, questions }) => {
  const whole = ({
    user,
    query: { questionId, sortType = 0, ...asked },
  }: GuestCall<'app/project/questioninfo/getQuestionAndAnswerByQuestionIdNoLogin'>) => {
    const question = questions.open(questionId, user)
    const answers = questions.to(question, sortType)
    const { records } = paginate(answers, { pageSize: 100, ...asked }, id => questions.published(id))
    return { questionInfo: questions.shown(question, records, user) }
  }
  get('app/project/questioninfo/getQuestionAndAnswerByQuestionIdLogin', whole)
  guest.get('app/project/questioninfo/getQuestionAndAnswerByQuestionIdNoLogin', whole)
  guest.get('app/project/questioninfo/addQuestionViewByQuestionId', ({ query }) => {
    const question = questions.open(query.questionId)
    questions.records.note(question, { views: question.views + 1 })
  })

  /** The question with the one answer that is read. It stays readable after its question was taken back. */
  const one = ({
    user,
    query,
  }: GuestCall<'app/project/questioninfo/getQuestionAndAnswerByQuestionIdLoginFromAnswerNoLogin'>) => {
    const answer = questions.readable(query.replyId, user)
    const questionInfo = questions.answered(answer, [answer], user)
    return { questionInfo, ifDel: questionInfo.status !== 1 }
  }
  get('app/project/questioninfo/getQuestionAndAnswerByQuestionIdLoginFromAnswer', one)
  guest.get('app/project/questioninfo/getQuestionAndAnswerByQuestionIdLoginFromAnswerNoLogin', one)
  guest.get('app/project/questioninfo/addReplyViewByReplyId', ({ query }) => {
    const answer = questions.published(query.replyId)
    posts.read('answer', questions.answers.note(answer, { views: answer.views + 1 }))
  })

  /** The other answers to the question, then those to questions like it, and then what else is worth reading. */
  const more = ({
    user,
    query,
  }: GuestCall<'app/project/questioninfo/getRecommendQuestionAndAnswerByQuestionIdLoginFromAnswerNoLogin'>) => {
    const answer = questions.published(query.replyId)
    const question = questions.of(answer)
    const near = posts.near(question).filter(({ kind }) => kind === 'answer').map(({ linkId }) => linkId)
    const all = new Set([...questions.to(question), ...near, ...posts.bestAnswers(50)])
    all.delete(answer.id)
    const show = (id: number) => {
      const answer = questions.published(id)
      return { ...questions.shownAnswer(answer, user), question: questions.of(answer).question }
    }
    return { list: paginate([...all], query, show) }
  }
  get('app/project/questioninfo/getRecommendQuestionAndAnswerByQuestionIdLoginFromAnswer', more)
  guest.get('app/project/questioninfo/getRecommendQuestionAndAnswerByQuestionIdLoginFromAnswerNoLogin', more)
}

export const answering: Area = ({ get, post }, { profiles, questions }) => {
  get('app/project/questioninfo/checkIfAnswerUser', ({ user, query }) => {
    const answer = questions.answerOf(user, query.questionId)
    return {
      questionReply: answer ? questions.shownAnswer(answer, user) : null,
      refusal: questions.refusalFor(user, query.questionId),
    }
  })

  get('app/project/questioninfo/getQuestionByQuestionIdAndUserId', ({ user, query }) => {
    const question = questions.toAnswer(query.questionId, user)
    // Nobody shall write what can't be handed in.
    check(questions.refusalFor(user, question.id))
    const published = questions.changedAnswer(user, question.id)
    const draft = questions.answerOf(user, question.id, published ? -2 : -1)
    const { id: replyId, replyInfo = '', wordsNum = 0 } = published ?? draft ?? {}
    return {
      questionInfo: {
        ...draft ? questions.answered(draft, [], user) : questions.shown(question, [], user),
        replyId,
        replyInfo,
        wordsNum,
        ifReply: published ? (1 as const) : (0 as const),
        reason: draft?.reason,
      },
      questionReplyDraft: (published && draft) ?? null,
    }
  })

  /** Whoever is still writing when the question goes keeps their text. */
  function answerable(id: unknown, user: User) {
    const question = questions.records.get(id)
    if (question?.status !== 1)
      throw new Refusal(question?.status === 0 ? '这个问题在修改或审核中，通过后可以回答' : '提问者已删除这个问题，暂时无法回答', 404)
    if (!profiles.isComplete(user))
      throw new Refusal('请先完善社区身份')
    return question
  }
  post('app/project/questioninfo/answerQuestionTemp', ({ user, body }) => {
    const { id } = questions.toAnswer(body.questionId, user)
    const text = textWithPictures(body.replyInfo)
    const { id: replyId, reason } = questions.keep(user, id, text)
    return { replyId, reason }
  })
  post('app/project/questioninfo/answerQuestion', ({ user, body, ipTerritory }) => {
    const question = answerable(body.questionId, user)
    const text = textWithPictures(body.replyInfo)
    const { id, ifReply } = questions.answer(user, question, text, body.ifDraft ? 0 : body.id, ipTerritory)
    return { replyId: id, ifReply }
  })
  get('app/project/questioninfo/deleteQuestionreply/:id', ({ user, params }) =>
    removeOwn(questions.answers.get(params.id), user, answer => questions.removeAnswer(answer)))
}

/** What the staff read of it. */
export const questionsDesk: Area = (_, { desk, messages, points, questions }) => {
  desk.queues.push({
    title: '新提问',
    choices: ['没有问题', '退回'],
    waiting: (one, first) =>
      questions.records
        .find({ ifReviewed: 0, status: [0, 1], ...one }, first)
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
      const { userId, status } = question
      if (choice === '没有问题') {
        questions.accept(question)
        if (!status)
          messages.notify(userId, '审核通过', `您的提问“${question.question}”已重新公开`, `/pages/community/questionInfo?questionId=${id}`)
        return
      }
      questions.refuse(question, remark)
      const text = `您的提问“${question.question}”需要修改${remark && `：${remark}`}`
      messages.notify(userId, '提问未通过审核', text, `/pages/community/askQuestion?questionId=${id}`)
    },
  })
  const matter = (answer: QuestionReply) => ({
    id: answer.id,
    title: questions.of(answer).question,
    // Nobody can open what is taken down.
    details: `${textAndPictures(answer.replyInfo)}${answer.ifReply === 1 ? `\n${pageOf(answer)}` : ''}`,
  })
  desk.queues.push({
    title: '下架后重新提交的回答',
    choices: ['通过', '退回'],
    // Where its question is taken down, too, that comes first.
    waiting: (one, first) =>
      questions.answers
        .find({ ifReply: -1, reason: inReview, ...one }, first)
        .filter(answer => questions.of(answer).status)
        .map(matter),
    decide(id, choice, remark) {
      const answer = questions.answers.get(id)!
      const name = `您对“${questions.of(answer).question}”的回答`
      if (choice === '通过') {
        questions.acceptAnswer(answer)
        return messages.notify(answer.userId, '审核通过', `${name}已重新公开`, pageOf(answer))
      }
      questions.giveBack(answer, remark)
      const page = `/pages/community/questionReply?questionId=${answer.questionId}`
      messages.notify(answer.userId, '回答未通过审核', `${name}需要修改：${remark}`, page)
    },
  })
  desk.queues.push({
    title: `${rewarded.words}字以上的回答，通过后奖励${rewarded.points}积分`,
    choices: ['通过', '不奖励'],
    // The longest hundred: nobody looks through the short ones.
    waiting: (one, first = { limit: 100 }) =>
      questions.answers
        .page({ ifReviewed: 0, ifReply: 1, ...one }, first, { by: 'wordsNum' })
        .records
        .filter(({ wordsNum }) => wordsNum > rewarded.words)
        .map(matter),
    decide(id, choice, reason) {
      const answer = questions.answers.get(id)!
      const isRewarded = choice === '通过'
      questions.answers.note(answer, { ifReviewed: isRewarded ? 1 : -1 })
      if (isRewarded)
        points.add({ id: answer.userId }, rewarded.points, '回答通过审核')
      const [title, text] = isRewarded
        ? ['回答通过审核', `感谢您的认真回答，${rewarded.points}积分已到账`]
        : ['这次回答没有积分奖励', `${reason}回答照常公开，修改后会重新评审`]
      messages.notify(answer.userId, title, text, pageOf(answer))
    },
  })
}
