import type { FormField } from '../forms'

/** Programmes with a landing page. The texts of the page are stored under the same key. */
export const programmes = {
  operate: { projectId: 2 },
  programmeA: { projectId: 3, leadId: 1 },
  programmeB: { projectId: 8, leadId: 2 },
  programmeC: { projectId: 1 },
  programmeD: { projectId: 27 },
} satisfies Record<string, {
  projectId: number
  /** Visitors can ask for a call about the programme. Their requests are stored with this `projectId`. */
  leadId?: number
}>
export type ProgrammeKey = keyof typeof programmes

/** The form to ask for more information before applying. */
export const leadFields: FormField[] = [
  { field: 'userName', label: '姓名', hint: '请输入你的姓名', missing: '请输入你的姓名!' },
  { field: 'school', label: '学校', hint: '请输入你的学校', missing: '请输入你的学校!', maxLength: 100 },
  { field: 'phone', label: '手机号', as: 'phone', hint: '请输入你的手机号', missing: '请输入你的手机号!' },
  { field: 'wechat', label: '微信号', hint: '请输入你的微信号', missing: '请输入你的微信号!' },
]

/** The form to book a free first lesson. */
export const appointmentFields: FormField[] = [
  { field: 'userName', label: '姓名' },
  { field: 'phone', label: '手机号', as: 'tel' },
  { field: 'smsCode', label: '验证码', as: 'own' },
  { field: 'wechat', label: '微信', hint: '请输入微信号' },
  { field: 'school', label: '在读或毕业学校', maxLength: 100 },
]
/** The free first lesson. `name` is the name that the staff see. Bookings are stored with this `projectId`. */
export const freeTrial = { projectId: 3, name: '免费试听', courseName: '不知道做什么，先听这一门' }

/**
 * Free talks with a consultant. The staff see `name`, and users see `offer`. Bookings are stored with the `projectId`.
 */
export const consultations = {
  offer: { projectId: 5, name: '职业问题诊断', offer: '免费诊断职业问题，每日仅限10名' },
  overseas: { projectId: 4, name: '留学生回国求职', offer: '免费预约，每日仅限10名' },
} as const
export type Consultation = keyof typeof consultations
export const consultationsPerDay = 10
