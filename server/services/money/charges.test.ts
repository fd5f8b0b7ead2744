/*
 * Tests payments and refunds from end to end: a real server talks to simulated payment gateways,
 * which send their notifications back over a local port. Most tests create a user with `buyer`,
 * act as the user or the channel, and then let `settled` run the refund queue until order, money
 * and messages are as expected. The server, its database, the gateways and the clock offset are
 * shared, and the clock only moves forward, so tests look at their own buyer's records. The last
 * tests start servers of their own on a temporary directory, to restart them with other settings.
 */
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

// Notifications are sent to a port whose number must be known before the server is created.
const listener = createHttpServer()
// Port 0 lets the system choose a free port, which `address()` can only tell once the server is
// listening.
await new Promise<void>(ready => listener.listen(0, 'localhost', ready))
const site = `http://localhost:${(listener.address() as AddressInfo).port}`
const gateways = await startGateways()
/** How far the server's clock is ahead, in milliseconds. */
let clockOffset = 0
const server = createServer({
  address: site,
  channels: channelsOf({ ...gateways.settings, SITE: site }),
  // Only the server's own clock is shifted. `WechatPay` signs and checks with `Date.now()`, so
  // moving ahead by hours doesn't make its signatures look too old.
  now: () => new Date(Date.now() + clockOffset),
})
const { accounts, charges, coupons, desk, messages, orders } = server.services
const { chargeRefunds, orderRefunds, sessions, shownOrders, users } = server.services
const notifications: { path: string, body: string, headers: Headers }[] = []
// Keeps a copy of each request, so that later tests can replay a genuine notification with
// changes. The body is read from a clone, because it can be read only once and the server still
// needs it.
listener.on('request', getRequestListener(async (request) => {
  const { pathname: path } = new URL(request.url)
  notifications.push({ path, body: await request.clone().text(), headers: request.headers })
  return server.fetch(request)
}))

beforeAll(() => {
  for (const level of ['warn', 'error'] as const)
    vi.spyOn(console, level).mockImplementation(() => {})
})
afterEach(() => gateways.clear())
afterAll(() => {
  vi.restoreAllMocks()
  listener.close()
  gateways.close()
})

/**
 * The server chooses the way to pay by user agent: a link on a phone, a QR code on a computer, and
 * signed parameters inside WeChat.
 */
const browsers = {
  phone: 'Mozilla/5.0 (Linux; Android 14; Pixel 8) AppleWebKit/537.36 Chrome/131 Mobile Safari/537.36',
  computer: 'Mozilla/5.0 (X11; Linux x86_64) AppleWebKit/537.36 Chrome/131 Safari/537.36',
  wechat: 'Mozilla/5.0 (iPhone; CPU iPhone OS 18_0 like Mac OS X) Mobile/15E148 MicroMessenger/8.0.53',
}
/**
 * Fees are in fen: 30_00 is ¥30.
 */
const pack = { orderType: 2, goodsId: 2, orderFee: 30_00, totalFee: 30_00 }

