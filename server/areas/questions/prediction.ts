import type { GeneratedInterview, InterviewGenerateInfo, Stored, User } from '@domain/records'
import type { Area } from '../../api'
import type { InterviewFacts, Predicted } from '../../services/questions/prediction'
import { formatDate, formatLongDate } from '@domain/dates'
import { answerReward, replyFault } from '@domain/questions/bank'
import { predictionFault, predictionPrice } from '@domain/questions/prediction'
import { listedName } from '@domain/resumes/fileName'
import { resumeDigest } from '@domain/resumes/resumeDigest'
import { check, own, Refusal } from '../../refusals'
import { shownUser } from '../../services/people/users'
import { newInterview, ownReply, placeOf } from '../../services/questions/ownQuestions'
import { predictQuestions } from '../../services/questions/prediction'

declare module '../../store' {
  interface Kinds {
    interviewGenerateInfo: InterviewGenerateInfo
    generatedInterview: GeneratedInterview
  }
}

/** Whether more than half of a set is what earlier ones have asked. */
const isUsedUp = ({ asked }: InterviewFacts, made: Predicted[]) =>
  made.filter(({ question }) => asked.includes(question)).length > 6

/** Questions that are made out of a user's resume for the job or the school that they want. */
export const prediction: Area = ({ get, post }, { bank, aiTasks, now, resumes, store }) => {
  const sets = store.records('interviewGenerateInfo')
  const questions = store.records('generatedInterview')

  aiTasks.offers('interviewQuestions', {
    name: '面试押题',
    price: predictionPrice,
    write: predictQuestions,
    worth: (facts, made) => !isUsedUp(facts, made),
    keep(linkId, made) {
      const { userId, companyName, jobName } = sets.get(linkId)!
      // What the bank asks as well has the answers of others.
      const known = new Map(
        bank.records
          .find({ question: made.map(({ question }) => question), userId: 0 })
          .map(({ question, id }) => [question, id]),
      )
      questions.insertAll(
        made.map(({ question, suggest }) => ({
          userId,
          linkId,
          question,
          suggest,
          companyName,
          jobName,
          questionId: known.get(question) ?? 0,
        })),
      )
    },
  })

  const means = ({ user }: { user: User }) => ({ user: shownUser(user), ...aiTasks.means(user, 'interviewQuestions') })
  get('app/user/getUserAndAiPointAndInterviewNumV2', means)
  get('app/user/getUserAndAiPointAndInterviewNum', means)

  function factsFor(set: Omit<InterviewGenerateInfo, keyof Stored>, resumeInfo = ''): InterviewFacts {
    const remembered = resumes.remembered(set.resumeId, { id: set.userId })
    const resume = remembered && resumes.told(remembered)
    const earlier = sets.find({ userId: set.userId, resumeId: set.resumeId }).map(({ id }) => id)
    return {
      resume,
      resumeInfo: resume ? resumeDigest(resume.info[0]) : resumeInfo,
      jobName: set.jobName,
      companyName: set.companyName,
      schoolName: set.interviewType === 2 ? set.companyName : '',
      description: set.jobDescription,
      workYear: set.workYear,
      inEnglish: set.interviewLang,
      asked: questions.find({ linkId: earlier }).map(({ question }) => question),
      today: formatDate(now()),
    }
  }

  post('app/project/interviewinfo/generateInterviewRecord', ({ user, body }) => {
    const resume = resumes.remembered(body.resumeId, user)
    const wanted = {
      userId: user.id,
      ...body,
      interviewType: body.interviewType === 2 ? 2 : 1,
      jobId: body.jobId || '',
      resumeId: resume?.id ?? 0,
      resumeName: resume ? listedName(resume) : '',
    } as const
    if (!wanted.companyName || !(wanted.interviewType === 2 || wanted.jobName))
      throw new Refusal('请先完善面试目标')
    // A second tap while the first set is still in the making gets that one.
    const latest = sets.first({ userId: user.id }, { latestFirst: true })
    const isSame
      = latest && Object.entries(wanted).every(([field, value]) => latest[field as keyof typeof wanted] === value)
    if (isSame && aiTasks.state('interviewQuestions', latest.id) !== 'ready')
      return { id: latest.id }
    check(resume && predictionFault(resumes.whole(resume)))
    const facts = factsFor(wanted)
    // A model finds other questions.
    if (!aiTasks.isByModel('interviewQuestions') && isUsedUp(facts, predictQuestions(facts)))
      throw new Refusal('前几套押题里基本都有了，没有再出题，也没有收费')
    return { id: sets.insert(wanted).id }
  })

  post('app/project/interviewinfo/generateInterviewV4', ({ user, body }) => {
    const set = own(sets.get(body.id), user)
    aiTasks.start('interviewQuestions', set.id, user, factsFor(set, body.resumeInfo), body)
  })
}

