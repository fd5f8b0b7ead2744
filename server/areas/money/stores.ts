import type { Grants, Order, User, Voucher } from '@domain/records'
import type { Area } from '../../api'
import { oneDay, parseLongDate } from '@domain/dates'
import { orderTypes } from '@domain/money/orders'
import { aiPointPacks, jobMemberships, resumeMemberships } from '@domain/money/stores'
import { forTutors } from '../../services/money/coupons'

const forCourses: Voucher = { name: '课程礼券', yuan: 5, applianceType: 3 }

/** What was paid for leads to where it is used. */
const usedAt = (name: string, url: string) => ({ status }: Order) => ({ links: status === 1 ? [{ name, url }] : [] })

/** The three stores of the app's own: both memberships, and AI points. */
export const stores: Area = ({ post }, { aiPoints, gifts, memberships, now, orders, sales, schoolStudents, users }) => {
  const byId = <T extends { goodsId: number }>(tiers: T[], id: number) => tiers.find(({ goodsId }) => goodsId === id)

  // Members have an adviser from the start, and may take the other one.
  post('app/user/updateMyInfoByUserId', ({ user, body: { customerServiceWechat } }) => {
    if (user.ifMember && [2, 3].includes(customerServiceWechat))
      users.records.update(user.id, { customerServiceWechat })
  })

  /** Gives what comes with an order, and writes it down in it. */
  const give = (user: User, order: Order, grants: Grants) =>
    orders.note(order, gifts.give(user, grants, `购买${order.goodsName}`))
  /** Takes back exactly what an order has given. */
  const takeBack = (user: User, { id, goodsName }: Order) =>
    gifts.takeBack(user, orders.records.get(id)!.granted ?? {}, `退款${goodsName}`)

  sales.open(orderTypes.resumeMember, {
    applianceType: 1,
    ware(goodsId, user) {
      const ware = byId(resumeMemberships, goodsId)
      if (ware?.months)
        schoolStudents.checkGift(user)
      memberships.checkResume(user)
      return ware
    },
    grant(user, order) {
      const { months } = byId(resumeMemberships, order.goodsId)!
      give(user, order, { resumeMember: { months } })
    },
    revoke: takeBack,
    vouchers: ({ goodsId }) => [forTutors(byId(resumeMemberships, goodsId)!.months ? 5 : 20), forCourses],
    look: usedAt('查看权益', '/pages/user/member/cvMemberEquity'),
  })

  /** One of the standing job-seeking memberships brings a month of the other one. */
  const month = 30
  const standing = ({ id: userId }: User, but: Order) =>
    orders.records.find({ userId, orderType: orderTypes.jobMember, status: 1 }, { by: 'gmtPay' }).filter(({ id }) => id !== but.id)

  sales.open(orderTypes.jobMember, {
    applianceType: 4,
    ware: goodsId => byId(jobMemberships, goodsId),
    grant(user, order) {
      give(user, order, { jobMember: byId(jobMemberships, order.goodsId)! })
      if (!standing(user, order).some(({ granted }) => granted?.resumeTerm))
        orders.note(order, memberships.giveResume(user, { days: month }))
    },
    revoke(user, order) {
      const [heir] = standing(user, order)
      const { resumeTerm } = order.granted ?? {}
      // The next one brings its own month, as far as that would still run: first, so that nobody is without between.
      if (heir && resumeTerm) {
        const passed = Math.floor((now().getTime() - parseLongDate(heir.gmtPay)) / oneDay)
        const days = Math.max(memberships.left(user, resumeTerm), month - passed)
        orders.note(heir, days > 0 ? memberships.giveResume(user, { days }) : { resumeTerm })
      }
      takeBack(user, order)
    },
    vouchers: () => [forTutors(5)],
    look: usedAt('查看权益', '/pages/user/member/courseEquity'),
  })

  sales.open(orderTypes.aiPoint, {
    shownType: 1,
    ware: goodsId => byId(aiPointPacks, goodsId),
    grant: (user, order) => give(user, order, { aiPoints: byId(aiPointPacks, order.goodsId)!.points }),
    revoke: takeBack,
    // Whoever has used some of them has the rest refunded.
    revokeFee({ goodsName, granted, totalFee, userId }, fee) {
      const { id, amount = 0 } = aiPoints.records.get(granted?.aiPoints) ?? {}
      aiPoints.takeBack({ id: userId }, id, `退款${goodsName}`, Math.round(amount * fee / totalFee))
    },
    vouchers: () => [forTutors(5)],
    look: usedAt('点数记录', '/pages/user/member/aiPointRecord'),
  })
}