/** Creates a user with an unpaid order. */
async function buyer() {
  // The number of users makes each phone number unique: with 3 users, the next one gets
  // 13900000003.
  const { id } = users.create({ tel: `139${String(users.records.count()).padStart(8, '0')}` })
  const token = sessions.start({ id })
  async function call(path: string, body?: object, headers = {}): Promise<any> {
    const request = { method: body ? 'POST' : 'GET', headers: { token, 'user-agent': browsers.phone, ...headers }, body: body && JSON.stringify(body) }
    return (await server.fetch(new Request(`${site}/halvorin/${path}`, request))).json()
  }
  const place = async (fields: object) => (await call('app/member/createMemberOrder', fields)).orderInfo
  const outTradeNo = String(20260101000 + id)
  const order = await place({ outTradeNo, ...pack })
  return {
    id,
    call,
    // Reads the record anew at each call, as its status and price change during a test.
    order: () => orders.records.get(order.id)!,
    alipay: async () => (await call('alipay/appPay', { outTradeNo })).orderString as string,
    wxpay: async () => (await call('weixinMobile/v2/apppay', { outTradeNo }, { 'user-agent': browsers.computer })).parameterMap.qr as string,
    isPaid: async () => (await call(`app/member/checkOrderIfPayByOutTradeNo?outTradeNo=${outTradeNo}`)).ifPay,
    cancel: () => call('app/member/cancleMyMemberOrder', { id: order.id }),
    // Places the same order again with a coupon. `totalFee: undefined` overrides the fee from
    // `pack` and is dropped by `JSON.stringify`, so the request names no price.
    change: (couponsId: number) => place({ ...pack, outTradeNo, totalFee: undefined, couponsId }),
    // `value` is in yuan, unlike the fees: a voucher of 5 lowers 30_00 to 25_00.
    voucher: (value: number) => coupons.give({ id }, { name: '券', couponsType: 2, coupons: value, fullAmount: 0, maxAmount: 0, applianceType: 0 }).id,
    notices: () => messages.records.find({ userId: id }).map(({ content }) => content),
    /** How much of the order's money the channels still have. */
    kept: () => gateways.ledger()
      .filter(({ number, state }) => state === 'paid' && number.startsWith(orders.records.get(order.id)?.outTradeNo ?? number))
      .reduce((sum, { amount, refunds }) => refunds.reduce((left, refund) => left - refund.amount, sum + amount), 0),
  }
}
type Buyer = Awaited<ReturnType<typeof buyer>>

/**
 * Runs the queues until the expected result is there. The clock is moved ahead, so that no retry has to be waited for.
 */
const settled = (look: () => unknown) => expect.poll(async () => {
  // Each poll adds a minute and runs the refund queue only. Tests that depend on the queue of
  // `charges` have to run that one themselves.
  clockOffset += 60_000
  await chargeRefunds.queue!.runDueJobs()
  return look()
})

// Each row has the rest of the title, the expected status of the order (1 paid, 0 unpaid, -2
// cancelled), the fen that the channels keep, and the steps that lead there.
it.each<[string, status: number, kept: number, (buyer: Buyer) => unknown]>([
  ['is recorded when the channel sends a notification', 1, 30_00, async ({ wxpay }) => gateways.pay(await wxpay())],
  ['is found when the buyer returns', 1, 30_00, async ({ alipay, isPaid }) => {
    gateways.fail({ notification: 'lost' })
    gateways.pay(await alipay())
    expect(await isPaid()).toBe(true)
  }],
  ['is found by the server if the buyer doesn\'t return', 1, 30_00, async ({ wxpay }) => {
    gateways.fail({ notification: 'lost' })
    gateways.pay(await wxpay())
    // A new charge is first queried after a pause, so without this jump its job wouldn't be due
    // yet.
    clockOffset += 60_000
    await charges.queue!.runDueJobs()
  }],
  ['is refunded if the order was paid already', 1, 30_00, async ({ alipay, wxpay }) => {
    const [page, qr] = [await alipay(), await wxpay()]
    gateways.pay(page)
    gateways.pay(qr)
  }],
  ['is refunded if the order was cancelled meanwhile', -2, 0, async ({ alipay, cancel }) => {
    const page = await alipay()
    await cancel()
    gateways.pay(page)
  }],
  ['is refunded if the order has become cheaper', 0, 0, async ({ alipay, change, voucher }) => {
    // The page still asks for 30_00 when the order drops to 25_00. The payment matches its charge
    // but not the order, so it goes back and the order stays unpaid.
    const page = await alipay()
    await change(voucher(5))
    gateways.pay(page)
  }],
  ['is accepted if another coupon saves the same amount', 1, 25_00, async ({ alipay, change, voucher }) => {
    // Two different vouchers lead to the same 25_00. Delivery compares only the amounts, so the
    // page from before the second change still pays for the order.
    await change(voucher(5))
    const page = await alipay()
    await change(voucher(5))
    gateways.pay(page)
  }],
  ['is refunded if the order was paid in another way', 1, 0, async ({ alipay, order }) => {
    const page = await alipay()
    // Without a charge id, this marks the order as paid with no channel involved. The later 30_00
    // is therefore refunded completely, and nothing is kept.
    orders.pay(order())
    gateways.pay(page)
  }],
  ['is refunded if the buyer has closed the account', -2, 0, async ({ alipay, id }) => {
    const page = await alipay()
    accounts.close({ id })
    gateways.pay(page)
  }],
  ['is refunded if a restored database has another price under the same number', 0, 0, async ({ wxpay, order, change, voucher }) => {
    gateways.fail({ notification: 'lost' })
    gateways.pay(await wxpay())
    // Imitates the restored database: the stored charge says 25_00, although the channel received
    // 30_00 under its number. The voucher then lowers the order to 25_00 as well, so the charge
    // seems to fit and is queried instead of closed. `refresh` takes over the 30_00, which no
    // longer equals the order's price, and all of it is refunded.
    charges.records.update(charges.records.first({ orderId: order().id })!.id, { amount: 25_00 })
    await change(voucher(5))
    clockOffset += 60_000
    await charges.queue!.runDueJobs()
  }],
  ['is refunded if an error prevents the delivery', 0, 0, async ({ wxpay }) => {
    // Fails only once, in the first attempt at delivery. `recordPayment` then starts a refund
    // without calling `orders.pay` again.
    vi.spyOn(orders, 'pay').mockImplementationOnce(() => {
      throw new TypeError('x is undefined')
    })
    gateways.pay(await wxpay())
  }],
])('a payment %s', async (_, status, kept, act) => {
  const one = await buyer()
  await act(one)
  await settled(() => [one.order().status, one.kept()]).toEqual([status, kept])
})

