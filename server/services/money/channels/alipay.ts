import type { AlipaySdk } from 'alipay-sdk'
import type { Channel, Charge, ChargeStatus, Refund } from './channel'
import { formatLongDate } from '@domain/dates'
import { orderTypes } from '@domain/money/orders'
import { paymentLimits } from '../../../limits'
import { Declined, truncated } from './channel'

const inYuan = (fen: number) => (fen / 100).toFixed(2)
const inFen = (yuan: string) => Math.round(Number(yuan) * 100)

const states: Record<string, ChargeStatus['state']> = {
  WAIT_BUYER_PAY: 'open',
  TRADE_SUCCESS: 'paid',
  TRADE_FINISHED: 'paid',
  // The order wasn't paid in time, or everything was refunded.
  TRADE_CLOSED: 'ended',
}

const wrongKeyMessage = 'Alipay\'s response isn\'t signed with alipay-public.pem. '
  + 'See whether ALIPAY names the right app, and whether that has the public key of alipay.pem.'

/** The page on which phones pay by Alipay (手机网站支付). */
export class Alipay implements Channel {
  private appId: string
  private sdk: Promise<AlipaySdk>

  constructor(address: string, { privateKey, publicKey }: { privateKey: string, publicKey: string }) {
    const { origin, pathname, username } = new URL(address)
    this.appId = username
    this.sdk = import('alipay-sdk').then(({ AlipaySdk }) => new AlipaySdk({
      appId: username,
      privateKey,
      keyType: 'PKCS8',
      alipayPublicKey: publicKey,
      gateway: origin + pathname,
      timeout: paymentLimits.requestTimeout,
    }))
  }

  async open({ number, amount, orderType, goodsName, ends }: Charge, { notify, back }: Parameters<Channel['open']>[1]) {
    // Alipay rejects these characters.
    const goods = goodsName.replace(/[/=&]/g, ' ')
    return (await this.sdk).pageExecute('alipay.trade.wap.pay', 'GET', {
      notifyUrl: notify,
      returnUrl: back,
      bizContent: {
        outTradeNo: number,
        totalAmount: inYuan(amount),
        // Others may see the buyer's Alipay statement, so the statement doesn't say what the buyer asks a tutor for.
        subject: orderType === orderTypes.tutorService ? 'Velto导师服务' : truncated(goods, 256),
        body: truncated(goods, 128),
        productCode: 'QUICK_WAP_WAY',
        quitUrl: back,
        timeExpire: formatLongDate(new Date(ends)),
      },
    })
  }

  async query({ number: outTradeNo }: Charge): Promise<ChargeStatus> {
    try {
      const { tradeStatus, totalAmount } = await this.request('trade.query', { outTradeNo })
      return { state: states[tradeStatus], amount: inFen(totalAmount) }
    }
    catch (fault) {
      // Alipay creates the trade only when the buyer opens its page.
      if (fault instanceof Declined && fault.code === 'ACQ.TRADE_NOT_EXIST')
        return { state: 'unknown', amount: 0 }
      throw fault
    }
  }

  async close({ number: outTradeNo }: Charge) {
    return this.request('trade.close', { outTradeNo }).then(() => true, () => false)
  }

  async refund({ number, amount }: Refund, charge: Charge) {
    const ids = { outTradeNo: charge.number, outRequestNo: number }
    const { fundChange } = await this.request('trade.refund', { ...ids, refundAmount: inYuan(amount) })
    // For a repeated or early request, Alipay only says that this request changed nothing.
    return fundChange === 'Y' || (await this.request('trade.fastpay.refund.query', ids)).refundStatus === 'REFUND_SUCCESS'
  }

  async readNotification(body: string) {
    const fields = Object.fromEntries(new URLSearchParams(body))
    if (!(await this.sdk).checkNotifySignV2(fields) || fields.app_id !== this.appId)
      throw new Error('It isn\'t signed by Alipay for this app.')
    return states[fields.trade_status] === 'paid'
      ? { number: fields.out_trade_no, amount: inFen(fields.total_amount) }
      : undefined
  }

  private async request(method: string, bizContent: object) {
    const request = (await this.sdk).exec(`alipay.${method}`, { bizContent }, { validateSign: true })
    const response = await request.catch((fault) => {
      // If the keys don't match, Alipay's error response isn't signed, and the SDK only reports an invalid signature.
      throw /signature|验签/.test(fault.message) ? new Error(wrongKeyMessage) : fault
    })
    if (response.code === '10000')
      return response
    const { code, subCode = code, subMsg = response.msg } = response
    // Alipay is busy, or doesn't know yet whether the request succeeded.
    if (['20000', '40005'].includes(code) || subCode.includes('SYSTEM_ERROR'))
      throw new Error(`Alipay: ${subCode} ${subMsg}`)
    throw new Declined(subCode, subMsg)
  }
}
