import type { Taken } from '@domain/calls'
import type { User } from '@domain/records'
import type { Area } from '../../api'
import type { PageQuery } from '../../pagination'
import { orderTypes, typesIn } from '@domain/money/orders'
import { own, Refusal } from '../../refusals'

/** What the user has bought or still wants to pay, besides tutors. */
export const orderList: Area = ({ get, post }, { orders, shownOrders }) => {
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
  const campWish = ({ outTradeNo, projectPackageId: goodsId, couponsId, shareUserId, totalFee }: Taken<'app/project/jobtrainingcamp/saveOrder'>) =>
    ({ outTradeNo, orderType: orderTypes.camp, goodsId, couponsId, shareUserId, shownFee: Math.round(totalFee * 100) })
  post('app/project/jobtrainingcamp/saveOrder', ({ user, body }) =>
    ({ jobTrainingCampOrder: shownOrders.camp(orders.place(user, campWish(body))) }))
  post('app/project/jobtrainingcamp/saveByPayOrderZero', ({ user, body }) =>
    ({ jobTrainingCampOrder: shownOrders.camp(orders.create(user, campWish({ ...body, totalFee: 0 }))) }))

  // One list of numbers serves all kinds: an id never means another one's order.
  const mine = (id: unknown, user: User) => own(orders.records.get(id), user)
  post('app/member/cancleMyMemberOrder', ({ user, body }) => void orders.cancel(mine(body.id, user)))
  post('app/course/onlinecourseorder/delete/:id', ({ user, params }) => orders.remove(mine(params.id, user)))

  for (const path of ['app/course/onlinecourseorder/getCourseInfoByOrderId/:id', 'app/course/onlinecourseorder/getCourseInfoAndEvaluateByOrderId/:id'] as const)
    get(path, ({ user, params }) => ({ onlineCourseOrder: shownOrders.evaluated(mine(params.id, user)) }))

  // Coins pay here, and what costs nothing is confirmed; the same call tells that an order was evaluated.
  post('app/course/onlinecourseorder/update', ({ user, body: { id, orderStatus, payType, evaluateStatus } }) => {
    const order = mine(id, user)
    if (orderStatus === -1)
      orders.cancel(order)
    else if (orderStatus === 1)
      orders.settle(order, payType === 5)
    else if (evaluateStatus === 1 && order.status === 1)
      orders.records.update(order.id, { evaluateStatus })
    else
      throw new Refusal('订单状态不正确')
  })
}

/** The same of tutors: here an id is that of what was ordered, as it is wherever tutors work. */
export const serviceOrderList: Area = ({ get, post }, { orders, shownWork, tutorSales }) => {
  get('app/tutor/userserviceorder/v2/list', ({ user, query }) => {
    const page = orders.records.page({ userId: user.id, orderType: orderTypes.tutorService }, query, {
      show: ({ goodsId }) => shownWork.order(goodsId, user),
    })
    return { page: { ...page, page: page.pages } }
  })
  const orderOf = (id: unknown, user: User) => own(tutorSales.orderOf(own(tutorSales.records.get(id), user)), user)
  post('app/tutor/userserviceorder/update', ({ user, body }) => void orders.cancel(orderOf(body.id, user)))
  get('app/tutor/userserviceorder/delete/:id', ({ user, params }) => orders.remove(orderOf(params.id, user)))
}
