/*
 * Plays out whole purchases against one in-memory setup: a buyer orders, pays, spends and gets
 * refunds, and the tests then compare records, balances and replies. Some steps go through `fetch`
 * as a client would send them, others call the services of the same server directly. The server,
 * its data and the clock `time` are shared by all tests, so a test that moves the clock leaves it
 * moved for the next ones. Isolation comes from fresh users, and `sales.open` sets up made-up
 * products for an order type, where a later call replaces the earlier one.
 */
import { addDays } from '@domain/dates'
import { createServer } from '@server/app'
import { Refusal } from '@server/refusals'
import { expect, it } from 'vitest'
import { callsFrom, payFrom } from '../../../tests/calls'

/**
 * The server reads this variable through a closure, so assigning to it moves the server's time at
 * once. The last day of January matters for the membership test below, where a month later has no
 * day 31.
 */
let time = new Date('2026-01-31 10:00:00')
const {
  fetch,
  services: {
    aiPoints,
    coins,
    coupons,
    desk,
    earnings,
    aiTasks,
    memberships,
    messages,
    orders,
    personalityTests,
    points,
    orderRefunds,
    sales,
    sessions,
    store,
    users,
  },
} = createServer({ now: () => time })

function createUser() {
  const { id } = users.create({})
  // Coupon values are in yuan, while the fees of orders are in cents. A voucher of 5 therefore
  // lowers a fee of 96_00 to 91_00.
  const voucher = (value: number) =>
    coupons.records.insert({
      userId: id,
      name: '代金券',
      couponsType: 2,
      coupons: value,
      fullAmount: 0,
      maxAmount: 0,
      applianceType: 1,
      gmtOverdue: '2999-01-01 00:00:00',
      status: 0,
    }).id
  const post = callsFrom(sessions.start({ id }), fetch)
  return {
    id,
    voucher,
    post,
    // The body is spread last, so a test can override the order type, even with an invalid one.
    order: (body: object) => post('app/member/createMemberOrder', { orderType: 0, ...body }),
    pay: (order: { outTradeNo: string }) => payFrom(post, order),
    // Reads the record anew on each call, so that a check sees the state after the latest purchase
    // or refund.
    user: () => users.get(id)!,
  }
}
const names = (user: { id: number }) => coupons.usable(user).map(({ name }) => name)

it('the server decides the price of an order, whatever the client sends', async () => {
  const [buyer, other] = [createUser(), createUser()]
  // The client shows 100_00 for a product that costs 96_00. The order is accepted at the lower
  // real price, whereas a shown price of 0 is refused below.
  const { orderInfo } = await buyer.order({ goodsId: 4, totalFee: 100_00, orderFee: 1, reducedFee: 9600, status: 1 })
  expect(orderInfo).toMatchObject({ orderFee: 96_00, reducedFee: 0, totalFee: 96_00, status: 0 })
  // The `status: 1` in the request must not count as a payment, so no membership was granted.
  expect(buyer.user().ifMember).toBe(0)
  // These are a price below the real one, a coupon of another user, an unavailable product, and an
  // order type that is also a property inherited by plain objects. A careless lookup by key would
  // find something for `constructor`.
  for (const [body, code] of [
    [{ goodsId: 4, totalFee: 0 }, 1],
    [{ goodsId: 4, couponsId: other.voucher(50) }, 1],
    [{ goodsId: 5 }, 1],
    [{ goodsId: 1, orderType: 'constructor' }, 400],
  ] as const)
    expect((await buyer.order(body)).code).toBe(code)
  // An order of someone else is answered like one that doesn't exist.
  expect((await other.pay(orderInfo)).code).toBe(404)
  // Clients can't make a used coupon usable again.
  const couponsId = buyer.voucher(5)
  await buyer.pay((await buyer.order({ goodsId: 1, couponsId })).orderInfo)
  await buyer.post('app/member/updateCoupon', { id: couponsId, status: 0 })
  expect((await buyer.order({ goodsId: 1, couponsId })).msg).toBe('该优惠券已不可用，请重新选择')
})

