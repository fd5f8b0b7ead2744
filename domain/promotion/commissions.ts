import type { OrderType } from '../money/orders'
import { incomeTypes } from '../money/earnings'
import { orderTypes } from '../money/orders'

/**
 * How promoters are paid: a fixed share of membership fees, or a reward for each registration and a share that grows
 * with the number of buyers.
 */
export const modelIds = { fixedShare: 1, registrations: 2 } as const

/**
 * The payment models. Promoters choose one for good. Older records may contain a third model, which no longer exists.
 */
export const commissionModels = [
  { id: modelIds.fixedShare, text: '40%会员费', note: '朋友每买一次会员，实付金额的四成归你。不用管注册了多少人。' },
  { id: modelIds.registrations, text: '0.5元/个有效注册用户+10%~40%会员付费', note: '朋友注册并在七天内写了简历，得0.5元。会员付费的比例，随当月付费人数从一成升到四成。' },
] as const

export const hasModel = (model: unknown) => commissionModels.some(({ id }) => id === Number(model))

/** The reward in yuan for an invited user who writes a resume within `days` after registering. */
export const registration = { reward: 0.5, days: 7 }

/**
 * The promoter's commission rate for a membership. `rank` is 1 if the buyer is the first invited friend who pays this
 * month, 2 for the second, and so on.
 */
export function membershipRate(model: number, rank: number) {
  if (model === modelIds.fixedShare)
    return 0.4
  if (model !== modelIds.registrations)
    return 0
  return rank >= 100 ? 0.4 : rank >= 30 ? 0.3 : rank >= 10 ? 0.2 : 0.1
}

/**
 * The orders for which promoters earn a commission, and its rate. For memberships, the rate depends on the promoter's
 * model.
 */
export const commissions: Partial<Record<OrderType, { serviceType: number, rate?: number }>> = {
  [orderTypes.resumeMember]: { serviceType: incomeTypes.membership },
  [orderTypes.jobMember]: { serviceType: incomeTypes.membership },
  [orderTypes.tutorService]: { serviceType: incomeTypes.referredTutorService, rate: 0.1 },
  [orderTypes.course]: { serviceType: incomeTypes.course, rate: 0.2 },
  [orderTypes.camp]: { serviceType: incomeTypes.camp, rate: 0.1 },
  [orderTypes.project]: { serviceType: incomeTypes.project, rate: 0.03 },
}

/** Short names of commissions in the promotion centre, by `incomeTypes`. */
export const commissionLabels: Record<number, string> = {
  [incomeTypes.registration]: '简历',
  [incomeTypes.membership]: '简历',
  [incomeTypes.referredTutorService]: '导师辅导',
  [incomeTypes.course]: '课程',
  [incomeTypes.certificate]: '证书',
  [incomeTypes.project]: '环球实训',
  [incomeTypes.camp]: '训练营',
}

/** The commission in yuan for an amount in fen. */
export const commissionInYuan = (fen: number, rate: number) => Math.round(fen * rate) / 100
