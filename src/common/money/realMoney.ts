import type { OrderView } from './orderViews'
import type { PaymentChannel } from './payment'
import { wechatIdentityRequired } from '@domain/people/codeRequests'
import { ref } from 'vue'
import { Cancelled, Refused } from '@/platform/errors'
import { openExternalSite } from '@/platform/externalSites'
import { useQuery } from '@/platform/pages'
import { httpNoToken } from '../service'
import { useWechat } from '../wechat'
import { preparePayment } from './payment'

interface Bridge {
  invoke: (name: string, fields: object, done: (answer: { err_msg: string }) => void) => void
}

/** The object by which WeChat's browser opens payments. It is added some time after the page has loaded. */
function bridge() {
  const { WeixinJSBridge } = globalThis as { WeixinJSBridge?: Bridge }
  return WeixinJSBridge ?? new Promise<Bridge>(ready =>
    document.addEventListener('WeixinJSBridgeReady', () => ready(bridge()), { once: true }))
}

/** Opens WeChat's cashier over the page. Resolves when the user has paid. */
async function payInWechat(prepared: object) {
  const wechat = await bridge()
  const { err_msg: result } = await new Promise<{ err_msg: string }>(done => wechat.invoke('getBrandWCPayRequest', prepared, done))
  if (result.endsWith(':cancel'))
    throw new Cancelled('the user closed WeChat Pay without paying')
  // WeChat may refuse because the user has switched to another WeChat account, so the user must be identified again.
  if (!result.endsWith(':ok'))
    throw new Refused('微信支付没有打开，请稍后再试', wechatIdentityRequired)
}

/**
 * Pays with real money: on the channel's page, inside WeChat, or by a QR code for another phone. While a payment may
 * still arrive, `pending` is set, with the QR code if there is one. The page's address stores this, so that users see
 * the result whenever they return.
 */
export function useRealMoney(reloadOrder: () => Promise<OrderView>) {
  const query = useQuery()
  // After a payment, external programs open this page with the parameter `from` instead of `paid`.
  if (query.from === 'wechatpay') {
    delete query.from
    query.paid = 'wxpay'
  }
  const pending = ref(query.paid ? { code: '' } : undefined)
  function retry() {
    delete query.paid
    pending.value = undefined
  }

  async function open(channel: PaymentChannel, order: OrderView) {
    const opening = await preparePayment(channel, order)
    query.paid = channel
    try {
      if ('url' in opening)
        await openExternalSite(opening.url)
      else if (!('qr' in opening))
        await payInWechat(opening)
      pending.value = { code: 'qr' in opening ? opening.qr : '' }
    }
    catch (fault) {
      retry()
      throw fault
    }
  }

  /**
   * Gets the user's openid from WeChat. This opens WeChat's page, and the payment continues when the user comes back.
   */
  const fetchOpenid = useWechat(async (code) => {
    await httpNoToken.post('wx/common/keepOpenid', { code })
    await open('wxpay', await reloadOrder())
  }, 'snsapi_base')

  const payRealMoney = (channel: PaymentChannel, order: OrderView) => open(channel, order).catch((fault) => {
    if (fault instanceof Refused && fault.code === wechatIdentityRequired)
      return fetchOpenid()
    throw fault
  })
  return { pending, retry, payRealMoney }
}
