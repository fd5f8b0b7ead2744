/*
 * Takes orders for tutors' services from the form to the cashier, and tells the shared sales code
 * how to handle them. `tutorSales` stores what the user wants, and `checkOut` places a payable
 * order whose `goodsId` is the id of that wish. The functions given to `sales.open` go the other
 * way: they look up the wish by `goodsId` and start, end or describe the tutor's work.
 */
import type { Order, TutorOrder, User } from '@domain/records'
import type { Area, Call } from '../../api'
import { rewards } from '@domain/money/earnings'
import { orderTypes } from '@domain/money/orders'
import { own } from '../../refusals'
import { tutorVouchers } from '../../services/money/coupons'
import { wantedBy } from '../../services/tutors/sales'

/** Ordering from tutors. What was ordered is bought like everything else; what follows is their work. */
export const tutorOrders: Area = (
  { get, post },
  { earnings, orders, sales, shownWork, tutorSales, tutorWork, workspaces },
) => {
  const { tutorService: orderType } = orderTypes
  // The wish already carries its trade number in `deviceNo`. Passing it on as `outTradeNo` ties
  // the payable order to the wish.
  function checkOut(user: User, { id: goodsId, deviceNo: outTradeNo }: TutorOrder, totalFee: number, couponsId = 0) {
    // From yuan to whole cents. Rounding is needed because 19.99 * 100 gives 1998.9999999999998,
    // which becomes 1999.
    const shownFee = Math.round(totalFee * 100)
    const placed = orders.place(user, { orderType, goodsId, outTradeNo, couponsId, shownFee })
    // Whoever comes back, for another coupon or after they had cancelled it, has one order.
    const before = orders.records.find({ orderType, goodsId, status: [0, -1] })
    // The order just placed can be among those found, so it is kept by its id. Placing comes
    // first: if that throws, the earlier orders are still there.
    before.filter(({ id }) => id !== placed.id).forEach(order => orders.remove(order))
    return placed
  }

  get('app/tutor/userserviceorder/terms', ({ user, query }) => ({
    isFirstOrder: tutorSales.isFirstOrder(query.tutorId, user),
    customer: tutorSales.told(user),
    abroad: tutorSales.abroad(user),
  }))
  post('app/tutor/userserviceorder/v2/save', ({ user, body }) => ({ orderId: tutorSales.save(user, wantedBy(body)).id }))
  // This form names services by their number in the standard range, and goes straight on to the cashier.
  post('app/tutor/userserviceorder/save', ({ user, body: { userOrderRelateServiceEntityList, couponsId, totalFee, ...body } }) => {
    // The form sends standard numbers while a wish holds ids of the tutor's own offers, so this
    // list translates them. A number without a match becomes id 0. `flag` stands in for `ifChoose`
    // where that is missing, and services with neither are left out.
    const offers = tutorSales.standardOf(body.userOrderRelateTutorEntity.tutorId)
    const order = tutorSales.save(user, wantedBy({
      ...body,
      tutorServiceProvidedList: userOrderRelateServiceEntityList
        .filter(({ flag, ifChoose = flag }) => ifChoose)
        .map(({ id, ifExpedited, flag: _, ...service }) => ({
          ...service,
          id: offers.find(({ serviceFixedId }) => serviceFixedId === id)?.id ?? 0,
          ifNeedExpedited: ifExpedited,
        })),
    }), { asked: { workYear: false } })
    // `??` falls back to the stored fee when no total was sent, but keeps a total of 0.
    checkOut(user, order, totalFee ?? order.orderFee, couponsId)
    return { orderId: order.id }
  })
  post('app/tutor/userserviceorder/v2/saveCharServiceOrder', ({ user, body }) => {
    // The nested parts are flattened into one object. Where names repeat, the service wins over
    // the tutor, and both over the remaining fields.
    const { userOrderRelateTutorEntity, userOrderRelateServiceEntity, userOrderRelateImgEntityList, ...seen } = body
    return {
      orderId: tutorSales.ask(user, {
        ...seen,
        ...userOrderRelateTutorEntity,
        ...userOrderRelateServiceEntity,
        images: userOrderRelateImgEntityList.map(({ imgUrl }) => imgUrl),
      }).id,
    }
  })
  get('tutor/userserviceorder/getTutorServiceByOrderId/:id', ({ user, params }) => ({ userServiceOrder: shownWork.order(params.id, user) }))
  get('app/tutor/userserviceorder/v2/getTutorServiceByOutTradeNo/:outTradeNo', ({ user, params: { outTradeNo } }) => {
    // The number is looked for among the wishes first. If none has it, the payable order leads to
    // the wish through its `goodsId`.
    const id = tutorSales.numbered(outTradeNo, user)?.id ?? orders.get(outTradeNo, user).goodsId
    return { userServiceOrder: shownWork.order(id, user) }
  })

  post('app/tutor/userserviceorder/v2/updateUserServiceOrder', ({ user, body: { id, totalFee, couponsId } }) =>
    void checkOut(user, own(tutorSales.records.get(id), user), totalFee, couponsId))
  // Whatever is sent: only what costs nothing is paid by saying so.
  const payNothing = ({ user, body }: Call<'tutor/userserviceorder/v2/updateUserServiceOrderStatusZero'>) => {
    const order = own(tutorSales.records.get(body.id), user)
    // A bill that is missing or has a negative status isn't settled as it is; `checkOut` places a
    // new one with a shown fee of 0.
    const bill = tutorSales.orderOf(order)
    orders.settle(bill && bill.status >= 0 ? bill : checkOut(user, order, 0), false)
  }
  post('app/tutor/userserviceorder/v2/updateUserServiceOrderStatusZero', payNothing)
  post('tutor/userserviceorder/v2/updateUserServiceOrderStatusZero', payNothing)

  // The `!` relies on the wish still being stored for as long as an order refers to it.
  const wishOf = (goodsId: number) => tutorSales.records.get(goodsId)!
  /** What stays with the house, in yuan, once its tutors and whoever has recommended them have their part. */
  const keptOf = ({ goodsId: orderId, outTradeNo, totalFee }: Order) =>
    totalFee / 100
    - tutorWork.records.sum({ orderId }, 'tutorDeserveFee')
    - earnings.incomes.sum({ outTradeNo, serviceType: rewards }, 'orderDeserveFee')
  // `keptOf` limits the vouchers below. Of a `totalFee` of 10000 cents, or 100 yuan, with 70 for
  // tutors and 5 for rewards, 25 remain. The comparison is strict, so a voucher of 24 yuan is
  // offered and one of 25 isn't.
  sales.open(orderType, {
    applianceType: 2,
    ware(goodsId, user) {
      const ware = tutorSales.ware(goodsId, user)
      // Runs before the ware is returned, so a refusal here stops the purchase.
      workspaces.checkIncluded(goodsId, user)
      return ware
    },
    grant: (_, { goodsId }) => tutorSales.begin(wishOf(goodsId)),
    // `revoke` and `stop` end the work in the same way; they differ just in the arguments they
    // receive.
    revoke: (_, { goodsId }, reason) => tutorWork.end(wishOf(goodsId), reason),
    stop: ({ goodsId }, reason) => tutorWork.end(wishOf(goodsId), reason),
    revokePart: ({ goodsId }, part) => tutorWork.endPart(wishOf(goodsId), part),
    // One that is worth more would pay a tutor's friends for buying on and on.
    vouchers: order => tutorVouchers(order).filter(({ yuan }) => yuan < keptOf(order)),
    recommended: ({ goodsId }) => tutorSales.recommended(goodsId),
    lapse: ({ goodsId }) => tutorWork.lapse(wishOf(goodsId)),
    look(order) {
      const wish = wishOf(order.goodsId)
      // A wish without a tutor id has no chosen tutor yet, so the note says that the platform will
      // arrange one.
      const known = { notes: wish.tutorId ? [] : ['由平台安排导师'] }
      // The work is added for these two statuses alone. It is spread last, so `notes` in it would
      // replace the note above.
      return order.status === 1 || order.status === -2 ? { ...known, ...tutorWork.look(wish, order) } : known
    },
  })
}
