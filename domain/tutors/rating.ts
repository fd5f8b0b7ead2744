import type { Flag, TutorDetails, TutorGrade } from '../records'

/** The criteria for a tutor's grade with their maximum points, 100 in total. */
export const ratingAxes = [
  { field: 'serviceQualityScore', name: '服务质量', max: 25 },
  { field: 'infoScore', name: '信息完善度', max: 10 },
  { field: 'createQualityScore', name: '创作影响力', max: 20 },
  { field: 'serviceRichnessScore', name: '服务丰富度', max: 5 },
  { field: 'createActiveScore', name: '创作活跃度', max: 20 },
  { field: 'communityScore', name: '社区贡献', max: 20 },
] as const

export type TutorScores = Record<typeof ratingAxes[number]['field'], number>

/** A tutor's figures for a month. */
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
  /** How complete the tutor's profile is, from 0 to 1. */
  completeness: number
  /** How many kinds of services the tutor sells. */
  kinds: number
}

/** The tutor's points for each criterion. Two articles or five answers a month give the maximum for their criterion. */
export function ratingScores({
  evaluateAvg,
  completeness,
  kinds,
  viewNum,
  likeCollectNum,
  answerNum,
  createArticleNum,
}: Facts): TutorScores {
  const raw: TutorScores = {
    serviceQualityScore: evaluateAvg * 5,
    infoScore: completeness * 10,
    createQualityScore: viewNum / 50 + likeCollectNum,
    serviceRichnessScore: (kinds * 5) / 3,
    createActiveScore: createArticleNum * 10,
    communityScore: answerNum * 4,
  }
  return Object.fromEntries(
    ratingAxes.map(({ field, max }) => [field, Math.round(Math.min(raw[field], max) * 10) / 10]),
  ) as TutorScores
}

export const totalOf = (scores: TutorScores) =>
  Math.round(ratingAxes.reduce((sum, { field }) => sum + scores[field], 0))

/** The minimum points for the grades 1, 2 and 3. */
const leastPoints = [75, 55, 35]
export const gradeFor = (scores: TutorScores) =>
  (leastPoints.filter(least => totalOf(scores) < least).length + 1) as TutorGrade

export const gradeNames = { 1: '首席导师', 2: '资深导师', 3: '骨干导师', 4: '新锐导师' }

type DeliveryCounts = Pick<TutorDetails, 'serviceType0Num' | 'serviceType1Num' | 'serviceType2Num' | 'reassignmentNum' | 'refuseNum'>

/** How many services of all kinds a tutor has delivered. */
export const deliveredCount = ({ serviceType0Num, serviceType1Num, serviceType2Num }: DeliveryCounts) =>
  serviceType0Num + serviceType1Num + serviceType2Num

/** How reliably a tutor answers orders. New tutors have the best rating (高) until their first delivery. */
export function responseRate(tutor: DeliveryCounts) {
  const delivered = deliveredCount(tutor)
  const lost = delivered && (tutor.reassignmentNum + tutor.refuseNum) / delivered
  return lost <= 0.2 ? '高' : lost <= 0.4 ? '中' : '低'
}
