/*
 * Tests the wallet from both sides: what the user sees in the app, and what the services and the
 * staff's queues hold. The first two tests follow earnings through freezing, withdrawal, failed
 * payouts and refunds. The last two cover coins on an iPhone, including a lost response and a
 * purchase that was never credited. Amounts and clock carry over from step to step within a test,
 * so a new step in the middle changes the sums after it.
 */
import { orderTypes } from '@domain/money/orders'
import { expect, it, onTestFinished, vi } from 'vitest'
import { http } from '@/common/service'
import { system } from '@/platform/device'
import { openPage } from '@/platform/pages'
import { storage } from '@/platform/storage'
import { openApp, student } from '../../../../tests/kit'

it('earnings can be withdrawn, and return to the balance if the payout fails', async () => {
  const app = await openApp('/pages/user/purse/purseIndex', {
    as: student,
    at: '2026-03-01T10:00:00',
    // Together 130.5, but only the second earning is free at once, so 50 can be withdrawn and 80.5
    // is frozen.
    given: ({ earnings }, user) => {
      earnings.add(user!, { serviceType: 0, serviceName: '简历精修', orderDeserveFee: 80.5, outTradeNo: '1' })
      earnings.add(user!, { serviceType: 1, orderDeserveFee: 50, gmtRelease: '' })
    },
  })
  const { desk, earnings, messages } = app.services
  const queue = desk.queues.find(({ title }) => title === '提现')!
  await app.sees('130.5')
  await app.tap('提现')
  await app.sees('可提现 ¥50.00')
  await app.sees('冻结金额 ¥80.5')
  // 60 is below the balance of 130.5 but above the 50 that are free, so the limit must come from
  // the free part.
  await app.type('提现金额', '60')
  await app.tap('确认提现')
  await app.sees('已超出可提现金额上限')
  await app.tap('全部提现')
  await app.tap('确认提现')
  await app.tap('确定')

  // Without a payout account, the confirmed withdrawal leads to the form for one.
  await app.at('pages/user/purse/bankInfo')
  for (const [label, text] of [['开户人姓名', '小红'], ['开户人身份证号', '510100200001010000'], ['开户银行(支行)', '成都银行科华支行'], ['银行账号', '6222000011112222']])
    await app.type(label, text)
  await app.tap('确认信息')
  await app.sees('请选择所在地')
  await app.tap('开户银行所在地')
  await app.tap('成都')
  await app.at('pages/user/purse/bankInfo')
  // Nothing is typed again after the city was picked, so the form has to keep its fields during
  // the trip to the picker.
  await app.tap('确认信息')
  await app.sees('成都银行科华支行(2222)')
  await app.tap('确认提现')
  await app.tap('确定')
  await app.at('pages/user/purse/purseIndex')
  await app.sees('80.5')
  await app.sees('提现审核中 ¥50.00')
  // The 50 withdrawn before were all that was free. Now nothing is free, and a further 50 is
  // refused with the minimum of 100.
  expect(() => earnings.withdraw(app.user, 50)).toThrow('提现金额不低于100')

  expect(queue.waiting()[0]).toMatchObject({
    details: expect.stringMatching(/^小红 13800000000\n[\s\S]*6222000011112222/),
    context: expect.stringContaining('买家没有真的付过钱'),
  })
  // A withdrawal marked as paid moves on to a second queue, where the staff can still report that
  // the payout failed. It is found there by the user's phone number.
  queue.decide(queue.waiting()[0].id, '已打款', '')
  const returned = desk.queues.find(({ title }) => title === '退回来的提现')!
  returned.decide(returned.waiting({}, undefined, student.tel)[0].id, '打款失败', '')
  await app.tap('余额明细')
  await app.sees('提现退返')
  await app.tap('支出记录')
  await app.sees('打款失败')
  // The 50 came back to the 80.5 that had stayed.
  expect(earnings.balance(app.user)).toBe(130.5)
  // After two weeks all earnings can be withdrawn. A refund after the withdrawal makes the balance negative.
  app.clock('2026-03-20T10:00:00')
  expect(earnings.summary(app.user).freezeAllFee).toBe(0)
  earnings.withdraw(app.user, 130.5)
  earnings.revoke('1')
  // Revoking the same order twice must deduct once: 130.5 - 130.5 - 80.5 = -80.5, where a second
  // deduction would give -161.
  earnings.revoke('1')
  const overdraft = '有买家退款，多提现的¥80.5会从以后的收入里扣回'
  void openPage('/pages/user/purse/purseIndex')
  await app.sees('¥-80.5')
  await app.sees(overdraft)
  earnings.add(app.user, { serviceType: 1, orderDeserveFee: 200 })
  // The staff see the overdraft beside the withdrawal that is still waiting.
  expect(queue.waiting()[0].context).toContain(overdraft)
  void openPage('/pages/user/purse/purseIndex')
  await app.sees('119.5')
  await app.tap('提现')
  // The balance is 200 - 80.5 = 119.5, but the new 200 are still frozen.
  await app.sees('可提现 ¥0.00')
  await app.sees(overdraft)
  queue.decide(queue.waiting()[0].id, '打款失败', '')
  const { content } = messages.records.first({ userId: app.user.id }, { latestFirst: true })!
  // The failed payout returns 130.5. Less the refunded 80.5, that leaves 50 to withdraw, while the
  // 200 stay frozen.
  expect(content).toContain('有买家退款，可提现的还有¥50')
})

