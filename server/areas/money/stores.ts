import type { Order, Voucher } from '@domain/records'
import type { Area } from '../../api'
import { orderTypes } from '@domain/money/orders'
import { aiPointPacks, jobMemberships, resumeMemberships } from '@domain/money/stores'

const forTutors = (yuan: number): Voucher => ({ name: '导师礼券', yuan, applianceType: 2 })
const forCourses: Voucher = { name: '课程礼券', yuan: 5, applianceType: 3 }

/** What was paid for leads to where it is used. */
const usedAt = (name: string, url: string) => ({ status }: Order) => ({ links: status === 1 ? [{ name, url }] : [] })

/** The three stores of the app's own: both memberships, and AI points. */
export const stores: Area = ({ post }, { aiPoints, memberships, orders, users }) => {
  const byId = <T extends { goodsId: number }>(tiers: T[], id: number) => tiers.find(({ goodsId }) => goodsId === id)

  // Members have an adviser from the start, and may take the other one.
  post('app/user/updateMyInfoByUserId', ({ user, body: { customerServiceWechat } }) => {
    if (user.ifMember && [2, 3].includes(customerServiceWechat))
      users.records.update(user.id, { customerServiceWechat })
  })

  orders.sells(orderTypes.resumeMember, {
    applianceType: 1,
    ware(goodsId, user) {
      memberships.checkResume(user)
      return byId(resumeMemberships, goodsId)
    },
    grant(user, { goodsId, goodsName }) {
      const { months, aiPoints: gift } = byId(resumeMemberships, goodsId)!
      memberships.giveResume(user, { months })
      aiPoints.add(user, gift, `开通${goodsName}`)
    },
    revoke(user, { goodsId, goodsName }) {
      const { months, aiPoints: gift } = byId(resumeMemberships, goodsId)!
      memberships.takeResume(user, { months })
      aiPoints.takeBack(user, gift, `退款${goodsName}`)
    },
    vouchers: ({ goodsId }) => [forTutors(byId(resumeMemberships, goodsId)!.months ? 5 : 20), forCourses],
    shop: () => '/pages/user/member/member',
    look: usedAt('查看权益', '/pages/user/member/cvMemberEquity'),
  })

  /** The first job-seeking membership of all brings a month of the other one. */
  const gift = { days: 30 }
  const isFirst = ({ id, userId, orderType }: Order) => orders.records.first({ userId, orderType, status: [1, -2] }, { by: 'gmtPay' })?.id === id

  orders.sells(orderTypes.jobMember, {
    applianceType: 4,
    ware: goodsId => byId(jobMemberships, goodsId),
    grant(user, order) {
      memberships.giveJob(user, byId(jobMemberships, order.goodsId)!)
      if (isFirst(order) && !user.ifLifeMember)
        memberships.giveResume(user, gift)
    },
    revoke(user, order) {
      memberships.takeJob(user, byId(jobMemberships, order.goodsId)!)
      if (isFirst(order) && !user.ifLifeMember)
        memberships.takeResume(user, gift)
    },
    vouchers: () => [forTutors(5)],
    successUrl: '/pages/user/member/paySuccessCourse',
    shop: () => '/pages/user/member/course',
    look: usedAt('查看权益', '/pages/user/member/courseEquity'),
  })

  orders.sells(orderTypes.aiPoint, {
    ware: goodsId => byId(aiPointPacks, goodsId),
    grant: (user, { goodsId, goodsName }) => aiPoints.add(user, byId(aiPointPacks, goodsId)!.points, `购买${goodsName}`),
    revoke: (user, { goodsId, goodsName }) => aiPoints.takeBack(user, byId(aiPointPacks, goodsId)!.points, `退款${goodsName}`),
    vouchers: () => [forTutors(5)],
    successUrl: '/pages/user/member/paySuccessAi',
    shop: () => '/pages/user/member/aiPoint',
    look: usedAt('点数记录', '/pages/user/member/aiPointRecord'),
  })
}
