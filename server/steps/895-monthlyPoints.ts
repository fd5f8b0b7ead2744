import type { Step } from '.'
import { addDays, formatLongDate } from '@domain/dates'
import { orderTypes } from '@domain/money/orders'
import { Since } from '../store'

/**
 * Buyers of a membership used to get all its AI points at once. Now members get some each month, but not for terms that
 * were paid before: these are marked with `hadPoints`.
 */
export const change: Step = ({ deadlines, memberships: { terms }, now, orders, users }) => {
  orders.records.find({ orderType: orderTypes.resumeMember, status: 1 })
    .flatMap(({ granted }) => terms.get(granted?.resumeTerm) ?? [])
    .forEach(({ id }) => terms.update(id, { hadPoints: true }))
  // Spreads the users over a day, so that thousands of updates don't block the server.
  users.records.find({ gmtEnd: new Since(formatLongDate(now())) })
    .forEach(({ id }, index, members) => deadlines.set('memberMonth', id, addDays(now(), index / members.length)))
}