it.each(['alipay', 'wxpay'] as const)('%s makes each partial refund once, and the staff handle refused ones', async (channel) => {
  const { id, kept, order, notices, ...one } = await buyer()
  // The third parameter is the id of the entry in the staff's queue, and hides the buyer's `id`
  // within this function.
  const decide = (title: string, choice: string, id: number, answers = {}) =>
    desk.queues.find(queue => queue.title === title)!.decide(id, choice, '', answers)
  gateways.pay(await one[channel]())
  await settled(() => order().status).toBe(1)

  // The gateway makes the refund, but its answer gets lost. The retry must find the refund that
  // was made: a second one would leave 15_00 instead of 22_50.
  gateways.fail({ answer: 'lost', of: 'refund' })
  decide('退款', '退款', order().id, { 退百分之几: '25' })
  // Checked before the queue has finished, so the buyer must already be told that the refund is in
  // progress. A quarter of ¥30 is ¥7.5.
  expect([notices().at(-1), shownOrders.show(order()).refundState]).toEqual(['150点AI点数：¥7.5正在原路退回。', '正在原路退回'])
  await settled(() => [kept(), notices().at(-1)]).toEqual([22_50, '150点AI点数：¥7.5已原路退回。'])

  const stuck = () => desk.queues.find(({ title }) => title === '没退成的款')!.waiting()
  // Both rounds end with 15_00 at the channel. The first retry sends back 7_50 of the 22_50, while
  // in the second round the staff return the money in another way, which the channel doesn't
  // notice.
  for (const [choice, left, last] of [['再退一次', 15_00, '已原路退回'], ['已用别的方式退给买家', 15_00, '已退给您']] as const) {
    gateways.fail({ refund: 'refused' })
    decide('退款', '退款', order().id, { 退百分之几: '25' })
    await settled(() => stuck().length).toBe(1)
    expect(stuck()[0].details).toContain('余额不足')
    decide('没退成的款', choice, stuck()[0].id)
    await settled(() => [kept(), stuck().length, notices().at(-1)]).toEqual([left, 0, expect.stringContaining(last)])
  }
  // A refund that was requested too early is repeated.
  gateways.fail({ refund: 'later' })
  // Without a percentage, the rest of the order is refunded. Three quarters have been returned, so
  // this is the last 7_50. The channel still keeps 7_50, namely the part that the staff returned
  // by other means.
  decide('退款', '退款', order().id)
  await settled(() => [kept(), stuck().length]).toEqual([7_50, 0])

  // The staff can look up the refund, with the number that the channel knows.
  const { outTradeNo } = order()
  // The suffix `_1r4` means the fourth refund of the order's first charge. The refund that was
  // handled by hand counts too.
  await settled(() => desk.queues.find(({ title }) => title === '退款')!.waiting({}, undefined, outTradeNo))
    .toMatchObject([{ isReadOnly: true, context: expect.stringContaining(`¥7.5已原路退回，退款单号${outTradeNo}_1r4`) }])
})

