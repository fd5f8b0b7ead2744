/*
 * Works through prices and tutors' earnings in yuan. `offer` builds a service with one flat price,
 * and `tiered` replaces that with four prices by work experience. The expected amounts include the
 * rounding of each part, so rounding only the total could break them.
 */
import type { Flag } from '../records'
import { expect, it } from 'vitest'
import { basePrice, priceServices, shareRate, subsidy } from './fees'

const offer = (price: number, serviceType: 0 | 1 = 0) => ({
  tutorId: 1,
  serviceType,
  priceRule: 0 as Flag,
  tutorServicePrice: price,
  tutorServicePriceStep1: 0,
  tutorServicePriceStep2: 0,
  tutorServicePriceStep3: 0,
  tutorServicePriceStep4: 0,
})
/**
 * The flat price of 1 must not appear in any result, because `priceRule` 1 selects the steps.
 */
const tiered = {
  ...offer(1),
  priceRule: 1 as Flag,
  tutorServicePriceStep1: 129,
  tutorServicePriceStep2: 179,
  tutorServicePriceStep3: 259,
  tutorServicePriceStep4: 359,
}

it('a price can depend on the work experience', () => {
  expect([undefined, 0, 1, 2, 4, 5].map(years => basePrice(tiered, years))).toEqual([129, 129, 129, 179, 359, 129])
  // A step of 0 counts as not set, so the first step applies.
  expect(basePrice({ ...tiered, tutorServicePriceStep3: 0 }, 3)).toBe(129)
  expect(basePrice(offer(99), 4)).toBe(99)
})

it('a tutor gets a share of the fee by grade, and all of it from buyers they have referred', () => {
  expect(([1, 2, 3, 4] as const).map(grade => shareRate({ grade, userId: 7 }, [0]))).toEqual([0.75, 0.7, 0.65, 0.6])
  expect(shareRate({ grade: 3, userId: 7 }, [8, 7])).toBe(1)
  // Sample tutors have no account, so they can't refer anybody.
  expect(shareRate({ grade: 4 }, [0])).toBe(0.6)
})

it.each([
  // base, expedited, a meeting, rate → price, the tutor's part
  [99, 1, false, 0.7, 139, 84],
  [199, 1, false, 0.7, 279, 169],
  [200, 1, false, 0.65, 280, 160],
  [200, 0, false, 0.65, 200, 130],
  [200, 1, false, 1, 280, 230],
  [99, 1, true, 0.75, 99, 74],
] as const)('¥%i, expedited %i, meeting %s, at %f', (price, ifExpedited, isMeeting, rate, servicePrice, tutorDeserveFee) => {
  // For 99 at 0.7, the price is 99 + 40 = 139, and the tutor gets 69 + 15 = 84, each part rounded
  // by itself. Meetings ignore `ifExpedited`.
  expect(priceServices([{ offer: offer(price, isMeeting ? 1 : 0), ifExpedited }], { rate }).services[0]).toMatchObject({
    servicePrice,
    tutorDeserveFee,
  })
})

it.each([
  [[100, 300, 80], 232, 248],
  [[100, 100], 152, 48],
  // The discount never raises a price.
  [[30], 30, 0],
  [[], 0, 0],
])('a first order of %j costs %i', (prices, orderFee, firstOrderDiscount) => {
  // Only the first of the most expensive services drops to 52: 100 + 52 + 80 = 232. An empty order
  // finds no such service and gets no discount.
  expect(
    priceServices(
      prices.map(price => ({ offer: offer(price), ifExpedited: 0 })),
      { isFirstOrder: true },
    ),
  ).toMatchObject({ orderFee, firstOrderDiscount })
})

it('express delivery adds 200 to a standard service, and a tutor abroad 200 to the order', () => {
  const express = { offer: { ...offer(100), tutorId: 0 }, ifExpedited: 1 } as const
  expect(priceServices([express]).orderFee).toBe(300)
  // The surcharge for a tutor abroad counts once per order: 300 + 100 + 200 = 600.
  expect(priceServices([express, { ...express, ifExpedited: 0 }], { ifForeignTutor: 1 }).orderFee).toBe(600)
})

it('the subsidy for new tutors is a tenth', () => {
  expect([99, 100, 99.99].map(subsidy)).toEqual([9.9, 10, 10])
})
