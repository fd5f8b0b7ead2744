import type { GrantedItems, Stored } from '@domain/records'
import type { Step } from '.'
import { addDays, formatDate, parseLongDate } from '@domain/dates'

/** The former fields of `granted`. */
interface OldGranted { resumeDays?: number, resumeUntil?: string, jobDays?: number, jobUntil?: string }

/**
 * Orders and participations stored how many days of membership they included. Now each period is a `givenTerm` record,
 * so that a refund takes back exactly this period and no later one. Also deletes the coupons that were included in
 * orders refunded since, even if they were used.
 */
export const change: Step = ({ coupons, memberships: { terms }, orders, workspaces }) => {
  const sourceOf = <T extends Stored>(record: T, time: string, save: (granted: GrantedItems) => unknown) =>
    ({ ...record, time, save })
  const sources = [
    ...orders.records.find({ status: 1 }).map(order =>
      sourceOf(order, order.gmtPay, granted => orders.records.updateQuietly(order, { granted }))),
    ...workspaces.records.find().map(participation =>
      sourceOf(participation, participation.gmtCreate, granted =>
        workspaces.records.updateQuietly(participation, { granted }))),
  ]
  for (const { userId, time, granted = {}, save } of sources.sort((a, b) => a.time.localeCompare(b.time))) {
    const { resumeDays, resumeUntil, jobDays, jobUntil, ...others } = granted as GrantedItems & OldGranted
    const addTerm = (end: 'gmtEnd' | 'gmtEndCourse', days = 0, until = `${formatDate(addDays(new Date(parseLongDate(time)), days))} 23:59:59`) =>
      terms.insert({ userId, end, days, from: time, until }).id
    if (resumeDays || jobDays || others.ifLifetime) {
      save({
        ...others,
        ...resumeDays && { resumeTerm: addTerm('gmtEnd', resumeDays, resumeUntil) },
        ...others.ifLifetime && { resumeTerm: addTerm('gmtEnd', 0, '9999-12-31 23:59:59') },
        ...jobDays && { jobTerm: addTerm('gmtEndCourse', jobDays, jobUntil) },
      })
    }
  }

  const orderIds = [...new Set(coupons.records.find().map(({ orderId = 0 }) => orderId))]
  const paidIds = new Set(orders.records.find({ id: orderIds, status: 1 }).map(({ id }) => id))
  coupons.records.remove({ orderId: orderIds.filter(id => id && !paidIds.has(id)) })
}