it('the wallet shows what can be withdrawn, and until when the rest is frozen', async () => {
  const app = await openApp('/pages/user/purse/purseIndex', {
    as: student,
    at: '2026-03-01T10:00:00',
    given: ({ earnings }, user) => {
      earnings.add(user!, { serviceType: 1, orderDeserveFee: 50, gmtRelease: '' })
      earnings.add(user!, { serviceType: 2, orderDeserveFee: 80.5 })
      // This earning would be released last, but it is revoked. The wallet must therefore name
      // 03.16 as the latest day, not 03.20, and leave the 20 out of the frozen sum.
      earnings.add(user!, { serviceType: 4, orderDeserveFee: 20, outTradeNo: 'refunded', gmtRelease: '2026-03-20 10:00:00' })
      earnings.revoke('refunded')
    },
  })
  await app.sees('可提现 ¥50.00')
  await app.sees('冻结金额 ¥80.5')
  await app.sees('最晚2026.03.16解冻')
  await app.tap('余额明细')
  await app.sees('用户退款')
  // One day after the last release, 50 + 80.5 = 130.5 are free and the line about frozen money is
  // gone.
  app.clock('2026-03-17T10:00:00')
  void openPage('/pages/user/purse/purseIndex')
  await app.sees('可提现 ¥130.50')
  await app.misses('冻结金额')
})

it('on an iPhone, users buy coins, and pay for a course with them', async () => {
  system.platform = 'ios'
  // The platform is shared state, so it is set back even if the test fails.
  onTestFinished(() => void (system.platform = 'web'))
  const app = await openApp('/pages/user/purse/purseIndex', {
    as: student,
    given({ orders, sales }, user) {
      // Prices are counted in hundredths, so 29_50 is 29.5 yuan. The stub replaces what a course
      // sale would grant or revoke.
      sales.open(orderTypes.course, { product: () => ({ goodsName: '一页纸简历', fee: 29_50 }), grant: () => {}, revoke: () => {} })
      orders.create(user!, { orderType: orderTypes.course, goodsId: 1 })
    },
  })
  await app.tap('充值')
  await app.tap('30职币')
  await app.tap('支付30元')
  await app.tap('确认支付')
  await app.sees('30.00')
  const order = app.services.orders.records.first({ orderType: orderTypes.course })!
  void openPage('/pages/user/member/payMember', { outTradeNo: order.outTradeNo })
  await app.sees('职币支付')
  await app.tap('确认支付')
  await app.tap('确定')
  // 30 coins were bought and 29.5 spent.
  await app.sees('0.50')
  expect(app.services.orders.records.get(order.id)!.status).toBe(1)
  await app.tap('职币明细')
  await app.tap('支出记录')
  await app.tap(app.services.courses.records.get(1)!.courseName)
  await app.sees('支出详情')
  await app.sees('-29.5')

  // After a partial refund, the list shows the rest of the price.
  app.services.orderRefunds.refundPart(app.services.orders.records.get(order.id)!, { share: 0.2, name: '', reason: '' })
  void openPage('/pages/user/purse/zhibiList')
  await app.tap('支出记录')
  // A fifth of 29.5 is 5.9, which leaves 23.6 as the price and brings the coins to 0.5 + 5.9 =
  // 6.4.
  await app.sees('-23.6')

  // If there are too few coins, the user buys them together with the course.
  const next = app.services.orders.create(app.user, { orderType: orderTypes.course, goodsId: 2 })
  void openPage('/pages/user/member/payMember', { outTradeNo: next.outTradeNo, from: 'course' })
  await app.sees('职币支付')
  await app.tap('立即支付')
  await app.tap('确定')
  await app.tap('充值并购买')
  await app.sees('苹果支付')
  // Holds back the answer about the order, so that the cashier doesn't learn yet that it is paid.
  const held = app.delayResponses('getCourseOrderInfoByOutTradeNo')
  // After a lost response, the user isn't asked to buy more coins.
  app.loseResponse('onlinecourseorder/update')
  await app.tap('确认支付')
  // Once a response is held, the cashier has asked about the order, and the service has already
  // recorded the payment.
  await vi.waitFor(() => expect(held).toHaveLength(1))
  expect(app.services.orders.records.get(next.id)!.status).toBe(1)
  // A second tap, before the cashier knows the result, doesn't lead to buying coins either.
  app.delayResponses('')
  await app.tap('立即支付')
  await app.misses('收银台')
  // 6.4 + 30 - 29.5 = 6.9: the coins were bought once and the course was paid once.
  expect(app.services.coins.balance(app.user)).toBe(6_90)
})

it('coins that were paid but not credited are added when the wallet opens', async () => {
  system.platform = 'ios'
  onTestFinished(() => void (system.platform = 'web'))
  const app = await openApp('/pages/index/index', { as: student })
  const { outTradeNo } = app.services.orders.place(app.user, { orderType: orderTypes.coin, goodsId: 2 })
  // Leaves a receipt in the storage as if the app had stopped between the payment and the credit.
  // The wallet is opened only afterwards, so that it finds the receipt.
  storage.set('receipts', [{ outTradeNo, ...await http.post('app/applepay/localPurchase', { outTradeNo }) }])
  void openPage('/pages/user/purse/purseIndex')
  await app.sees('支付订单恢复成功')
  await app.sees('30.00')
})
