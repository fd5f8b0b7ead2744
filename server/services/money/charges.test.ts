import type { AddressInfo } from 'node:net'
import { mkdtempSync } from 'node:fs'
import { createServer as createHttpServer } from 'node:http'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { getRequestListener } from '@hono/node-server'
import { createServer } from '@server/app'
import { afterAll, afterEach, beforeAll, expect, it, vi } from 'vitest'
import { startGateways } from '../../../scripts/gateways'
import { callsFrom } from '../../../tests/calls'
import { channelsOf } from './channels/settings'

// Notifications come by a port, whose number must be known before the server begins.
const door = createHttpServer()
await new Promise<void>(ready => door.listen(0, 'localhost', ready))
const site = `http://localhost:${(door.address() as AddressInfo).port}`
const gateways = await startGateways()
let lead = 0
const server = createServer({
  address: site,
  channels: channelsOf({ ...gateways.settings, SITE: site }),
  now: () => new Date(Date.now() + lead),
})
const { accounts, charges, coupons, desk, messages, orders } = server.services
const { refunds, returns, sessions, shownOrders, users } = server.services
const heard: { path: string, body: string, headers: Headers }[] = []
door.on('request', getRequestListener(async (request) => {
  heard.push({ path: new URL(request.url).pathname, body: await request.clone().text(), headers: request.headers })
  return server.fetch(request)
}))

beforeAll(() => {
  for (const level of ['warn', 'error'] as const)
    vi.spyOn(console, level).mockImplementation(() => {})
})
afterEach(() => gateways.clear())
afterAll(() => {
  vi.restoreAllMocks()
  door.close()
  gateways.close()
})

const browsers = {
  phone: 'Mozilla/5.0 (Linux; Android 14; Pixel 8) AppleWebKit/537.36 Chrome/131 Mobile Safari/537.36',
  computer: 'Mozilla/5.0 (X11; Linux x86_64) AppleWebKit/537.36 Chrome/131 Safari/537.36',
  wechat: 'Mozilla/5.0 (iPhone; CPU iPhone OS 18_0 like Mac OS X) Mobile/15E148 MicroMessenger/8.0.53',
}
const pack = { orderType: 2, goodsId: 2, orderFee: 30_00, totalFee: 30_00 }

/** Somebody with an order that waits to be paid. */
async function buyer() {
  const { id } = users.create({ tel: `139${String(users.records.count()).padStart(8, '0')}` })
  const token = sessions.start({ id })
  async function call(path: string, body?: object, headers = {}): Promise<any> {
    const request = { method: body ? 'POST' : 'GET', headers: { token, 'user-agent': browsers.phone, ...headers }, body: body && JSON.stringify(body) }
    return (await server.fetch(new Request(`${site}/halvorin/${path}`, request))).json()
  }
  const place = async (wish: object) => (await call('app/member/createMemberOrder', wish)).orderInfo
  const outTradeNo = String(20260101000 + id)
  const order = await place({ outTradeNo, ...pack })
  return {
    id,
    call,
    order: () => orders.records.get(order.id)!,
    alipay: async () => (await call('alipay/appPay', { outTradeNo })).orderString as string,
    wxpay: async () => (await call('weixinMobile/v2/apppay', { outTradeNo }, { 'user-agent': browsers.computer })).parameterMap.qr as string,
    isPaid: async () => (await call(`app/member/checkOrderIfPayByOutTradeNo?outTradeNo=${outTradeNo}`)).ifPay,
    cancel: () => call('app/member/cancleMyMemberOrder', { id: order.id }),
    change: (couponsId: number) => place({ ...pack, outTradeNo, totalFee: undefined, couponsId }),
    voucher: (value: number) => coupons.give({ id }, { name: '券', couponsType: 2, coupons: value, fullAmount: 0, maxAmount: 0, applianceType: 0 }).id,
    told: () => messages.records.find({ userId: id }).map(({ content }) => content),
    /** What the channels have kept of the order's money. */
    kept: () => gateways.ledger()
      .filter(({ number, state }) => state === 'paid' && number.startsWith(orders.records.get(order.id)?.outTradeNo ?? number))
      .reduce((sum, { amount, refunds }) => refunds.reduce((left, refund) => left - refund.amount, sum + amount), 0),
  }
}
type Buyer = Awaited<ReturnType<typeof buyer>>

/** Looks until the server has nothing more to ask, however long its pauses. */
const settled = (look: () => unknown) => expect.poll(async () => {
  lead += 60_000
  await refunds.errands!.round()
  return look()
})

