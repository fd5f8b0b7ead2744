import type { AlipaySdk } from 'alipay-sdk'
import type { Channel, Charge, Refund, Standing } from './channel'
import { formatLongDate } from '@domain/dates'
import { orderTypes } from '@domain/money/orders'
import { charging } from '../../../limits'
import { Declined, fitting } from './channel'

const inYuan = (fen: number) => (fen / 100).toFixed(2)
const inFen = (yuan: string) => Math.round(Number(yuan) * 100)

const states: Record<string, Standing['state']> = {
  WAIT_BUYER_PAY: 'open',
  TRADE_SUCCESS: 'paid',
  TRADE_FINISHED: 'paid',
  // Nobody has paid, or all of it went back.
  TRADE_CLOSED: 'ended',
}

const wrongKeys = 'Alipay\'s answer isn\'t signed with alipay-public.pem. '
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
      timeout: charging.attention,
    }))
  }

  async open({ number, amount, orderType, goodsName, ends }: Charge, { notify, back }: Parameters<Channel['open']>[1]) {
    // These signs aren't taken.
    const goods = goodsName.replace(/[/=&]/g, ' ')
    return (await this.sdk).pageExecute('alipay.trade.wap.pay', 'GET', {
      notifyUrl: notify,
      returnUrl: back,
      bizContent: {
        outTradeNo: number,
        totalAmount: inYuan(amount),
        // Who looks over somebody's payments needn't read what they ask a tutor for.
        subject: orderType === orderTypes.tutorService ? 'Velto导师服务' : fitting(goods, 256),
        body: fitting(goods, 128),
        productCode: 'QUICK_WAP_WAY',
        quitUrl: back,
        timeExpire: formatLongDate(new Date(ends)),
      },
    })
  }

  async look({ number: outTradeNo }: Charge): Promise<Standing> {
    try {
      const { tradeStatus, totalAmount } = await this.ask('trade.query', { outTradeNo })
      return { state: states[tradeStatus], amount: inFen(totalAmount) }
    }
    catch (fault) {
      // A trade begins when its page is opened.
      if (fault instanceof Declined && fault.code === 'ACQ.TRADE_NOT_EXIST')
        return { state: 'unknown', amount: 0 }
      throw fault
    }
  }

  async close({ number: outTradeNo }: Charge) {
    return this.ask('trade.close', { outTradeNo }).then(() => true, () => false)
  }

  async refund({ number, amount }: Refund, charge: Charge) {
    const about = { outTradeNo: charge.number, outRequestNo: number }
    const { fundChange } = await this.ask('trade.refund', { ...about, refundAmount: inYuan(amount) })
    // Whoever asks again, or too early, is only told that nothing has moved by this.
    return fundChange === 'Y' || (await this.ask('trade.fastpay.refund.query', about)).refundStatus === 'REFUND_SUCCESS'
  }

  async hear(body: string) {
    const told = Object.fromEntries(new URLSearchParams(body))
    if (!(await this.sdk).checkNotifySignV2(told) || told.app_id !== this.appId)
      throw new Error('It isn\'t signed by Alipay for this app.')
    return states[told.trade_status] === 'paid'
      ? { number: told.out_trade_no, amount: inFen(told.total_amount) }
      : undefined
  }

  private async ask(what: string, bizContent: object) {
    const asked = (await this.sdk).exec(`alipay.${what}`, { bizContent }, { validateSign: true })
    const answer = await asked.catch((fault) => {
      // Whom Alipay doesn't know gets an answer that nobody has signed, and the SDK only says that it can't read it.
      throw /signature|验签/.test(fault.message) ? new Error(wrongKeys) : fault
    })
    if (answer.code === '10000')
      return answer
    const { code, subCode = code, subMsg = answer.msg } = answer
    // It is busy, or doesn't know itself what has become of it.
    if (['20000', '40005'].includes(code) || subCode.includes('SYSTEM_ERROR'))
      throw new Error(`Alipay: ${subCode} ${subMsg}`)
    throw new Declined(subCode, subMsg)
  }
}
