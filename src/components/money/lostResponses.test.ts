import { orderTypes } from '@domain/money/orders'
import { expect, it, onTestFinished, vi } from 'vitest'
import { isUnanswered } from '@/common/sendOnce'
import { http } from '@/common/service'
import { system } from '@/platform/device'
import { closeAndBack, openPage } from '@/platform/pages'
import { visiblePage } from '@/platform/stack'
import { storage } from '@/platform/storage'
import { openApp, student } from '../../../tests/kit'

const connectionLost = '网络不给力'

it('repeating a payment after a lost response charges only once', async () => {
  const app = await openApp('/pages/user/member/aiPoint', { as: student })
  const { aiPoints, orders } = app.services
  const own = { userId: app.user.id }
  const purchases = () => [
    orders.records.count({ ...own, status: 1 }),
    orders.records.count(own),
    aiPoints.balance(app.user),
  ]
  await app.tap('50点')
  await app.sees('购买后共50点')
  app.loseResponse('createMemberOrder')
  await app.tap('立即购买')
  await app.sees(connectionLost)
  await app.tap('立即购买')
  app.loseResponse('alipay')
  await app.tap('确认支付')
  await app.sees('AI点数已到账')
  expect(purchases()).toEqual([1, 1, 50])

  // After a lost connection, users are warned before they leave the cashier.
  void openPage('/pages/user/member/aiPoint')
  await app.tap('50点')
  await app.tap('立即购买')
  await app.sees('订单金额')
  app.disconnect()
  await app.tap('确认支付')
  await app.tap('取消')
  await app.sees('还不知道这笔订单是否已支付')
  await app.tap('留在此页')
  app.reconnect()
  app.loseResponse('weixinMobile')
  await app.tap('微信支付')
  await app.tap('确认支付')
  await vi.waitFor(() => expect(purchases()).toEqual([2, 2, 100]))
  await app.at('pages/user/member/paySuccessAi')
  expect(purchases()).toEqual([2, 2, 100])
})

it('a payment that the cashier missed is reported later, and buying again creates a new order', async () => {
  const app = await openApp('/pages/user/member/aiPoint', { as: student })
  const { aiPoints, coupons, orders } = app.services
  const buy = async () => {
    await app.tap('50点')
    await app.sees(`购买后共${aiPoints.balance(app.user) + 50}点`)
    await app.tap('立即购买')
  }
  await buy()
  await app.sees('订单金额')
  // The app is closed while the payment arrives.
  const { outTradeNo } = storage.get('orderInHand') as { outTradeNo: string }
  orders.pay(orders.get(outTradeNo, app.user))
  void openPage('/pages/user/member/aiPoint')
  await app.sees('“50点AI点数”已经支付成功，不用再付')
  await buy()
  // The old balance isn't shown as the new one.
  const answers = app.delayResponses('getUserAndJobInfo')
  await app.tap('确认支付')
  await app.sees('AI点数已到账')
  await app.misses('剩余点数')
  app.delayResponses('')
  answers.forEach(deliver => deliver())
  await app.sees('剩余点数')
  expect(aiPoints.balance(app.user)).toBe(100)

  // Buys points twice, each time with a coupon that covers the whole price.
  for (const points of [150, 200]) {
    coupons.give(app.user, { name: '代金券', couponsType: 2, coupons: 50, fullAmount: 0, maxAmount: 0, applianceType: 0 })
    void openPage('/pages/user/member/aiPoint')
    await app.at('pages/user/member/aiPoint')
    await buy()
    await vi.waitFor(() => expect(aiPoints.balance(app.user)).toBe(points))
    await app.at('pages/user/member/paySuccessAi')
  }
})

it('repeating a withdrawal after a lost response makes only one', async () => {
  const app = await openApp('/pages/user/purse/balanceWithdrawal', { as: student, given: ({ earnings }, user) => {
    earnings.add(user!, { serviceType: 1, orderDeserveFee: 300, gmtRelease: '' })
    earnings.accounts.insert({ userId: user!.id, accountName: '小红', accountIdCard: '1', accountBank: '1', bankCity: '1', bankCardNumber: '1' })
  } })
  await app.sees('可提现 ¥300.00')
  await app.type('提现金额', '100')
  const withdraw = async () => {
    await app.tap('确认提现')
    await app.tap('确定')
  }
  app.loseResponse('tutorwithdrawinfo/save')
  await withdraw()
  await app.sees(connectionLost)
  await withdraw()
  await app.sees('申请成功')
  expect(app.services.earnings.withdrawals.count()).toBe(1)
})

it('repeating an exchange or a redeem code after a lost response uses it only once', async () => {
  const app = await openApp('/pages/user/purse/integralMall', { as: student, given: ({ points }, user) => points.add(user!, 1000, '活动奖励') })
  const { aiPoints, desk, points, store } = app.services
  await app.tap('10点AI点数')
  await app.tap('立即兑换')
  app.loseResponse('exchangeSave')
  await app.tap('确认')
  await app.sees(connectionLost)
  await app.tap('立即兑换')
  await app.tap('确认')
  await app.tap('我知道了')
  expect([points.balance(app.user), aiPoints.balance(app.user)]).toEqual([880, 10])
  // A new request after a success is another exchange.
  await app.tap('立即兑换')
  await app.tap('确认')
  await app.tap('我知道了')
  expect([points.balance(app.user), aiPoints.balance(app.user)]).toEqual([760, 20])

  desk.queues.find(({ title }) => title === '兑换码')!.decide(1, '50点AI点数', '')
  void openPage('/pages/user/member/aiPoint')
  await app.sees('购买后共')
  await app.tap('使用兑换码')
  await app.type('兑换码', store.records('redeemCode').first()!.code)
  // A single lost response is retried without a message.
  app.loseResponse('checkRedeemCode', 1)
  await app.tap('立即兑换')
  await app.sees('AI点数兑换成功')
  expect(aiPoints.balance(app.user)).toBe(70)
})

