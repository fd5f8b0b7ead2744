import type { Coupon, MemberOrder, User } from '../records'
import { addMonths } from '../dates'
import { saving } from './coupons'
import { prolonged } from './memberships'

/** Something that is sold. */
export interface Ware {
  goodsId: number
  goodsName: string
  /** What it costs, in fen like all amounts of orders. */
  fee: number
  /** What it costs without the lasting reduction. */
  originalFee: number
  /** What the account gains by it. */
  grants: (user: User, now: Date) => Partial<User>
}

interface Kind {
  wares: Ware[]
  /** What its coupons are marked with, beside those that are good for everything. */
  applianceType: number
  /** The points task that is done with it. */
  taskId?: number
  /** Why this user has nothing to gain here. */
  needless: (user: User) => string | undefined
}

const member = (months: number) => ({ gmtEnd }: User, now: Date): Partial<User> => ({ gmtEnd: prolonged(gmtEnd, now, from => addMonths(from, months)) })

/** All that is sold, by `orderType`. Whoever sells something new adds it here. */
export const kinds: Record<number, Kind> = {
  0: {
    applianceType: 1,
    taskId: 22,
    needless: ({ ifLifeMember }) => ifLifeMember ? '您已是终身会员，无需再次购买' : undefined,
    wares: [
      { goodsId: 1, goodsName: '简历月度会员', fee: 18_00, originalFee: 18_00, grants: member(1) },
      { goodsId: 2, goodsName: '简历季度会员', fee: 38_00, originalFee: 38_00, grants: member(3) },
      { goodsId: 3, goodsName: '简历年度会员', fee: 88_00, originalFee: 192_00, grants: member(12) },
      { goodsId: 4, goodsName: '简历终身会员', fee: 96_00, originalFee: 298_00, grants: () => ({ ifLifeMember: 1 }) },
    ],
  },
}

/** What is to be paid for it: the page shows this, and the server charges it. */
export function price({ fee }: Pick<Ware, 'fee'>, coupon?: Coupon): Pick<MemberOrder, 'orderFee' | 'reducedFee' | 'totalFee'> {
  const reducedFee = coupon ? saving(coupon, fee) : 0
  return { orderFee: fee, reducedFee, totalFee: fee - reducedFee }
}

/** Points that a purchase earns: one for each yuan paid, from the second on. */
export const points = ({ totalFee }: Pick<MemberOrder, 'totalFee'>) => totalFee > 1_00 ? Math.round(totalFee / 100) : 0

/** Fen as yuan: "96", "76.8". */
export const yuan = (fen: number) => String(fen / 100)
