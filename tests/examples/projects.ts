/*
 * Buys a package of one camp and leaves that of another unpaid, so that the project pages have a
 * finished order and an open one.
 */
import type { SubjectExamples } from '.'
import { orderTypes } from '@domain/money/orders'

export default (({ camps, orders, readings }, user) => {
  // Takes the first package of the first two camps, so at least two camps with packages must
  // exist.
  const [bought, wanted] = camps.records.find({}).map(({ id }) => camps.packages.first({ campId: id })!)
  const order = (goodsId: number) => orders.create(user, { orderType: orderTypes.camp, goodsId })
  const paid = orders.pay(order(bought.id))
  return {
    pages: {
      'pages/project/': { projectId: wanted.campId, projectType: 'camp', packageId: wanted.id, orderId: paid.id, outTradeNo: paid.outTradeNo },
      'pages/pro-sch/': { id: readings.page({}, {}).records[0].id },
      'pages/project/payorder': { outTradeNo: order(wanted.id).outTradeNo },
    },
  }
}) satisfies SubjectExamples
