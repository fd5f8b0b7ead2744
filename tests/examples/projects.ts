import type { Subject } from '.'
import { orderTypes } from '@domain/money/orders'

export default (({ camps, orders, readings }, user) => {
  const [bought, wanted] = camps.records.find({}).map(({ id }) => camps.packages.first({ campId: id })!)
  const order = (goodsId: number, buyer = user) => orders.create(buyer, { orderType: orderTypes.camp, goodsId })
  const paid = orders.pay(order(bought.id))
  // What other subjects give makes them a member, who pays less.
  const waiting = order(wanted.id, { ...user, ifCourseMember: 1 })
  return {
    pages: {
      'pages/project/': { projectId: wanted.campId, projectType: 'camp', packageId: wanted.id, orderId: paid.id, outTradeNo: paid.outTradeNo },
      'pages/pro-sch/': { id: readings.page({}, {}).records[0].id },
      'pages/project/payorder': { outTradeNo: waiting.outTradeNo },
    },
  }
}) satisfies Subject