it('a payment is refunded if the buyer has deleted the order', async () => {
  const { alipay, call, cancel, order, notices } = await buyer()
  // Both are taken while the order still exists, because the page can't be requested for a
  // cancelled order.
  const [page, { id }] = [await alipay(), order()]
  await cancel()
  await call(`app/course/onlinecourseorder/delete/${id}`, {})
  gateways.pay(page)
  // The charge has its own copy of the user and the goods' name, so the buyer can be notified
  // without the order. `kept` isn't used, as it would count all buyers' payments once the order's
  // record is gone.
  await settled(() => notices().at(-1)).toContain('¥30已原路退回')
})

it('a refund that takes days continues after the channel was unavailable for a moment', async () => {
  const { kept, order, notices, wxpay } = await buyer()
  gateways.pay(await wxpay())
  await settled(() => order().status).toBe(1)
  gateways.fail({ refund: 1e8 })
  orderRefunds.refund(order())
  const afterHours = async (hours: number) => {
    clockOffset += hours * 3_600_000
    await chargeRefunds.queue!.runDueJobs()
  }
  // The refund is still in progress at 0 and at 30 hours, and each such answer renews `known`. The
  // lost answer 2 hours later is therefore only 2 hours from the last news. Counted from the start
  // it would be 32 hours, and the refund would be handed to the staff as unanswered for a day.
  await afterHours(0)
  await afterHours(30)
  gateways.fail({ answer: 'lost' })
  await afterHours(2)
  gateways.clear()
  await settled(() => [kept(), notices().at(-1)]).toEqual([0, expect.stringContaining('已原路退回')])
})

it('notifications with a wrong signature are rejected', async () => {
  for (const [channel, changes] of Object.entries({
    alipay: [['total_amount=30.00', 'total_amount=0.01'], ['app_id=', 'app_id=1'], ['sign=', 'nosign=']],
    wxpay: [['TRANSACTION', 'transaction'], ['"nonce":"', '"nonce":"0']],
  } as const)) {
    const one = await buyer()
    gateways.pay(await one[channel as 'alipay']())
    await settled(() => one.order().status).toBe(1)
    // Earlier tests have left notifications too, so the last one is this buyer's. The order is
    // paid by now, which shows that it has arrived.
    const { body, headers } = notifications.findLast(({ path }) => path.endsWith(channel))!
    const read = (text = body, changed: Record<string, string> = {}) =>
      charges.channels[channel as 'alipay']!.readNotification(text, name => changed[name] ?? headers.get(name) ?? undefined)
    // The unchanged notification must be accepted first. Otherwise the rejections below could have
    // another cause than the changes.
    expect(await read()).toEqual({ number: `${one.order().outTradeNo}_1`, amount: 30_00 })
    for (const [from, to] of changes)
      await expect(read(body.replace(from, to)), to).rejects.toThrow('signed')
    if (channel === 'wxpay') {
      // Each header is replaced alone, so that each condition in `check` has to reject by itself:
      // the age, the key's id and the signature.
      for (const name of ['timestamp', 'serial', 'signature'])
        await expect(read(body, { [`wechatpay-${name}`]: '1' }), name).rejects.toThrow('signed')
    }
  }
})

