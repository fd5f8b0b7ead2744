import { createServer } from '@server/app'
import { expect, it } from 'vitest'

let time = new Date('2026-01-31 10:00:00')
const { fetch, services: { aiPoints, coupons, orders, points, sessions, store, users } } = createServer({ now: () => time })

function person() {
  const { id } = users.create({})
  const token = sessions.start({ id })
  const voucher = (value: number) => coupons.records.insert({ userId: id, name: '代金券', couponsType: 2, coupons: value, fullAmount: 0, maxAmount: 0, applianceType: 1, gmtOverdue: '2999-01-01 00:00:00', status: 0 }).id
  const post = async (path: string, body: object) => (await fetch(new Request(`http://localhost/halvorin/${path}`, { method: 'POST', headers: { token }, body: JSON.stringify(body) }))).json()
  return {
    id,
    voucher,
    post,
    order: (body: object) => post('app/member/createMemberOrder', { orderType: 0, ...body }),
    pay: ({ outTradeNo }: { outTradeNo: string }) => post('alipay/appPay', { outTradeNo }),
    user: () => users.get(id)!,
  }
}
const names = (user: { id: number }) => coupons.usable(user).map(({ name }) => name)

it('an order costs what the server says, whatever the device sends', async () => {
  const [buyer, other] = [person(), person()]
  const { orderInfo } = await buyer.order({ goodsId: 4, totalFee: 0, orderFee: 1, reducedFee: 9600, status: 1 })
  expect(orderInfo).toMatchObject({ orderFee: 96_00, reducedFee: 0, totalFee: 96_00, status: 0 })
  expect(buyer.user().ifMember).toBe(0)
  for (const body of [{ goodsId: 4, couponsId: other.voucher(50) }, { goodsId: 5 }, { goodsId: 1, orderType: 'constructor' }])
    expect((await buyer.order(body)).code).toBe(1)
  expect((await other.pay(orderInfo)).code).toBe(404)
  // Nor does saying so make a coupon usable again.
  const couponsId = buyer.voucher(5)
  await buyer.pay((await buyer.order({ goodsId: 1, couponsId })).orderInfo)
  await buyer.post('app/member/updateCoupon', { id: couponsId, status: 0 })
  expect((await buyer.order({ goodsId: 1, couponsId })).msg).toBe('该优惠券已不可用，请重新选择')
})

it('paying twice gives once; buying again lasts longer; a lifetime needs nothing more', async () => {
  const buyer = person()
  const { orderInfo } = await buyer.order({ goodsId: 1 })
  await Promise.all(Array.from({ length: 50 }, () => buyer.pay(orderInfo)))
  expect(buyer.user()).toMatchObject({ ifMember: 1, gmtEnd: '2026-02-28 23:59:59', aiRefuelNum: 10 })
  expect(points.balance(buyer)).toBe(18)
  expect(names(buyer)).toEqual(['5元导师礼券'])

  await buyer.pay((await buyer.order({ goodsId: 2 })).orderInfo)
  expect(buyer.user().gmtEnd).toBe('2026-05-28 23:59:59')
  time = new Date('2026-06-01 10:00:00')
  expect(buyer.user().ifMember).toBe(0)

  const waiting = (await buyer.order({ goodsId: 3 })).orderInfo
  const couponsId = buyer.voucher(100)
  expect((await buyer.order({ goodsId: 4, couponsId })).orderInfo).toMatchObject({ totalFee: 0, status: 1 })
  expect(buyer.user()).toMatchObject({ ifMember: 1, ifLifeMember: 1, personalityNum: 2, aiRefuelNum: 340 })
  expect((await buyer.pay(waiting)).msg).toBe('您已是终身会员，无需再次购买')
  expect(names(buyer)).toEqual(['20元导师礼券'])
})

it('a coupon goes with one order, and comes back from a cancelled one', async () => {
  const buyer = person()
  const wish = { goodsId: 3, couponsId: buyer.voucher(5) }
  const first = (await buyer.order(wish)).orderInfo
  expect((await buyer.order(wish)).orderInfo.outTradeNo).toBe(first.outTradeNo)
  expect(coupons.usable(buyer.user())).toEqual([])
  const cancelled = await Promise.all(Array.from({ length: 50 }, () => buyer.post('app/member/cancleMyMemberOrder', { id: first.id })))
  expect(cancelled.filter(({ code }) => code === 0)).toHaveLength(1)
  expect(coupons.usable(buyer.user())).toHaveLength(1)
  expect((await buyer.pay(first)).msg).toBe('订单已取消，请重新下单')

  await buyer.pay((await buyer.order(wish)).orderInfo)
  expect((await buyer.order(wish)).msg).toBe('该优惠券已不可用，请重新选择')
})

it('money goes back once, and with it whatever it had brought', () => {
  const buyer = person()
  let places = 0
  orders.sells(9, { ware: () => ({ goodsName: '环球实训', fee: 500_00 }), grant: () => places++, revoke: () => places-- })
  const order = orders.pay(orders.create(buyer.user(), { orderType: 9, goodsId: 1 }))
  expect([places, points.balance(buyer)]).toEqual([1, 500])
  points.spend(buyer, 100, '兑换')
  orders.refund(order)
  expect(() => orders.refund(order)).toThrow('只能退回已付款的订单')
  expect([places, points.balance(buyer)]).toEqual([0, 0])
})

it('the first job-seeking membership brings another one, and a voucher each month', async () => {
  time = new Date('2026-03-10 10:00:00')
  const buyer = person()
  const buy = async () => buyer.pay((await buyer.order({ orderType: 1, goodsId: 1 })).orderInfo)
  await buy()
  await buy()
  expect(buyer.user()).toMatchObject({ gmtEndCourse: '2026-05-10 23:59:59', gmtEnd: '2026-04-09 23:59:59' })
  const monthly = () => names(buyer.user()).filter(name => name.includes('每月')).length
  expect([monthly(), monthly()]).toEqual([1, 1])
  time = new Date('2026-04-01 10:00:00')
  expect(monthly()).toBe(1)
  expect(store.records('coupon').count({ userId: buyer.id, name: '求职会员每月10元导师券' })).toBe(2)
})

it('each point is accounted for; too few buy nothing, and what is a year old goes', async () => {
  time = new Date('2026-01-01 10:00:00')
  const buyer = person()
  points.add(buyer, 500, '活动奖励')
  const exchanges = await Promise.all(Array.from({ length: 50 }, () => buyer.post('app/user/interalincomespend/exchangeSave', { mallId: 6, spend: 1 })))
  expect(exchanges.filter(({ code }) => code === 0)).toHaveLength(4)
  expect([points.balance(buyer), aiPoints.balance(buyer)]).toEqual([20, 40])
  expect(() => aiPoints.spend(buyer, 41, '模拟面试')).toThrow('AI点数不足')

  time = new Date('2026-12-01 10:00:00')
  points.add(buyer, 5, '活动奖励')
  time = new Date('2027-01-02 10:00:00')
  expect([points.balance(buyer), points.balance(buyer)]).toEqual([5, 5])
})
