/*
 * Loads, finds, cancels and deletes the user's orders, and starts a repeat purchase. The tab
 * chooses the server call and the field that holds the answer, and the converters in `orderViews`
 * bring each record into one form, so callers handle a single `OrderView`. The view keeps its tab,
 * which later chooses the call that cancels or deletes the order.
 */
import type { OrderTab } from '@domain/money/orders'
import type { OrderView } from './orderViews'
import { orderStates } from '@domain/money/orderStates'
import { openPage } from '@/platform/pages'
import { http } from '../service'
import { canOrderAgain, orderViews } from './orderViews'

/** A page of the user's orders in a tab of 我的订单. */
export async function loadOrders(tab: OrderTab, paging: { page: number, limit: number }) {
  if (tab === 'service') {
    // This answer holds its records in `page.records`, while the other three tabs hold theirs in
    // `list.list`.
    const { page } = await http.get('app/tutor/userserviceorder/v2/list', paging)
    return { records: page.records.map(orderViews.service), pages: page.page }
  }
  if (tab === 'course') {
    const { list } = await http.get('app/course/onlinecourseorder/list', paging)
    return { records: list.list.map(orderViews.course), pages: list.totalPage }
  }
  if (tab === 'camp') {
    const { list } = await http.get('app/project/jobtrainingcamp/orderList', paging)
    return { records: list.list.map(orderViews.camp), pages: list.totalPage }
  }
  // The remaining tab is `member`. Its converter passes amounts on as they are, whereas the others
  // turn yuan into fen: 12.5 becomes 1250.
  const { list } = await http.get('app/member/getMyMemberOrderPage', paging)
  return { records: list.list.map(orderViews.member), pages: list.totalPage }
}

/** Finds an order by its number. */
export async function findOrder(tab: OrderTab, outTradeNo = ''): Promise<OrderView> {
  if (tab === 'service')
    return orderViews.service((await http.get('app/tutor/userserviceorder/v2/getTutorServiceByOutTradeNo/:outTradeNo', { outTradeNo })).userServiceOrder)
  if (tab === 'course') {
    return http.get('app/course/onlinecourseorder/getCourseOrderInfoByOutTradeNo/:outTradeNo', { outTradeNo })
      .then(({ onlineCourseOrderEntity }) => orderViews.course(onlineCourseOrderEntity))
  }
  if (tab === 'camp')
    return orderViews.camp((await http.get('app/project/jobtrainingcamp/getJobTrainingCampOrderByOutTradeNo/:outTradeNo', { outTradeNo })).jobTrainingCampOrder)
  return orderViews.member((await http.get('app/member/getOrderInfoByOutTradeNo', { outTradeNo })).orderInfo)
}

/**
 * Course and camp orders share the last call. The view passed in isn't updated, so its `status`
 * stays the same until the order is loaded again.
 */
export async function cancelOrder({ tab, id }: Pick<OrderView, 'tab' | 'id'>) {
  if (tab === 'member')
    await http.post('app/member/cancleMyMemberOrder', { id, status: orderStates.cancelled })
  else if (tab === 'service')
    await http.post('app/tutor/userserviceorder/update', { id, orderStatus: orderStates.cancelled })
  else
    await http.post('app/course/onlinecourseorder/update', { id, orderStatus: orderStates.cancelled })
}

/**
 * Only service orders have a call of their own here. If the call rejects, `orderAgain` stops
 * before it opens the shop.
 */
export async function deleteOrder({ tab, id }: OrderView) {
  await (tab === 'service' ? http.change('app/tutor/userserviceorder/delete/:id', { id }) : http.post('app/course/onlinecourseorder/delete/:id', { id }))
}

/** The label of the button below an order that can't be paid any more. */
export const againText = ({ obstacle }: Pick<OrderView, 'obstacle'>) => canOrderAgain(obstacle) ? '重新下单' : '去看看'

/** Opens the page that sells the same product, and deletes the unpaid order. */
export async function orderAgain(order: OrderView, open: (shop: string) => unknown = openPage) {
  // Only service orders bring this function. It runs before the shop opens, so that the form can
  // already hold the earlier entries.
  order.refillForm?.()
  // The unpaid order is deleted, because it may reserve a coupon.
  if (order.status === orderStates.unpaid)
    await deleteOrder(order)
  await open(order.shop)
}
