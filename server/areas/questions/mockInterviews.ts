/*
 * Runs mock interviews from setup through spoken answers to rankings and invitations. Setup stores
 * a record without questions, then starts an AI task whose result is written into that record.
 * Each uploaded answer is added to its question in the same record, and the last one completes the
 * interview. Rankings, monthly totals and the list of invited friends are computed from these
 * records on request. An invitation links the parts: the poster carries the user's id, and a
 * friend who arrives with it may get a free interview and is stored with the inviter's id.
 */
import type { CallInput } from '@domain/calls'
import type { InterviewMockInfo, MockAnswer, MockQuestion, User } from '@domain/records'
import type { Area } from '../../api'
import type { Services } from '../../services'
import type { PredictedQuestion } from '../../services/questions/prediction'
import { formatDate, formatLongDate } from '@domain/dates'
import { answeringTime, mockPrice, questionsPerMock, rankingKinds, thinkingTime } from '@domain/questions/mockInterview'
import { resumeDigest } from '@domain/resumes/resumeDigest'
import { Refusal } from '../../refusals'
import { firstBytesOf } from '../../services/files'
import { fingerprint } from '../../services/people/passwords'
import { shownUser } from '../../services/people/users'
import { poster, posterStyles } from '../../services/posters'
import { practiceQuestions } from '../../services/questions/prediction'
import { Since } from '../../store'

type Settings = CallInput<'app/project/interviewmockinfo/v2/generateMockInterview'>

declare module '../../services/aiTasks' {
  // The facts hold a function instead of data, so the questions are chosen when the task's write
  // step runs, not when the request builds the facts.
  interface AiTaskTypes { mockInterview: { facts: { choose: () => PredictedQuestion[] }, text: PredictedQuestion[] } }
}

/** File types by their first bytes, in hexadecimal, and the offset at which these begin. */
const fileTypes: [type: string, offset: number, start: string][] = [
  ['.weba', 0, '1a45dfa3'],
  ['.ogg', 0, '4f676753'],
  ['.m4a', 4, '66747970'],
  ['.wav', 0, '52494646'],
  ['.mp3', 0, '494433'],
  ['.mp3', 0, 'fffb'],
  ['.mp3', 0, 'fff3'],
  ['.mp3', 0, 'fff2'],
  ['.aac', 0, 'fff1'],
  ['.aac', 0, 'fff9'],
  ['.amr', 0, '2321414d52'],
]
/** Raw sound has no header. Unknown files are accepted, too, as only their owner can play them. */
const unknownType = '.pcm'
function audioTypeOf(beginning: Buffer) {
  // Two hexadecimal digits stand for one byte, hence the doubled offset: a start at byte 4 is
  // looked for at character 8. The first matching row wins.
  const text = beginning.toString('hex')
  return fileTypes.find(([, offset, start]) => text.startsWith(start, 2 * offset))?.[0] ?? unknownType
}
/**
 * Longer transcripts are cut to this length without an error.
 */
const maxTextLength = 2000

/** The questions of a new interview: from a company's exam set, for the job, or predicted from the user's resume. */
function questionsFor(
  { bank, interviewReplies, mockInterviews: mocks, now, resumes }: Services,
  { interviewType, jobId, jobName, companyId, companyName, workYear, interviewLang }: InterviewMockInfo,
  body: Settings,
  user: User,
): PredictedQuestion[] {
  // The interview being set up is already stored, but has no questions yet, so this filter keeps
  // it out of its own history.
  const earlier = mocks.records.find({ userId: user.id }).filter(({ questions }) => questions.length)
  const asked = earlier.flatMap(({ questions }) => questions.map(({ question }) => question))
  // Only type 1 looks for an exam set. A set matches by job id or by job name, and if there is
  // none, the interview consists of practice questions alone.
  const set
    = interviewType === 1
      ? bank.sets.find({ companyId }).find(set => set.jobId === jobId || set.jobName === jobName)
      : undefined
  // Leaves out questions from written tests, which are in the same exam sets.
  const ofCompany = (set ? bank.questionsOf(set) : [])
    .filter(({ question, topics }) => topics[0] === '面试' && !asked.includes(question))
    .map(question => ({ question: question.question, suggest: interviewReplies.tipFor(question)?.replyInfo ?? '' }))
  // A resume that isn't the user's own counts as none, and the resumeInfo sent with the request is
  // used in its place. Sample texts are removed so that no question is about them.
  const ownResume = resumes.findOwned(body.resumeId, user)
  const resume = ownResume && resumes.withoutSamples(ownResume)
  const [opening, ...others] = practiceQuestions(
    {
      resume,
      resumeInfo: resume ? resumeDigest(resume.info[0]) : (body.resumeInfo ?? ''),
      jobName,
      companyName,
      schoolName: '',
      description: body.jobDescription ?? '',
      workYear,
      inEnglish: interviewLang,
      asked,
      today: formatDate(now()),
    },
    earlier.length,
    interviewType !== 2,
  )
  // The opening stays first and the company's questions come before the others, which only fill up
  // the rest. With a limit of five and three company questions, one other question is used; with
  // four or more, none is.
  return [opening, ...ofCompany, ...others].slice(0, questionsPerMock)
}

