import type { Area } from '../../api'
import { own, paged } from '../../api'

/** What the user has bought or still wants to pay. */
export const orderList: Area = ({ get, post }, { orders }) => {
  get('app/member/getMyMemberOrderPage', ({ user, query }) => ({ list: paged(orders.of(user), query) }))

  post('app/member/cancleMyMemberOrder', ({ user, body }) => {
    orders.cancel(own(orders.records.get(body.id), user))
  })
}
