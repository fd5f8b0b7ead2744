/*
 * Serves a member's homepage: the profile with its follower numbers, counts of posts by state, and
 * pages of articles, answers and questions. Each handler first calls ownerOf, and the resulting
 * isOwner flag decides which records are read. Owners get their answers from the answer store,
 * including hidden ones and drafts, while other readers get them from the community's posts.
 * Asking for somebody else's private list ends in a 403 refusal, but private counts are simply 0.
 * Counts and lists share their filters, so a filter must be changed for both at once to keep the
 * numbers in step with the lists.
 */
import type { ArticleInfo, MessageInfo, QuestionInfo, QuestionReply, User } from '@domain/records'
import type { Area, GuestCall } from '../../api'
import { messageKinds } from '@domain/community/messages'
import { answerLists, answerStates, articleStates, questionStates } from '@domain/community/states'
import { Refusal } from '../../refusals'
import { articleTitle } from '../../services/community/articles'
import { briefOf } from '../../services/community/posts'
import { paginate } from '../../utils/pagination'

/**
 * The order matters: selStateNumV2 destructures the counts by position, so the first state here
 * becomes stateNum0, the second stateNum1, and so on.
 */
const states = Object.values(articleStates)

/** Homepages of members, with all their posts. Unpublished posts are only shown to their author. */
export const homepages: Area = ({ guest }, services) => {
  const { articles, follows, messages, posts, profiles, questions, reactions, tutors } = services

  /** The id of the homepage's owner, and whether that is the caller. */
  function ownerOf({ user, query }: { user?: User, query: { userId?: number } }) {
    // A guest who names no member gets userId 0. They still don't count as the owner, because 0 is
    // compared with an undefined user id.
    const userId = query.userId ?? user?.id ?? 0
    return { userId, isOwner: userId === user?.id }
  }

  function ownerOnly(isOwner: boolean) {
    if (!isOwner)
      throw new Refusal('这些内容只有本人可以查看', 403)
  }

  guest.get('app/user/userhomepage/getUserHomepageInfoByUserId', (call) => {
    const { userId, isOwner } = ownerOf(call)
    // Creates the caller's own profile if necessary.
    if (isOwner)
      profiles.of({ id: userId })
    // This has to come after profiles.of, so that members who open their own homepage for the
    // first time find a profile. If there is none, userHomepageVo stays empty and the counts are
    // sent anyway.
    const profile = profiles.shown(userId, call.user)
    return {
      userVo: {
        userHomepageVo: profile && { ...profile, userHomepagePrivacy: profiles.contactsShownOf({ id: userId }) },
        tutorId: tutors.of({ id: userId })?.id ?? '',
        fansNum: follows.followerCount(userId),
        followNum: follows.followingCount({ id: userId }),
      },
    }
  })

  /** Invitations to questions that a member hasn't answered. There may be thousands, so the questions aren't loaded. */
  function unanswered(userId: number) {
    const messageType = messageKinds.invitation.list
    const invitations = messages.records.find({ userId, messageType }, { latestFirst: true })
    const about = (id: number) => `question-${id}`
    // One call counts the posts for all linked questions and returns a lookup by key, such as
    // `question-12`. An invitation is dropped when the lookup finds nothing for its question.
    const isOpen = posts.records.counts('about', invitations.map(({ linkId }) => about(linkId)))
    // Deleted answers count as answered too, so deleting an answer doesn't bring the invitation
    // back.
    const answers = questions.answers.find({ userId, ifReply: [answerStates.published, answerStates.deleted] })
    const answered = new Set(answers.map(({ questionId }) => questionId))
    return invitations.filter(({ linkId }) => isOpen(about(linkId)) && !answered.has(linkId))
  }

  /** Only the author sees their anonymous and rejected questions. */
  const visibleQuestions = (userId: number, isOwner: boolean) =>
    isOwner
      ? { userId, status: [questionStates.rejected, questionStates.open] }
      : { userId, status: questionStates.open, ifAnonymous: false }

  /** Published answers, and those hidden with their question, which their author still sees. */
  const ownAnswers = [answerStates.published, answerStates.hidden]
  // Unlike ownAnswers, these are counted and listed for the owner alone, as answerDraftNum and in
  // the list of drafts.
  const drafts = [answerStates.draft, answerStates.changes]
  /** The answers that other users see on a homepage. The community's lists contain no anonymous answers. */
  const publicAnswers = (userId: number) => ({ userId, kind: 'answer' }) as const

  const answerNums = (userId: number, isOwner: boolean) => ({
    noAnswerNum: isOwner ? unanswered(userId).length : 0,
    answerNum: isOwner
      ? questions.answers.count({ userId, ifReply: ownAnswers })
      : posts.records.count(publicAnswers(userId)),
    answerDraftNum: isOwner ? questions.answers.count({ userId, ifReply: drafts }) : 0,
  })

  guest.get('app/article/articleinfo/selStateNumV2', (call) => {
    const { userId, isOwner } = ownerOf(call)
    // Other readers get 0 for every state but published, and no query is made for those states.
    // The request isn't refused, since the same response carries the public numbers.
    const [stateNum0, stateNum1, stateNum2, stateNum3] = states.map(status =>
      isOwner || status === articleStates.published ? articles.records.count({ userId, status }) : 0,
    )
    return {
      stateNum0,
      stateNum1,
      stateNum2,
      stateNum3,
      ...answerNums(userId, isOwner),
      askQuestionNum: questions.records.count(visibleQuestions(userId, isOwner)),
    }
  })

  guest.get('article/articleinfo/queryPageByUserId', (call) => {
    const { userId, isOwner } = ownerOf(call)
    // A missing or unknown status falls back to published, so a guest's request without a status
    // passes the check below.
    const status = states.find(status => status === call.query.status) ?? articleStates.published
    if (status !== articleStates.published)
      ownerOnly(isOwner)
    // All articles on the page have the same author, so the profile and the tutor are looked up
    // once and shared by the entries.
    const userHome = profiles.shown(userId, call.user)
    const tutorInfo = tutors.of({ id: userId })
    const show = (article: ArticleInfo) => {
      const { id, content, coverPic, from, status, reason, linkId, views, gmtModify } = article
      return {
        id,
        type: 0 as const,
        title: articleTitle(article),
        content: briefOf(content),
        coverPic,
        from,
        status,
        reason,
        linkId,
        views,
        gmtModify,
        ...reactions.of('article', id, call.user),
        userHome,
        tutorInfo,
      }
    }
    return { list: articles.records.page({ userId, status }, call.query, { by: 'gmtModify', show }) }
  })

  const answersOf = (call: GuestCall<'project/questioninfo/getUserQuestionListByUserIdQueryPageV2'>) => {
    // Serves three lists, chosen by ifReply: open invitations, drafts and answers. Without ifReply
    // it is the answers, the only list that others may request.
    const { userId, isOwner } = ownerOf(call)
    const list = call.query.ifReply ?? answerLists.answered
    if (list !== answerLists.answered)
      ownerOnly(isOwner)
    const answeredQuestion = (answer: QuestionReply) => ({
      ...questions.shownQuestionOf(answer, [], call.user),
      replyId: answer.id,
      ifReply: answer.ifReply,
      questionReply: { ...questions.shownAnswer(answer, call.user), replyInfo: briefOf(answer.replyInfo) },
    })
    // The message stands in for an answer that doesn't exist yet, so ifReply is 0 and there is no
    // replyId. gmtInvited is the time of the message, not of the question.
    const invitedQuestion = ({ linkId, gmtCreate: gmtInvited }: MessageInfo) =>
      ({ ...questions.shown(questions.records.get(linkId)!, [], call.user), gmtInvited, ifReply: 0 as const })
    // Posts only refer to an answer by linkId, so the answer itself is loaded here for each entry
    // on the page.
    const show = ({ linkId }: { linkId: number }) => answeredQuestion(questions.answers.get(linkId)!)
    return {
      list:
        list === answerLists.invitations
          ? paginate(unanswered(userId), call.query, invitedQuestion)
          : list !== answerLists.answered
            ? questions.answers.page({ userId, ifReply: drafts }, call.query, { by: 'gmtModify', show: answeredQuestion })
            : isOwner
              ? questions.answers.page({ userId, ifReply: ownAnswers }, call.query, { by: 'gmtReply', show: answeredQuestion })
              : posts.records.page(publicAnswers(userId), call.query, { by: 'published', show }),
      ...answerNums(userId, isOwner),
    }
  }
  guest.get('project/questioninfo/getUserQuestionListByUserIdQueryPageV2', answersOf)
  guest.get('project/questioninfo/getUserQuestionListByUserIdQueryPage', answersOf)

  guest.get('project/questioninfo/getMyQuestionListV2', (call) => {
    const { userId, isOwner } = ownerOf(call)
    const show = (question: QuestionInfo) => questions.shown(question, [], call.user)
    // Uses the filter that also gives askQuestionNum, so others neither see nor count anonymous
    // questions.
    return { list: questions.records.page(visibleQuestions(userId, isOwner), call.query, { by: 'gmtModify', show }) }
  })
}
