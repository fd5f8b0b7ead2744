import type { Channel, Standing } from '@server/services/money/channels/channel'
import { expect, it, vi } from 'vitest'
import { openPage, restartAt } from '@/platform/pages'
import { storage } from '@/platform/storage'
import { openApp, student } from '../../../tests/kit'

const address = 'https://velto.example'
type Answer = Standing['state'] | 'silent'

/** Somebody at the cashier, with both channels as this browser reaches them: one by its page, one by a code. */
async function atCashier() {
  let state: Answer | Promise<Answer> = 'open'
  const channel = (opening: Awaited<ReturnType<Channel['open']>>): Channel => ({
    open: async () => opening,
    async look({ amount }) {
      const known = await state
      if (known === 'silent')
        throw new Error('no answer')
      return { state: known, amount }
    },
    close: async () => state !== 'paid',
    refund: async () => false,
    hear: async () => undefined,
  })
  const channels = { alipay: channel('https://pay.example/'), wxpay: channel({ qr: 'weixin://wxpay/bizpayurl?pr=1' }) }
  const app = await openApp('/pages/user/member/aiPoint', { as: student, address, channels })
  await app.tap('50点')
  await app.sees('购买后共50点')
  await app.tap('立即购买')
  await app.sees('订单金额')
  return { ...app, now: (next: typeof state) => state = next }
}

it('whoever comes back from a channel without having paid is told so, and goes on with a code that notices the payment', async () => {
  const app = await atCashier()
  await app.misses('模拟')
  await app.tap('微信支付')
  await app.tap('确认支付')
  await vi.waitFor(() => expect(document.querySelector('[alt=微信支付的二维码]')).toBeTruthy())
  await app.reload()
  await app.sees('正在确认付款')
  await app.sees('请确认支付是否已完成')
  await app.tap('支付遇到问题重新支付')
  // The same channel as before.
  await app.tap('确认支付')
  await app.sees('微信扫一扫付款')
  app.now('paid')
  await app.sees('AI点数已到账')
})

it('whoever another program leads back after a payment reads what it has brought', async () => {
  const app = await atCashier()
  await app.tap('微信支付')
  await app.tap('确认支付')
  await app.sees('微信扫一扫付款')
  app.now('paid')
  const { outTradeNo } = app.services.orders.records.first({ userId: app.user.id })!
  await restartAt('/pages/user/member/payMember', { outTradeNo, from: 'wechatpay' })
  await app.sees('AI点数已到账')
})

it('while nobody knows whether somebody has paid, they aren\'t asked to pay again', async () => {
  const app = await atCashier()
  const left = vi.spyOn(HTMLAnchorElement.prototype, 'click')
  await app.tap('确认支付')
  await vi.waitFor(() => expect(left.mock.contexts.map(link => String(link))).toEqual(['https://pay.example/']))
  left.mockRestore()
  app.now('silent')
  await app.reload()
  await app.sees('暂时查不到付款结果')
  await app.misses('支付遇到问题重新支付')

  // What comes too late goes back, and isn't said to be there before it is.
  const [order] = app.services.orders.records.find({ userId: app.user.id })
  app.services.orders.cancel(order)
  app.now('paid')
  await app.sees('款项正在原路退回：订单已取消')
  void openPage('/pages/user/member/memberList')
  await app.at('pages/user/member/memberList')
  await app.sees('正在原路退回')
})

it('whoever is led back to a browser where they aren\'t signed in reads first why they should', async () => {
  const app = await openApp('/pages/user/member/payMember?outTradeNo=1&from=member&paid=alipay', { address })
  await app.sees('登录后就能看到付款结果')
  await app.tap('登录')
  await app.at('pages/user/login/login')
  await app.tap('返回')
  await app.tap('返回')
  await app.at('pages/my/my')
})

it('whoever is led back to where another account is signed in reads where to see their order, and can leave at once', async () => {
  const app = await atCashier()
  await app.tap('微信支付')
  await app.tap('确认支付')
  await app.sees('微信扫一扫付款')
  storage.set('token', app.services.sessions.start(app.services.users.create({})))
  await app.reload()
  await app.sees('这笔订单是用另一个账号下的')
  await app.tap('返回')
  await app.at('pages/user/member/aiPoint')
})

it('whoever goes back before their payment is known isn\'t sold the same again', async () => {
  const app = await atCashier()
  await app.tap('微信支付')
  await app.tap('确认支付')
  await app.sees('微信扫一扫付款')
  const settled = () => new Promise(over => setTimeout(over, 200))
  let answer = (_: Answer) => {}
  app.now(new Promise(told => answer = told))
  await app.reload()
  await app.sees('正在确认付款')
  await app.tap('返回')
  await app.sees('暂无可用')
  await settled()
  answer('paid')
  const paid = () => app.services.orders.records.find({ userId: app.user.id }).map(({ status }) => status)
  await vi.waitFor(() => expect(paid()).toEqual([1]))
  await settled()
  await app.tap('立即购买')
  await app.sees('订单已支付')
  // Who really wants it twice gets it by the next tap.
  await app.tap('返回')
  await app.sees('已经支付成功，不用再付')
  await app.tap('立即购买')
  await app.sees('实付金额')
})