it('two devices may create the same order number', async () => {
  const [one, other] = [createUser(), createUser()]
  const outTradeNo = '2026131100'
  const first = (await one.order({ outTradeNo, goodsId: 1, totalFee: 18_00 })).orderInfo
  const expensive = (await other.order({ outTradeNo, goodsId: 3, totalFee: 88_00 })).orderInfo
  expect([first, expensive]).toMatchObject([{ outTradeNo, totalFee: 18_00 }, { outTradeNo, totalFee: 88_00 }])
  // Sending the same number and product again returns the existing order, so a client may safely
  // retry.
  expect((await one.order({ outTradeNo, goodsId: 1, totalFee: 18_00 })).orderInfo.id).toBe(first.id)

  // Payments need no login. Then the price shows which order is meant.
  const guest = callsFrom('', fetch)
  // The guest gives the price in yuan, 88, which matches the order of 88_00 and not the one of
  // 18_00 with the same number.
  const asked = await guest('weixinMobile/v2/apppay', { outTradeNo, totalFee: 88 })
  // Asking for the payment parameters leaves the order unpaid. Only the confirmation changes its
  // status.
  expect(orders.records.get(expensive.id)!.status).toBe(0)
  const confirm = () => guest('payment/confirm', { orderInfo: JSON.stringify(asked.parameterMap) })
  await confirm()
  // Here the session decides whose order is meant, so the same number gives a different answer for
  // each buyer.
  const isPaid = async ({ post }: typeof one) => (await post(`app/member/checkOrderIfPayByOutTradeNo?outTradeNo=${outTradeNo}`)).ifPay
  expect([await isPaid(one), await isPaid(other)]).toEqual([false, true])
  orders.records.remove({ id: expensive.id })
  // With the expensive order gone, its confirmation must not fall back to the cheaper order that
  // has the same number.
  expect((await confirm()).code).toBe(404)
  const third = createUser()
  // This order has the same number and the same price of 18_00 as the first one. The price can't
  // tell them apart any more, so a guest has to log in.
  await third.order({ outTradeNo, goodsId: 1 })
  expect((await guest('alipay/appPay', { outTradeNo, totalFee: 18 })).msg).toBe('请登录后再支付')

  // On another day, the same number can mean another order. The older one remains.
  const later = (await one.order({ outTradeNo, goodsId: 2 })).orderInfo
  expect(later.id).not.toBe(first.id)
  // The number moves to the newer order. The older one gives up its `deviceNo`, but is otherwise
  // kept, still unpaid.
  expect([first, later].map(({ id }) => orders.records.get(id)!)).toMatchObject([{ status: 0, deviceNo: '' }, { deviceNo: outTradeNo }])
})

it('the product follows from the type, the id and the price', async () => {
  const buyer = createUser()
  const test = personalityTests.records.insert({ userId: buyer.id, key: 'a0b1c2d3e4', linkId: 1, status: 1, largeModelId: 2 } as any)
  // The first two cases have the same type and id, and differ only in the price. There the shown
  // price selects the product.
  const cases = [
    [{ orderType: 2, goodsId: 1, totalFee: 12_00 }, '50点AI点数', 12_00],
    [{ orderType: 2, goodsId: 1, totalFee: 9_90 }, 'AI助手30次加油包', 9_90],
    [{ orderType: 2, goodsId: 2, orderFee: 30_00, totalFee: 30_00 }, '150点AI点数', 30_00],
    [{ orderType: 3, goodsId: 1, linkId: test.key, totalFee: 20_00 }, 'MBTI报告解锁', 20_00],
  ] as const
  for (const [wish, goodsName, totalFee] of cases) {
    const { orderInfo } = await buyer.order(wish)
    expect(orderInfo).toMatchObject({ orderType: wish.orderType, goodsId: wish.goodsId, goodsName, totalFee })
  }
  // Clients must name a report by its key in `linkId`; its numeric id is not accepted from them.
  // `orders.create` does take that id, as the refund test below shows.
  expect((await buyer.order({ orderType: 3, goodsId: test.id })).code).toBe(404)
  // Counted before the refused request, to prove that a refusal leaves no order behind.
  const { length } = orders.records.find({ userId: buyer.id })
  expect((await buyer.post('app/member/createMemberOrderZero', { orderType: 1, goodsId: 2, totalFee: 0 })).msg).toContain('价格有变化')
  expect(orders.records.count({ userId: buyer.id })).toBe(length)
})

