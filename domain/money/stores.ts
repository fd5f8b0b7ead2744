import type { Product } from './orders'
import { orderTypes } from './orders'

/** An option in a store: a membership of some duration, or a pack of points. */
export interface Tier extends Product {
  goodsId: number
  originalFee: number
}

/** A membership without `months` is for life. */
export const resumeMemberships: (Tier & { months?: number })[] = [
  { goodsId: 1, goodsName: '简历月度会员', fee: 18_00, originalFee: 18_00, months: 1 },
  { goodsId: 2, goodsName: '简历季度会员', fee: 38_00, originalFee: 38_00, months: 3 },
  { goodsId: 3, goodsName: '简历年度会员', fee: 88_00, originalFee: 192_00, months: 12 },
  { goodsId: 4, goodsName: '简历终身会员', fee: 96_00, originalFee: 298_00 },
]

/** AI points that come with a resume membership: each month, or once with a lifetime membership. */
export const memberPoints = { monthly: 10, lifetime: 300 }

export const jobMemberships: (Tier & { months: number })[] = [
  { goodsId: 1, goodsName: '求职月度会员', fee: 88_00, originalFee: 88_00, months: 1 },
  { goodsId: 2, goodsName: '求职季度会员', fee: 238_00, originalFee: 238_00, months: 3 },
  { goodsId: 3, goodsName: '求职半年会员', fee: 468_00, originalFee: 468_00, months: 6 },
  { goodsId: 4, goodsName: '求职年度会员', fee: 880_00, originalFee: 880_00, months: 12 },
]

export const aiPointPacks: (Tier & { points: number })[] = [
  { goodsId: 1, goodsName: '50点AI点数', fee: 12_00, originalFee: 12_00, points: 50 },
  { goodsId: 2, goodsName: '150点AI点数', fee: 30_00, originalFee: 30_00, points: 150 },
  { goodsId: 3, goodsName: '500点AI点数', fee: 60_00, originalFee: 60_00, points: 500 },
  { goodsId: 4, goodsName: '800点AI点数', fee: 96_00, originalFee: 96_00, points: 800 },
]

/** Additional uses of the writing assistant. */
export const writingPacks: (Tier & { uses: number })[] = [
  { goodsId: 1, goodsName: 'AI助手30次加油包', fee: 9_90, originalFee: 9_90, uses: 30 },
  { goodsId: 2, goodsName: 'AI助手80次加油包', fee: 15_00, originalFee: 15_00, uses: 80 },
  { goodsId: 3, goodsName: 'AI助手200次加油包', fee: 30_00, originalFee: 30_00, uses: 200 },
]

/** A coin costs one yuan. App stores sell coins only in these packs. */
export const coinPacks: Tier[] = [6, 30, 68, 128, 298, 648].map((yuan, index) =>
  ({ goodsId: index + 1, goodsName: `${yuan}职币`, fee: yuan * 100, originalFee: yuan * 100 }))

export const careerReportProduct = { orderType: orderTypes.careerReport, goodsId: 1, goodsName: '生涯规划报告解锁', fee: 45_00 }
