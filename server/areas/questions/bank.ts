/*
 * Answers the app's requests about interview questions: lists and search, the exam sets of
 * companies, single questions with their answers, and what a user has answered or follows. Many
 * handlers are registered twice, for logged-in users and for guests, so they must also work
 * without a user. An answer is stored through `interviewReplies`, waits in a queue of the staff's
 * desk, and is then published or rejected there, with a notice to its writer and a reward that is
 * given once.
 */
import type { InterviewInfoCollect } from '@domain/records'
import type { Area, GuestCall } from '../../api'
import { answerError, answerReward, answerTypes, bankAnswerStates, bankQuestionStates, publishedStates } from '@domain/questions/bank'
import { plainLines } from '@domain/richText'
import { Refusal, refuseIf, removeOwn } from '../../refusals'
import { textAndPictures } from '../../services/desk'
import { removedQuestion, withoutSearchSuffix } from '../../services/questions/bank'
import { isInterviewReply } from '../../services/questions/interviewRecords'
import { shareOf } from '../../services/textIndex'
import { paginate } from '../../utils/pagination'

/**
 * The exam set handlers take their types from this one path but serve four routes, so the queries
 * of the other three have to fit it too.
 */
type SetPath = 'app/project/interviewinfo/getCompanyExamListByCompanyAndJobNoLogin'

const page = '/pages/interview/interviewInfo'

/** The question bank: lists and search. */
export const bankSearch: Area = ({ get, guest }, { bank, interviewReplies, positions, mockInterviews }) => {
  // A function rather than a constant, so that each request gets the current counts.
  const size = () => ({ stuInterviewNum: bank.count(), stuCollectNum: bank.sets.count() })
  const latest = ({ user, query }: GuestCall<'app/project/interviewinfo/queryLastListFromApp'>) => ({
    list: bank.latest(query, query, user),
    ...size(),
  })
  guest.get('app/project/interviewinfo/queryLastListFromApp', latest)
  get('app/project/interviewinfo/queryLastListFromAppLogin', latest)

  guest.get('app/project/interviewinfo/queryLastCompanyExamListFromApp', ({ query }) => ({
    list: paginate(bank.companiesWithSets(query.industryId), query),
    ...size(),
  }))

  guest.get('app/project/interviewinfo/queryInterviewListBySearchV2', ({ user, query }) => {
    // This can be empty, and every name includes an empty string. The check of `wanted` in the
    // filter below therefore keeps an empty search from returning all companies.
    const wanted = withoutSearchSuffix(query.keywords)
    return {
      interviewInfoList: bank
        .search(query.keywords)
        .map(question => ({ ...bank.shown(question, user), questionReply: interviewReplies.tipFor(question) })),
      interviewCompanyList: bank
        .companiesWithSets()
        .filter(
          ({ companyName, companyNickName }) =>
            wanted && [companyName, companyNickName].some(name => name.includes(wanted)),
        )
        .map(mockInterviews.withMockCount),
    }
  })

  // `id` is a main category of jobs, not an industry.
  guest.get('app/project/interviewinfo/getHotInterviewCompanyByIndustryId/:id', ({ params }) => {
    // The questions only tell which companies ask about this category. The list itself starts from
    // companies with exam sets, so a company with questions but no set doesn't appear. Filtering
    // makes a new array, so sorting it doesn't reorder the one that the service returned.
    const asked = bank.records.find({ jobOneId: params.id, status: bankQuestionStates.submitted })
    const companyIds = new Set(asked.map(({ companyId }) => companyId))
    return {
      hotInterviewCompanyList: bank
        .companiesWithSets()
        .filter(({ companyId }) => companyIds.has(companyId))
        .sort((a, b) => b.views - a.views)
        .slice(0, 10),
    }
  })

  guest.get('companyandposts/companyinfo/getCompanyNickNameListByLikeName', ({ query }) => {
    const wanted = query.companyName.toLowerCase()
    // Joining both names lets one comparison cover them, ignoring case. An empty search finds
    // nothing rather than everything.
    const found = positions.companies.find().filter(company => wanted && `${company.companyName} ${company.companyNickName}`.toLowerCase().includes(wanted))
    return { companyInfoList: found.slice(0, 30).map(({ id, companyName }) => ({ id, value: companyName })) }
  })

  guest.get('app/project/interviewinfo/getInterviewByKeyword', ({ user, query: { keyword } }) => ({
    list: bank
      .similar(keyword)
      // Leaves out questions that only have a single word in common with the typed one.
      .filter(({ question }) => shareOf(keyword, question) >= 0.4)
      .map(question => bank.shown(question, user)),
  }))
}

