import type { Granted, Order, Stored } from '@domain/records'
import type { Step } from '.'
import { addMonths, formatDate, parseLongDate } from '@domain/dates'
import { orderTypes } from '@domain/money/orders'
import { jobMemberships, resumeMemberships } from '@domain/money/stores'

/** Days of memberships were written down with the order then. */
type Given = Granted & { resumeDays?: number, jobDays?: number }

/** Orders that were paid before say by now what they have given, as far as the books tell it. */
export const change: Step = ({ orders, store }) => {
  const paid = orders.records.find({ status: 1 }, { by: 'gmtPay' }).filter(({ granted }) => !granted)

  function days({ goodsId, gmtPay }: Order, tiers: { goodsId: number, months?: number }[]) {
    const { months = 0 } = tiers.find(tier => tier.goodsId === goodsId) ?? {}
    const start = new Date(parseLongDate(gmtPay))
    return Math.round((Date.parse(formatDate(addMonths(start, months))) - Date.parse(formatDate(start))) / 86_400_000)
  }
  /** What came in the same moment. */
  const since = (found: Stored[], { gmtPay }: Order) => found.find(({ gmtCreate }) => gmtCreate >= gmtPay)?.id
  function movement(kind: 'pointsMovement' | 'aiPointMovement', order: Order) {
    const reason = [`购买${order.goodsName}`, `开通${order.goodsName}`]
    return since(store.records(kind).find({ userId: order.userId, reason }), order)
  }

  /** The first job-seeking membership has brought a month of the other one, except to whoever had a lifetime. */
  function broughtMonth({ id, userId, orderType, gmtPay }: Order) {
    const first = orders.records.first({ userId, orderType, status: [1, -2] }, { by: 'gmtPay' })
    const lifetime = orders.records.first({ userId, orderType: orderTypes.resumeMember, goodsId: 4, status: 1 })
    return first?.id === id && !(lifetime && lifetime.gmtPay <= gmtPay)
  }

  const given: Partial<Record<number, (order: Order) => Given>> = {
    [orderTypes.resumeMember]: (order) => {
      const resumeDays = days(order, resumeMemberships)
      return resumeDays ? { resumeDays } : { ifLifetime: true }
    },
    [orderTypes.jobMember]: (order) => {
      const jobDays = days(order, jobMemberships)
      return { jobDays, ...broughtMonth(order) && { resumeDays: 30 } }
    },
    [orderTypes.aiWriting]: (order) => {
      const rights = store.records('right').find({ userId: order.userId, work: 'ghostwriting' })
      return { rightId: since(rights, order) }
    },
  }
  for (const order of paid) {
    const granted = { points: movement('pointsMovement', order), aiPoints: movement('aiPointMovement', order) }
    orders.records.updateQuietly(order, { granted: { ...granted, ...given[order.orderType]?.(order) } })
  }
}
