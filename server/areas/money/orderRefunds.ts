import type { Order } from '@domain/records'
import type { Area } from '../../api'
import { orderTypes, yuan } from '@domain/money/orders'
import { orderStates } from '@domain/money/orderStates'
import { projectTypes } from '@domain/projects/workspace'
import { stepName } from '@domain/tutors/items'
import { Refusal } from '../../refusals'
import { refundQueue } from '../../services/desk'
import { channelNames } from '../../services/money/channels/channel'
import { wasSimulated } from '../../services/money/orders'

const orderStateNames: Record<number, string> = {
  [orderStates.unpaid]: '未付款',
  [orderStates.cancelled]: '已取消',
  [orderStates.refunded]: '已退款',
}
const chargeStateNames = { open: '还没有收到付款', paid: '已付款', ended: '没有付款' }
const refundStateNames = { waiting: '正在原路退回', done: '已原路退回', refused: '没有退成', byHand: '已用别的方式退回' }

/** The staff refund orders: completely, by a share, or a single service. */
export const orderRefundQueue: Area = (_, services) => {
  const { charges, courses, desk, orders, chargeRefunds, orderRefunds, tutorWork, userLabels, users } = services
  const { workspaces, workspaceServices } = services

  /** The latest paid orders, or those that match a search by number, phone or mail. */
  function findOrders(filter: { id?: number } = {}, limit = {}, search = '') {
    const latest = { latestFirst: true, ...limit }
    if (!search)
      return orders.records.find({ status: orderStates.paid, ...filter }, latest)
    // With real money, buyers may also ask about orders that aren't paid, or not any more.
    const isReal = charges.records.count() > 0
    const buyer = users.ownerOf(search)
    return buyer
      ? orders.records.find({ ...!isReal && { status: orderStates.paid }, userId: buyer.id }, latest)
      : orders.mentionedIn(search).filter(({ status }) => isReal || status === orderStates.paid)
  }

  /** Charges and refunds of an order, with their numbers in the console of Alipay or WeChat Pay. */
  const moneyOf = ({ id: orderId }: Order) => charges.records.find({ orderId }).flatMap(charge => [
    `${channelNames[charge.channel]}：${chargeStateNames[charge.state]}，商户订单号${charge.number}`,
    ...chargeRefunds.records.find({ chargeId: charge.id }).map(({ amount, number, state }) =>
      `¥${yuan(amount)}${refundStateNames[state]}，退款单号${number}`),
  ])

  /** What tutors do for an order, including the services in a camp. Tutors are paid for everything that they finish. */
  const workFor = ({ id: sourceId, goodsId: orderId, orderType }: Order) => [
    ...orderType === orderTypes.tutorService ? tutorWork.records.find({ orderId }) : [],
    ...(orderType === orderTypes.camp ? workspaces.records.find({ projectType: projectTypes.camp, sourceId }) : [])
      .flatMap(participation => workspaceServices.orderedItems({ participation }, () => true)),
  ]

  /** What the buyer has already used, as far as we know. */
  const usedOf = (order: Order) => {
    const { goodsId: courseId, orderType, userId } = order
    const seen = orderType === orderTypes.course && courses.studies.first({ userId, courseId })?.finishPercentage
    return [...orderRefunds.spentGifts(order), seen && `${seen}%的课程`].filter(Boolean).join('、')
  }

  const deskEntry = (order: Order) => ({
    id: order.id,
    title: `${order.goodsName} ¥${yuan(order.totalFee)}`,
    details: [
      `${userLabels.of(order.userId)}，${orderStateNames[order.status] ?? `${order.gmtPay.slice(0, 16)}付款`}`,
      `编号${order.outTradeNo}`,
      order.refundedFee && `已退¥${yuan(order.refundedFee)}`,
      chargeRefunds.isReal && order.gmtPay && wasSimulated(order) && '付款时收银台是模拟的：没有收过钱，也不会退钱。',
      // The refund depends on the progress of the tutor's work.
      ...workFor(order).flatMap(({ serviceName, steps }) =>
        steps.map(step => `${step.gmt.slice(5, 16)} ${serviceName} ${stepName(step)}`)),
      ...[usedOf(order)].filter(Boolean).map(used => `已经用掉：${used}`),
      order.orderType === orderTypes.camp && '只退一部分，也是退出训练营：课程、证书和还没开始的导师服务一起收回。',
    ].filter(Boolean).join('\n'),
    context: [...moneyOf(order), order.status === orderStates.paid && '下面两项都不填，就是全部退回。'].filter(Boolean).join('\n'),
    isReadOnly: order.status !== orderStates.paid,
  })

  desk.queues.push({
    ...refundQueue,
    waiting: (byId, limit, search) => findOrders(byId, limit, search).map(deskEntry),
    inputs: { 只退哪项服务: 'text', 退百分之几: 'text' },
    choices: ['退款'],
    remark: '退款原因，对方会看到',
    ifFinal: true,
    ifAnytime: true,
    decide(id, _choice, reason, { 只退哪项服务: typed = '', 退百分之几: percent = '' } = {}) {
      const [order, name] = [orders.records.get(id)!, typed.trim()]
      const share = Number(percent.replace(/[%％]/, '').trim() || 100) / 100
      if (!(share > 0 && share <= 1))
        throw new Refusal('退百分之几请填1到100之间的数字')
      if (share < 1 && !Math.round(order.totalFee * share))
        throw new Refusal('按这个比例没有钱可退')
      if (name || share < 1)
        orderRefunds.refundPart(order, { share, name, reason })
      else
        orderRefunds.refund(order, reason)
    },
  })
}
