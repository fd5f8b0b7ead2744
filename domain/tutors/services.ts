import type { ListedServiceItem, ServiceOffer } from '../records'
import { zoneNote } from '../dates'
import { industryTree } from '../tables/industries'
import { isMeeting, isQuestion, isRefunded } from './items'
import { unfinished } from './itemStates'
import { categoryIds, serviceTypes, standardIds } from './serviceIds'

/** The categories of the tutor search. */
export const serviceCategories: Record<number, string> = {
  [categoryIds.resumes]: '简历修改',
  [categoryIds.letters]: '求职信',
  [categoryIds.careers]: '职业规划',
  [categoryIds.interviews]: '面试辅导',
  [categoryIds.counselling]: '心理咨询',
  [categoryIds.questions]: '图文咨询',
  [categoryIds.coaching]: '1V1方案',
}

/** The standard services, by `serviceFixedId`. */
export const serviceKinds: Record<number, string> = {
  [standardIds.chineseResume]: '中文简历修改',
  [standardIds.englishResume]: '英文简历修改',
  [standardIds.careerPlanning]: '职业规划',
  [standardIds.interview]: '面试辅导',
  [standardIds.chineseLetter]: '中文求职信修改',
  [standardIds.englishLetter]: '英文求职信修改',
  [standardIds.counselling]: '心理咨询',
  [standardIds.question]: '图文咨询',
  [standardIds.coaching]: '1V1方案',
}

/** Standard services that are sold without choosing a tutor. The `id` of each is its `serviceFixedId`. */
export const standardOffers = ([
  [standardIds.chineseResume, categoryIds.resumes, serviceTypes.revision, 100, '两轮'],
  [standardIds.englishResume, categoryIds.resumes, serviceTypes.revision, 150, '两轮'],
  [standardIds.careerPlanning, categoryIds.careers, serviceTypes.meeting, 120, '60分钟'],
  [standardIds.interview, categoryIds.interviews, serviceTypes.meeting, 180, '60分钟'],
] as const)
  .map(([id, categoryId, serviceType, tutorServicePrice, extent]): ServiceOffer => ({
    id,
    gmtCreate: '',
    gmtModify: '',
    tutorId: 0,
    categoryId,
    serviceFixedId: id,
    serviceName: serviceKinds[id],
    serviceType,
    serviceFrom: 0,
    priceRule: 0,
    tutorServicePrice,
    tutorServicePriceStep1: 0,
    tutorServicePriceStep2: 0,
    tutorServicePriceStep3: 0,
    tutorServicePriceStep4: 0,
    extent,
    consultNum: 0,
    ifExpedited: serviceType === serviceTypes.revision ? 1 : 0,
    ifShowCert: 0,
    certNameShow: '',
    engCert: '',
    serviceDescribe: '',
    preparation: '',
  }))

/** The delivery times and the kinds of tutors for standard services. The second option of each costs more. */
export const revisionTimes = ['2~4个工作日完成', '1~2天内完成(加急)'] as const
export const tutorTypes = ['国内导师', '海外导师'] as const

/** Industries of tutors, and of the jobs that buyers want. */
export const tutorIndustries = industryTree.map(({ id, label }) => ({ industryid: id, name: label }))

/** The sort orders of the tutor search. */
export const tutorSorts = [
  { id: 1, name: '综合排序' },
  { id: 2, name: '评分最高' },
  { id: 3, name: '服务最多' },
  { id: 4, name: '价格升序' },
  { id: 5, name: '价格降序' },
]

/** Work experience by `workYear`. Prices can depend on it. */
export const workYearNames: Record<number, string> = {
  1: '在校生（含应届生）',
  2: '1~3年工作经验',
  3: '3~8年工作经验',
  4: '8年以上工作经验',
}

/** The options of an ordered service: delivery time, work experience, and kind of tutor. */
export const workTerms = (item: ListedServiceItem) => [
  isMeeting(item) ? '' : item.ifExpedited ? '加急 1–2个工作日完成' : '2–4个工作日完成',
  workYearNames[Number(item.workYearStep)],
  item.ifForeignTutor ? '海外导师' : '',
  item.ifCross ? '跨专业' : '',
].filter(Boolean)

/** A note that distinguishes orders of the same service: the question, the time of the meeting, or the options. */
export function orderNote(item: ListedServiceItem) {
  const { question, gmtReservation, reservationStart } = item
  if (isQuestion(item))
    return question
  if (!isMeeting(item))
    return workTerms(item).join(' · ')
  if (isRefunded(item))
    return ''
  if (gmtReservation)
    return `${zoneNote() ? '北京' : '预约'}时间：${gmtReservation.slice(5, 10)} ${reservationStart}`
  return unfinished.includes(item.serviceStatus) ? '暂未预约' : ''
}

const englishIds: number[] = [standardIds.englishResume, standardIds.englishLetter]
const certificates: Record<string, string> = { 六级: 'CET6考试成绩 >600', 雅思: '雅思考试成绩 >7.0', 托福: '托福考试成绩 >100' }

/** The certificate that proves the tutor's skills for this service. */
export function certificateOf({ ifShowCert, serviceFixedId, engCert, certNameShow }: ServiceOffer) {
  if (!ifShowCert)
    return ''
  return englishIds.includes(serviceFixedId) && engCert ? certificates[engCert] ?? '' : certNameShow
}
