/*
 * Answers the app's calls about orders, with the rules for prices and states left to the `orders`
 * service. Handlers resolve the order that a call names, pass it through `requireOwn` or hand the
 * user to `orders`, and shape the result with a function of `shownOrders` or `shownTutorOrders`.
 * Tutor service orders take one step more: the id sent belongs to a tutor record, from which
 * `billOf` reaches the general order that can be cancelled or removed.
 */
import type { CallInput } from '@domain/calls'
import type { User } from '@domain/records'
import type { Area } from '../../api'
import type { PageQuery } from '../../utils/pagination'
import { orderTypes, typesIn } from '@domain/money/orders'
import { orderStates, paidWithCoins } from '@domain/money/orderStates'
import { Refusal, requireOwn } from '../../refusals'

/** The user's orders, except for those of tutor services. */
export const orderList: Area = ({ get, post }, { orders, shownOrders }) => {
  // `show` is applied to the records of the page, and `Shown` is inferred from it. Since the order
  // is typed `any`, the compiler doesn't notice a `show` that doesn't fit the tab. `list` holds
  // the whole page object, not an array.
  const page = <Shown>({ user, query }: { user: User, query: PageQuery }, tab: 'member' | 'course' | 'camp', show: (order: any) => Shown) =>
    ({ list: orders.records.page({ userId: user.id, orderType: typesIn(tab) }, query, { show }) })
  get('app/member/getMyMemberOrderPage', call => page(call, 'member', shownOrders.show))
  get('app/course/onlinecourseorder/list', call => page(call, 'course', shownOrders.course))
  get('app/project/jobtrainingcamp/orderList', call => page(call, 'camp', shownOrders.camp))
  for (const ask of [get, post])
    ask('app/member/getMyMemberOrder', ({ user }) => ({ list: page({ user, query: { limit: 100 } }, 'member', shownOrders.show).list.records }))

  get('app/course/onlinecourseorder/getCourseOrderInfoByOutTradeNo/:outTradeNo', ({ user, params }) =>
    ({ onlineCourseOrderEntity: shownOrders.course(orders.get(params.outTradeNo, user)) }))
  get('app/project/jobtrainingcamp/getJobTrainingCampOrderByOutTradeNo/:outTradeNo', ({ user, params }) =>
    ({ jobTrainingCampOrder: shownOrders.camp(orders.get(params.outTradeNo, user)) }))
  // Rounding matters because the fee arrives as a decimal: 19.9 * 100 gives 1989.9999999999998,
  // which becomes 1990 fen.
  const campRequest = ({ outTradeNo, projectPackageId: goodsId, couponsId, shareUserId, totalFee }: CallInput<'app/project/jobtrainingcamp/saveOrder'>) =>
    ({ outTradeNo, orderType: orderTypes.camp, goodsId, couponsId, shareUserId, shownFee: Math.round(totalFee * 100) })
  post('app/project/jobtrainingcamp/saveOrder', ({ user, body }) =>
    ({ jobTrainingCampOrder: shownOrders.camp(orders.place(user, campRequest(body))) }))
  // `totalFee: 0` comes after the spread, so it replaces whatever fee the client sent.
  post('app/project/jobtrainingcamp/saveByPayOrderZero', ({ user, body }) =>
    ({ jobTrainingCampOrder: shownOrders.camp(orders.create(user, campRequest({ ...body, totalFee: 0 }))) }))

  // Orders of all types share their ids, so these calls work for any of them.
  const ownOrder = (id: unknown, user: User) => requireOwn(orders.records.get(id), user)
  post('app/member/cancleMyMemberOrder', ({ user, body }) => void orders.cancel(ownOrder(body.id, user)))
  post('app/course/onlinecourseorder/delete/:id', ({ user, params }) => orders.remove(ownOrder(params.id, user)))

  for (const path of ['app/course/onlinecourseorder/getCourseInfoByOrderId/:id', 'app/course/onlinecourseorder/getCourseInfoAndEvaluateByOrderId/:id'] as const)
    get(path, ({ user, params }) => ({ onlineCourseOrder: shownOrders.evaluated(ownOrder(params.id, user)) }))

  // This call cancels an order, pays it with coins, confirms a free one, or marks it as evaluated.
  post('app/course/onlinecourseorder/update', ({ user, body: { id, orderStatus, payType, evaluateStatus } }) => {
    const order = ownOrder(id, user)
    // The requested state is tested before `evaluateStatus`, so a body with both cancels or
    // settles and its evaluation is ignored. Evaluating depends on the stored status being paid,
    // not on the one sent.
    if (orderStatus === orderStates.cancelled)
      orders.cancel(order)
    else if (orderStatus === orderStates.paid)
      orders.settle(order, payType === paidWithCoins)
    else if (evaluateStatus === 1 && order.status === orderStates.paid)
      orders.records.update(order.id, { evaluateStatus })
    else
      throw new Refusal('订单状态不正确')
  })
}

/** Orders of tutor services. Their ids are those of the tutor's records, not of the general orders. */
export const serviceOrderList: Area = ({ get, post }, { orders, shownTutorOrders, tutorSales }) => {
  get('app/tutor/userserviceorder/v2/list', ({ user, query }) => {
    // Pages through general orders, whose `goodsId` is the id of the tutor record to show.
    const page = orders.records.page({ userId: user.id, orderType: orderTypes.tutorService }, query, {
      show: ({ goodsId }) => shownTutorOrders.order(goodsId, user),
    })
    return { page: { ...page, page: page.pages } }
  })
  // Both records are checked: the tutor record found by the id, then the general order behind it.
  const billOf = (id: unknown, user: User) =>
    requireOwn(tutorSales.billOf(requireOwn(tutorSales.records.get(id), user)), user)
  post('app/tutor/userserviceorder/update', ({ user, body }) => void orders.cancel(billOf(body.id, user)))
  get('app/tutor/userserviceorder/delete/:id', ({ user, params }) => orders.remove(billOf(params.id, user)))
}
