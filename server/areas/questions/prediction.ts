/*
 * Predicts interview questions for a resume and a target, and lets users read and answer them.
 * Ordering stores a set without charging; a second request starts the AI task, which stores the
 * questions under the set's id. Reading depends on the state of that task. Answers are kept in the
 * question bank, so a predicted question without an entry there gets a private one when it is
 * first answered. The link between both is questionId, which is 0 until there is an entry.
 */
import type { GeneratedInterview, InterviewGenerateInfo, Stored, User } from '@domain/records'
import type { Area } from '../../api'
import type { PredictedQuestion, PredictionFacts } from '../../services/questions/prediction'
import { formatDate, formatLongDate } from '@domain/dates'
import { answerError, answerReward, bankAnswerStates } from '@domain/questions/bank'
import { predictionError, predictionPrice } from '@domain/questions/prediction'
import { listedName } from '@domain/resumes/fileName'
import { resumeDigest } from '@domain/resumes/resumeDigest'
import { Refusal, refuseIf, requireOwn } from '../../refusals'
import { shownUser } from '../../services/people/users'
import { builtInAnswer, jobIds, newQuestion } from '../../services/questions/builtInQuestions'
import { predictQuestions } from '../../services/questions/prediction'

declare module '../../store' {
  interface Kinds {
    interviewGenerateInfo: InterviewGenerateInfo
    generatedInterview: GeneratedInterview
  }
}

/** Whether more than half of the questions were in earlier sets. */
const isRepetitive = ({ asked }: PredictionFacts, made: PredictedQuestion[]) =>
  made.filter(({ question }) => asked.includes(question)).length > 6

