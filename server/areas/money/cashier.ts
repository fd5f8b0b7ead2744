import type { Area } from '../../api'

/** Buying, and the two payment channels. They stand in for the real ones: whoever confirms has paid, and no money moves. */
export const cashier: Area = ({ get, post }, { orders }) => {
  post('app/member/getMyAvailableCoupon', ({ user, body }) => ({ list: orders.couponsFor(user, body.orderType) }))

  post('app/member/createMemberOrder', ({ user, body }) => {
    const order = orders.create(user, body as Parameters<typeof orders.create>[1])
    return { orderInfo: order.totalFee ? order : orders.pay(order) }
  })

  get('app/member/getOrderInfoByOutTradeNo', ({ user, query }) => ({ orderInfo: orders.get(query.outTradeNo, user) }))

  for (const channel of ['alipay/appPay', 'weixinMobile/v2/apppay'] as const)
    post(channel, ({ user, body }) => ({ orderInfo: orders.pay(orders.get(body.outTradeNo, user)) }))
}
