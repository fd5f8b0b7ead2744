import type { Step } from '.'
import { addDays, formatLongDate } from '@domain/dates'
import { orderTypes } from '@domain/money/orders'
import { Since } from '../store'

/** Members get AI points each month. Those of a membership that was bought before have all come with its payment. */
export const change: Step = ({ deadlines, memberships: { terms }, now, orders, users }) => {
  orders.records.find({ orderType: orderTypes.resumeMember, status: 1 })
    .flatMap(({ granted }) => terms.get(granted?.resumeTerm) ?? [])
    .forEach(({ id }) => terms.update(id, { hadPoints: true }))
  // One after the other within a day, so that nobody waits for thousands of them.
  users.records.find({ gmtEnd: new Since(formatLongDate(now())) })
    .forEach(({ id }, index, all) => deadlines.set('memberMonth', id, addDays(now(), index / all.length)))
}