it.each<[string, status: number, kept: number, (buyer: Buyer) => unknown]>([
  ['is noted when its channel tells', 1, 30_00, async ({ wxpay }) => gateways.pay(await wxpay())],
  ['is found by whoever comes back', 1, 30_00, async ({ alipay, isPaid }) => {
    gateways.fail({ notification: 'lost' })
    gateways.pay(await alipay())
    expect(await isPaid()).toBe(true)
  }],
  ['is found by the server where nobody comes back', 1, 30_00, async ({ wxpay }) => {
    gateways.fail({ notification: 'lost' })
    gateways.pay(await wxpay())
    lead += 60_000
    await charges.errands!.round()
  }],
  ['goes back where the order was paid already', 1, 30_00, async ({ alipay, wxpay }) => {
    const [page, qr] = [await alipay(), await wxpay()]
    gateways.pay(page)
    gateways.pay(qr)
  }],
  ['goes back where the order was cancelled meanwhile', -2, 0, async ({ alipay, cancel }) => {
    const page = await alipay()
    await cancel()
    gateways.pay(page)
  }],
  ['goes back where the order costs less by now', 0, 0, async ({ alipay, change, voucher }) => {
    const page = await alipay()
    await change(voucher(5))
    gateways.pay(page)
  }],
  ['pays where another coupon saves as much', 1, 25_00, async ({ alipay, change, voucher }) => {
    await change(voucher(5))
    const page = await alipay()
    await change(voucher(5))
    gateways.pay(page)
  }],
  ['goes back where its order was paid in another way', 1, 0, async ({ alipay, order }) => {
    const page = await alipay()
    orders.pay(order())
    gateways.pay(page)
  }],
  ['goes back where its buyer has left', -2, 0, async ({ alipay, id }) => {
    const page = await alipay()
    accounts.close({ id })
    gateways.pay(page)
  }],
  ['goes back where a database that was set back has another price under its number', 0, 0, async ({ wxpay, order, change, voucher }) => {
    gateways.fail({ notification: 'lost' })
    gateways.pay(await wxpay())
    charges.records.update(charges.records.first({ orderId: order().id })!.id, { amount: 25_00 })
    await change(voucher(5))
    lead += 60_000
    await charges.errands!.round()
  }],
  ['goes back where its order can\'t be delivered by a fault of ours', 0, 0, async ({ wxpay }) => {
    vi.spyOn(orders, 'pay').mockImplementationOnce(() => {
      throw new TypeError('x is undefined')
    })
    gateways.pay(await wxpay())
  }],
])('money %s', async (_, status, kept, act) => {
  const one = await buyer()
  await act(one)
  await settled(() => [one.order().status, one.kept()]).toEqual([status, kept])
})

it.each(['alipay', 'wxpay'] as const)('%s gives back each part once, and what it refuses waits for the staff', async (channel) => {
  const { id, kept, order, told, ...one } = await buyer()
  const decide = (title: string, choice: string, id: number, answers = {}) =>
    desk.queues.find(queue => queue.title === title)!.decide(id, choice, '', answers)
  gateways.pay(await one[channel]())
  await settled(() => order().status).toBe(1)

  gateways.fail({ answer: 'lost', of: 'refund' })
  decide('退款', '退款', order().id, { 退百分之几: '25' })
  expect([told().at(-1), shownOrders.show(order()).refundState]).toEqual(['150点AI点数：¥7.5正在原路退回。', '正在原路退回'])
  await settled(() => [kept(), told().at(-1)]).toEqual([22_50, '150点AI点数：¥7.5已原路退回。'])

  const stuck = () => desk.queues.find(({ title }) => title === '没退成的款')!.waiting()
  for (const [choice, left, last] of [['再退一次', 15_00, '已原路退回'], ['已用别的方式退给买家', 15_00, '已退给您']] as const) {
    gateways.fail({ refund: 'refused' })
    decide('退款', '退款', order().id, { 退百分之几: '25' })
    await settled(() => stuck().length).toBe(1)
    expect(stuck()[0].details).toContain('余额不足')
    decide('没退成的款', choice, stuck()[0].id)
    await settled(() => [kept(), stuck().length, told().at(-1)]).toEqual([left, 0, expect.stringContaining(last)])
  }
  // What comes too soon is only asked again.
  gateways.fail({ refund: 'later' })
  decide('退款', '退款', order().id)
  await settled(() => [kept(), stuck().length]).toEqual([7_50, 0])

  // Whoever calls about it afterwards is told where it is, by the number that the channel knows.
  const { outTradeNo } = order()
  await settled(() => desk.queues.find(({ title }) => title === '退款')!.waiting({}, undefined, outTradeNo))
    .toMatchObject([{ isOver: true, beside: expect.stringContaining(`¥7.5已原路退回，退款单号${outTradeNo}_1r4`) }])
})

