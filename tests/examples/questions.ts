/*
 * Prepares the interview pages: an answered question from the bank, a question written by the
 * user, predicted questions and practice interviews. `predict` and `practise` create the larger
 * records and return what the queries need. Both have to run before the returned object is built,
 * because it uses their ids and looks up the user in the ranking.
 */
import type { User } from '@domain/records'
import type { Services } from '@server/services'
import type { SubjectExamples } from '.'
import { formatDate, formatLongDate } from '@domain/dates'
import { newQuestion } from '@server/services/questions/builtInQuestions'
import { newTarget } from '@/common/questions/target'

const text = '我会先说结论，再用一件事证明它。'
/**
 * Spread into the question set, the task, the practice interviews and the stored data, so that all
 * of them are about the same job.
 */
const target = { companyName: '木棉出行', jobName: '数据分析师', workYear: '在校生' }

/**
 * Stores a question set, starts the task that generates questions for it, and returns the first of
 * them.
 */
function predict({ aiTasks, now, store }: Services, user: User) {
  const set = store
    .records('interviewGenerateInfo')
    .insert({
      ...target,
      userId: user.id,
      interviewType: 1,
      jobId: '',
      jobDescription: '',
      resumeId: 0,
      resumeName: '',
      interviewLang: false,
    })
  aiTasks.start('interviewQuestions', set.id, user, {
    ...target,
    resumeInfo: '',
    schoolName: '',
    description: '',
    inEnglish: false,
    asked: [],
    today: formatDate(now()),
  })
  // Read straight after the start, so a question must already be stored when `start` returns.
  // Otherwise the caller fails on `predicted.linkId`.
  return store.records('generatedInterview').first({ linkId: set.id })!
}

/** Practice interviews of the user: a completed one and an unfinished one. In a third they have helped another user. */
function practise({ mockInterviews: mocks, now }: Services, user: User) {
  // All three have the same five questions. For `begun` the spread condition is false and adds
  // nothing, so its questions have no answers. `helping` belongs to user 1 and names this user as
  // the inviter.
  const [over, begun, helping] = ['over', 'begun', 'helping'].map(key => mocks.records.insert({
    ...target,
    userId: key === 'helping' ? 1 : user.id,
    key: `${key}-${user.id}-interview`,
    interviewType: 2,
    jobId: 0,
    companyId: 0,
    interviewerSex: 0,
    interviewLang: false,
    questions: [1, 2, 3, 4, 5].map(id => ({
      id,
      question: `问题${id}`,
      suggest: text,
      ...(key !== 'begun' && { answer: { answerTime: 60, responseTime: 5, pauseTime: 0, voiceUrl: '', text } }),
    })),
    inviterId: key === 'helping' ? user.id : 0,
    ifCompletedInterview: 0,
    gmtCompleted: '',
    score: 0,
    report: null,
  }))
  mocks.complete(over)
  mocks.complete(helping)
  // Dates the completion one minute back, for example from 10:00 to 09:59. This follows
  // `complete`, so that the time written here is the one that stays.
  mocks.records.update(over.id, { gmtCompleted: formatLongDate(new Date(now().getTime() - 60_000)) })
  // These are the records as inserted, from before the completion. The caller only uses their
  // keys.
  return { over, begun }
}

export default ((services, user) => {
  const { bank, interviewReplies, mockInterviews } = services
  const set = bank.sets.first({})!
  const [question] = bank.questionsOf(set)
  interviewReplies.answer(user, question, text)
  // The defaults come first, so that the user's id and the question replace them.
  const draft = bank.records.insert({ ...newQuestion, userId: user.id, question: '你会怎样安慰一只淋湿的水獭？' })
  const predicted = predict(services, user)
  const { over, begun } = practise(services, user)

  // `aiInterviewInfo` also matches `pages/interview/`. Its `interviewId: undefined` is copied over
  // the inherited id when the queries are merged, so the page opens with the generated question
  // alone.
  return {
    pages: {
      'pages/interview/': { interviewId: question.id, companyId: set.companyId, generateId: predicted.linkId },
      'pages/interview/interviewInfoCollect': { collectId: set.id },
      'pages/interview/publishInterview': { interviewId: draft.id },
      'pages/interview/aiInterviewInfo': { interviewId: undefined, generateInterviewId: predicted.id },
      'pages/interview/questionReply': { generateInterviewId: predicted.id },
      'pages/mockInterview/': { mockIntId: begun.key, companyId: set.companyId },
      'pages/mockInterview/publishInterview': { interviewId: draft.id },
      'pages/mockInterview/report': { mockIntId: over.key },
      'pages/mockInterview/share': { rankingId: mockInterviews.ranking(1).find(({ userId }) => userId === user.id)!.id },
    },
    redirects: {
      'pages/interview/aiLoading': 'pages/interview/aiResult',
      // The text may still be generated when the page is checked.
      'pages/interview/aiJobLoading': ['pages/interview/aiJobLoading', 'pages/interview/aiIndex'],
      'pages/mockInterview/aiJobLoading': ['pages/mockInterview/aiJobLoading', 'pages/mockInterview/index'],
    },
    storage: {
      'pages/interview/': {
        interviewGenerate: {
          ...newTarget,
          chooseCvId: user.onlineCvId,
          interviewCompanyName: target.companyName,
          interviewJobName: target.jobName,
        },
      },
      'pages/': { describedJob: { ...target, jobId: '', text: '' } },
    },
  }
}) satisfies SubjectExamples