/** Setting up a mock interview. */
export const newMockInterviews: Area = ({ get, post, waiting }, services) => {
  const { aiPoints, aiTasks, mockInterviews: mocks, store, users } = services
  aiTasks.offers('mockInterview', {
    name: 'AI模拟面试',
    price: mockPrice,
    write: ({ choose }) => choose(),
    // Numbering starts at 1 in the order of the questions, like the questionNum that comes with an
    // uploaded answer.
    keep: (id, made) =>
      mocks.records.update(id, {
        questions: made.map(({ question, suggest }, index): MockQuestion => ({ id: index + 1, question, suggest })),
      }),
  })

  const paymentOptions = ({ user }: { user: User }) => ({ user: shownUser(user), ...aiTasks.paymentOptions(user, 'mockInterview') })
  get('app/user/getUserAndAiPointAndMockInterviewNumV2', paymentOptions)
  get('app/user/getUserAndAiPointAndMockInterviewNum', paymentOptions)
  // Gives 0 if no user is found, which the code below treats as having no inviter.
  const inviterOf = (userDesId = '') => users.by({ userDesId })?.id ?? 0
  waiting.get('app/project/interviewmockinfo/checkIfHelp', async ({ user, query, caller }) => {
    const inviterId = inviterOf(query.inviteUserId)
    // Status 0 is the one that lets this user count for the inviter, both here and when an
    // interview is stored.
    const helpStatus = mocks.helpStatus(user, inviterId)
    // Users who help a friend by taking a mock interview get their first one free, as new users have no AI points.
    const canPay = aiPoints.balance(user) >= mockPrice || aiTasks.paymentOptions(user, 'mockInterview').userEquityNum > 0
    // All four conditions must hold: a known inviter, status 0, no means to pay and no earlier
    // interview. After a grant, userEquityNum is above 0, so a second visit stops here.
    if (inviterId && !helpStatus && !canPay && !mocks.records.count({ userId: user.id })) {
      // Users who sign in by WeChat may have no phone number.
      const identity = user.tel || store.records('wechatBinding').first({ userId: user.id })?.openid || `${user.id}`
      // The fingerprint is made from the phone number if there is one, so a new account with the
      // same number gives the same fingerprint and gets no second grant. The WeChat id and then
      // the user id are the fallbacks.
      aiTasks.grantOnce(user, 'mockInterview', await fingerprint(identity, caller))
    }
    return { helpStatus }
  })

  // Returns the handler for one type of interview. The three paths below differ only in this type,
  // which decides where questionsFor looks for questions.
  const generate
    = (interviewType: InterviewMockInfo['interviewType']) =>
      ({ user, body }: { user: User, body: Settings }) => {
        const {
          id: key,
          jobName,
          jobId = 0,
          companyId = 0,
          companyName = '',
          workYear = '',
          interviewerSex = 0,
          interviewLang = false,
        } = body
        // The client chooses the key: 8 to 64 letters, digits, underscores or hyphens. It
        // identifies the interview, so a request that is sent again must carry the same key.
        if (!/^[\w-]{8,64}$/.test(key) || !jobName)
          throw new Refusal('请先选择面试岗位')
        // A second attempt still counts for the friend whose invitation led to the first one.
        const last = mocks.records.first({ userId: user.id }, { latestFirst: true })
        const inviterId = inviterOf(body.inviteUserId) || last?.inviterId
        // A known key leads to the stored interview, whose settings stay as they were first saved.
        // A new one is inserted without questions, and with an inviter only if the help status is
        // still 0.
        const mock = mocks.records.count({ key })
          ? mocks.get(key, user)
          : mocks.records.insert({
              userId: user.id,
              key,
              interviewType,
              jobId,
              jobName,
              companyId,
              companyName,
              workYear,
              interviewerSex,
              interviewLang,
              questions: [],
              inviterId: inviterId && mocks.helpStatus(user, inviterId) === 0 ? inviterId : 0,
              ifCompletedInterview: 0,
              gmtCompleted: '',
              score: 0,
              report: null,
            })
        // The record must exist before the task starts, because its id names the task and keep
        // later updates the record with that id.
        aiTasks.start('mockInterview', mock.id, user, { choose: () => questionsFor(services, mock, body, user) }, body)
      }
  post('app/project/interviewmockinfo/generateMockInterviewFromJob', generate(0))
  post('app/project/interviewmockinfo/generateMockInterviewFromCompanyJob', generate(1))
  post('app/project/interviewmockinfo/v2/generateMockInterview', generate(2))
}

