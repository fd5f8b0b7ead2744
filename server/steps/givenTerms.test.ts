/*
 * Puts orders and memberships into the state they had before a migration, runs it, and checks what
 * later refunds, renewals and due deadlines do. The clock is fixed in the first test, and moved
 * forward by the second.
 */
import type { GrantedItems, User } from '@domain/records'
import { orderTypes } from '@domain/money/orders'
import { createServer } from '@server/app'
import { expect, it } from 'vitest'
import { change as convertTerms } from './580-givenTerms'
import { change as startMonthlyPoints } from './895-monthlyPoints'

it('refunding an order from before the migration takes back its whole membership, and no day of a later one', () => {
  const { services } = createServer({ now: () => new Date('2026-07-10 10:00:00') })
  const { coupons, memberships, orders, orderRefunds, users } = services
  const buyer = users.create({})
  const buy = (goodsId: number) =>
    orders.pay(orders.create(users.get(buyer.id) as User, { orderType: orderTypes.jobMember, goodsId }))
  const [first, second] = [buy(1), buy(1)]
  // Both periods count from 2026-07-10: 31 days end on August 10, 30 days on August 9.
  const before = { jobDays: 31, jobUntil: '2026-08-10 23:59:59', resumeDays: 30, resumeUntil: '2026-08-09 23:59:59' }
  orders.records.update(first.id, { granted: before as GrantedItems })
  orders.records.update(second.id, { granted: { jobDays: 31, jobUntil: '2026-09-10 23:59:59' } as GrantedItems })
  // Without stored terms, the conversion has only the `granted` values of the orders to work from.
  memberships.terms.remove({})
  // A coupon that was used, although the order that included it was refunded.
  const { id } = coupons.records.first({ orderId: first.id })!
  coupons.records.update(id, { status: 1, orderId: 999 })

  convertTerms(services)
  // The coupon is already gone before the first refund.
  expect(coupons.records.get(id)).toBeUndefined()
  orderRefunds.refund(first)
  // The later order's 31 days move up to fill the gap, so its end changes from September 10 to
  // August 10.
  expect(users.get(buyer.id)).toMatchObject({ gmtEnd: '2026-08-09 23:59:59', gmtEndCourse: '2026-08-10 23:59:59' })
  orderRefunds.refund(second)
  expect(users.get(buyer.id)).toMatchObject({ ifMember: 0, ifCourseMember: 0 })
})

it('a membership that got all its AI points on payment gets the next ones when it is renewed', () => {
  // The server reads this variable through the closure, so assigning to it moves the server's
  // clock.
  let now = new Date('2026-07-10 10:00:00')
  const { services } = createServer({ now: () => now })
  const { aiPoints, deadlines, memberships, orders, store, users } = services
  const [buyer, friend] = [users.create({}), users.create({})]
  const buy = () => orders.pay(orders.create(users.get(buyer.id)!, { orderType: orderTypes.resumeMember, goodsId: 2 }))
  buy()
  memberships.giveResume(friend, { months: 12 })
  // The state before the migration: thirty points on payment, and none for gifted memberships.
  aiPoints.records.remove({})
  aiPoints.add(buyer, 30, '购买简历季度会员')
  // Leaves it to the migration to schedule the monthly points.
  store.records('deadline').remove({ kind: 'memberMonth' })
  memberships.terms.find().forEach(({ id }) => memberships.terms.update(id, { aiPoints: undefined }))

  startMonthlyPoints(services)
  // The renewal must follow the migration, which marks the terms of all paid orders it finds with
  // `hadPoints`. Bought earlier, this term would bring no monthly points either.
  buy()
  const on = (day: string) => {
    now = new Date(`${day} 10:00:00`)
    deadlines.runDue()
    return [buyer, friend].map(user => aiPoints.balance(user))
  }
  // The friend gets 10 points a month from the start: 10, 30, 40, 70. The buyer stays at the 30
  // points already paid out until the renewed quarter begins in October, then gets 10 a month: 40,
  // and 60 by January.
  expect(['2026-07-11', '2026-10-09', '2026-10-11', '2027-01-11'].map(on)).toEqual([[30, 10], [30, 30], [40, 40], [60, 70]])
})
