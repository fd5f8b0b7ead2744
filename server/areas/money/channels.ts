import type { Area } from '../../api'
import type { CallerInfo } from '../../http/requestHandler'
import type { PaymentRequest } from '../../services/money/charges'
import { alipayPaths, wechatPaths } from '@domain/calls/money'
import { orderTab } from '@domain/money/orders'
import { isWechat } from '@domain/people/browsers'
import { wechatIdentityRequired } from '@domain/people/codeRequests'
import { orNotFound, refuseIf } from '../../refusals'

const isPhone = (userAgent: string) => /Mobile|Android|iPhone|iPad/i.test(userAgent)

/** How to open WeChat Pay in this browser. */
function wechatMethod({ userAgent, ipAddress, openid }: CallerInfo) {
  if (!isWechat(userAgent))
    return isPhone(userAgent) ? { way: 'h5', payer: ipAddress } as const : { way: 'native', payer: '' } as const
  refuseIf(openid ? undefined : '请先让微信确认是谁在付款', wechatIdentityRequired)
  return { way: 'jsapi', payer: openid } as const
}

/** Payments by Alipay and WeChat Pay. Without these, `simulatedCashier` handles the same calls. */
export const channels: Area = ({ guest, waiting }, { charges, orders, chargeRefunds, idempotency }) => {
  if (!chargeRefunds.isReal)
    return
  const { alipay, wxpay } = charges.channels

  // WeChat doesn't open Alipay's pages.
  guest.get('payment/channels', ({ userAgent }) => ({ alipay: !!alipay && !isWechat(userAgent), wxpay: !!wxpay, isSimulated: false }))

  /** Opens the payment page. If the order is paid already, the client gets the page that follows a payment. */
  async function open(
    { user, site }: CallerInfo,
    { outTradeNo, totalFee = 0 }: { outTradeNo: string, totalFee?: number },
    method: Omit<PaymentRequest, 'back'>,
  ) {
    refuseIf(charges.channels[method.channel] ? undefined : '没有开通这种支付方式')
    const { id, orderType } = orders.findToPay(outTradeNo, user, Math.round(totalFee * 100))
    const currentOrder = () => {
      const order = orders.checkedForPayment(orNotFound(orders.records.get(id)))
      return order.totalFee ? order : orders.pay(order)
    }
    const query = new URLSearchParams({ outTradeNo, from: orderTab(orderType), paid: method.channel })
    const back = `${site}/pages/user/member/payMember?${query}`
    return { back, opening: await charges.open(currentOrder, { ...method, back }, !!user) }
  }
  for (const path of alipayPaths) {
    waiting.guest.post(path, async (call) => {
      const { back, opening } = await open(call, call.body, { channel: 'alipay', way: 'wap', payer: '' })
      return { orderString: typeof opening === 'string' ? opening : back }
    })
  }
  for (const path of wechatPaths) {
    waiting.guest.post(path, async (call) => {
      const { back, opening } = await open(call, call.body, { channel: 'wxpay', ...wechatMethod(call) })
      return { parameterMap: typeof opening === 'object' ? opening : { url: back } }
    })
  }

  // Payment pages expire, so a repeated request must not get the stored response of the first one.
  for (const path of [...alipayPaths, ...wechatPaths])
    idempotency.validityChecks.set(path, () => false)
}