/** Taking a mock interview. */
export const mockInterviewArea: Area = ({ get, post, waiting }, { files, mockInterviews: mocks, store }) => {
  // The three paths give the same answer, whatever the stage of the interview.
  for (const path of [
    'app/project/interviewmockinfo/getMockInterviewInfo',
    'app/project/interviewmockinfo/getMockInterviewInfoAndQuestionList',
    'app/project/interviewmockinfo/getMockInterviewInfoReport',
  ] as const)
    get(path, ({ user, query }) => ({ interviewMockInfo: mocks.shown(mocks.get(query.mockInterviewId, user)) }))
  get('app/project/interviewmockinfo/getMockInterviewByPage', ({ user, query }) => ({
    page: mocks.records.page({ userId: user.id }, query, { show: mocks.shown }),
  }))

  /**
   * Saves an answer, and finishes the interview after the last one. Answers are never replaced: a second one is a
   * retry, or comes from another device.
   */
  waiting.post('app/project/interviewmockinfo/uploadvideoToAliOSS', async ({ user, body, files: { audioFile } }) => {
    // Clients may name the interview itself or one of its questions. Both lookups are given the
    // user.
    const mock = body.mockInterviewId
      ? mocks.get(body.mockInterviewId, user)
      : mocks.byQuestion(body.answerInterviewId, user)
    // Clients count questions from 1. A questionNum of 0 or one past the end finds no question and
    // is refused.
    const index = body.questionNum - 1
    if (!mock.questions[index])
      throw new Refusal('题目不存在')
    // The file's first bytes are read before the transaction, since its callback is synchronous
    // and can't wait for them.
    const type = audioFile && audioTypeOf(await firstBytesOf(audioFile))
    // Rounds to whole numbers and keeps them from 0 to the maximum, as the times come from the
    // client: 12.6 becomes 13, -3 becomes 0, and a missing value counts as 0.
    const seconds = (value = 0, max: number) => Math.min(Math.max(Math.round(value), 0), max)
    const answerTime = seconds(body.answerTime, answeringTime)
    store.transaction(() => {
      // Read again inside the transaction, because another request may have saved an answer while
      // this one was reading its file. Relying on the copy from above could overwrite that answer.
      const current = mocks.records.get(mock.id)!
      if (current.questions[index].answer || current.ifCompletedInterview)
        return
      // Built only after the check above, so a repeated upload stores no second file. A pause of
      // 2.345 seconds in an answer of 3 becomes 23 tenths of at most 30, thus 2.3, and a pause
      // can't be longer than its answer.
      const answer: MockAnswer = {
        answerTime,
        responseTime: seconds(body.responseTime, thinkingTime),
        // Rounded to tenths of a second, because the report must distinguish a single word from silence.
        pauseTime: seconds((body.pauseTime ?? 0) * 10, answerTime * 10) / 10,
        voiceUrl: audioFile ? files.saveUpload(audioFile, `第${index + 1}题${type}`, user).url : '',
        text: (body.text ?? '').slice(0, maxTextLength),
      }
      const questions = current.questions.map((question, position) =>
        position === index ? { ...question, answer } : question,
      )
      const updated = mocks.records.update(mock.id, { questions })
      // Questions may be answered in any order, so completion depends on all of them having an
      // answer, not on the number of this one. It happens in the same transaction as the last
      // answer.
      if (questions.every(({ answer }) => answer))
        mocks.complete(updated)
    })
  })

  // Other clients ask for a rating of the applicant's clothes. There is none.
  post(
    'project/mockInterviewImg/generateMockInterviewClothing',
    ({ user, body }) => void mocks.get(body.mockInterviewId, user),
  )
}

