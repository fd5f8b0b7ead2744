import type { Area } from '../../api'
import { Refusal } from '../../refusals'

/** Staff give money back by the number that the buyer tells them: all of it, a share, or what one service has cost. */
export const refunds: Area = (_, { desk, orders }) => {
  desk.queues.push({
    title: '退款',
    waiting() {
      const latest = orders.records.find({ status: 1 }, { latestFirst: true, limit: 10 }).map(orders.told)
      const details = `只写编号就是全部退回。最近付款的订单，点一下编号就填好：\n${latest.join('\n')}`
      return latest.length ? [{ id: 1, title: '退回一笔订单，买家会收到通知', details }] : []
    },
    asks: { 订单编号: 'text', 只退哪项服务: 'text', 退百分之几: 'text' },
    choices: ['退款'],
    remark: '退款原因，对方会看到',
    ifFinal: true,
    ifAnytime: true,
    decide(_id, _choice, remark, answers = {}) {
      const { 订单编号: outTradeNo = '', 只退哪项服务: name = '', 退百分之几: percent = '' } = answers
      const order = orders.numbered(outTradeNo.trim())
      if (!order)
        throw new Refusal('没有这个订单编号，请核对后再试')
      const share = Number(percent.replace(/[%％]/, '').trim() || 100) / 100
      if (!(share > 0 && share <= 1))
        throw new Refusal('退百分之几请填1到100之间的数字')
      if (name || share < 1)
        orders.refundPart(order, { share, name: name.trim(), reason: remark })
      else
        orders.refund(order, remark)
    },
  })
}
