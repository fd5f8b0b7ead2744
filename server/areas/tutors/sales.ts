import type { Area, Call } from '../../api'
import { orderTypes } from '@domain/money/orders'
import { own } from '../../refusals'

/** Ordering from tutors. What was ordered is bought like everything else; what follows is their work. */
export const tutorOrders: Area = ({ get, post }, { orders, tutorSales, work }) => {
  get('app/tutor/userserviceorder/terms', ({ user, query }) => ({
    isFirstOrder: tutorSales.isFirstOrder(query.tutorId, user),
    customer: tutorSales.told(user),
  }))
  for (const path of ['app/tutor/userserviceorder/v2/save', 'app/tutor/userserviceorder/save'] as const)
    post(path, ({ user, body }) => ({ orderId: tutorSales.save(user, body).id }))
  post('app/tutor/userserviceorder/v2/saveCharServiceOrder', ({ user, body }) => ({ orderId: tutorSales.ask(user, body).id }))
  get('tutor/userserviceorder/getTutorServiceByOrderId/:id', ({ user, params }) => ({ userServiceOrder: tutorSales.shown(params.id, user) }))
  get('app/tutor/userserviceorder/v2/getTutorServiceByOutTradeNo/:id', ({ user, params }) =>
    ({ userServiceOrder: tutorSales.shown(orders.get(params.id, user).goodsId, user) }))

  const { tutorService: orderType } = orderTypes
  post(
    'app/tutor/userserviceorder/v2/updateUserServiceOrder',
    ({ user, body: { id: goodsId, totalFee, couponsId } }) => ({
      orderInfo: orders.show(
        orders.create(user, { orderType, goodsId, couponsId, shownFee: Math.round(totalFee * 100) }),
      ),
    }),
  )
  // Whatever is sent: only what costs nothing is paid by saying so.
  const payNothing = ({ user, body }: Call<'tutor/userserviceorder/v2/updateUserServiceOrderStatusZero'>) => {
    const { id: goodsId } = own(tutorSales.records.get(body.id), user)
    if (tutorSales.orderOf({ id: goodsId })?.status !== 1)
      orders.create(user, { orderType, goodsId, shownFee: 0 })
  }
  post('app/tutor/userserviceorder/v2/updateUserServiceOrderStatusZero', payNothing)
  post('tutor/userserviceorder/v2/updateUserServiceOrderStatusZero', payNothing)

  const wishOf = (goodsId: number) => tutorSales.records.get(goodsId)!
  orders.sells(orderType, {
    applianceType: 2,
    ware: (goodsId, user) => tutorSales.ware(goodsId, user),
    grant: (_, { goodsId }) => tutorSales.begin(wishOf(goodsId)),
    revoke: (_, { goodsId }) => work.end(wishOf(goodsId)),
    recommended: ({ goodsId }) => tutorSales.recommended(goodsId),
    lapse: ({ goodsId }) => work.lapse(wishOf(goodsId)),
    successUrl: '/pages/tutor/paySuccess',
    shop: ({ goodsId }) => wishOf(goodsId).tutorId ? `/pages/tutor/tutorDetails?tutorId=${wishOf(goodsId).tutorId}` : '/pages/tutor/index',
    look(order) {
      const wish = wishOf(order.goodsId)
      const known = { notes: wish.tutorId ? [] : ['由平台安排导师'] }
      return order.status === 1 || order.status === -2 ? { ...known, ...work.look(wish, order) } : known
    },
  })
}
