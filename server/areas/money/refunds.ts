import type { Area } from '../../api'
import { Refusal } from '../../refusals'

/** Staff give money back by the number that the buyer tells them. */
export const refunds: Area = (_, { desk, orders }) => {
  desk.queues.push({
    title: '退款',
    waiting() {
      const latest = orders.records.find({ status: 1 }, { latestFirst: true, limit: 10 }).map(orders.told)
      const details = `最近付款的订单，点一下编号就填好：\n${latest.join('\n')}`
      return latest.length ? [{ id: 1, title: '退回一笔订单，买家会收到通知', details }] : []
    },
    asks: { 订单编号: 'text' },
    choices: ['退款'],
    remark: '退款原因，对方会看到',
    ifFinal: true,
    ifAnytime: true,
    decide(_id, _choice, remark, { 订单编号: outTradeNo = '' } = {}) {
      const order = orders.records.first({ outTradeNo: outTradeNo.trim() })
      if (!order?.outTradeNo)
        throw new Refusal('没有这个订单编号，请核对后再试')
      orders.refund(order, remark)
    },
  })
}