it('a redeem code for a membership gives the same as buying it', async () => {
  const queue = desk.queues.find(({ title }) => title === '兑换码')!
  for (const [orderType, goodsId, name] of [[0, 3, '简历年度会员'], [0, 4, '简历终身会员'], [1, 1, '求职月度会员']] as const) {
    const [buyer, guest] = [createUser(), createUser()]
    await buyer.pay((await buyer.order({ orderType, goodsId })).orderInfo)
    queue.decide(1, name, '')
    // The code is read from the newest record, because the loop creates one in each round and an
    // older one would belong to another membership.
    const redeemCode = store.records('redeemCode').first({}, { latestFirst: true })!.code
    expect(await guest.post('app/memberRedeemCode/checkRedeemCodeAndExchange', { redeemCode })).toMatchObject({ code: 0, msg: '会员兑换成功' })
    // Leaves out the id, which always differs, and the points, which are not part of this
    // comparison.
    const has = ({ user, id }: typeof buyer) => {
      const { ifMember, ifLifeMember, ifCourseMember, gmtEnd, gmtEndCourse, personalityNum, aiRefuelNum } = user()
      return {
        ifMember,
        ifLifeMember,
        ifCourseMember,
        gmtEnd,
        gmtEndCourse,
        personalityNum,
        aiRefuelNum,
        coupons: names({ id }),
      }
    }
    expect(has(guest), name).toEqual(has(buyer))
  }
})

it('repeated payments count once, and buying again extends the membership until it is for life', async () => {
  const buyer = createUser()
  const { orderInfo } = await buyer.order({ goodsId: 1 })
  // All fifty requests pay the same order at the same time. If the grant ran more than once, the
  // end date, the points and the coupons checked next would all be too high.
  await Promise.all(Array.from({ length: 50 }, () => buyer.pay(orderInfo)))
  // One month after January 31 is cut to the last day of February.
  expect(buyer.user()).toMatchObject({ ifMember: 1, gmtEnd: '2026-02-28 23:59:59', aiRefuelNum: 10 })
  // One point for each yuan paid: 18_00 gives 18.
  expect(points.balance(buyer)).toBe(18)
  expect(names(buyer)).toEqual(['5元导师礼券', '5元课程礼券'])

  await buyer.pay((await buyer.order({ goodsId: 2 })).orderInfo)
  // The three months are added to the end of the running membership, February 28, and not to the
  // day of the purchase.
  expect(buyer.user().gmtEnd).toBe('2026-05-28 23:59:59')
  time = new Date('2026-06-01 10:00:00')
  // Nothing was written to the user here. The membership ends because the clock has passed its end
  // date.
  expect(buyer.user().ifMember).toBe(0)

  // Stays unpaid on purpose, to be paid after the buyer has become a member for life.
  const waiting = (await buyer.order({ goodsId: 3 })).orderInfo
  const couponsId = buyer.voucher(100)
  // The coupon of 100 exceeds the price of 96, so the total stops at 0. Such an order is paid on
  // creation, without a payment request.
  expect((await buyer.order({ goodsId: 4, couponsId })).orderInfo).toMatchObject({ totalFee: 0, status: 1 })
  expect(buyer.user()).toMatchObject({ ifMember: 1, ifLifeMember: 1, personalityNum: 2, aiRefuelNum: 340 })
  expect((await buyer.pay(waiting)).msg).toContain('您已是终身会员')
  expect(names(buyer)).toEqual(['20元导师礼券', '5元课程礼券'])
})

