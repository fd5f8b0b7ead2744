/*
 * Gives staff a desk queue in which they look up paid orders and refund them. `paid` selects the
 * orders, `matter` describes each for the desk, and `decide` checks the typed share before
 * `orders` carries out the refund.
 */
import type { Order } from '@domain/records'
import type { Area } from '../../api'
import { orderTypes, yuan } from '@domain/money/orders'
import { stepName } from '@domain/tutors/items'
import { Refusal } from '../../refusals'
import { refundQueue } from '../../services/desk'
import { reachable } from '../../services/people/names'

/** Staff give money back: all of it, a share, or what one service has cost. */
export const refunds: Area = (_, { desk, orders, tutorWork, users }) => {
  /** The latest orders, or those that somebody tells of by a number or by who they are. */
  function paid(one: { id?: number } = {}, first = {}, sought = '') {
    const latest = { latestFirst: true, ...first }
    if (!sought)
      return orders.records.find({ status: 1, ...one }, latest)
    // A search that identifies a buyer wins over one by number. Results of `mentionedIn` are
    // filtered by status afterwards, and `first` doesn't limit them.
    const buyer = users.ownerOf(sought)
    return buyer
      ? orders.records.find({ status: 1, userId: buyer.id }, latest)
      : orders.mentionedIn(sought).filter(({ status }) => status === 1)
  }

  const matter = ({ id, outTradeNo, goodsName, totalFee, refundedFee, gmtPay, userId, orderType, goodsId }: Order) => ({
    id,
    title: `${goodsName} ¥${yuan(totalFee)}`,
    details: [
      `${reachable(users.get(userId))}，${gmtPay.slice(0, 16)}付款`,
      `编号${outTradeNo}`,
      refundedFee && `已退¥${yuan(refundedFee)}`,
      // What comes back depends on how far the tutor is.
      ...(orderType === orderTypes.tutorService ? tutorWork.records.find({ orderId: goodsId }) : [])
        .flatMap(({ serviceName, steps }) =>
          steps.map(step => `${step.gmt.slice(5, 16)} ${serviceName} ${stepName(step)}`)),
      orderType === orderTypes.camp && '只退一部分，也是退出训练营：课程、证书和还没开始的导师服务一起收回。',
      '下面两项都不填，就是全部退回。',
    ].filter(Boolean).join('\n'),
  })

  desk.queues.push({
    ...refundQueue,
    waiting: (one, first, sought) => paid(one, first, sought).map(matter),
    asks: { 只退哪项服务: 'text', 退百分之几: 'text' },
    choices: ['退款'],
    remark: '退款原因，对方会看到',
    ifFinal: true,
    ifAnytime: true,
    decide(id, _choice, reason, { 只退哪项服务: typed = '', 退百分之几: percent = '' } = {}) {
      const [order, name] = [orders.records.get(id)!, typed.trim()]
      // "50％" becomes 0.5, and an empty field becomes 1. A typed "0" is a non-empty string, so it
      // stays 0 and is refused below.
      const share = Number(percent.replace(/[%％]/, '').trim() || 100) / 100
      // Written as a negation so that NaN, from text such as "abc", is refused too.
      if (!(share > 0 && share <= 1))
        throw new Refusal('退百分之几请填1到100之间的数字')
      // One percent of 30 fen rounds to 0, for example.
      if (share < 1 && !Math.round(order.totalFee * share))
        throw new Refusal('按这个比例没有钱可退')
      // A named service takes the partial route even at a share of 1.
      if (name || share < 1)
        orders.refundPart(order, { share, name, reason })
      else
        orders.refund(order, reason)
    },
  })
}
