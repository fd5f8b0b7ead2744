import type { ChosenService, CustomerInfo, Flag, ServiceOffer } from '../records'
import { isMobile } from '../validators'
import { isLetter } from './items'

/** What the buyer settles for each service: how soon a standard one is done, they must say. */
export interface Choice extends Pick<
  ChosenService,
  'userSubmitCvId' | 'gmtReservation' | 'reservationStart' | 'originalLetter'
> { ifExpedited?: Flag }
export interface Chosen extends Choice { offer: ServiceOffer }

/** What a tutor doesn't do sooner any more, nobody pays for. */
export const choosing = <C extends Choice>(offer: ServiceOffer, choice: C) =>
  ({ ...choice, offer, ifExpedited: offer.ifExpedited && choice.ifExpedited })

export const noChoice: Choice = { ifExpedited: 0, userSubmitCvId: 0, gmtReservation: '', reservationStart: '' }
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

/** The job that somebody wants, told as a whole or not at all: what one demands says nothing about another. */
export const wantedJob = ({ targetIndustry, targetPosition, targetPositionJd, ifInterdisciplinary }: CustomerInfo) =>
  ({ targetIndustry, targetPosition, targetPositionJd, ifInterdisciplinary })

/** The language of the resume that a service is about, as resumes have it. */
export const resumeLanguage = ({ serviceFixedId }: Pick<ServiceOffer, 'serviceFixedId'>) => ({ 1: 0, 2: 1 } as Record<number, 0 | 1>)[serviceFixedId]

const hasOwnResume = ({ offer }: { offer: ServiceOffer }) => resumeLanguage(offer) !== undefined

/** What an order from a tutor must tell, whatever else it may. */
export const needs = (chosen: { offer: ServiceOffer }[]) => ({
  workYear: chosen.some(({ offer }) => offer.serviceType === 0 || offer.priceRule),
  jobIntention: chosen.some(({ offer }) => offer.serviceFrom === 0 && ![7, 8].includes(offer.serviceFixedId)),
  /** A letter follows from a resume. The one that is revised will do. */
  resume: chosen.some(({ offer }) => isLetter(offer)),
  /** Tutors revise resumes and portfolios under names of their own: a resume, or words about the rest. */
  source: chosen.some(({ offer }) => offer.serviceType === 0 && !offer.serviceFixedId),
})

/** Numbers that tutors can call: stricter than elsewhere, since nobody asks this one for a code. */
const isCallable = (phone: string) => /^(?:1[378]\d|19\d|14\d|15[0-35-9]|16[2567])\d{8}$/.test(phone)

type Check = [missing: unknown, text: string, field?: string]
function firstOf(checks: Check[]) {
  const [, text = '', field = ''] = checks.find(([missing]) => missing) ?? []
  return { text, field }
}

const resumeMissing = (one: Chosen): Check => [
  hasOwnResume(one) && !one.userSubmitCvId,
  resumeLanguage(one.offer) ? '请选择一份英文简历' : '请选择一份中文简历',
  String(one.offer.id),
]

/**
 * The first thing that is missing, and the field where it is told. The page leads there, the server refuses by it. An
 * older form doesn't ask for everything: `asked` says what.
 */
export function orderFault(chosen: Chosen[], customer: CustomerInfo, asked: Partial<ReturnType<typeof needs>> = {}) {
  const needed = { ...needs(chosen), ...asked }
  const { userName, userPhone, userWechat, targetIndustry, targetPosition, workYear, submitCvId, remark } = customer
  const hasResume = !!submitCvId || chosen.some(hasOwnResume)
  return firstOf([
    [!chosen.length, '请选择您需要的服务'],
    [!userName, '请填写姓名方便导师联系', '姓名'],
    [!userName.trim(), '姓名不能为空格，请填写姓名方便导师联系', '姓名'],
    [!userPhone, '请填写手机号方便导师联系', '手机号'],
    [!isCallable(userPhone), '请输入正确的手机号', '手机号'],
    [!userWechat.trim(), '请填写微信方便导师联系', '微信号'],
    [needed.jobIntention && !targetIndustry, '请填写目标求职行业', '目标行业'],
    [needed.jobIntention && !targetPosition, '请填写目标岗位', '目标岗位'],
    [needed.workYear && !workYear, '请选择工作年限', '工作年限'],
    ...chosen.flatMap((one): Check[] => [
      resumeMissing(one),
      [one.gmtReservation && !one.reservationStart, `请选择${one.offer.serviceName}预约时间`, String(one.offer.id)],
    ]),
    [needed.resume && !hasResume, '请选择一份个人简历', '我的简历'],
    [needed.source && !hasResume && !remark.trim(), '请选择简历，或贴上要修改的内容', '最想解决的事'],
  ])
}

/** The same of standard services: whoever names no tutor says what they ask, and when, as one is found by it. */
export function standardFault(chosen: Chosen[], customer: CustomerInfo) {
  const { userName, userPhone, userWechat, targetIndustry, targetPosition, submitCvId, remark } = customer
  return firstOf([
    [!chosen.length, '请选择服务类型'],
    [!targetIndustry, '请选择目标求职行业', '目标行业'],
    [!targetPosition, '请填写目标岗位', '目标岗位'],
    ...chosen.flatMap((one): Check[] => {
      const { offer: { id, serviceName, serviceType }, ifExpedited, gmtReservation, reservationStart } = one
      return [
        resumeMissing(one),
        [serviceType === 0 && ifExpedited === undefined, `请选择${serviceName}时间`, String(id)],
        [serviceType === 1 && !gmtReservation, `请选择${serviceName}预约日期`, String(id)],
        [serviceType === 1 && !reservationStart, `请选择${serviceName}预约时间`, String(id)],
      ]
    }),
    [!submitCvId && !chosen.some(hasOwnResume), '请选择一份简历', '我的简历'],
    [!userName.trim(), '请填写姓名', '姓名'],
    [!isMobile(userPhone), '请输入正确手机号', '手机号'],
    [!userWechat.trim(), '请填写微信号', '微信号'],
    [!remark.trim(), '请填写咨询导师的问题', '咨询导师的问题'],
  ])
}

/** Said of an order whose resume was deleted: with another one it can be ordered again. */
export const resumeGone = '下单时选的简历已经删除，请重新下单'

/** Said of an order whose tutor has left: another one can help. */
export const tutorLeft = '该导师暂不接单，看看其他导师吧'

/** A question is long enough to be answered. */
export const shortestQuestion = 30
export const questionFault = (question: string) =>
  !question ? '请详细、准确描述你的问题，以便答主做出回答' : question.length < shortestQuestion ? `至少输入 ${shortestQuestion} 字！` : ''
