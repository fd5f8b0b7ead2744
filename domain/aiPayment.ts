import type { User } from './records'

/** How a user can pay for an AI task. */
export interface PaymentOptions {
  user: User
  /** The user's remaining prepaid uses, and the id of their record. */
  userEquityNum: number
  userEquityId: number
  ifSchoolEquity: boolean
  /**
   * 1: the school can pay. 0: the user has reached their limit for this year. -1: the school has used up its purchase.
   */
  schoolEquityCanUse: number
  schoolEquityId: number
}

export const isPaidBySchool = ({ ifSchoolEquity, schoolEquityCanUse }: Omit<PaymentOptions, 'user'>) =>
  ifSchoolEquity && schoolEquityCanUse === 1

/** Why the user's school can't pay now; '' if it can, or if it never pays. */
export const schoolRefusal = ({ ifSchoolEquity, schoolEquityCanUse }: Omit<PaymentOptions, 'user'>) =>
  !ifSchoolEquity || schoolEquityCanUse === 1 ? '' : schoolEquityCanUse ? '本年学校采购数量已达上限' : '本年个人使用数量已达学校设置上限'

/** What pays for an AI task: AI points, or prepaid uses of the user or their school. */
export const payTypes = { points: 0, prepaid: 1, school: 2 } as const
/** `payLinkId` is the id of the prepaid uses. */
export interface Payment { payType: typeof payTypes[keyof typeof payTypes], payLinkId: number }

/**
 * The notice below every generated text, except for translations, whose page has its own. The law requires the words AI
 * and 生成.
 */
export const generatedNotice = '内容由AI或程序根据你填写的信息自动生成，仅供参考'
