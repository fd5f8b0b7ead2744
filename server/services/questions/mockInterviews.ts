import type { InterviewCompany, InterviewMockInfo, MockRanking, ShownMock, User } from '@domain/records'
import type { Provides, Services } from '..'
import type { Records } from '../../store'
import { formatLongDate } from '@domain/dates'
import { helpReward, mockReport } from '@domain/questions/mockInterview'
import { requireOwn } from '../../refusals'
import { Since } from '../../store'
import { CacheById } from '../../utils/cache'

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

/** The id of a question begins with the id of its interview: interview 7 has the questions 701 to 705. */
const idsPerInterview = 100
/** Other clients expect an audio file for each question. It is silent, and as long as reading the question aloud. */
const secondsToSay = (question: string) =>
  Math.min(Math.ceil((question.match(/[a-z']+|\p{Script=Han}/giu)?.length ?? 0) / 4) + 1, 99)

const rankingEntry = (mock?: InterviewMockInfo) => mock?.ifCompletedInterview
  ? {
      userId: mock.userId,
      score: mock.score,
      seconds: mock.questions.reduce((sum, { answer }) => sum + (answer?.answerTime ?? 0), 0),
      gmtCompleted: mock.gmtCompleted,
    }
  : undefined

/** Mock interviews with their reports, and the monthly rankings. */
export class MockInterviews {
  readonly records: Records<InterviewMockInfo>

  constructor(private services: Pick<Services, 'aiPoints' | 'profiles' | 'store'>) {
    const { store } = services
    this.records = store.records('interviewMockInfo')
    this.records.watch(({ id }) => this.finished.renew(id))
  }

  /** One of the user's interviews, by the id that the client generated. */
  get(key: unknown, user: { id: number }) {
    return requireOwn(typeof key === 'string' && key ? this.records.first({ key }) : undefined, user)
  }

  /** The interview that contains the question with this id. */
  byQuestion(id: unknown, user: { id: number }) {
    return requireOwn(this.records.get(Math.floor(Number(id) / idsPerInterview)), user)
  }

  shown = ({ id, questions, inviterId: __, ...mock }: InterviewMockInfo): ShownMock => ({
    ...mock,
    id: mock.key,
    // Tips are hidden until the interview is finished.
    interviewMockGenerateList: questions.map((question, index) => ({
      ...question,
      id: id * idsPerInterview + index + 1,
      questionVoiceUrl: `silence/${secondsToSay(question.question)}.wav`,
      ...!mock.ifCompletedInterview && { suggest: '' },
    })),
    ifCompletedComment: mock.ifCompletedInterview,
    aheadOf: mock.ifCompletedInterview ? this.aheadOf(mock) : 0,
  })

  /** Finishes an interview. If it is the user's first one, the friend who invited them gets AI points. */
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

  /**
   * Whether the inviter gets AI points if this user finishes a mock interview. 0: yes. 1: no, because the user has
   * finished one before, or has opened their own invitation. 2: the inviter has got the points already.
   */
  helpStatus(user: User, inviterId: number): 0 | 1 | 2 {
    if (inviterId && this.records.count({ userId: user.id, inviterId, ifCompletedInterview: 1 }))
      return 2
    return this.records.count({ userId: user.id, ifCompletedInterview: 1 }) || user.id === inviterId ? 1 : 0
  }

  /** Replaces the views of a company by the number of mock interviews with its questions. */
  withMockCount = (company: InterviewCompany): InterviewCompany =>
    ({ ...company, views: this.records.count({ companyId: company.companyId, ifCompletedInterview: 1 }) })

  /** This month's finished interviews. */
  private finished = new CacheById(
    () => this.records
      .find({ ifCompletedInterview: 1, gmtCompleted: new Since(this.thisMonth()) })
      .map(mock => [mock.id, rankingEntry(mock)]),
    id => rankingEntry(this.records.get(id)),
  )

  private thisMonth = () => formatLongDate(this.services.store.now()).slice(0, 7)

  /** This month's ranking by 1: the best score, 2: the sum of scores, 3: the seconds of answering. */
  ranking(kind: number): MockRanking[] {
    const month = this.thisMonth()
    const scores = new Map<number, number>()
    for (const { userId, score, seconds, gmtCompleted } of this.finished.readAll().values.values()) {
      if (gmtCompleted < month)
        continue
      const before = scores.get(userId) ?? 0
      scores.set(userId, kind === 1 ? Math.max(before, score) : before + (kind === 2 ? score : seconds))
    }
    return [...scores].sort(([, a], [, b]) => b - a).slice(0, 100).map(([userId, mark], index) => ({
      id: `${month}.${kind}.${userId}`,
      rankingNo: index + 1,
      mark,
      posterUrl: '',
      userId,
      userHomepageVo: this.services.profiles.shown(userId),
    }))
  }

  /** How many percent of other users' interviews have a lower score; 0 if there are fewer than 100 of them. */
  private aheadOf({ userId, score }: Pick<InterviewMockInfo, 'userId' | 'score'>) {
    const ofOthers = (where: { score?: number[] } = {}) =>
      this.records.count({ ifCompletedInterview: 1, ...where })
      - this.records.count({ ifCompletedInterview: 1, userId, ...where })
    const lower = Array.from({ length: score }, (_, lower) => lower)
    return ofOthers() < 100 ? 0 : Math.floor(ofOthers({ score: lower }) / ofOthers() * 100)
  }
}