it('wrong keys are named in the error, even if only the channel can detect them', async () => {
  const one = await buyer()
  gateways.pay(await one.wxpay())
  await settled(() => one.order().status).toBe(1)
  const { ALIPAY, WECHAT_PAY } = gateways.settings
  // The wrong APIv3 key still has 32 characters, which the cipher requires. The public key is
  // unchanged, so the signature passes and the fault only shows when the notification is
  // decrypted.
  const { alipay, wxpay } = channelsOf({
    ...gateways.settings,
    SITE: site,
    ALIPAY: ALIPAY.replace('@', '0@'),
    WECHAT_PAY: WECHAT_PAY.replace(/:\w{32}@/, `:${'a'.repeat(32)}@`),
  })
  await expect(alipay!.query(charges.records.first()!)).rejects.toThrow('See whether ALIPAY names the right app')
  const { body, headers } = notifications.findLast(({ path }) => path.endsWith('wxpay'))!
  await expect(wxpay!.readNotification(body, name => headers.get(name) ?? undefined)).rejects.toThrow('The APIv3 key')
})

it('each browser gets a payment page that it can open, and the same one again until it expires', async () => {
  const { call, order } = await buyer()
  // The emoji takes four bytes in UTF-8, which WeChat Pay rejects, so the channel has to replace
  // it before any of these pages can be opened.
  const { outTradeNo } = orders.records.update(order().id, { goodsName: '🌸Lily · 面试辅导' })
  const ask = async (browser: keyof typeof browsers, headers = {}) => {
    const { code, parameterMap } = await call('weixinMobile/v2/apppay', { outTradeNo }, { 'user-agent': browsers[browser], ...headers })
    return code || parameterMap
  }
  const known = { cookie: 'openid=oVt3U6f1mXnQb8RkLw2ZcYpHsD01' }
  const back = encodeURIComponent(`${site}/pages/user/member/payMember?outTradeNo=${outTradeNo}&from=member&paid=wxpay`)
  expect(await ask('phone')).toEqual({ url: expect.stringMatching(new RegExp(`^${gateways.url}.*&redirect_url=${back}$`)) })
  expect(await ask('computer')).toEqual({ qr: expect.stringMatching(/^weixin:/) })
  // Inside WeChat, the payer's openid is needed. Without the cookie, the server answers with code
  // 2 instead of a payment.
  expect(await ask('wechat')).toBe(2)
  const inside = await ask('wechat', known)
  expect(inside).toMatchObject({ signType: 'RSA', package: expect.stringMatching(/^prepay_id=/) })
  // Equality shows that the stored opening is reused: a new one would have another random nonce
  // and signature.
  expect(await ask('wechat', known)).toEqual(inside)
  const retry = () => ask('wechat', { ...known, 'idempotency-key': 'lost' })
  expect(await retry()).toEqual(inside)
  // Half an hour later the charge no longer holds, so even a request with the same idempotency key
  // must get a new payment.
  clockOffset += 1_800_000
  expect(await retry()).not.toEqual(inside)
  const offered = async (browser: keyof typeof browsers) => call('payment/channels', undefined, { 'user-agent': browsers[browser] })
  expect([await offered('phone'), await offered('wechat')]).toMatchObject([
    { alipay: true, wxpay: true, isSimulated: false },
    { alipay: false, wxpay: true },
  ])
  // Changing the browser replaces the earlier charges, which must be closed at the channel, so
  // that the buyer can't pay twice.
  expect(gateways.ledger().filter(({ number, state }) => number.startsWith(outTradeNo) && state === 'open')).toHaveLength(1)
})

it('a stranger who has guessed an order number can\'t cancel the buyer\'s payment', async () => {
  const { order, wxpay } = await buyer()
  const code = await wxpay()
  // The empty token makes this request a stranger's. It opens a charge of its own, but must leave
  // the buyer's open, so that the QR code from before can still be paid.
  expect(await callsFrom('', server.fetch)('alipay/appPay', { outTradeNo: order().outTradeNo })).toMatchObject({ code: 0 })
  gateways.pay(code)
  await settled(() => order().status).toBe(1)
})

