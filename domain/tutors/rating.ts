import type { Flag, TutorGrade, WholeTutor } from '../records'

/** What a tutor's grade follows from: each with the most that it counts. Together they make a hundred. */
export const ratingAxes = [
  { field: 'serviceQualityScore', name: '服务质量', most: 25 },
  { field: 'infoScore', name: '信息完善度', most: 10 },
  { field: 'createQualityScore', name: '创作影响力', most: 20 },
  { field: 'serviceRichnessScore', name: '服务丰富度', most: 5 },
  { field: 'createActiveScore', name: '创作活跃度', most: 20 },
  { field: 'communityScore', name: '社区贡献', most: 20 },
] as const

export type TutorScores = Record<typeof ratingAxes[number]['field'], number>

/** What a tutor's month has come to. */
export interface TutorRateInfo extends TutorScores {
  grade: TutorGrade
  noEvaluationServiceNum: number
  viewNum: number
  likeCollectNum: number
  answerNum: number
  createArticleNum: number
  ifKol: Flag
  accumulatedIncome: number
  inviteUserNum: number
  ifChatService: boolean
  onlineCourseNum: number
  overCourseNum: number
  ifPerfectHomepage: boolean
  ifPerfectTutorInfo: boolean
}

interface Facts extends Pick<TutorRateInfo, 'viewNum' | 'likeCollectNum' | 'answerNum' | 'createArticleNum'> {
  evaluateAvg: number
  /** Of all that a tutor can tell, how much they have: from 0 to 1. */
  told: number
  /** How many kinds of services they sell. */
  kinds: number
}

/** Two earnest articles a month are enough, and so are five answers. */
export function scoresOf({
  evaluateAvg,
  told,
  kinds,
  viewNum,
  likeCollectNum,
  answerNum,
  createArticleNum,
}: Facts): TutorScores {
  const raw: TutorScores = {
    serviceQualityScore: evaluateAvg * 5,
    infoScore: told * 10,
    createQualityScore: viewNum / 50 + likeCollectNum,
    serviceRichnessScore: (kinds * 5) / 3,
    createActiveScore: createArticleNum * 10,
    communityScore: answerNum * 4,
  }
  return Object.fromEntries(
    ratingAxes.map(({ field, most }) => [field, Math.round(Math.min(raw[field], most) * 10) / 10]),
  ) as TutorScores
}

export const totalOf = (scores: TutorScores) =>
  Math.round(ratingAxes.reduce((all, { field }) => all + scores[field], 0))

/** What the first three grades take. */
const leastPoints = [75, 55, 35]
export const gradeFor = (scores: TutorScores) =>
  (leastPoints.filter(least => totalOf(scores) < least).length + 1) as TutorGrade

export const gradeNames = { 1: '首席导师', 2: '资深导师', 3: '骨干导师', 4: '新锐导师' }

type Answered = Pick<WholeTutor, 'serviceType0Num' | 'serviceType1Num' | 'serviceType2Num' | 'reassignmentNum' | 'refuseNum'>

/** How many services of all kinds a tutor has delivered. */
export const deliveredBy = ({ serviceType0Num, serviceType1Num, serviceType2Num }: Answered) =>
  serviceType0Num + serviceType1Num + serviceType2Num

/** How reliably a tutor does what they are asked. Nobody is blamed before they have delivered anything. */
export function responseRate(tutor: Answered) {
  const delivered = deliveredBy(tutor)
  const lost = delivered && (tutor.reassignmentNum + tutor.refuseNum) / delivered
  return lost <= 0.2 ? '高' : lost <= 0.4 ? '中' : '低'
}