/** Predicts interview questions from a user's resume, for a job or a school. */
export const prediction: Area = ({ get, post }, { bank, aiTasks, now, resumes, store }) => {
  const sets = store.records('interviewGenerateInfo')
  const questions = store.records('generatedInterview')

  aiTasks.offers('interviewQuestions', {
    name: '面试押题',
    price: predictionPrice,
    write: predictQuestions,
    // Up to six repeated questions are accepted. With seven, the set isn't worth paying for.
    isWorthPaying: (facts, made) => !isRepetitive(facts, made),
    keep(linkId, made) {
      const { userId, companyName, jobName } = sets.get(linkId)!
      // If a predicted question is also in the question bank, other users' answers to it are there.
      const known = new Map(
        bank.records
          .find({ question: made.map(({ question }) => question), userId: 0 })
          .map(({ question, id }) => [question, id]),
      )
      // Only bank entries with userId 0, which are common to all users, are linked here. Any other
      // question gets 0 and is linked once it is answered.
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

  const paymentOptions = ({ user }: { user: User }) => ({ user: shownUser(user), ...aiTasks.paymentOptions(user, 'interviewQuestions') })
  get('app/user/getUserAndAiPointAndInterviewNumV2', paymentOptions)
  get('app/user/getUserAndAiPointAndInterviewNum', paymentOptions)

  // Works for a set that isn't stored yet, to try the rules before ordering, and for a stored one
  // when generation starts. The type therefore leaves out the stored fields.
  function factsFor(set: Omit<InterviewGenerateInfo, keyof Stored>, resumeInfo = ''): PredictionFacts {
    const ownResume = resumes.findOwned(set.resumeId, { id: set.userId })
    const resume = ownResume && resumes.withoutSamples(ownResume)
    // Questions count as asked only if they were made for the same resume. Sets without a resume
    // all have resumeId 0 and so share one history. A stored set also finds itself, but has no
    // questions before it is generated.
    const earlier = sets.find({ userId: set.userId, resumeId: set.resumeId }).map(({ id }) => id)
    // For type 2, companyName holds the name of the school, so it is passed on as both.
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
    const resume = resumes.findOwned(body.resumeId, user)
    // Brings the request into the form in which sets are stored, so that the comparison with the
    // latest set works: any type but 2 becomes 1, and a missing jobId becomes empty text. These
    // fields must follow the body to override it.
    const wanted = {
      userId: user.id,
      ...body,
      interviewType: body.interviewType === 2 ? 2 : 1,
      jobId: body.jobId || '',
      resumeId: resume?.id ?? 0,
      resumeName: resume ? listedName(resume) : '',
    } as const
    // Type 2 needs only the school's name, while type 1 needs a company and a job.
    if (!wanted.companyName || !(wanted.interviewType === 2 || wanted.jobName))
      throw new Refusal('请先完善面试目标')
    // If the user taps the button twice, the set of questions that is being generated is returned again.
    const latest = sets.first({ userId: user.id }, { latestFirst: true })
    const isSame
      = latest && Object.entries(wanted).every(([field, value]) => latest[field as keyof typeof wanted] === value)
    // A set that was never started or that failed is returned as well, so it can be started again.
    // Once the latest set is ready, the same details order a new one.
    if (isSame && aiTasks.state('interviewQuestions', latest.id) !== 'ready')
      return { id: latest.id }
    refuseIf(resume && predictionError(resumes.whole(resume)))
    // Runs the rules without storing the result, so a set that would be refused for repetition is
    // never recorded.
    const facts = factsFor(wanted)
    // Refuses if the rules would only repeat earlier questions. A language model can always find new ones.
    if (!aiTasks.isByModel('interviewQuestions') && isRepetitive(facts, predictQuestions(facts)))
      throw new Refusal('前几套押题里基本都有了，没有再出题，也没有收费')
    // Only records the order. Points are a matter for generateInterviewV4, which starts the task
    // with this id.
    return { id: sets.insert(wanted).id }
  })

  post('app/project/interviewinfo/generateInterviewV4', ({ user, body }) => {
    const set = requireOwn(sets.get(body.id), user)
    // The facts are collected anew from the stored set, so changes to the resume since the order
    // are taken into account. The resumeInfo of the request matters only if no resume is found.
    aiTasks.start('interviewQuestions', set.id, user, factsFor(set, body.resumeInfo), body)
  })
}

/** Reading and answering predicted questions. */
export const predictedQuestions: Area = ({ get, post }, { bank, interviewReplies, aiTasks, now, store }) => {
  const sets = store.records('interviewGenerateInfo')
  const questions = store.records('generatedInterview')

  function shown(question: GeneratedInterview) {
    // Looks up the reply of the question's owner. Without a linked bank entry there can't be one.
    const reply = question.questionId ? interviewReplies.of({ id: question.userId }, question.questionId) : undefined
    // A private entry and a removed one both make this false, so the question is shown as the
    // user's own and earns no reward.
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
  // Refuses if the task failed or never started. In any other state but ready, the set is returned
  // with ifCompleted 0 and an empty list, so clients can ask again.
  function detailsOf(id: unknown, user: User) {
    const set = requireOwn(sets.get(id), user)
    const state = aiTasks.state('interviewQuestions', set.id)
    if (state === 'failed')
      throw new Refusal('AI开小差了，没有生成面试题，消耗的点数或权益已退回')
    // The request to generate the questions was lost, or the user had too few AI points.
    if (state === 'none')
      throw new Refusal('这套题没有开始生成，也没有消耗AI点数')
    return {
      ...set,
      ifCompleted: state === 'ready' ? 1 : 0,
      interviewGenerateList: state === 'ready' ? questions.find({ linkId: set.id }).map(shown) : [],
    } as const
  }
  get('app/project/interviewinfo/info/:id', ({ user, params }) => ({ interviewGenerateInfo: detailsOf(params.id, user) }))
  get('app/project/interviewinfo/getInterviewGenerateList', ({ user, query }) => ({ interviewGenerateInfo: detailsOf(query.generateId, user) }))
  get('app/project/interviewinfo/getGenerateInterviewByPage', ({ user, query }) => ({ page: sets.page({ userId: user.id }, query, { show: set => set }) }))

  /** Adds a predicted question to the question bank, where answers are stored. Other users can't see the question. */
  function addPrivate({ userId, question, jobName, suggest }: GeneratedInterview) {
    // The owner's userId makes the entry private, as common entries have 0.
    const added = bank.records.insert({ ...newQuestion, userId, question, jobName, ...jobIds(jobName) })
    // The suggestion becomes the tip of the new entry. It is cut after its first closing ul tag,
    // across line breaks too because of the s flag; a suggestion without such a tag is kept whole.
    interviewReplies.records.insert(builtInAnswer(added.id, suggest.replace(/<\/ul>.*$/s, '</ul>'), formatLongDate(now())))
    return added
  }

  // Answers to predicted questions
  get('app/project/interviewinfo/getInterviewGenerateInfoById', ({ user, query }) => {
    const question = questions.get(query.generateInterviewId)
    // A missing question and one of another user get the same reply, so it doesn't reveal which
    // ids exist.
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
    refuseIf(answerError(body.replyInfo))
    // The question is found by its set and its exact text, and must belong to the user.
    const predicted = requireOwn(questions.first({ linkId: body.linkGenerateId, question: body.question }), user)
    // The question may have been removed from the bank.
    const question = bank.records.get(predicted.questionId) ?? addPrivate(predicted)
    // Remembers the entry that was found or added. Without this, the next answer to a private
    // question would add another entry.
    questions.update(predicted.id, { questionId: question.id })
    // An answer goes to review only if the user asks for it and the question is common. For a
    // question with an owner, the request to submit it is ignored.
    const status = body.ifSendToInterview && !question.userId ? bankAnswerStates.inReview : bankAnswerStates.private
    const reply = interviewReplies.answer(user, question, body.replyInfo, { status, ipTerritory })
    return { status: reply.status, ifGiveIntegral: reply.ifGiveIntegral }
  })
}
