import type { InterviewCompany, InterviewMockInfo, MockRanking, ShownMock, User } from '@domain/records'
import type { Provides, Services } from '..'
import type { Records } from '../../store'
import { formatLongDate } from '@domain/dates'
import { helpReward, mockReport } from '@domain/questions/mockInterview'
import { CacheById } from '../../cache'
import { own } from '../../refusals'
import { Since } from '../../store'

declare module '../../store' {
  interface Kinds {
    interviewMockInfo: InterviewMockInfo
  }
}

declare module '..' {
  interface Services { mockInterviews: MockInterviews }
}

export const provides: Provides = {
  mockInterviews: services => new MockInterviews(services),
}

/** Questions are numbered apart from those of all other interviews: 7 asks 701 to 705. */
const questionIds = 100
/** The device reads questions out itself: the clip of one only says how long that takes. */
const secondsToSay = (question: string) =>
  Math.min(Math.ceil((question.match(/[a-z']+|\p{Script=Han}/giu)?.length ?? 0) / 4) + 1, 99)

const heldIn = (mock?: InterviewMockInfo) => mock?.ifCompletedInterview
  ? {
      userId: mock.userId,
      score: mock.score,
      seconds: mock.questions.reduce((sum, { answer }) => sum + (answer?.answerTime ?? 0), 0),
      gmtCompleted: mock.gmtCompleted,
    }
  : undefined

/** Interviews that users practise, their reports, and what comes of them over a month. */
export class MockInterviews {
  readonly records: Records<InterviewMockInfo>

  constructor(private services: Pick<Services, 'aiPoints' | 'profiles' | 'store'>) {
    const { store } = services
    this.records = store.records('interviewMockInfo')
    this.records.watch(({ id }) => this.held.renew(id))
  }

  /** One of the user's own, by the id that their device has made. */
  get(key: unknown, user: { id: number }) {
    return own(typeof key === 'string' && key ? this.records.first({ key }) : undefined, user)
  }

  /** The one that a question was asked in, by the id with which its answer comes back. */
  ofQuestion(id: unknown, user: { id: number }) {
    return own(this.records.get(Math.floor(Number(id) / questionIds)), user)
  }

  shown = ({ id, questions, inviterId: __, ...mock }: InterviewMockInfo): ShownMock => ({
    ...mock,
    id: mock.key,
    // While the interview runs, nobody reads how to answer.
    interviewMockGenerateList: questions.map((question, index) => ({
      ...question,
      id: id * questionIds + index + 1,
      questionVoiceUrl: `silence/${secondsToSay(question.question)}.wav`,
      ...!mock.ifCompletedInterview && { suggest: '' },
    })),
    ifCompletedComment: mock.ifCompletedInterview,
    aheadOf: mock.ifCompletedInterview ? this.aheadOf(mock) : 0,
  })

  /** The last question was answered, or left: the interview counts, and the friend who asked for it is thanked once. */
  complete(mock: InterviewMockInfo) {
    if (mock.ifCompletedInterview)
      return
    const { score, ...report } = mockReport(mock.questions)
    const isFirst = !this.records.count({ userId: mock.userId, ifCompletedInterview: 1 })
    this.records.update(mock.id, {
      ifCompletedInterview: 1,
      gmtCompleted: formatLongDate(this.services.store.now()),
      score,
      report,
    })
    if (mock.inviterId && isFirst)
      this.services.aiPoints.add({ id: mock.inviterId }, helpReward, '好友完成模拟面试')
  }

  /** 1 the user has practised before, 2 they have helped this friend, 0 their interview would help. */
  helpOf(user: User, inviterId: number): 0 | 1 | 2 {
    if (inviterId && this.records.count({ userId: user.id, inviterId, ifCompletedInterview: 1 }))
      return 2
    return this.records.count({ userId: user.id, ifCompletedInterview: 1 }) || user.id === inviterId ? 1 : 0
  }

  /** A company beside as many interviews as were held over its questions. */
  practisedAt = (company: InterviewCompany): InterviewCompany =>
    ({ ...company, views: this.records.count({ companyId: company.companyId, ifCompletedInterview: 1 }) })

  /** What a ranking is made of. */
  private held = new CacheById(
    () => this.records
      .find({ ifCompletedInterview: 1, gmtCompleted: new Since(this.thisMonth()) })
      .map(mock => [mock.id, heldIn(mock)]),
    id => heldIn(this.records.get(id)),
  )

  private thisMonth = () => formatLongDate(this.services.store.now()).slice(0, 7)

  /** This month's interviews, ranked: 1 by the best score, 2 by the sum of them, 3 by the seconds of answering. */
  ranking(kind: number): MockRanking[] {
    const month = this.thisMonth()
    const marks = new Map<number, number>()
    for (const { userId, score, seconds, gmtCompleted } of this.held.look().values.values()) {
      if (gmtCompleted < month)
        continue
      const before = marks.get(userId) ?? 0
      marks.set(userId, kind === 1 ? Math.max(before, score) : before + (kind === 2 ? score : seconds))
    }
    return [...marks].sort(([, a], [, b]) => b - a).slice(0, 100).map(([userId, mark], index) => ({
      id: `${month}.${kind}.${userId}`,
      rankingNo: index + 1,
      mark,
      posterUrl: '',
      userId,
      userHomepageVo: this.services.profiles.shown(userId),
    }))
  }

  /** The share of other people's interviews with a lower score. Few tell nothing. */
  private aheadOf({ userId, score }: Pick<InterviewMockInfo, 'userId' | 'score'>) {
    const ofOthers = (where: { score?: number[] } = {}) =>
      this.records.count({ ifCompletedInterview: 1, ...where })
      - this.records.count({ ifCompletedInterview: 1, userId, ...where })
    const lower = Array.from({ length: score }, (_, lower) => lower)
    return ofOthers() < 100 ? 0 : Math.floor(ofOthers({ score: lower }) / ofOthers() * 100)
  }
}
