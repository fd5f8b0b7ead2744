/*
 * Runs each row's coupons through `bestCoupon`, then checks both which one wins and what `saving`
 * takes off, so a right choice with a wrong amount still fails.
 */
import { expect, it } from 'vitest'
import { bestCoupon, saving } from './coupons'

type Terms = Parameters<typeof saving>[0]
const from30: Terms = { couponsType: 0, coupons: 10, fullAmount: 30, maxAmount: 0 }
/**
 * `coupons` is the tenths of the price left to pay, so a smaller number saves more: 8 on 96_00
 * gives 9600 * (10 - 8) / 10 = 19_20.
 */
const twentyPercentOff: Terms = { couponsType: 1, coupons: 8, fullAmount: 0, maxAmount: 0 }
const voucher: Terms = { couponsType: 2, coupons: 5, fullAmount: 0, maxAmount: 0 }

it.each<[string, Terms[], number, number | undefined, number]>([
  ['nothing to choose from', [], 96_00, undefined, 0],
  ['a price below the threshold', [from30], 18_00, undefined, 0],
  ['a price at the threshold', [from30], 30_00, 0, 10_00],
  ['the larger discount has the smaller number', [{ ...twentyPercentOff, coupons: 9 }, twentyPercentOff], 96_00, 1, 19_20],
  ['a discount with a limit', [{ ...twentyPercentOff, maxAmount: 10 }, voucher], 96_00, 0, 10_00],
  ['a discount of 15%', [{ ...twentyPercentOff, coupons: 8.5 }], 18_00, 0, 2_70],
  ['the first of two equal coupons', [from30, { ...voucher, coupons: 10 }], 96_00, 0, 10_00],
  ['a coupon worth more than the price', [voucher, { ...voucher, coupons: 100 }], 96_00, 1, 96_00],
])('the best coupon: %s', (_, coupons, fee, best, saved) => {
  const coupon = bestCoupon(coupons, fee)
  // The winner is found by identity, so equal terms in separate objects still have distinct
  // positions. Without a winner the first value stays undefined, not -1.
  expect([coupon && coupons.indexOf(coupon), coupon ? saving(coupon, fee) : 0]).toEqual([best, saved])
})
