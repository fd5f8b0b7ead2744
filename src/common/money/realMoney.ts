import type { SeenOrder } from './orders'
import type { Channel } from './payment'
import { ref } from 'vue'
import { Cancelled, Refused } from '@/platform/faults'
import { leaveFor } from '@/platform/otherSites'
import { useQuery } from '@/platform/pages'
import { httpNoToken } from '../service'
import { useWechat } from '../wechat'
import { preparePayment } from './payment'

interface Bridge {
  invoke: (name: string, fields: object, done: (answer: { err_msg: string }) => void) => void
}

/** WeChat's own browser gives it to a page some time after that has loaded. */
function bridge() {
  const { WeixinJSBridge } = globalThis as { WeixinJSBridge?: Bridge }
  return WeixinJSBridge ?? new Promise<Bridge>(ready =>
    document.addEventListener('WeixinJSBridgeReady', () => ready(bridge()), { once: true }))
}

/** Opens WeChat's own cashier over the page, and ends once somebody has paid there. */
async function payInWechat(prepared: object) {
  const wechat = await bridge()
  const { err_msg: answer } = await new Promise<{ err_msg: string }>(done => wechat.invoke('getBrandWCPayRequest', prepared, done))
  if (answer.endsWith(':cancel'))
    throw new Cancelled('nobody has paid in WeChat')
  // Another WeChat account may be on the phone by now.
  if (!answer.endsWith(':ok'))
    throw new Refused('微信支付没有打开，请稍后再试', 2)
}

/**
 * Real money comes from the page of its channel, from WeChat, or by a `code` that another phone scans. While it may be
 * `coming`, the address of the cashier says so: whoever comes back there, by whatever way, reads how it stands.
 */
export function useRealMoney(orderAnew: () => Promise<SeenOrder>) {
  const query = useQuery()
  // Programs outside this app lead back by `from`.
  if (query.from === 'wechatpay') {
    delete query.from
    query.paid = 'wxpay'
  }
  const coming = ref(query.paid ? { code: '' } : undefined)
  function payAnew() {
    delete query.paid
    coming.value = undefined
  }

  async function open(channel: Channel, order: SeenOrder) {
    const opening = await preparePayment(channel, order)
    query.paid = channel
    try {
      if ('url' in opening)
        await leaveFor(opening.url)
      else if (!('qr' in opening))
        await payInWechat(opening)
      coming.value = { code: 'qr' in opening ? opening.qr : '' }
    }
    catch (fault) {
      payAnew()
      throw fault
    }
  }

  /** The page leaves for that, and comes anew. */
  const askWhoPays = useWechat(async (code) => {
    await httpNoToken.post('wx/common/keepOpenid', { code })
    await open('wxpay', await orderAnew())
  }, 'snsapi_base')

  const payForReal = (channel: Channel, order: SeenOrder) => open(channel, order).catch((fault) => {
    if (fault instanceof Refused && fault.code === 2)
      return askWhoPays()
    throw fault
  })
  return { coming, payAnew, payForReal }
}
