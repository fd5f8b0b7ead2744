import type { Channel, ChargeStatus } from '@server/services/money/channels/channel'
import { expect, it, vi } from 'vitest'
import { openPage, restartAt } from '@/platform/pages'
import { storage } from '@/platform/storage'
import { openApp, student } from '../../../tests/kit'

const address = 'https://velto.example'
type ChannelState = ChargeStatus['state'] | 'silent'

/** Opens the cashier with two channels, one with a payment page and one with a QR code. */
async function atCashier() {
  let state: ChannelState | Promise<ChannelState> = 'open'
  const channel = (opening: Awaited<ReturnType<Channel['open']>>): Channel => ({
    open: async () => opening,
    async query({ amount }) {
      const current = await state
      if (current === 'silent')
        throw new Error('no answer')
      return { state: current, amount }
    },
    close: async () => state !== 'paid',
    refund: async () => false,
    readNotification: async () => undefined,
  })
  const channels = { alipay: channel('https://pay.example/'), wxpay: channel({ qr: 'weixin://wxpay/bizpayurl?pr=1' }) }
  const app = await openApp('/pages/user/member/aiPoint', { as: student, address, channels })
  await app.tap('50点')
  await app.sees('购买后共50点')
  await app.tap('立即购买')
  await app.sees('订单金额')
  return { ...app, setState: (next: typeof state) => state = next }
}

it('a user who returns without paying can try again, and a payment by QR code is noticed', async () => {
  const app = await atCashier()
  await app.misses('模拟')
  await app.tap('微信支付')
  await app.tap('确认支付')
  await vi.waitFor(() => expect(document.querySelector('[alt=微信支付的二维码]')).toBeTruthy())
  await app.reload()
  await app.sees('正在确认付款')
  await app.sees('请确认支付是否已完成')
  await app.tap('支付遇到问题重新支付')
  // The same channel is still selected.
  await app.tap('确认支付')
  await app.sees('微信扫一扫付款')
  app.setState('paid')
  await app.sees('AI点数已到账')
})

it('a user who returns from another program after paying sees the result', async () => {
  const app = await atCashier()
  await app.tap('微信支付')
  await app.tap('确认支付')
  await app.sees('微信扫一扫付款')
  app.setState('paid')
  const { outTradeNo } = app.services.orders.records.first({ userId: app.user.id })!
  await restartAt('/pages/user/member/payMember', { outTradeNo, from: 'wechatpay' })
  await app.sees('AI点数已到账')
})

it('while the result of a payment is unknown, the user isn\'t asked to pay again', async () => {
  const app = await atCashier()
  const left = vi.spyOn(HTMLAnchorElement.prototype, 'click')
  await app.tap('确认支付')
  await vi.waitFor(() => expect(left.mock.contexts.map(link => String(link))).toEqual(['https://pay.example/']))
  left.mockRestore()
  app.setState('silent')
  await app.reload()
  await app.sees('暂时查不到付款结果')
  await app.misses('支付遇到问题重新支付')

  // A payment that arrives too late is refunded. Until that is finished, the refund is shown as in progress.
  const [order] = app.services.orders.records.find({ userId: app.user.id })
  app.services.orders.cancel(order)
  app.setState('paid')
  await app.sees('款项正在原路退回：订单已取消')
  void openPage('/pages/user/member/memberList')
  await app.at('pages/user/member/memberList')
  await app.sees('正在原路退回')
})

it('a user who returns to a browser without a login is told why to sign in', async () => {
  const app = await openApp('/pages/user/member/payMember?outTradeNo=1&from=member&paid=alipay', { address })
  await app.sees('登录后就能看到付款结果')
  await app.tap('登录')
  await app.at('pages/user/login/login')
  await app.tap('返回')
  await app.tap('返回')
  await app.at('pages/my/my')
})

it('a user who returns to a browser with another account is told where to find the order', async () => {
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

it('a user who goes back before the payment is known can\'t buy the same product again by mistake', async () => {
  const app = await atCashier()
  await app.tap('微信支付')
  await app.tap('确认支付')
  await app.sees('微信扫一扫付款')
  const pause = () => new Promise(done => setTimeout(done, 200))
  let respond = (_: ChannelState) => {}
  app.setState(new Promise(resolve => respond = resolve))
  await app.reload()
  await app.sees('正在确认付款')
  await app.tap('返回')
  await app.sees('暂无可用')
  await pause()
  respond('paid')
  const paid = () => app.services.orders.records.find({ userId: app.user.id }).map(({ status }) => status)
  await vi.waitFor(() => expect(paid()).toEqual([1]))
  await pause()
  await app.tap('立即购买')
  await app.sees('订单已支付')
  // After the message, the next tap buys the product again.
  await app.tap('返回')
  await app.sees('已经支付成功，不用再付')
  await app.tap('立即购买')
  await app.sees('实付金额')
})