/** Rankings of users, and finished interviews of invited friends. */
export const mockRankings: Area = ({ get, waiting }, { files, mockInterviews: mocks, now, printer, profiles }) => {
  // The first seven characters of the date serve both as the month shown to clients and as the
  // lower bound for completion times.
  const thisMonth = () => formatLongDate(now()).slice(0, 7)
  get('app/project/interviewmockinfo/getMockInterviewRankingPop', ({ user }) => {
    const ranking = mocks.ranking(1)
    // A ranking with one user says nothing.
    const ownRanking = ranking.length > 1 && ranking.find(({ userId }) => userId === user.id)
    // Users who aren't in the ranking get null, as does everyone while it has fewer than two
    // entries.
    return { interviewMockRanking: ownRanking || null, thisMonth: thisMonth() }
  })
  get('app/project/interviewmockinfo/getMockInterviewRanking', ({ query }) => ({
    interviewMockRankingList: mocks.ranking(query.rankingType || 1),
  }))
  get('app/project/interviewmockinfo/getMyMockInterviewInfoThisMonth', ({ user }) => {
    const finished = mocks.records
      .find({ userId: user.id, ifCompletedInterview: 1, gmtCompleted: new Since(thisMonth()) })
      .map(mocks.shown)
    // The 0 in Math.max is the score of a month without finished interviews, where the maximum of
    // nothing would be -Infinity. Scores of 62 and 80 give 80. The answer times of all questions
    // are added up, and unanswered ones count as 0.
    return {
      userHomepageVo: profiles.of(user),
      thisMonth: thisMonth(),
      interviewMockInfo: {
        interviewNum: finished.length,
        score: Math.max(0, ...finished.map(({ score }) => score)),
        answerTime: finished
          .flatMap(({ interviewMockGenerateList }) => interviewMockGenerateList)
          .reduce((sum, { answer }) => sum + (answer?.answerTime ?? 0), 0),
      },
    }
  })
  waiting.get(
    'app/project/interviewmockinfo/getMockInterviewPosterByRankingId',
    async ({ user, query, site, caller }) => {
      // The part after the dot is the kind of ranking: an id such as 15.2 leads to ranking 2.
      // Without a usable number, ranking 1 is used.
      const [, kind] = query.rankingId.split('.')
      const entry = mocks.ranking(Number(kind) || 1).find(({ userId }) => userId === user.id)
      // The id must equal that of the user's current entry, so neither another user's entry nor an
      // outdated id gives a poster.
      if (!entry || entry.id !== query.rankingId)
        throw new Refusal('排名不存在或已更新', 404)
      // The address in the poster carries the user's userDesId as inviteUserId, the parameter by
      // which checkIfHelp and the setup of an interview find the inviter.
      const drawing = poster(
        {
          words: ['面试前', '先练一场'],
          mark: `第${entry.rankingNo}名`,
          title: profiles.shown(user.id)?.name || '我',
          text: `本月模拟面试${rankingKinds.find(({ id }) => id === Number(kind))?.name ?? ''}榜`,
          address: `${site}/pages/mockInterview/index?inviteUserId=${user.userDesId}`,
          caption: '扫码来练一场',
        },
        posterStyles.blue,
      )
      return {
        interviewMockRanking: {
          ...entry,
          posterUrl: files.storeTemporary(await printer.drawing(drawing, caller), '排名.png', user).url,
        },
      }
    },
  )
  // Each friend is listed once, with a finished interview if there is one.
  get('app/project/interviewmockinfo/getInterviewMockHelpList', ({ user, query }) => {
    const invited = mocks.records.find({ inviterId: user.id }, { by: 'ifCompletedInterview' })
    // Later entries replace earlier ones with the same userId. Sorting by ifCompletedInterview
    // puts finished interviews last, so a friend with one unfinished and one finished interview is
    // kept with the finished one.
    const byFriend = new Map(invited.map(mock => [mock.userId, mock]))
    // Filtering comes after the reduction to one entry per friend. Otherwise a friend who has
    // finished an interview could also appear among the unfinished ones.
    return {
      interviewMockInfoList: [...byFriend.values()]
        .filter(({ ifCompletedInterview }) => ifCompletedInterview === query.ifCompletedInterview)
        .sort((a, b) => b.id - a.id)
        .map(({ id, userId, ifCompletedInterview, gmtModify }) => ({
          id,
          userName: profiles.shown(userId)?.name ?? '',
          ifCompletedInterview,
          gmtModify,
        })),
    }
  })
}
