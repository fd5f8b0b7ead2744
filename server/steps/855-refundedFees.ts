import type { Step } from '.'

/** The `refundedFee` of fully refunded orders only contained earlier partial refunds. Now it is the whole amount. */
export const change: Step = ({ orders }) =>
  orders.records.find({ status: -2 })
    .forEach(order => orders.records.updateQuietly(order, { refundedFee: order.totalFee }))
