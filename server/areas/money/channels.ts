import type { Area } from '../../api'
import type { Guest } from '../../requestHandler'
import type { Wish } from '../../services/money/charges'
import { alipayPaths, wechatPaths } from '@domain/calls/money'
import { orderTab } from '@domain/money/orders'
import { isWechat } from '@domain/people/browsers'
import { check, found } from '../../refusals'

const isPhone = (userAgent: string) => /Mobile|Android|iPhone|iPad/i.test(userAgent)

/** How WeChat Pay is opened there. */
function wayIn({ userAgent, network, openid }: Guest) {
  if (!isWechat(userAgent))
    return isPhone(userAgent) ? { way: 'h5', payer: network } as const : { way: 'native', payer: '' } as const
  check(openid ? undefined : '请先让微信确认是谁在付款', 2)
  return { way: 'jsapi', payer: openid } as const
}

/** Real money, by Alipay and WeChat Pay. Without them the simulated cashier answers these calls. */
export const channels: Area = ({ guest, waiting }, { charges, orders, refunds, idempotency }) => {
  if (!refunds.isReal)
    return
  const { alipay, wxpay } = charges.channels

  // WeChat doesn't open Alipay's pages.
  guest.get('payment/channels', ({ userAgent }) => ({ alipay: !!alipay && !isWechat(userAgent), wxpay: !!wxpay, isSimulated: false }))

  /** Whoever has paid already is led on at once, as if they came back from the channel. */
  async function open({ user, site }: Guest, { outTradeNo, totalFee = 0 }: { outTradeNo: string, totalFee?: number }, wish: Omit<Wish, 'back'>) {
    check(charges.channels[wish.channel] ? undefined : '没有开通这种支付方式')
    const { id, orderType } = orders.toPay(outTradeNo, user, Math.round(totalFee * 100))
    const toCharge = () => {
      const order = orders.toCharge(found(orders.records.get(id)))
      return order.totalFee ? order : orders.pay(order)
    }
    const query = new URLSearchParams({ outTradeNo, from: orderTab(orderType), paid: wish.channel })
    const back = `${site}/pages/user/member/payMember?${query}`
    return { back, opening: await charges.open(toCharge, { ...wish, back }, !!user) }
  }
  for (const path of alipayPaths) {
    waiting.guest.post(path, async (call) => {
      const { back, opening } = await open(call, call.body, { channel: 'alipay', way: 'wap', payer: '' })
      return { orderString: typeof opening === 'string' ? opening : back }
    })
  }
  for (const path of wechatPaths) {
    waiting.guest.post(path, async (call) => {
      const { back, opening } = await open(call, call.body, { channel: 'wxpay', ...wayIn(call) })
      return { parameterMap: typeof opening === 'object' ? opening : { url: back } }
    })
  }

  // Whoever asks again may do so when the page that they never got is over.
  for (const path of [...alipayPaths, ...wechatPaths])
    idempotency.holding.set(path, () => false)
}