it('a coupon can be used for one order, and is released if that is cancelled', async () => {
  const buyer = createUser()
  const wish = { goodsId: 3, couponsId: buyer.voucher(5) }
  const first = (await buyer.order(wish)).orderInfo
  // The coupon is already reserved by the first order. Repeating the wish returns that order
  // instead of refusing the coupon.
  expect((await buyer.order(wish)).orderInfo.outTradeNo).toBe(first.outTradeNo)
  expect(coupons.usable(buyer.user())).toEqual([])
  const cancelled = await Promise.all(Array.from({ length: 50 }, () => buyer.post('app/member/cancleMyMemberOrder', { id: first.id })))
  // Only one of the parallel requests may succeed, so that the coupon is released once.
  expect(cancelled.filter(({ code }) => code === 0)).toHaveLength(1)
  expect(coupons.usable(buyer.user())).toHaveLength(1)
  expect((await buyer.pay(first)).msg).toBe('订单已取消，请重新下单')

  await buyer.pay((await buyer.order(wish)).orderInfo)
  expect((await buyer.order(wish)).msg).toBe('该优惠券已不可用，请重新选择')

  const late = { goodsId: 4, couponsId: buyer.voucher(5) }
  await buyer.order(late)
  // The coupon expires while it is reserved for the unpaid order. The buyer keeps the reduction:
  // 96_00 less 5_00 is 91_00.
  coupons.records.update(late.couponsId, { gmtOverdue: '2026-01-01 00:00:00' })
  expect((await buyer.order(late)).orderInfo).toMatchObject({ totalFee: 91_00 })

  // If the app store has already charged the full price, a coupon that is added later stays unused.
  const charged = { goodsId: 3, outTradeNo: '2026131100000' }
  await buyer.order(charged)
  await buyer.post('app/applepay/localPurchase', charged)
  // The repeated number finds the order that is already paid, so the total remains 88_00 and the
  // new voucher remains usable.
  const { orderInfo } = await buyer.order({ ...charged, couponsId: buyer.voucher(5) })
  expect([orderInfo.status, orderInfo.totalFee, coupons.usable(buyer.user()).some(({ name }) => name === '代金券')])
    .toEqual([1, 88_00, true])
})

it('an order is refunded only once, and its points are taken back', () => {
  const buyer = createUser()
  let places = 0
  // `grant` and `revoke` count in opposite directions, so 0 at the end shows that the place was
  // returned exactly once.
  sales.open(9, { product: () => ({ goodsName: '环球实训', fee: 500_00 }), grant: () => places++, revoke: () => places-- })
  const order = orders.pay(orders.create(buyer.user(), { orderType: 9, goodsId: 1 }))
  expect([places, points.balance(buyer)]).toEqual([1, 500])
  // Of 500 points, 400 are left. The refund takes those and stops at 0 instead of making the
  // balance negative.
  points.spend(buyer, 100, '兑换')
  orderRefunds.refund(order)
  expect(() => orderRefunds.refund(order)).toThrow('只能退回已付款的订单')
  expect([places, points.balance(buyer)]).toEqual([0, 0])
})

