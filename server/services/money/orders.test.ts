import { createServer } from '@server/app'
import { expect, it } from 'vitest'

let time = new Date('2026-01-31 10:00:00')
const { fetch, services: { coupons, orders, points, sessions, users } } = createServer({ now: () => time })

function person() {
  const { id } = users.create({})
  const token = sessions.start({ id })
  const voucher = (value: number) => coupons.records.insert({ userId: id, name: '代金券', couponsType: 2, coupons: value, fullAmount: 0, maxAmount: 0, applianceType: 1, gmtOverdue: '2999-01-01 00:00:00', status: 0 }).id
  const post = async (path: string, body: object) => (await fetch(new Request(`http://localhost/halvorin/${path}`, { method: 'POST', headers: { token }, body: JSON.stringify(body) }))).json()
  return {
    voucher,
    order: (body: object) => post('app/member/createMemberOrder', { orderType: 0, ...body }),
    pay: ({ outTradeNo }: { outTradeNo: string }) => post('alipay/appPay', { outTradeNo }),
    user: () => users.get(id)!,
  }
}

it('an order costs what the server says, whatever the device sends', async () => {
  const [buyer, other] = [person(), person()]
  const { orderInfo } = await buyer.order({ goodsId: 4, totalFee: 0, orderFee: 1, reducedFee: 9600, status: 1 })
  expect(orderInfo).toMatchObject({ orderFee: 96_00, reducedFee: 0, totalFee: 96_00, status: 0 })
  expect(buyer.user().ifMember).toBe(0)
  for (const body of [{ goodsId: 4, couponsId: other.voucher(50) }, { goodsId: 5 }, { goodsId: 1, orderType: 'constructor' }])
    expect((await buyer.order(body)).code).toBe(1)
  expect((await other.pay(orderInfo)).code).toBe(404)
})

it('paying twice gives once; buying again lasts longer; a lifetime needs nothing more', async () => {
  const buyer = person()
  const { orderInfo } = await buyer.order({ goodsId: 1 })
  await buyer.pay(orderInfo)
  expect((await buyer.pay(orderInfo)).code).toBe(0)
  expect(buyer.user()).toMatchObject({ ifMember: 1, gmtEnd: '2026-02-28 23:59:59' })
  expect(points.balance(buyer.user())).toBe(18)

  await buyer.pay((await buyer.order({ goodsId: 2 })).orderInfo)
  expect(buyer.user().gmtEnd).toBe('2026-05-28 23:59:59')
  time = new Date('2026-06-01 10:00:00')
  expect(buyer.user().ifMember).toBe(0)

  const waiting = (await buyer.order({ goodsId: 3 })).orderInfo
  const couponsId = buyer.voucher(100)
  expect((await buyer.order({ goodsId: 4, couponsId })).orderInfo).toMatchObject({ totalFee: 0, status: 1 })
  expect(buyer.user()).toMatchObject({ ifMember: 1, ifLifeMember: 1 })
  expect((await buyer.pay(waiting)).msg).toBe('您已是终身会员，无需再次购买')
  expect(coupons.usable(buyer.user()).map(({ name }) => name)).not.toContain('代金券')
})

it('a coupon goes with one order, and comes back from a cancelled one', async () => {
  const buyer = person()
  const wish = { goodsId: 3, couponsId: buyer.voucher(5) }
  const first = (await buyer.order(wish)).orderInfo
  expect((await buyer.order(wish)).orderInfo.outTradeNo).toBe(first.outTradeNo)
  expect(coupons.usable(buyer.user())).toEqual([])
  orders.cancel(first)
  expect(coupons.usable(buyer.user())).toHaveLength(1)
  expect((await buyer.pay(first)).msg).toBe('订单已取消，请重新下单')

  await buyer.pay((await buyer.order(wish)).orderInfo)
  expect((await buyer.order(wish)).msg).toBe('该优惠券已不可用，请重新选择')
})
