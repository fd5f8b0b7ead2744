import type { Step } from '.'

/** Orders that were given back say how much that was in all, not only what had gone back before the rest. */
export const change: Step = ({ orders }) =>
  orders.records.find({ status: -2 })
    .forEach(order => orders.records.updateQuietly(order, { refundedFee: order.totalFee }))