it('a partial refund reduces points and commissions in proportion, and the last one releases the coupon', () => {
  const buyer = createUser()
  const queue = desk.queues.find(({ title }) => title === '退款')!
  const couponsId = coupons.records.update(buyer.voucher(100), { applianceType: 0 }).id
  sales.open(9, { product: () => ({ goodsName: '环球实训', fee: 500_00 }), grant: () => {}, revoke: () => {} })
  const order = orders.pay(orders.create(buyer.user(), { orderType: 9, goodsId: 1, couponsId, outTradeNo: '20261311000' }))
  const friend = users.create({})
  // The order number links the commission to the order, and `earnings.revoke` finds it by that
  // number.
  earnings.add(friend, { serviceType: 3, orderDeserveFee: 40, outTradeNo: order.outTradeNo })
  const state = () => [
    points.balance(buyer),
    earnings.balance(friend),
    orders.records.get(order.id)!.status,
    coupons.usable(buyer.user()).length,
  ]
  // The coupon of ¥100 reduces ¥500 to ¥400, which gives 400 points.
  expect(state()).toEqual([400, 40, 1, 0])
  // The staff can search by the order number of the buyer's device.
  const [{ id }] = queue.waiting({}, undefined, '20261311000')
  const giveBack = (percent: string) => queue.decide(id, '退款', '停了几天', { 退百分之几: percent })
  // A quarter of 400_00 is 100_00. The buyer loses 100 points and the friend a quarter of 40,
  // while the order stays paid and the coupon used.
  giveBack('25%')
  expect(state()).toEqual([300, 30, 1, 0])
  // Percentages refer to the whole payment, not to the rest: 80% is ¥320, but only ¥300 remains.
  expect(() => giveBack('80')).toThrow('只剩¥300可退')
  // Without a percentage the whole rest is refunded, which ends the order and releases the coupon.
  giveBack('')
  expect(state()).toEqual([0, 0, -2, 1])
  // Revoking adds negative entries and leaves the original commission as it was.
  expect(earnings.incomes.find({ userId: friend.id }).map(income => income.orderDeserveFee)).toEqual([40, -10, -30])
})

it('an order that was paid with coins is refunded in coins', () => {
  const buyer = createUser()
  sales.open(9, { product: () => ({ goodsName: '环球实训', fee: 500_00 }), grant: () => {}, revoke: () => {} })
  coins.add(buyer, 600_00, '充值')
  const order = orders.settle(orders.create(buyer.user(), { orderType: 9, goodsId: 1 }), true)
  const giveBack = (percent: string) =>
    desk.queues.find(({ title }) => title === '退款')!.decide(order.id, '退款', '停了几天', { 退百分之几: percent })
  const state = () => [coins.balance(buyer), points.balance(buyer), orders.records.get(order.id)!.status]
  // Paying 500_00 of 600_00 coins leaves 100_00. An order paid with coins gives no points.
  expect(state()).toEqual([100_00, 0, 1])
  giveBack('25')
  expect(state()).toEqual([225_00, 0, 1])
  // After 125_00, the remaining 375_00 is exactly 75% of the payment. `refundPart` then treats
  // this as a complete refund, and the status changes.
  giveBack('75')
  expect(state()).toEqual([600_00, 0, -2])
})

it('a failed payout returns to the balance', async () => {
  const owner = createUser()
  earnings.add(owner, { serviceType: 3, orderDeserveFee: 200, gmtRelease: '' })
  earnings.accounts.insert({ userId: owner.id, accountName: '陈', accountIdCard: '1', accountBank: '1', bankCity: '1', bankCardNumber: '1' })
  await owner.post('app/tutor/tutorwithdrawinfo/save', { withdrawMoney: 150 })
  const queue = desk.queues.find(({ title }) => title === '提现')!
  const [{ id, details }] = queue.waiting()
  // The amount leaves the balance when the withdrawal is requested, not when the staff decide on
  // it.
  expect([earnings.balance(owner), details.includes('陈')]).toEqual([50, true])
  queue.decide(id, '账户信息有误', '卡号少一位')
  expect([earnings.balance(owner), earnings.summary(owner).freezeAllFee, queue.waiting()]).toEqual([200, 0, []])
  expect(messages.records.first({ userId: owner.id }, { latestFirst: true })!.content).toContain('卡号少一位')
  // Then a commission is revoked. After a failed payout there is no minimum, but it applies again to the next
  // withdrawal.
  store.records('kolApply').insert({ userId: owner.id, applyState: 3 } as any)
  earnings.add(owner, { serviceType: 3, orderDeserveFee: -120, gmtRelease: '' })
  for (const withdrawMoney of [50, 30])
    await owner.post('app/tutor/tutorwithdrawinfo/save', { withdrawMoney })
  // The balance was 200 − 120 = 80. The 50 goes through despite the minimum, because a payout had
  // failed before; the 30 is refused and stays.
  expect(earnings.balance(owner)).toBe(30)
})

