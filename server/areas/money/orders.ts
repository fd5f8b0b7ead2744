import type { Area, Call } from '../../api'
import { orderTabs } from '@domain/money/orders'
import { own } from '../../refusals'

/** What the user has bought or still wants to pay. */
export const orderList: Area = ({ get, post }, { orders }) => {
  const lists = [
    ['app/member/getMyMemberOrderPage', 'member'],
    ['app/course/onlinecourseorder/list', 'course'],
    ['app/project/jobtrainingcamp/orderList', 'camp'],
  ] as const
  const page = ({ user, query }: Call, tab: typeof orderTabs[number]['id']) =>
    orders.records.page({ userId: user.id, orderType: orderTabs.find(({ id }) => id === tab)!.orderTypes }, query, { show: orders.show })
  for (const [path, tab] of lists)
    get(path, call => ({ list: page(call, tab) }))
  get('app/tutor/userserviceorder/v2/list', call => ({ page: page(call, 'service') }))

  // One list of numbers serves all kinds: an id never means another one's order.
  const mine = ({ user, body, params }: Call) => own(orders.records.get(body.id ?? params.id), user)
  for (const path of ['app/member/cancleMyMemberOrder', 'app/tutor/userserviceorder/update'] as const)
    post(path, call => void orders.cancel(mine(call)))
  // Coins pay here as well.
  post('app/course/onlinecourseorder/update', call => void (Number(call.body.orderStatus) === 1 ? orders.payWithCoins(mine(call)) : orders.cancel(mine(call))))
  get('app/tutor/userserviceorder/delete/:id', call => orders.remove(mine(call)))
  post('app/course/onlinecourseorder/delete/:id', call => orders.remove(mine(call)))
}
