import type { OrderType } from '../money/orders'
import { orderTypes } from '../money/orders'

/** How promoters are paid for memberships: chosen once. The third isn't offered any more. */
export const commissionModels = [
  { id: 1, text: '40%会员费', note: '朋友每买一次会员，实付金额的四成归你。不用管注册了多少人。' },
  { id: 2, text: '0.5元/个有效注册用户+10%~40%会员付费', note: '朋友注册并在七天内写了简历，得0.5元。会员付费的比例，随当月付费人数从一成升到四成。' },
] as const

export const hasModel = (model: unknown) => commissionModels.some(({ id }) => id === Number(model))

/** For each friend who registers and writes a resume within so many days, in yuan. */
export const registration = { reward: 0.5, days: 7 }

/** The part of a membership's price, for the friend who is the so-manieth to pay in this month. */
export const membershipShare = (model: number, payer: number) =>
  model === 1 ? 0.4 : model !== 2 ? 0 : payer >= 100 ? 0.4 : payer >= 30 ? 0.3 : payer >= 10 ? 0.2 : 0.1

/**
 * What earns a commission, by the `serviceType` that the wallet knows it by. Of memberships the model says how much.
 */
export const commissions: Partial<Record<OrderType, { serviceType: number, share?: number }>> = {
  [orderTypes.resumeMember]: { serviceType: 2 },
  [orderTypes.jobMember]: { serviceType: 2 },
  [orderTypes.tutorService]: { serviceType: 3, share: 0.1 },
  [orderTypes.course]: { serviceType: 4, share: 0.2 },
  [orderTypes.camp]: { serviceType: 7, share: 0.1 },
  [orderTypes.project]: { serviceType: 6, share: 0.03 },
}

/** How the centre names what a commission is for. */
export const commissionLabels: Record<number, string> = { 1: '简历', 2: '简历', 3: '导师辅导', 4: '课程', 5: '证书', 6: '环球实训', 7: '训练营' }

/** The part of an amount in fen, in yuan. */
export const part = (fen: number, share: number) => Math.round(fen * share) / 100