it('an iPhone charges an order only once, whichever response is lost', async () => {
  system.platform = 'ios'
  onTestFinished(() => void (system.platform = 'web'))
  const app = await openApp('/pages/user/member/member', { as: student })
  await app.tap('年度会员')
  await app.tap('立即开通')
  await app.sees('苹果支付')
  app.loseResponse('localPurchase')
  await app.tap('确认支付')
  await app.sees(connectionLost)
  app.loseResponse('iospay')
  await app.tap('确认支付')
  // Going back before the response arrives still leads to the result.
  await app.tap('取消')
  await app.sees('支付成功')
  const sales = app.services.store.records('phoneSale')
  expect(sales.count()).toBe(1)

  // If the receipt arrives after the order was cancelled, the money is refunded.
  await vi.waitFor(() => expect(storage.get('receipts')).toEqual([]))
  const { orders } = app.services
  const { outTradeNo, id } = orders.cancel(orders.create(app.user, { orderType: orderTypes.jobMember, goodsId: 1 }))
  const sale = sales.insert({ outTradeNo, payload: 'paid' })
  storage.set('receipts', [{ outTradeNo, payload: 'paid', transactionId: String(sale.id) }])
  void openPage('/pages/user/member/course')
  await app.sees('款项已退回')
  expect(orders.records.get(id)!.status).toBe(-2)

  // If a charged order is deleted, the money is refunded without waiting for the receipt.
  const charged = orders.create(app.user, { orderType: orderTypes.jobMember, goodsId: 1 })
  sales.insert({ outTradeNo: charged.outTradeNo, payload: 'late' })
  orders.remove(charged)
  expect(orders.records.get(charged.id)).toMatchObject({ status: -2, refundReason: '订单已取消，请重新下单' })
})

it('a buyer never pays more than the price that was shown', async () => {
  const app = await openApp('/pages/course/settlement?courseId=1', { as: student })
  const { courses, orders } = app.services
  const shown = (price: string) => vi.waitFor(() => expect(document.querySelector('.foot b')?.textContent).toBe(price))
  await shown('¥59')
  courses.records.update(1, { price: 79 })
  await app.tap('提交订单')
  await app.sees('价格有变化')
  expect(orders.records.count({ userId: app.user.id })).toBe(0)
  await shown('¥79')
  await app.tap('提交订单')
  await app.sees('订单金额')
  expect(orders.records.first({ userId: app.user.id })!.totalFee).toBe(79_00)
})

it('the cashier doesn\'t open if the user has selected another product or left the page meanwhile', async () => {
  const app = await openApp('/pages/my/my', { as: student })
  for (const leave of [() => app.tap('50点'), closeAndBack]) {
    void openPage('/pages/user/member/aiPoint')
    await app.sees('购买后共800点')
    const held = app.delayResponses('createMemberOrder')
    await app.tap('立即购买')
    await vi.waitFor(() => expect(held).toHaveLength(1))
    await leave()
    app.delayResponses('')
    held.pop()!()
    await vi.waitFor(() => expect(isUnanswered('app/member/createMemberOrder')).toBe(false))
    expect(visiblePage.value!.route.path).not.toBe('pages/user/member/payMember')
  }
})

it('the pay button shows a loading state only for its own request', async () => {
  const app = await openApp('/pages/user/member/aiPoint', { as: student })
  await app.tap('50点')
  await app.sees('购买后共50点')
  const held = app.delayResponses('getGiftIndex')
  void http.get('app/activity/giftpacks/getGiftIndex')
  await vi.waitFor(() => expect(held).toHaveLength(1))
  app.delayResponses('createMemberOrder')
  await app.tap('立即购买')
  await vi.waitFor(() => expect(held).toHaveLength(2))
  expect(document.querySelector('.foot .van-button--loading')).toBeTruthy()
  held[1]()
  await app.sees('订单金额')
  await app.tap('确认支付')
  await app.sees('AI点数已到账')
})

it('on a slow connection, the latest product is bought, with the coupon that was just redeemed', async () => {
  const app = await openApp('/pages/user/member/aiPoint', { as: student })
  await app.sees('暂无可用')
  app.services.store.records('redeemCode').insert({ code: 'HAOYUN', offer: '全场通用5元代金券', remark: '' })
  await app.tap('使用兑换码')
  await app.type('兑换码', 'HAOYUN')
  app.loseResponse('getMyAvailableCoupon')
  await app.tap('立即兑换')
  await app.sees(connectionLost)
  const held = app.delayResponses('getMyAvailableCoupon')
  await app.tap('立即购买')
  await app.tap('500点')
  await vi.waitFor(() => expect(held).toHaveLength(2))
  app.delayResponses('')
  held[0]()
  await app.sees('500点AI点数')
  await app.sees('-¥5')
})