it('after a restart with a corrected key, the same order can be paid', async () => {
  const data = mkdtempSync(join(tmpdir(), 'velto-money-'))
  let [token, outTradeNo] = ['', '']
  // The second round is the restart. It opens the same data and keeps the token and the order from
  // the first. The number ends in `_2` because a restart sets `holds` to 0, so the earlier page
  // isn't reused.
  for (const times of [1, 2]) {
    const { fetch, services } = createServer({ data, address: site, channels: charges.channels })
    token ||= services.sessions.start(services.users.create({}))
    const post = callsFrom(token, fetch)
    outTradeNo ||= (await post('app/member/createMemberOrder', pack)).orderInfo.outTradeNo
    expect((await post('alipay/appPay', { outTradeNo })).orderString).toContain(`${outTradeNo}_${times}`)
    services.store.close()
  }
})

it('simulated payments never lead to payouts or refunds of real money', async () => {
  const data = mkdtempSync(join(tmpdir(), 'velto-money-'))
  // Without channels, the cashier is simulated, so this order is paid without a charge. The server
  // below opens the same data with real channels.
  const before = createServer({ data })
  const [seller, { id }] = [before.services.users.create({}), before.services.users.create({})]
  const order = before.services.orders.pay(before.services.orders.create(before.services.users.get(id)!, pack))
  before.services.earnings.add(seller, { serviceType: 3, orderDeserveFee: 12, outTradeNo: order.outTradeNo })
  before.services.store.close()

  const { fetch, services } = createServer({ data, address: site, channels: charges.channels })
  const post = callsFrom(services.sessions.start({ id }), fetch)
  // Earnings from other orders of the same buyer can be paid out.
  const gift = services.orders.include({ id }, { ...pack, goodsName: '简历修改' })
  services.earnings.add(seller, { serviceType: 1, orderDeserveFee: 65, outTradeNo: gift.outTradeNo })
  expect(services.earnings.payoutWarning(seller)).toContain('¥12')
  services.earnings.withdrawals.insert({ userId: seller.id, withdrawNum: '', withdrawMoney: 5, status: 1 })
  // The withdrawal of 5 counts against the 12 that came from the simulated payment, which leaves
  // ¥7 to warn about.
  expect(services.earnings.payoutWarning(seller)).toContain('¥7')
  const { orderInfo } = await post('app/member/createMemberOrder', pack)
  for (const [path, body] of Object.entries({ 'payment/confirm': { orderInfo: 'x' }, 'app/applepay/localPurchase': orderInfo }))
    expect((await post(path, body)).msg, path).toBe('请用支付宝或微信支付付款')
  // The order has no charge and payments are real now, so the fee is 0: no refund is recorded, and
  // the message contains just the reason, without an amount.
  services.orderRefunds.refund(order, '不合适')
  expect([services.chargeRefunds.records.count(), services.earnings.payoutWarning(seller)]).toEqual([0, ''])
  expect(services.messages.records.first({ userId: id }, { latestFirst: true })!.content).toBe('150点AI点数：不合适')
})

it.each([
  ['isn\'t configured any more', undefined],
  ['belongs to another merchant now', charges.channels],
])('the staff handle a refund whose channel %s', async (_, channels) => {
  const data = mkdtempSync(join(tmpdir(), 'velto-money-'))
  const before = createServer({ data }).services
  // Copies a paid Alipay charge that earlier tests have left, so this test can't run alone. Under
  // the number `1_1`, the gateway doesn't know the payment.
  const { id: _id, ...paid } = charges.records.first({ state: 'paid', channel: 'alipay' })!
  const { id } = before.charges.records.insert({ ...paid, number: '1_1' })
  before.store.close()

  const { desk, earnings, chargeRefunds } = createServer({ data, channels }).services
  expect(earnings.payoutWarning({ id: paid.userId })).toBe('')
  chargeRefunds.start(id, paid.amount)
  const stuck = () => desk.queues.find(({ title }) => title === '没退成的款')!.waiting().map(({ details }) => details)
  // The two cases are refused in different places, one for lack of a channel and one by the
  // channel itself. Both texts must warn the staff that the money may have been returned already.
  await expect.poll(stuck).toEqual([expect.stringContaining('可能已经退了')])
})