it('a refund takes back what was bought, and nothing else', () => {
  time = new Date('2026-01-10 10:00:00')
  const buyer = createUser()
  // The buyer already owns memberships, so a refund has to restore the earlier end dates instead
  // of just clearing them.
  memberships.giveResume(buyer, { days: 21 })
  memberships.giveJob(buyer, { months: 1 })
  const test = personalityTests.records.insert({ userId: buyer.id, linkId: 1, status: 1, largeModelId: 1 } as any)
  const owned = () => {
    const { ifMember, gmtEnd, ifLifeMember, gmtEndCourse, personalityNum } = buyer.user()
    const uses = aiTasks.paymentOptions(buyer.user(), 'ghostwriting').userEquityNum
    return {
      ifMember,
      gmtEnd,
      ifLifeMember,
      gmtEndCourse,
      personalityNum,
      uses,
      report: personalityTests.records.get(test.id)!.status,
      balances: [points, aiPoints, coins].map(ledger => ledger.balance(buyer)),
      coupons: names(buyer),
    }
  }
  const before = owned()
  expect(before.gmtEnd).toBe('2026-01-31 23:59:59')
  // Every round starts from the state that the previous refund restored, so a leftover from one
  // product would also show up in the next rounds.
  for (const [orderType, goodsId] of [[0, 1], [0, 4], [1, 1], [1, 4], [2, 3], [3, test.id], [5, 1], [10, 2]]) {
    const order = orders.pay(orders.create(buyer.user(), { orderType, goodsId }))
    earnings.add({ id: 1 }, { serviceType: 2, orderDeserveFee: 10, outTradeNo: order.outTradeNo })
    // Makes sure that the purchase changed something. Otherwise the comparison after the refund
    // would prove nothing.
    expect(owned(), order.goodsName).not.toEqual(before)
    desk.queues.find(({ title }) => title === '退款')!.decide(order.id, '退款', '不合适')
    expect(owned(), order.goodsName).toEqual(before)
  }
  expect(earnings.balance({ id: 1 })).toBe(0)
  expect(messages.records.first({ userId: buyer.id }, { latestFirst: true })!.content).toBe('30职币：¥30已原路退回。不合适')

  const { id } = orders.pay(orders.create(buyer.user(), { orderType: 0, goodsId: 4 }))
  // The buyer had ten AI points before this order, and now spends some of those that came with it.
  aiPoints.spend(buyer, 20, '面试押题')
  points.spend(buyer, 1, '兑换')
  // Coupons that are reserved for an unpaid order don't count as used.
  const forCourse = coupons.usable(buyer).find(({ applianceType }) => applianceType === 3)!
  orders.create(buyer.user(), { orderType: 7, goodsId: 1, couponsId: forCourse.id })
  // The buyer spent 20 AI points, but the ten older ones went first, so only 10 count against this
  // order.
  expect(desk.queues.find(({ title }) => title === '退款')!.waiting({ id })[0].details).toContain('已经用掉：1积分、10点AI点数')

  const { outTradeNo } = orders.pay(orders.create(buyer.user(), { orderType: 10, goodsId: 2 }))
  coins.spend(buyer, 1, '课程')
  // Unlike points, coins must be there in full to be taken back. With one coin spent, the whole
  // refund is refused.
  expect(() => orderRefunds.refund(orders.get(outTradeNo, buyer.user()))).toThrow('职币余额不足')
})