/** The exam sets of companies. */
export const examSets: Area = ({ get, guest }, { bank, interviewReplies, positions, profiles }) => {
  get('app/project/interviewmockinfo/v2/getCompanyInfo', ({ user, query }) => {
    // Users who have contributed published questions about the company, each once. Questions
    // without a user, whose `userId` is 0, are left out.
    const writers = new Set(
      bank.records
        .find({ companyId: query.id, ...publishedStates })
        .map(({ userId }) => userId)
        .filter(Boolean),
    )
    // Writers for whom `profiles.shown` returns nothing are dropped, as the empty array adds no
    // element.
    return {
      companyEntity: positions.company(query.id),
      interviewUserList: [...writers]
        .flatMap(id => profiles.shown(id, user) ?? [])
        .map(userHomepageVo => ({ userHomepageVo })),
    }
  })
  guest.get('app/project/interviewinfo/queryLastCompanyExamJobListFromApp', ({ query }) => ({
    companyInfo: positions.company(query.companyId),
    list: bank.sets.page({ companyId: query.companyId }, query, { latestFirst: false, show: set => set }),
  }))

  /** An exam set, and the question to show first. */
  function examSetDetails(set: InterviewInfoCollect | undefined, { user, query }: GuestCall<SetPath>) {
    // A missing set gives an empty list here, so that the check below can handle it together with
    // a set that has no questions.
    const questions = (set ? bank.questionsOf(set) : []).map((question) => {
      // Guests and users who haven't answered get empty strings, so the reply always has the same
      // shape.
      const { id = '', replyInfo = '' } = (user && interviewReplies.of(user, question.id)) ?? {}
      return {
        ...bank.shown(question, user),
        kind: question.topics[0],
        responseSkillQuestionId: question.id,
        interviewReply: { id, replyInfo: plainLines(replyInfo) } as const,
      }
    })
    // Falls back to the first question if the query names none, or one that isn't in this set.
    const main = questions.find(({ id }) => id === query.interviewId) ?? questions[0]
    if (!set || !main)
      throw new Refusal('题集不存在或已下架', 404)
    return {
      interviewInfoCollect: { ...set, interviewInfoList: questions },
      interviewInfoMain: main,
    }
  }
  // Missing ids become 0. The view is counted before the details are built, so it counts even if
  // the set has no questions and the request ends with 404.
  const byJob = (call: GuestCall<SetPath>) => {
    const { companyId = 0, jobId = 0 } = call.query
    const set = bank.sets.first({ companyId, jobId })
    if (set)
      bank.sets.updateQuietly(set, { views: set.views + 1 })
    return examSetDetails(set, call)
  }
  get('app/project/interviewinfo/getCompanyExamListByCompanyAndJobLogin', byJob)
  guest.get('app/project/interviewinfo/getCompanyExamListByCompanyAndJobNoLogin', byJob)
  // Unlike `byJob`, this doesn't count a view of the set.
  const byId = (call: GuestCall<SetPath>) => examSetDetails(bank.sets.get(call.query.collectId), call)
  get('app/project/interviewinfo/getInterviewCollectAndAnswerByInterviewIdLogin', byId)
  guest.get('app/project/interviewinfo/getInterviewCollectAndAnswerByInterviewIdNoLogin', byId)
}

/** A single question from the question bank, with its answers. */
export const bankQuestion: Area = ({ get, post, guest }, { bank, interviewReplies }) => {
  const details = ({ user, query }: GuestCall<'app/project/interviewinfo/getInterviewAndAnswerByInterviewIdNoLogin'>) => {
    const question = bank.getOrPlaceholder(query.interviewId, user)
    return {
      interviewInfo: bank.shown(question, user),
      responseSkillQuestionId: question.id,
      ifUnlock: interviewReplies.hasUnlocked(user, question.id),
    }
  }
  get('app/project/interviewinfo/getInterviewAndAnswerByInterviewIdLogin', details)
  guest.get('app/project/interviewinfo/getInterviewAndAnswerByInterviewIdNoLogin', details)
  guest.get('app/project/interviewinfo/addInterviewViewByInterviewId', ({ query }) => bank.countView(query.interviewId))

  // The question is looked up for this user first, and the answers are listed by the id of what
  // was found, not by the id in the query. `tips`, `unlock` and `addFollow` do the same.
  const answers = ({ user, query }: GuestCall<'app/project/interviewinfo/queryInterviewAnswerListNoLogin'>) =>
    interviewReplies.answers(bank.get(query.questionId, user).id, query, user)
  get('app/project/interviewinfo/queryInterviewAnswerListLogin', answers)
  guest.get('app/project/interviewinfo/queryInterviewAnswerListNoLogin', answers)
  const tips = ({
    user,
    query,
  }: GuestCall<'app/project/interviewinfo/getRecommendQuestionAndAnswerByQuestionIdLoginFromAnswerNoLogin'>) => ({
    list: interviewReplies.tips(bank.get(query.questionId, user).id, query, user),
  })
  get('app/project/interviewinfo/getRecommendQuestionAndAnswerByQuestionIdLoginFromAnswer', tips)
  guest.get('app/project/interviewinfo/getRecommendQuestionAndAnswerByQuestionIdLoginFromAnswerNoLogin', tips)

  post('app/taskuserfinish/unlockAnswerByIntegral', ({ user, body }) => interviewReplies.unlock(user, bank.get(body.interviewId, user).id, body.spend))
  post('app/project/interviewinfo/addFollow', ({ user, body }) => bank.followed.add(user, bank.get(body.linkId, user).id))
  // The id is used without looking up the question, so a question that the user can no longer read
  // doesn't stand in the way of unfollowing it.
  post('app/project/interviewinfo/cancelFollow', ({ user, body }) => bank.followed.remove(user, body.linkId))

  // `interviewReply` is null until the user has answered. The number beside it counts only replies
  // of the type `answer`.
  get('app/project/interviewinfo/checkIfAnswer', ({ user, query }) => {
    const reply = interviewReplies.of(user, query.interviewId)
    return {
      interviewReply: reply ? interviewReplies.shown(reply, user) : null,
      replyFriendNum: interviewReplies.count(query.interviewId, answerTypes.answer),
    }
  })
  post('app/project/interviewinfo/answerQuestion', ({ user, ipTerritory, body: { questionId, replyInfo } }) => {
    const question = bank.getOrPlaceholder(questionId, user)
    // Stops the request before anything is stored if the text isn't acceptable.
    refuseIf(answerError(replyInfo))
    const { id, status, ifGiveIntegral } = interviewReplies.answer(user, question, replyInfo, { ipTerritory })
    return { replyId: id, status, ifGiveIntegral }
  })
  // `id` is the id of an answer or of its question: the list of the user's own answers only knows the question's id.
  post('app/project/interviewinfo/deleteInterviewReply/:id', ({ user, params: { id } }) => {
    // The first case can find another user's answer, so the removal has to go through `removeOwn`,
    // which is given the user. The second case looks only among the user's own answers and needs a
    // number, while the path holds text.
    const reply = isInterviewReply(id) ? interviewReplies.records.get(id) : interviewReplies.of(user, Number(id))
    removeOwn(reply, user, own => interviewReplies.remove(own))
  })
}

