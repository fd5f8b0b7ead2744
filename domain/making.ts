import type { User } from './records'

/** What a user can pay a piece of work with. */
export interface Means {
  user: User
  /** Times left on a right of their own, and its id. */
  userEquityNum: number
  userEquityId: number
  ifSchoolEquity: boolean
  /** 1 the school's right can pay now, 0 the user's share of this year is used up, -1 the school's is. */
  schoolEquityCanUse: number
  schoolEquityId: number
}

export const isPaidBySchool = ({ ifSchoolEquity, schoolEquityCanUse }: Omit<Means, 'user'>) =>
  ifSchoolEquity && schoolEquityCanUse === 1

/** Why a school that pays for its students doesn't pay now. */
export const schoolLimit = ({ ifSchoolEquity, schoolEquityCanUse }: Omit<Means, 'user'>) =>
  !ifSchoolEquity || schoolEquityCanUse === 1 ? '' : schoolEquityCanUse ? '本年学校采购数量已达上限' : '本年个人使用数量已达学校设置上限'

/** What was chosen: 0 AI points, 1 the user's own right, 2 the school's. */
export interface Payment { payType: 0 | 1 | 2, payLinkId: number }

/** Stands below every text that was made so; of a translation its page says it. The law wants AI and 生成 in it. */
export const madeByItself = '内容由AI或程序根据你填写的信息自动生成，仅供参考'
