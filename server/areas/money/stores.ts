import type { Grants, Order, User, Voucher } from '@domain/records'
import type { Area } from '../../api'
import { oneDay, parseLongDate } from '@domain/dates'
import { couponScopes } from '@domain/money/coupons'
import { orderTypes } from '@domain/money/orders'
import { orderStates } from '@domain/money/orderStates'
import { aiPointPacks, jobMemberships, resumeMemberships } from '@domain/money/stores'
import { tutorVoucher } from '../../services/money/coupons'

const forCourses: Voucher = { name: '课程礼券', yuan: 5, applianceType: couponScopes.courses }

/** A link in the order list to the page on which a paid product is used. */
const usedAt = (name: string, url: string) => ({ status }: Order) =>
  ({ links: status === orderStates.paid ? [{ name, url }] : [] })

/** Sells memberships and AI points. */
export const stores: Area = ({ post }, { aiPoints, gifts, memberships, now, orders, sales, schoolStudents, users }) => {
  const byId = <T extends { goodsId: number }>(tiers: T[], id: number) => tiers.find(({ goodsId }) => goodsId === id)

  // There are two advisers for members, with the numbers 2 and 3. Members are assigned one, and can switch.
  post('app/user/updateMyInfoByUserId', ({ user, body: { customerServiceWechat } }) => {
    if (user.ifMember && [2, 3].includes(customerServiceWechat))
      users.records.update(user.id, { customerServiceWechat })
  })

  /** Gives the buyer what they have paid for, and records it in the order, so that a refund can take it back. */
  const give = (user: User, order: Order, grants: Grants) =>
    orders.recordGranted(order, gifts.give(user, grants, `购买“${order.goodsName}”`))
  /** Takes back everything that an order has given. */
  const takeBack = (user: User, { id, goodsName }: Order) =>
    gifts.takeBack(user, orders.records.get(id)!.granted ?? {}, `退款“${goodsName}”`)

  sales.open(orderTypes.resumeMember, {
    applianceType: couponScopes.resumeMember,
    product(goodsId, user) {
      const product = byId(resumeMemberships, goodsId)
      if (product?.months)
        schoolStudents.checkGift(user)
      memberships.checkResume(user)
      return product
    },
    grant(user, order) {
      const { months } = byId(resumeMemberships, order.goodsId)!
      give(user, order, { resumeMember: { months } })
    },
    revoke: takeBack,
    vouchers: ({ goodsId }) => [tutorVoucher(byId(resumeMemberships, goodsId)!.months ? 5 : 20), forCourses],
    details: usedAt('查看权益', '/pages/user/member/cvMemberEquity'),
  })

  /** The first job-seeking membership includes a month of resume membership. */
  const includedDays = 30
  const otherMemberships = ({ id: userId }: User, order: Order) => orders.records
    .find({ userId, orderType: orderTypes.jobMember, status: orderStates.paid }, { by: 'gmtPay' })
    .filter(({ id }) => id !== order.id)

  sales.open(orderTypes.jobMember, {
    applianceType: couponScopes.jobMember,
    product: goodsId => byId(jobMemberships, goodsId),
    grant(user, order) {
      give(user, order, { jobMember: byId(jobMemberships, order.goodsId)! })
      if (!otherMemberships(user, order).some(({ granted }) => granted?.resumeTerm))
        orders.recordGranted(order, memberships.giveResume(user, { days: includedDays }))
    },
    revoke(user, order) {
      const [nextOrder] = otherMemberships(user, order)
      const { resumeTerm } = order.granted ?? {}
      // The first order includes a month of resume membership. If it is refunded, the rest of that month moves to the
      // next paid order. The rest is added before the refunded days are removed, to avoid a gap.
      if (nextOrder && resumeTerm) {
        const passed = Math.floor((now().getTime() - parseLongDate(nextOrder.gmtPay)) / oneDay)
        const days = Math.max(memberships.daysLeft(user, resumeTerm), includedDays - passed)
        orders.recordGranted(nextOrder, days > 0 ? memberships.giveResume(user, { days }) : { resumeTerm })
      }
      takeBack(user, order)
    },
    vouchers: () => [tutorVoucher(5)],
    details: usedAt('查看权益', '/pages/user/member/courseEquity'),
  })

  sales.open(orderTypes.aiPoint, {
    alsoAccepts: couponScopes.resumeMember,
    product: goodsId => byId(aiPointPacks, goodsId),
    grant: (user, order) => give(user, order, { aiPoints: byId(aiPointPacks, order.goodsId)!.points }),
    revoke: takeBack,
    // Buyers who have used some of the points get a refund for the rest.
    revokeFee({ goodsName, granted, totalFee, userId }, fee) {
      const { id, amount = 0 } = aiPoints.records.get(granted?.aiPoints) ?? {}
      aiPoints.takeBack({ id: userId }, id, `退款“${goodsName}”`, Math.round(amount * fee / totalFee))
    },
    vouchers: () => [tutorVoucher(5)],
    details: usedAt('点数记录', '/pages/user/member/aiPointRecord'),
  })
}
