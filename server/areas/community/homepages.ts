import type { ArticleInfo, MessageInfo, QuestionReply, User } from '@domain/records'
import type { Area, GuestCall } from '../../api'
import { paginate } from '../../pagination'
import { Refusal } from '../../refusals'
import { titleOf } from '../../services/community/articles'
import { briefOf } from '../../services/community/posts'

const states = [0, 1, 2, 3] as const

/** A member's homepage with everything that they have written. What isn't published is shown to them alone. */
export const homepages: Area = ({ guest }, services) => {
  const { articles, follows, messages, posts, profiles, questions, reactions, tutors } = services

  /** Whose homepage is asked for, and whether the caller is its owner. */
  function whose({ user, query }: { user?: User, query: { userId?: number } }) {
    const userId = query.userId ?? user?.id ?? 0
    return { userId, isOwner: userId === user?.id }
  }

  function ownerOnly(isOwner: boolean) {
    if (!isOwner)
      throw new Refusal('这些内容只有本人可以查看', 403)
  }

  guest.get('app/user/userhomepage/getUserHomepageInfoByUserId', (call) => {
    const { userId, isOwner } = whose(call)
    // One's own profile begins with the first look at it.
    if (isOwner)
      profiles.of({ id: userId })
    const profile = profiles.shown(userId, call.user)
    return {
      userVo: {
        userHomepageVo: profile && { ...profile, userHomepagePrivacy: profiles.contactsShownOf({ id: userId }) },
        tutorId: tutors.of({ id: userId })?.id ?? '',
        fansNum: follows.fans(userId),
        followNum: follows.numberOf({ id: userId }),
      },
    }
  })

  /** The invitations to questions that a member hasn't answered yet. Some get thousands: no question is read. */
  function waiting(userId: number) {
    const invitations = messages.records.find({ userId, messageType: 3 }, { latestFirst: true })
    const about = (id: number) => `question-${id}`
    const isOpen = posts.records.counts('about', invitations.map(({ linkId }) => about(linkId)))
    const answered = new Set(questions.answers.find({ userId, ifReply: [1, 0] }).map(({ questionId }) => questionId))
    return invitations.filter(({ linkId }) => isOpen(about(linkId)) && !answered.has(linkId))
  }

  /** Questions that were asked without a name stand on no homepage but one's own. */
  const seen = (userId: number, isOwner: boolean) =>
    isOwner ? { userId, status: [0, 1] } as const : { userId, status: 1, ifAnonymous: false } as const

  /** Answers to questions that the staff have taken down are still there for their authors. */
  const given = [1, -3] as const
  /** Others find what stands among the posts under a member's name. */
  const known = (userId: number) => ({ userId, kind: 'answer' }) as const

  const answerNums = (userId: number, isOwner: boolean) => ({
    noAnswerNum: isOwner ? waiting(userId).length : 0,
    answerNum: isOwner ? questions.answers.count({ userId, ifReply: given }) : posts.records.count(known(userId)),
    answerDraftNum: isOwner ? questions.answers.count({ userId, ifReply: [-1, -2] }) : 0,
  })

  guest.get('app/article/articleinfo/selStateNumV2', (call) => {
    const { userId, isOwner } = whose(call)
    const [stateNum0, stateNum1, stateNum2, stateNum3] = states.map(status =>
      isOwner || status === 1 ? articles.records.count({ userId, status }) : 0,
    )
    return {
      stateNum0,
      stateNum1,
      stateNum2,
      stateNum3,
      ...answerNums(userId, isOwner),
      askQuestionNum: questions.records.count(seen(userId, isOwner)),
    }
  })

  guest.get('article/articleinfo/queryPageByUserId', (call) => {
    const { userId, isOwner } = whose(call)
    const status = states.find(status => status === call.query.status) ?? 1
    if (status !== 1)
      ownerOnly(isOwner)
    const userHome = profiles.shown(userId, call.user)
    const tutorInfo = tutors.of({ id: userId })
    const show = (article: ArticleInfo) => {
      const { id, content, coverPic, from, status, reason, linkId, views, gmtModify } = article
      return {
        id,
        type: 0 as const,
        title: titleOf(article),
        content: briefOf(content),
        coverPic,
        from,
        status,
        reason,
        linkId,
        views,
        gmtModify,
        ...reactions.to('article', id, call.user),
        userHome,
        tutorInfo,
      }
    }
    return { list: articles.records.page({ userId, status }, call.query, { by: 'gmtModify', show }) }
  })

  const answersOf = (call: GuestCall<'project/questioninfo/getUserQuestionListByUserIdQueryPageV2'>) => {
    const { userId, isOwner } = whose(call)
    const list = call.query.ifReply ?? 1
    if (list !== 1)
      ownerOnly(isOwner)
    const answered = (answer: QuestionReply) => ({
      ...questions.answered(answer, [], call.user),
      replyId: answer.id,
      ifReply: answer.ifReply,
      questionReply: { ...questions.shownAnswer(answer, call.user), replyInfo: briefOf(answer.replyInfo) },
    })
    const asked = ({ linkId, gmtCreate: gmtInvited }: MessageInfo) =>
      ({ ...questions.shown(questions.records.get(linkId)!, [], call.user), gmtInvited, ifReply: 0 as const })
    const show = ({ linkId }: { linkId: number }) => answered(questions.answers.get(linkId)!)
    return {
      list:
        list === 0
          ? paginate(waiting(userId), call.query, asked)
          : list !== 1
            ? questions.answers.page({ userId, ifReply: [-1, -2] }, call.query, { by: 'gmtModify', show: answered })
            : isOwner
              ? questions.answers.page({ userId, ifReply: given }, call.query, { by: 'gmtReply', show: answered })
              : posts.records.page(known(userId), call.query, { by: 'published', show }),
      ...answerNums(userId, isOwner),
    }
  }
  guest.get('project/questioninfo/getUserQuestionListByUserIdQueryPageV2', answersOf)
  guest.get('project/questioninfo/getUserQuestionListByUserIdQueryPage', answersOf)

  guest.get('project/questioninfo/getMyQuestionListV2', (call) => {
    const { userId, isOwner } = whose(call)
    return { list: questions.records.page(seen(userId, isOwner), call.query, { by: 'gmtModify', show: question => questions.shown(question, [], call.user) }) }
  })
}
