/*
 * Creates orders, points, earnings and gift exchanges, so that the member and purse pages have
 * both open and finished business to show. The detail pages about balances and coins get their
 * content from the query alone, while the others look up the records created here.
 */
import type { SubjectExamples } from '.'
import { packTypes } from '@domain/money/giftPacks'
import { orderTypes } from '@domain/money/orders'

export default (({ coupons, earnings, orders, points, store }, user) => {
  // Stays unpaid for `payMember`; the next order is paid for `paySuccess`.
  const waiting = orders.create(user, { orderType: orderTypes.aiPoint, goodsId: 1 })
  const paid = orders.pay(orders.create(user, { orderType: orderTypes.aiPoint, goodsId: 2 }))
  orders.pay(orders.create(user, { orderType: orderTypes.coin, goodsId: 1 }))
  coupons.giveWelcomeGift(user)
  // `fillWithExamples` adds 500 points before it calls the subjects, which covers these 30.
  points.spend(user, 30, '兑换礼包')
  earnings.add(user, { serviceType: 1, orderDeserveFee: 150, gmtRelease: '' })
  // The withdrawal of 100 stays below the 150 earned above.
  earnings.withdrawals.insert({ userId: user.id, withdrawNum: '20260301', withdrawMoney: 100, status: 0 })

  // Fields shared by both exchanges. They are spread first, so `sent` can replace the code with an
  // empty one and add an order id, while `taken` keeps the code.
  const exchange = { userId: user.id, spend: 30, code: 'ABCD1234', orderId: '', address: '', gmtSend: '' }
  const taken = store.records('giftExchange').insert({ ...exchange, mallId: 1 })
  const goods = store.records('giftPack').first({ type: packTypes.goods })!
  const sent = store.records('giftExchange').insert({ ...exchange, mallId: goods.id, code: '', orderId: '20260301' })

  return {
    pages: {
      'pages/user/member/payMember': { outTradeNo: waiting.outTradeNo },
      'pages/user/member/paySuccess': { outTradeNo: paid.outTradeNo },
      'pages/user/purse/balanceDetail': { itemTitle: '简历精修', time: '2026-03-01 10:00', no: '1', money: '80.5' },
      'pages/user/purse/zhibiDetail': { itemTitle: '充值', time: '2026-03-01 10:00', no: '1', money: '60' },
      'pages/user/purse/mallDetail': { id: taken.mallId },
      'pages/user/purse/exchangeDetail': { id: taken.mallId, interalIncomeSpendId: taken.id },
      'pages/user/purse/exchangeDetailInkind': { id: goods.id, interalIncomeSpendId: sent.id },
    },
    // Coins can only be used on iPhones.
    empty: ['pages/course/zhibi'],
  }
}) satisfies SubjectExamples