it('only one of two buyers gets the last place, and the other doesn\'t pay', async () => {
  const [one, other] = [createUser(), createUser()]
  let places = 1
  const product = () => {
    if (!places)
      throw new Refusal('人数已达上限')
    return { goodsName: '训练营', fee: 500_00 }
  }
  sales.open(8, { product, grant: () => places--, revoke: () => places++ })
  // Creating an order doesn't take a place, so both succeed while one is left. The place is taken
  // on payment.
  const [first, second] = [one, other].map(buyer => orders.create(buyer.user(), { orderType: 8, goodsId: 1 }))
  const replies = await Promise.all([one.pay(first), other.pay(second)])
  // Sorting hides who won, but the next check still expects the second buyer to have lost.
  expect(replies.map(({ msg }) => msg).sort()).toEqual(['success', '人数已达上限'])
  expect(orders.records.get(second.id)!.status).toBe(0)
  // A payment that has already been made is refunded.
  expect(orders.pay(second)).toMatchObject({ status: -2, refundReason: '人数已达上限' })
  // The refunded order never held a place, so its refund must not free one.
  expect([places, points.balance(other)]).toEqual([0, 0])
})

it('an unanswered question is refunded automatically, and its coupon released', async () => {
  time = new Date('2026-03-01 10:00:00')
  const buyer = createUser()
  const answered: number[] = []
  sales.open(6, {
    applianceType: 1,
    product: () => ({ goodsName: '图文咨询', fee: 100_00, subsidyFee: 10_00 }),
    grant: () => {},
    revoke: () => {},
    // Evaluated again when the deadline passes, so an answer given after the payment still
    // prevents the refund.
    automaticRefund: ({ goodsId, gmtPay }) => answered.includes(goodsId) ? undefined : { at: addDays(new Date(gmtPay), 2), reason: '导师超时未应答' },
  })
  const ask = (goodsId: number) =>
    orders.pay(orders.create(buyer.user(), { orderType: 6, goodsId, couponsId: buyer.voucher(5), shownFee: 85_00 }))
  const [answeredInTime, expired] = [ask(1), ask(2)]
  // This coupon would run out before the refund on March 3, which would make its release
  // worthless.
  coupons.records.update(expired.couponsId, { gmtOverdue: '2026-03-01 23:59:59' })
  expect(expired).toMatchObject({ orderFee: 100_00, subsidyFee: 10_00, reducedFee: 5_00, totalFee: 85_00, status: 1 })
  answered.push(1)
  const usable = async () => (await buyer.post('app/order/couponsinfo/getMyCouponList', { status: 0 })).list.length
  // One minute before two days have passed, nothing is refunded. At exactly two days it is, since
  // `refundIfDue` accepts a due time equal to now.
  time = new Date('2026-03-03 09:59:00')
  expect(await usable()).toBe(0)
  time = new Date('2026-03-03 10:00:00')
  expect(await usable()).toBe(1)
  // The validity is extended by the two days for which the order held the coupon.
  expect(coupons.records.get(expired.couponsId)!.gmtOverdue).toBe('2026-03-03 23:59:59')
  expect([answeredInTime, expired].map(({ id }) => orders.records.get(id)!.status)).toEqual([1, -2])
  // Only the answered order keeps its 85 points.
  expect(points.balance(buyer)).toBe(85)
})

it('an order that the app store has charged can\'t be paid again on another device', async () => {
  const buyer = createUser()
  coins.add(buyer, 500_00, '充值')
  const charged = async (goodsId: number) => {
    const { orderInfo } = await buyer.order({ orderType: 1, goodsId })
    // Records the charge without settling the order, which therefore still looks unpaid.
    store.records('phoneSale').insert({ outTradeNo: orderInfo.outTradeNo, payload: '' })
    return orders.records.get(orderInfo.id)!
  }
  // Although `settle` is told to use coins, the recorded charge pays the order and the coins stay
  // untouched.
  expect([orders.settle(await charged(1), true).status, coins.balance(buyer)]).toEqual([1, 500_00])
  const { id, outTradeNo } = await charged(2)
  await buyer.post('alipay/appPay', { outTradeNo })
  expect(orders.records.get(id)!.status).toBe(1)
})

