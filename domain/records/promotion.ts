import type { Flag } from './people'
import type { Stored } from './stored'

/** Whoever recommends the app for a commission, or wants to. */
export interface KolApply extends Stored {
  userId: number
  name: string
  phone: string
  wechat: string
  title: string
  /** Their accounts on other platforms; '' for none. */
  platformZhihu: string
  platformDouyin: string
  platformKuaishou: string
  platformWechat: string
  platformBilibili: string
  platformXhongshu: string
  /** One more, with its name. */
  platformName: string
  platformOther: string
  /** 0 not handed in, 1 under review, 2 refused, 3 approved. */
  applyState: 0 | 1 | 2 | 3
  refuseReasonEntity: { reason: string } | null
  /** How they are paid: a key of `commissionModels`, 0 before they have chosen. */
  chareModel: number
}

/** Whoever stands up for the app at their school, or wants to. */
export interface Ambassador extends Stored {
  userId: number
  name: string
  school: string
  wechatId: string
  /** What they want to learn: a place in `directions`, from 1 on. */
  selectDirection: number
  /** 0 where a file was uploaded instead, whose path is `resumeUrl`. */
  resumeId: number
  resumeUrl: string
  resumeName: string
  question1: string
  question2: string
  question3: string
  advice: string
  /** Who has brought them, 0 for nobody. */
  inviteUserId: number
  /** 0 under review, 1 refused, 2 accepted. */
  state: 0 | 1 | 2
  refuseReason: string
  /** The first day of the first term and the last day of the last one; '' before there was one. */
  gmtStart: string
  gmtEnd: string
  /** How many terms there have been, one after the other. */
  level: number
  /** The membership of this term was taken. */
  ifMemberReceive: Flag
}

/** Something that can be recommended, with what it brings. Amounts are in yuan. */
export interface PromoteInfo {
  /** What it is and which: "course-3". */
  id: string
  promoteName: string
  subtitle: string
  /** Below `CDN_FILE_URL`. */
  cover: string
  /** 4 costs nothing. */
  type: number
  price: number
  /** 0 where it is only for sharing. */
  commission: number
}

/** A friend that somebody has brought, as they may see them. */
export interface Invitee {
  id: number
  headImg: string
  userName: string
  tel: string
  gmtCreate: string
}

/** What somebody's friend has brought them; below zero where the friend got the money back. */
export interface KolRebateRecord {
  id: number
  commissionType: number
  goodsName: string
  commissionAmount: number
  gmtOrderCreate: string
  /** 0 while it is frozen. */
  status: 0 | 1
}

/** One of the busiest ambassadors of the last seven days. */
export interface RankedAmbassador {
  headImg: string
  /** For pictures from elsewhere; there are none. */
  headImgUrl: null
  userName: string
  level: number
  /** Since when. */
  time: string
  regUserNumWeek: number
  rebate: number
}
