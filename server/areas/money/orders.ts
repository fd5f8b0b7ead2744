import type { User } from '@domain/records'
import type { Area } from '../../api'
import type { Asked } from '../../listPage'
import { orderTabs } from '@domain/money/orders'
import { own } from '../../refusals'

/** What the user has bought or still wants to pay. */
export const orderList: Area = ({ get, post }, { orders }) => {
  const lists = [
    ['app/member/getMyMemberOrderPage', 'member'],
    ['app/course/onlinecourseorder/list', 'course'],
    ['app/project/jobtrainingcamp/orderList', 'camp'],
  ] as const
  const page = ({ user, query }: { user: User, query: Asked }, tab: (typeof orderTabs)[number]['id']) =>
    orders.records.page({ userId: user.id, orderType: orderTabs.find(({ id }) => id === tab)!.orderTypes }, query, {
      show: orders.show,
    })
  for (const [path, tab] of lists)
    get(path, call => ({ list: page(call, tab) }))
  for (const ask of [get, post])
    ask('app/member/getMyMemberOrder', ({ user }) => ({ list: page({ user, query: { limit: 100 } }, 'member').records }))
  get('app/tutor/userserviceorder/v2/list', call => ({ page: page(call, 'service') }))

  // One list of numbers serves all kinds: an id never means another one's order.
  const mine = (id: unknown, user: User) => own(orders.records.get(id), user)
  for (const path of ['app/member/cancleMyMemberOrder', 'app/tutor/userserviceorder/update'] as const)
    post(path, ({ user, body }) => void orders.cancel(mine(body.id, user)))
  // Coins pay here as well.
  post('app/course/onlinecourseorder/update', ({ user, body }) => {
    const order = mine(body.id, user)
    if (body.orderStatus === 1)
      orders.payWithCoins(order)
    else
      orders.cancel(order)
  })
  get('app/tutor/userserviceorder/delete/:id', ({ user, params }) => orders.remove(mine(params.id, user)))
  post('app/course/onlinecourseorder/delete/:id', ({ user, params }) => orders.remove(mine(params.id, user)))
}