it('money that comes for an order after its buyer has deleted it goes back', async () => {
  const { alipay, call, cancel, order, told } = await buyer()
  const [page, { id }] = [await alipay(), order()]
  await cancel()
  await call(`app/course/onlinecourseorder/delete/${id}`, {})
  gateways.pay(page)
  await settled(() => told().at(-1)).toContain('¥30已原路退回')
})

it('a refund that takes days stays on its way, though its channel doesn\'t answer for a moment', async () => {
  const { kept, order, told, wxpay } = await buyer()
  gateways.pay(await wxpay())
  await settled(() => order().status).toBe(1)
  gateways.fail({ refund: 1e8 })
  returns.refund(order())
  const afterHours = async (hours: number) => {
    lead += hours * 3_600_000
    await refunds.errands!.round()
  }
  await afterHours(0)
  await afterHours(30)
  gateways.fail({ answer: 'lost' })
  await afterHours(2)
  gateways.clear()
  await settled(() => [kept(), told().at(-1)]).toEqual([0, expect.stringContaining('已原路退回')])
})

it('only what a channel has signed itself is believed', async () => {
  for (const [channel, changes] of Object.entries({
    alipay: [['total_amount=30.00', 'total_amount=0.01'], ['app_id=', 'app_id=1'], ['sign=', 'nosign=']],
    wxpay: [['TRANSACTION', 'transaction'], ['"nonce":"', '"nonce":"0']],
  } as const)) {
    const one = await buyer()
    gateways.pay(await one[channel as 'alipay']())
    await settled(() => one.order().status).toBe(1)
    const { body, headers } = heard.findLast(({ path }) => path.endsWith(channel))!
    const hear = (text = body, changed: Record<string, string> = {}) =>
      charges.channels[channel as 'alipay']!.hear(text, name => changed[name] ?? headers.get(name) ?? undefined)
    expect(await hear()).toEqual({ number: `${one.order().outTradeNo}_1`, amount: 30_00 })
    for (const [from, to] of changes)
      await expect(hear(body.replace(from, to)), to).rejects.toThrow('signed')
    if (channel === 'wxpay') {
      for (const name of ['timestamp', 'serial', 'signature'])
        await expect(hear(body, { [`wechatpay-${name}`]: '1' }), name).rejects.toThrow('signed')
    }
  }
})

it('keys that don\'t fit are named, where only their channel can tell', async () => {
  const one = await buyer()
  gateways.pay(await one.wxpay())
  await settled(() => one.order().status).toBe(1)
  const { ALIPAY, WECHAT_PAY } = gateways.settings
  const { alipay, wxpay } = channelsOf({
    ...gateways.settings,
    SITE: site,
    ALIPAY: ALIPAY.replace('@', '0@'),
    WECHAT_PAY: WECHAT_PAY.replace(/:\w{32}@/, `:${'a'.repeat(32)}@`),
  })
  await expect(alipay!.look(charges.records.first()!)).rejects.toThrow('See whether ALIPAY names the right app')
  const { body, headers } = heard.findLast(({ path }) => path.endsWith('wxpay'))!
  await expect(wxpay!.hear(body, name => headers.get(name) ?? undefined)).rejects.toThrow('The APIv3 key')
})

it('each browser gets what it can open, the same again as long as that holds', async () => {
  const { call, order } = await buyer()
  const { outTradeNo } = orders.records.update(order().id, { goodsName: '🌸Lily · 面试辅导' })
  const ask = async (browser: keyof typeof browsers, headers = {}) => {
    const { code, parameterMap } = await call('weixinMobile/v2/apppay', { outTradeNo }, { 'user-agent': browsers[browser], ...headers })
    return code || parameterMap
  }
  const known = { cookie: 'openid=oVt3U6f1mXnQb8RkLw2ZcYpHsD01' }
  const back = encodeURIComponent(`${site}/pages/user/member/payMember?outTradeNo=${outTradeNo}&from=member&paid=wxpay`)
  expect(await ask('phone')).toEqual({ url: expect.stringMatching(new RegExp(`^${gateways.url}.*&redirect_url=${back}$`)) })
  expect(await ask('computer')).toEqual({ qr: expect.stringMatching(/^weixin:/) })
  expect(await ask('wechat')).toBe(2)
  const inside = await ask('wechat', known)
  expect(inside).toMatchObject({ signType: 'RSA', package: expect.stringMatching(/^prepay_id=/) })
  expect(await ask('wechat', known)).toEqual(inside)
  const unheard = () => ask('wechat', { ...known, 'idempotency-key': 'unheard' })
  expect(await unheard()).toEqual(inside)
  lead += 1_800_000
  expect(await unheard()).not.toEqual(inside)
  const offered = async (browser: keyof typeof browsers) => call('payment/channels', undefined, { 'user-agent': browsers[browser] })
  expect([await offered('phone'), await offered('wechat')]).toMatchObject([
    { alipay: true, wxpay: true, isSimulated: false },
    { alipay: false, wxpay: true },
  ])
  expect(gateways.ledger().filter(({ number, state }) => number.startsWith(outTradeNo) && state === 'open')).toHaveLength(1)
})

