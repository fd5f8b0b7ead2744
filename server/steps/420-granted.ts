import type { GrantedItems, Order, Stored } from '@domain/records'
import type { Step } from '.'
import { addMonths, formatDate, parseLongDate } from '@domain/dates'
import { orderTypes } from '@domain/money/orders'
import { jobMemberships, resumeMemberships } from '@domain/money/stores'

/** At this point, orders still store the days of a membership. `580-givenTerms.ts` converts them. */
type OldGranted = GrantedItems & { resumeDays?: number, jobDays?: number }

/**
 * Orders now store what the buyer got (`granted`), so that a refund can take it back. Adds this to earlier orders, as
 * far as it can be found in the ledgers.
 */
export const change: Step = ({ orders, store }) => {
  const paid = orders.records.find({ status: 1 }, { by: 'gmtPay' }).filter(({ granted }) => !granted)

  function days({ goodsId, gmtPay }: Order, tiers: { goodsId: number, months?: number }[]) {
    const { months = 0 } = tiers.find(tier => tier.goodsId === goodsId) ?? {}
    const start = new Date(parseLongDate(gmtPay))
    return Math.round((Date.parse(formatDate(addMonths(start, months))) - Date.parse(formatDate(start))) / 86_400_000)
  }
  /** The first record since the payment, which was created right after it. */
  const firstSince = (records: Stored[], { gmtPay }: Order) => records.find(({ gmtCreate }) => gmtCreate >= gmtPay)?.id
  function movement(kind: 'pointsMovement' | 'aiPointMovement', order: Order) {
    const reason = [`购买${order.goodsName}`, `开通${order.goodsName}`]
    return firstSince(store.records(kind).find({ userId: order.userId, reason }), order)
  }

  /** The first job-seeking membership included a month of resume membership, except for lifetime members. */
  function includedMonth({ id, userId, orderType, gmtPay }: Order) {
    const first = orders.records.first({ userId, orderType, status: [1, -2] }, { by: 'gmtPay' })
    const lifetime = orders.records.first({ userId, orderType: orderTypes.resumeMember, goodsId: 4, status: 1 })
    return first?.id === id && !(lifetime && lifetime.gmtPay <= gmtPay)
  }

  const grantedByType: Partial<Record<number, (order: Order) => OldGranted>> = {
    [orderTypes.resumeMember]: (order) => {
      const resumeDays = days(order, resumeMemberships)
      return resumeDays ? { resumeDays } : { ifLifetime: true }
    },
    [orderTypes.jobMember]: (order) => {
      const jobDays = days(order, jobMemberships)
      return { jobDays, ...includedMonth(order) && { resumeDays: 30 } }
    },
    [orderTypes.aiWriting]: (order) => {
      const rights = store.records('right').find({ userId: order.userId, work: 'ghostwriting' })
      return { rightId: firstSince(rights, order) }
    },
  }
  for (const order of paid) {
    const granted = { points: movement('pointsMovement', order), aiPoints: movement('aiPointMovement', order) }
    orders.records.updateQuietly(order, { granted: { ...granted, ...grantedByType[order.orderType]?.(order) } })
  }
}
