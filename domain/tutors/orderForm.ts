import type { ChosenService, CustomerInfo, Flag, ServiceOffer } from '../records'
import { isMobile } from '../validators'
import { isLetter, isMeeting, isRevision } from './items'
import { standardIds } from './serviceIds'

/** The buyer's choices for one service. `ifExpedited` is undefined until the buyer has chosen. */
export interface ServiceChoice extends Pick<
  ChosenService,
  'userSubmitCvId' | 'gmtReservation' | 'reservationStart' | 'originalLetter'
> { ifExpedited?: Flag }
export interface ChosenOffer extends ServiceChoice { offer: ServiceOffer }

/** Adds the buyer's choice to an offer, without express delivery if the tutor no longer offers that. */
export const withChoice = <C extends ServiceChoice>(offer: ServiceOffer, choice: C) =>
  ({ ...choice, offer, ifExpedited: offer.ifExpedited && choice.ifExpedited })

export const noChoice: ServiceChoice = { ifExpedited: 0, userSubmitCvId: 0, gmtReservation: '', reservationStart: '' }
export const noCustomer: CustomerInfo = {
  userName: '',
  userPhone: '',
  userWechat: '',
  workYear: 0,
  targetIndustry: '',
  targetPosition: '',
  targetPositionJd: '',
  submitCvId: 0,
  remark: '',
}

/** The job that the buyer wants. Its fields are copied together, because a job description belongs to one position. */
export const targetJob = ({ targetIndustry, targetPosition, targetPositionJd, ifInterdisciplinary }: CustomerInfo) =>
  ({ targetIndustry, targetPosition, targetPositionJd, ifInterdisciplinary })

/** The language of the resume that a service revises, as resumes store it; undefined for other services. */
export const resumeLanguage = ({ serviceFixedId }: Pick<ServiceOffer, 'serviceFixedId'>) =>
  ({ [standardIds.chineseResume]: 0, [standardIds.englishResume]: 1 } as Record<number, 0 | 1>)[serviceFixedId]

const hasOwnResume = ({ offer }: { offer: ServiceOffer }) => resumeLanguage(offer) !== undefined

/** Standard services for which tutors needn't know the job that the buyer wants. */
const withoutJob: number[] = [standardIds.counselling, standardIds.question]

/** Which details the buyer must enter for the chosen services. */
export const needs = (chosen: { offer: ServiceOffer }[]) => ({
  workYear: chosen.some(({ offer }) => isRevision(offer) || offer.priceRule),
  jobIntention: chosen.some(({ offer }) => offer.serviceFrom === 0 && !withoutJob.includes(offer.serviceFixedId)),
  /** Tutors write letters from a resume, which can also be the one that they revise. */
  resume: chosen.some(({ offer }) => isLetter(offer)),
  /** A custom revision needs a resume, or a remark with the text or a link. */
  source: chosen.some(({ offer }) => isRevision(offer) && !offer.serviceFixedId),
})

/** Phone numbers that tutors can call. Stricter than elsewhere, because no SMS code verifies this number. */
const isCallable = (phone: string) => /^(?:1[378]\d|19\d|14\d|15[0-35-9]|16[2567])\d{8}$/.test(phone)

type Check = [missing: unknown, text: string, field?: string]
function firstFault(checks: Check[]) {
  const [, text = '', field = ''] = checks.find(([missing]) => missing) ?? []
  return { text, field }
}

const resumeMissing = (service: ChosenOffer): Check => [
  hasOwnResume(service) && !service.userSubmitCvId,
  resumeLanguage(service.offer) ? '请选择一份英文简历' : '请选择一份中文简历',
  String(service.offer.id),
]

/**
 * Returns an error for the first missing detail with its form field, or empty texts. `changes` overrides what is
 * required, for an older form with fewer fields.
 */
export function orderFault(
  chosen: ChosenOffer[],
  customer: CustomerInfo,
  changes: Partial<ReturnType<typeof needs>> = {},
) {
  const needed = { ...needs(chosen), ...changes }
  const { userName, userPhone, userWechat, targetIndustry, targetPosition, workYear, submitCvId, remark } = customer
  const hasResume = !!submitCvId || chosen.some(hasOwnResume)
  return firstFault([
    [!chosen.length, '请选择您需要的服务'],
    [!userName, '请填写姓名方便导师联系', '姓名'],
    [!userName.trim(), '姓名不能为空格，请填写姓名方便导师联系', '姓名'],
    [!userPhone, '请填写手机号方便导师联系', '手机号'],
    [!isCallable(userPhone), '请输入正确的手机号', '手机号'],
    [!userWechat.trim(), '请填写微信方便导师联系', '微信号'],
    [needed.jobIntention && !targetIndustry, '请填写目标求职行业', '目标行业'],
    [needed.jobIntention && !targetPosition, '请填写目标岗位', '目标岗位'],
    [needed.workYear && !workYear, '请选择工作年限', '工作年限'],
    ...chosen.flatMap((service): Check[] => [
      resumeMissing(service),
      [service.gmtReservation && !service.reservationStart, `请选择${service.offer.serviceName}预约时间`, String(service.offer.id)],
    ]),
    [needed.resume && !hasResume, '请选择一份个人简历', '我的简历'],
    [needed.source && !hasResume && !remark.trim(), '请选择简历，或贴上要修改的内容', '最想解决的事'],
  ])
}

/**
 * The first missing detail in an order of standard services. The question and the time are required, because they
 * decide which tutor is assigned.
 */
export function standardFault(chosen: ChosenOffer[], customer: CustomerInfo) {
  const { userName, userPhone, userWechat, targetIndustry, targetPosition, submitCvId, remark } = customer
  return firstFault([
    [!chosen.length, '请选择服务类型'],
    [!targetIndustry, '请选择目标求职行业', '目标行业'],
    [!targetPosition, '请填写目标岗位', '目标岗位'],
    ...chosen.flatMap((service): Check[] => {
      const { offer, ifExpedited, gmtReservation, reservationStart } = service
      const { id, serviceName } = offer
      return [
        resumeMissing(service),
        [isRevision(offer) && ifExpedited === undefined, `请选择${serviceName}时间`, String(id)],
        [isMeeting(offer) && !gmtReservation, `请选择${serviceName}预约日期`, String(id)],
        [isMeeting(offer) && !reservationStart, `请选择${serviceName}预约时间`, String(id)],
      ]
    }),
    [!submitCvId && !chosen.some(hasOwnResume), '请选择一份简历', '我的简历'],
    [!userName.trim(), '请填写姓名', '姓名'],
    [!isMobile(userPhone), '请输入正确手机号', '手机号'],
    [!userWechat.trim(), '请填写微信号', '微信号'],
    [!remark.trim(), '请填写咨询导师的问题', '咨询导师的问题'],
  ])
}

/** The error for an order whose resume was deleted. */
export const resumeGone = '下单时选的简历已经删除，请重新下单'

/** The error for an order whose tutor has left. */
export const tutorLeft = '该导师暂不接单，看看其他导师吧'

/** The minimum length of a question. */
export const shortestQuestion = 30
export const tutorQuestionFault = (question: string) =>
  !question ? '请详细、准确描述你的问题，以便答主做出回答' : question.length < shortestQuestion ? `至少输入 ${shortestQuestion} 字！` : ''
