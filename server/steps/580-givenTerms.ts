import type { Granted, Stored } from '@domain/records'
import type { Step } from '.'
import { addDays, formatDate, parseLongDate } from '@domain/dates'

/** As it was written down before. */
interface Given { resumeDays?: number, resumeUntil?: string, jobDays?: number, jobUntil?: string }

/**
 * Each term of a membership that came with an order or a project is kept by itself, so that whatever came later stays
 * when it is taken back. Vouchers of orders that were given back are gone, also those that had paid for something.
 */
export const change: Step = ({ coupons, memberships: { terms }, orders, workspaces }) => {
  const from = <T extends Stored>(record: T, time: string, keep: (granted: Granted) => unknown) =>
    ({ ...record, time, keep })
  const sources = [
    ...orders.records.find({ status: 1 }).map(order =>
      from(order, order.gmtPay, granted => orders.records.updateQuietly(order, { granted }))),
    ...workspaces.records.find().map(participation =>
      from(participation, participation.gmtCreate, granted =>
        workspaces.records.updateQuietly(participation, { granted }))),
  ]
  for (const { userId, time, granted = {}, keep } of sources.sort((a, b) => a.time.localeCompare(b.time))) {
    const { resumeDays, resumeUntil, jobDays, jobUntil, ...others } = granted as Granted & Given
    const term = (end: 'gmtEnd' | 'gmtEndCourse', days = 0, until = `${formatDate(addDays(new Date(parseLongDate(time)), days))} 23:59:59`) =>
      terms.insert({ userId, end, days, from: time, until }).id
    if (resumeDays || jobDays || others.ifLifetime) {
      keep({
        ...others,
        ...resumeDays && { resumeTerm: term('gmtEnd', resumeDays, resumeUntil) },
        ...others.ifLifetime && { resumeTerm: term('gmtEnd', 0, '9999-12-31 23:59:59') },
        ...jobDays && { jobTerm: term('gmtEndCourse', jobDays, jobUntil) },
      })
    }
  }

  const orderIds = [...new Set(coupons.records.find().map(({ orderId = 0 }) => orderId))]
  const standing = new Set(orders.records.find({ id: orderIds, status: 1 }).map(({ id }) => id))
  coupons.records.remove({ orderId: orderIds.filter(id => id && !standing.has(id)) })
}