it('a stranger who has guessed the number of an order ends no payment', async () => {
  const { order, wxpay } = await buyer()
  const code = await wxpay()
  expect(await callsFrom('', server.fetch)('alipay/appPay', { outTradeNo: order().outTradeNo })).toMatchObject({ code: 0 })
  gateways.pay(code)
  await settled(() => order().status).toBe(1)
})

it('whoever starts anew with a mended key needs no new order to try it', async () => {
  const data = mkdtempSync(join(tmpdir(), 'velto-money-'))
  let [token, outTradeNo] = ['', '']
  for (const times of [1, 2]) {
    const { fetch, services } = createServer({ data, address: site, channels: charges.channels })
    token ||= services.sessions.start(services.users.create({}))
    const post = callsFrom(token, fetch)
    outTradeNo ||= (await post('app/member/createMemberOrder', pack)).orderInfo.outTradeNo
    expect((await post('alipay/appPay', { outTradeNo })).orderString).toContain(`${outTradeNo}_${times}`)
    services.store.close()
  }
})

it('what was paid at the simulated cashier never becomes real money', async () => {
  const data = mkdtempSync(join(tmpdir(), 'velto-money-'))
  const before = createServer({ data })
  const [seller, { id }] = [before.services.users.create({}), before.services.users.create({})]
  const order = before.services.orders.pay(before.services.orders.create(before.services.users.get(id)!, pack))
  before.services.earnings.add(seller, { serviceType: 3, orderDeserveFee: 12, outTradeNo: order.outTradeNo })
  before.services.store.close()

  const { fetch, services } = createServer({ data, address: site, channels: charges.channels })
  const post = callsFrom(services.sessions.start({ id }), fetch)
  // What the same buyer has got otherwise is paid out.
  const gift = services.orders.include({ id }, { ...pack, goodsName: '简历修改' })
  services.earnings.add(seller, { serviceType: 1, orderDeserveFee: 65, outTradeNo: gift.outTradeNo })
  expect(services.earnings.caution(seller)).toContain('¥12')
  services.earnings.withdrawals.insert({ userId: seller.id, withdrawNum: '', withdrawMoney: 5, status: 1 })
  expect(services.earnings.caution(seller)).toContain('¥7')
  const { orderInfo } = await post('app/member/createMemberOrder', pack)
  for (const [path, body] of Object.entries({ 'payment/confirm': { orderInfo: 'x' }, 'app/applepay/localPurchase': orderInfo }))
    expect((await post(path, body)).msg, path).toBe('请用支付宝或微信支付付款')
  services.returns.refund(order, '不合适')
  expect([services.refunds.records.count(), services.earnings.caution(seller)]).toEqual([0, ''])
  expect(services.messages.records.first({ userId: id }, { latestFirst: true })!.content).toBe('150点AI点数：不合适')
})

it.each([
  ['isn\'t set any more', undefined],
  ['belongs to another merchant by now', charges.channels],
])('what goes back by a channel that %s waits for the staff, who look first whether it has', async (_, channels) => {
  const data = mkdtempSync(join(tmpdir(), 'velto-money-'))
  const before = createServer({ data }).services
  const { id: _id, ...paid } = charges.records.first({ state: 'paid', channel: 'alipay' })!
  const { id } = before.charges.records.insert({ ...paid, number: '1_1' })
  before.store.close()

  const { desk, earnings, refunds } = createServer({ data, channels }).services
  expect(earnings.caution({ id: paid.userId })).toBe('')
  refunds.give(id, paid.amount)
  const stuck = () => desk.queues.find(({ title }) => title === '没退成的款')!.waiting().map(({ details }) => details)
  await expect.poll(stuck).toEqual([expect.stringContaining('可能已经退了')])
})
