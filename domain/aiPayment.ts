import type { User } from './records'

/** How a user can pay for an AI task. */
export interface PaymentOptions {
  user: User
  /** How many prepaid uses the user has left, and the id of the record that counts them. */
  userEquityNum: number
  userEquityId: number
  ifSchoolEquity: boolean
  /**
   * 1: the school can pay. 0: the user has reached the school's limit per student for this year. -1: the school has no
   * prepaid uses left this year.
   */
  schoolEquityCanUse: number
  schoolEquityId: number
}

export const isPaidBySchool = ({ ifSchoolEquity, schoolEquityCanUse }: Omit<PaymentOptions, 'user'>) =>
  ifSchoolEquity && schoolEquityCanUse === 1

/** Why the user's school can't pay for the task; '' if the school can pay, or doesn't pay for anybody. */
export const schoolRefusal = ({ ifSchoolEquity, schoolEquityCanUse }: Omit<PaymentOptions, 'user'>) =>
  !ifSchoolEquity || schoolEquityCanUse === 1 ? '' : schoolEquityCanUse ? '本年学校采购数量已达上限' : '本年个人使用数量已达学校设置上限'

/** What pays for an AI task: AI points, or prepaid uses of the user or their school. */
export const payTypes = { points: 0, prepaid: 1, school: 2 } as const
/** How a task was paid for. `payLinkId` is the id of the record that counts the prepaid uses. */
export interface Payment { payType: typeof payTypes[keyof typeof payTypes], payLinkId: number }

/**
 * The notice below every generated text, except for translations, whose page has a notice of its own. The law requires
 * the words AI and 生成.
 */
export const generatedNotice = '内容由AI或程序根据你填写的信息自动生成，仅供参考'