it('a coupon for one course can\'t be used for others, nor for products without coupons', () => {
  const buyer = createUser()
  const sell = (orderType: 7 | 8, more = {}) =>
    sales.open(orderType, {
      applianceType: 3,
      product: () => ({ goodsName: '课', fee: 90_00, ...more }),
      grant: () => {},
      revoke: () => {},
    })
  const couponsId = buyer.voucher(5)
  coupons.records.update(couponsId, { applianceType: 3, courseId: 5 })
  const buy = (orderType: number, goodsId: number, shownFee = 85_00) =>
    orders.create(buyer.user(), { orderType, goodsId, couponsId, shownFee })
  sell(7)
  sell(8)
  // The id 5 matches the coupon's course, but belongs to another order type.
  expect(() => buy(8, 5)).toThrow('该优惠券已不可用')
  expect(() => buy(7, 6)).toThrow('该优惠券已不可用')
  // The real price is 90_00 − 5_00 = 85_00. The buyer saw less, so the order is refused rather
  // than charged higher.
  expect(() => buy(7, 5, 80_00)).toThrow('价格有变化')
  const order = buy(7, 5)
  // Now the subject matches the coupon, so the refusal comes from `noCoupons` alone.
  sell(7, { subjectId: 5, noCoupons: true })
  expect(() => buy(7, 1)).toThrow('该优惠券已不可用')
  // A changed price also blocks an order that was created earlier, at the time of payment.
  sell(7, { fee: 200_00 })
  expect(() => orders.checkPayable(order)).toThrow('价格有变化，请重新下单')
})

it('the first job-seeking membership includes a resume membership, and a coupon each month', async () => {
  time = new Date('2026-03-10 10:00:00')
  const buyer = createUser()
  const buy = async () => buyer.pay((await buyer.order({ orderType: 1, goodsId: 1 })).orderInfo)
  await buy()
  await buy()
  // Two purchases add two months of the job membership, but the resume membership comes only with
  // the first: 30 days from March 10 is April 9.
  expect(buyer.user()).toMatchObject({ gmtEndCourse: '2026-05-10 23:59:59', gmtEnd: '2026-04-09 23:59:59' })
  const monthly = () => names(buyer.user()).filter(name => name.includes('每月')).length
  // Asked twice, because listing the coupons must not hand out a second one in the same month.
  expect([monthly(), monthly()]).toEqual([1, 1])
  time = new Date('2026-04-01 10:00:00')
  expect(monthly()).toBe(1)
  // Both months' coupons exist, but only that of April is still usable.
  expect(store.records('coupon').count({ userId: buyer.id, name: '求职会员每月10元导师券' })).toBe(2)
})

it('points can\'t be spent twice, and expire after a year', async () => {
  time = new Date('2026-01-01 10:00:00')
  const buyer = createUser()
  const reward = points.add(buyer, 500, '活动奖励')!
  const exchanges = await Promise.all(Array.from({ length: 50 }, () => buyer.post('app/user/interalincomespend/exchangeSave', { mallId: 6, spend: 1 })))
  // Four exchanges use 480 of the 500 points, 120 each, although the client claims to spend 1. The
  // 20 left don't cover a fifth.
  expect(exchanges.filter(({ code }) => code === 0)).toHaveLength(4)
  expect([points.balance(buyer), aiPoints.balance(buyer)]).toEqual([20, 40])
  expect(() => aiPoints.spend(buyer, 41, '模拟面试')).toThrow('AI点数不足')
  const { id } = store.records('giftPack').first({ type: 4 })!
  store.records('giftPack').update(id, { stock: 1, exchangeNum: 1 })
  // An exhausted stock is reported by `flag`, while the code is still 0.
  expect(await buyer.post('app/activity/giftpacks/integralExchange', { id })).toMatchObject({ code: 0, flag: false })

  time = new Date('2026-12-01 10:00:00')
  points.add(buyer, 5, '活动奖励')
  time = new Date('2027-01-02 10:00:00')
  // The 20 points left from January have expired, and the 5 from December remain. The second
  // reading shows that the expiry is deducted only once.
  expect([points.balance(buyer), points.balance(buyer)]).toEqual([5, 5])
  // Once the reward has expired, nothing of it counts as spent, although 480 points were
  // exchanged.
  expect(points.spentOf(buyer, reward.id)).toBe(0)
})
