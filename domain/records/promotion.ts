import type { Flag } from './people'
import type { Stored } from './stored'

/** The application of a promoter, who recommends the app for a commission. */
export interface KolApply extends Stored {
  userId: number
  name: string
  phone: string
  wechat: string
  title: string
  /** The promoter's accounts on other platforms; '' for none. */
  platformZhihu: string
  platformDouyin: string
  platformKuaishou: string
  platformWechat: string
  platformBilibili: string
  platformXhongshu: string
  /** The name of one more platform on which the promoter has an account. */
  platformName: string
  /** The promoter's account on the platform `platformName`. */
  platformOther: string
  /** One of `promoterStates`. */
  applyState: 0 | 1 | 2 | 3
  refuseReasonEntity: { reason: string } | null
  /** One of `commissionModels`; 0 until the promoter has chosen one. */
  chareModel: number
}

/** The application of an ambassador, who represents the app at a school. */
export interface Ambassador extends Stored {
  userId: number
  name: string
  school: string
  wechatId: string
  /** The position of the chosen direction in `directions`, from 1. */
  selectDirection: number
  /** The ambassador's resume; 0 if a file was uploaded instead. */
  resumeId: number
  /** The path of the uploaded file, if there is one instead of a resume. */
  resumeUrl: string
  resumeName: string
  question1: string
  question2: string
  question3: string
  advice: string
  /** The user who invited the ambassador; 0 for none. */
  inviteUserId: number
  /** One of `ambassadorStates`. */
  state: 0 | 1 | 2
  refuseReason: string
  /** The first day of the ambassador's first term; '' before that term. */
  gmtStart: string
  /** The last day of the ambassador's latest term; '' before the first term. */
  gmtEnd: string
  /** The number of consecutive terms. */
  level: number
  /** 1 if the ambassador has claimed the free membership of this term. */
  ifMemberReceive: Flag
}

/** A product that promoters recommend, with the commission for it. Amounts are in yuan. */
export interface PromoteInfo {
  /** Kind and id of the product: "course-3". */
  id: string
  promoteName: string
  subtitle: string
  /** The path of the product's picture, relative to `CDN_FILE_URL`. */
  cover: string
  /** A value of `promotedTypes`. */
  type: number
  price: number
  /** The commission; 0 if the product earns none. */
  commission: number
}

/** An invited friend, with masked name and phone number. */
export interface Invitee {
  id: number
  headImg: string
  userName: string
  tel: string
  gmtCreate: string
}

/** A promoter's reward for a friend's registration or purchase. The amount is negative if the friend got a refund. */
export interface KolRebateRecord {
  id: number
  /** What the reward is for: one of `referralIncomeTypes`. */
  commissionType: number
  goodsName: string
  commissionAmount: number
  gmtOrderCreate: string
  /** 0 frozen, 1 available for withdrawal. */
  status: 0 | 1
}

/** One of the most successful ambassadors of the last seven days. */
export interface RankedAmbassador {
  headImg: string
  /** Always null. External programs expect the field. */
  headImgUrl: null
  userName: string
  level: number
  /** The start of the ambassador's first term: "2026.09.01起". */
  time: string
  /** How many friends registered by the ambassador's invitation in the last seven days. */
  regUserNumWeek: number
  /** The ambassador's rewards in yuan. */
  rebate: number
}