/** Reading them, and answering. */
export const predictedQuestions: Area = ({ get, post }, { bank, interviewReplies, aiTasks, now, store }) => {
  const sets = store.records('interviewGenerateInfo')
  const questions = store.records('generatedInterview')

  function shown(question: GeneratedInterview) {
    const reply = question.questionId ? interviewReplies.of({ id: question.userId }, question.questionId) : undefined
    const isCommon = bank.records.get(question.questionId)?.userId === 0
    return {
      ...question,
      ifGenerateSuggest: 1,
      replyInfo: reply?.replyInfo ?? '',
      ifLinkInterview: !!reply,
      ifOwn: isCommon ? 0 : 1,
      reward: isCommon && !interviewReplies.hasEarned({ id: question.userId }, question.questionId) ? answerReward : 0,
    } as const
  }
  function whole(id: unknown, user: User) {
    const set = own(sets.get(id), user)
    const state = aiTasks.state('interviewQuestions', set.id)
    if (state === 'failed')
      throw new Refusal('AI开小差了，没有生成面试题，消耗的点数或权益已退回')
    // Its order may have got lost, or lacked AI points.
    if (state === 'none')
      throw new Refusal('这套题没有开始生成，也没有消耗AI点数')
    return {
      ...set,
      ifCompleted: state === 'ready' ? 1 : 0,
      interviewGenerateList: state === 'ready' ? questions.find({ linkId: set.id }).map(shown) : [],
    } as const
  }
  get('app/project/interviewinfo/info/:id', ({ user, params }) => ({ interviewGenerateInfo: whole(params.id, user) }))
  get('app/project/interviewinfo/getInterviewGenerateList', ({ user, query }) => ({ interviewGenerateInfo: whole(query.generateId, user) }))
  get('app/project/interviewinfo/getGenerateInterviewByPage', ({ user, query }) => ({ page: sets.page({ userId: user.id }, query, { show: set => set }) }))

  /**
   * A question out of a resume is kept beside the bank with its first answer, for its owner alone: no employer has
   * asked it.
   */
  function kept({ userId, question, jobName, suggest }: GeneratedInterview) {
    const kept = bank.records.insert({ ...newInterview, userId, question, jobName, ...placeOf(jobName) })
    interviewReplies.records.insert(ownReply(kept.id, suggest.replace(/<\/ul>.*$/s, '</ul>'), formatLongDate(now())))
    return kept
  }

  // Answers
  get('app/project/interviewinfo/getInterviewGenerateInfoById', ({ user, query }) => {
    const question = questions.get(query.generateInterviewId)
    if (question?.userId !== user.id)
      return { ifExist: false, interviewGenerateInfo: null, interviewReply: null }
    const reply = question.questionId ? interviewReplies.of(user, question.questionId) : undefined
    return {
      ifExist: true,
      interviewGenerateInfo: shown(question),
      interviewReply: reply ? interviewReplies.shown(reply, user) : null,
    }
  })
  post('app/project/interviewinfo/createInterviewAndAnswerQuestion', ({ user, body, ipTerritory }) => {
    check(replyFault(body.replyInfo))
    const made = own(questions.first({ linkId: body.linkGenerateId, question: body.question }), user)
    // The bank may ask it no more.
    const question = bank.records.get(made.questionId) ?? kept(made)
    questions.update(made.id, { questionId: question.id })
    const status = body.ifSendToInterview && !question.userId ? 0 : 2
    const reply = interviewReplies.answer(user, question, body.replyInfo, { status, ipTerritory })
    return { status: reply.status, ifGiveIntegral: reply.ifGiveIntegral }
  })
}