/** Questions that the user has answered or follows. The staff review each answer. */
export const ownAnswers: Area = ({ get }, { aiPoints, bank, desk, interviewReplies, messages }) => {
  get('app/project/interviewinfo/queryMyAnswerInterviewByPage', ({ user, query }) => ({
    list: interviewReplies.records.page({ userId: user.id }, query, {
      by: 'gmtReply',
      // An answer outlives its question here: if the question can't be read any more, the answer
      // stays in the list under a substitute title.
      show(reply) {
        const { replyInfo, status, rejectionReason, helpNum, commentNum } = interviewReplies.shown(reply, user)
        return {
          id: reply.questionId,
          question: bank.findReadable(reply.questionId, user)?.question ?? removedQuestion,
          replyInfo,
          status,
          rejectionReason,
          helpNum,
          commentNum,
        }
      },
    }),
  }))
  // Questions that the user can't read are dropped before the list is divided into pages, so they
  // leave no gaps in a page.
  get('app/project/interviewinfo/queryMyFollowInterviewByPage', ({ user, query }) => ({
    list: paginate(
      bank.followed.of(user).flatMap(id => bank.findReadable(id, user) ?? []),
      query,
      question => bank.shown(question, user),
    ),
  }))

  desk.queues.push({
    title: `面试题回答，通过后奖励${answerReward}个AI点数`,
    choices: ['通过', '退回'],
    // `byId` narrows the same search to certain answers, and the status still applies, so an
    // answer that has already been decided isn't found again.
    waiting: (byId, limit) =>
      interviewReplies.records
        .find({ status: bankAnswerStates.inReview, ...byId }, limit)
        .map(({ id, questionId, replyInfo }) => ({
          id,
          title: bank.records.get(questionId)!.question,
          details: textAndPictures(replyInfo),
        })),
    // Publishes or rejects an answer, rewards it if it is due, and tells the writer. `remark` is
    // used only for a rejection, and may be empty.
    decide(id, choice, remark) {
      const { userId, questionId, ifGiveIntegral } = interviewReplies.records.get(id)!
      const passed = choice === '通过'
      // `ifGiveIntegral` remembers that points were given. If an answer with the flag at 0 is
      // accepted, its writer gets `answerReward` points and the flag becomes 1. Should the same
      // answer come up for review again with the flag still set, it is published without points,
      // and the message doesn't mention any.
      const rewarded = passed && !ifGiveIntegral
      // The flag is saved together with the status, before the points are added. Accepting also
      // clears the reason of an earlier rejection. Without a reward the spread adds nothing, so
      // the flag keeps its value.
      interviewReplies.records.update(id, {
        status: passed ? bankAnswerStates.published : bankAnswerStates.rejected,
        rejectionReason: passed ? '' : remark,
        ...(rewarded && { ifGiveIntegral: 1 }),
      })
      if (rewarded)
        aiPoints.add({ id: userId }, answerReward, '回答面试题')
      const { question } = bank.records.get(questionId)!
      // The writer hears of both outcomes. The link opens the question, so it carries the
      // question's id and not the answer's.
      messages.notify(
        userId,
        passed ? '面试题回答通过审核' : '面试题回答未通过审核',
        passed
          ? `您对“${question}”的回答已发布${rewarded ? `，${answerReward}个AI点数已到账` : ''}`
          : `您对“${question}”的回答需要修改${remark && `：${remark}`}`,
        `${page}?interviewId=${questionId}&from=myAnswer`,
      )
    },
  })
}
