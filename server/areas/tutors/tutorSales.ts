/*
 * Connects the calls for ordering tutors' services with the shared sales system. A call first
 * saves a tutor order through `tutorSales`; `checkOut` then places a bill whose `goodsId` is that
 * order's id. Once the bill is paid, the handlers registered with `sales.open` find the order by
 * this id and start, end or partly refund the work in `tutorWork`. Fees in requests are in yuan,
 * those in bills in fen.
 */
import type { Order, TutorOrder, User } from '@domain/records'
import type { Area, Call } from '../../api'
import { couponScopes } from '@domain/money/coupons'
import { referralIncomeTypes } from '@domain/money/earnings'
import { orderTypes } from '@domain/money/orders'
import { orderStates } from '@domain/money/orderStates'
import { requireOwn } from '../../refusals'
import { tutorVouchers } from '../../services/money/coupons'
import { orderRequest, settledStates } from '../../services/tutors/tutorSales'

/** Orders of tutors' services. They are paid like all others; `tutorWork` has the calls for the work that follows. */
export const tutorOrders: Area = (
  { get, post },
  { earnings, orders, sales, shownTutorOrders, tutorSales, tutorWork, workspaces },
) => {
  const { tutorService: orderType } = orderTypes
  // `totalFee` is the price in yuan that the buyer saw. It is rounded because a product like 19.9
  // * 100 isn't a whole number in floating point.
  function checkOut(user: User, { id: goodsId, deviceNo: outTradeNo }: TutorOrder, totalFee: number, couponsId = 0) {
    const shownFee = Math.round(totalFee * 100)
    // The new bill is placed before old ones are removed, so if placing throws, the buyer keeps
    // the earlier bill. `place` can also return an existing bill, which is why the filter below
    // spares `placed`.
    const placed = orders.place(user, { orderType, goodsId, outTradeNo, couponsId, shownFee })
    // Removes earlier bills for the same services: one with another coupon, or one that was cancelled.
    const bills = orders.records.find({ orderType, goodsId, status: [orderStates.unpaid, orderStates.cancelled] })
    bills.filter(({ id }) => id !== placed.id).forEach(order => orders.remove(order))
    return placed
  }

  get('app/tutor/userserviceorder/terms', ({ user, query }) => ({
    isFirstOrder: tutorSales.isFirstOrder(query.tutorId, user),
    customer: tutorSales.customerDetails(user),
    abroad: tutorSales.availableAbroad(user),
  }))
  post('app/tutor/userserviceorder/v2/save', ({ user, body }) => ({ orderId: tutorSales.save(user, orderRequest(body)).id }))
  // Unlike `v2/save`, this call identifies services by `serviceFixedId`, and checks the order out at once.
  post('app/tutor/userserviceorder/save', ({ user, body: { userOrderRelateServiceEntityList, couponsId, totalFee, ...body } }) => {
    const offers = tutorSales.standardOf(body.userOrderRelateTutorEntity.tutorId)
    // A service counts as chosen by `ifChoose`, or by `flag` if `ifChoose` is missing. One that
    // the tutor doesn't offer gets the id 0 instead of being dropped silently. This call also
    // accepts a form without `workYear`.
    const order = tutorSales.save(user, orderRequest({
      ...body,
      tutorServiceProvidedList: userOrderRelateServiceEntityList
        .filter(({ flag, ifChoose = flag }) => ifChoose)
        .map(({ id, ifExpedited, flag: _, ...service }) => ({
          ...service,
          id: offers.find(({ serviceFixedId }) => serviceFixedId === id)?.id ?? 0,
          ifNeedExpedited: ifExpedited,
        })),
    }), { required: { workYear: false } })
    // Without a `totalFee`, the fee of the saved order counts as the one shown. A `totalFee` of 0
    // is kept, since `??` only replaces null and undefined.
    checkOut(user, order, totalFee ?? order.orderFee, couponsId)
    return { orderId: order.id }
  })
  post('app/tutor/userserviceorder/v2/saveCharServiceOrder', ({ user, body }) => {
    // The nested parts of the request are merged into one flat object. Later parts win if names
    // collide, and `images` comes last, so nothing in the request can replace it.
    const { userOrderRelateTutorEntity, userOrderRelateServiceEntity, userOrderRelateImgEntityList, ...context } = body
    return {
      orderId: tutorSales.ask(user, {
        ...context,
        ...userOrderRelateTutorEntity,
        ...userOrderRelateServiceEntity,
        images: userOrderRelateImgEntityList.map(({ imgUrl }) => imgUrl),
      }).id,
    }
  })
  get('tutor/userserviceorder/getTutorServiceByOrderId/:id', ({ user, params }) => ({ userServiceOrder: shownTutorOrders.order(params.id, user) }))
  get('app/tutor/userserviceorder/v2/getTutorServiceByOutTradeNo/:outTradeNo', ({ user, params: { outTradeNo } }) => {
    // The number can come from the buyer's device or from a bill. The device number is tried
    // first, and the bill then leads to the order by its `goodsId`.
    const id = tutorSales.byDeviceNo(outTradeNo, user)?.id ?? orders.get(outTradeNo, user).goodsId
    return { userServiceOrder: shownTutorOrders.order(id, user) }
  })

  post('app/tutor/userserviceorder/v2/updateUserServiceOrder', ({ user, body: { id, totalFee, couponsId } }) =>
    void checkOut(user, requireOwn(tutorSales.records.get(id), user), totalFee, couponsId))
  // Completes an order that costs nothing. `settle` refuses all others.
  const completeFreeOrder = ({ user, body }: Call<'tutor/userserviceorder/v2/updateUserServiceOrderStatusZero'>) => {
    const order = requireOwn(tutorSales.records.get(body.id), user)
    const bill = tutorSales.billOf(order)
    // A bill with a negative status, such as a refunded one, can't be completed, so a new one is
    // placed with a shown price of 0.
    orders.settle(bill && bill.status >= 0 ? bill : checkOut(user, order, 0), false)
  }
  post('app/tutor/userserviceorder/v2/updateUserServiceOrderStatusZero', completeFreeOrder)
  post('tutor/userserviceorder/v2/updateUserServiceOrderStatusZero', completeFreeOrder)

  const orderOf = (goodsId: number) => tutorSales.records.get(goodsId)!
  /** What the platform keeps of an order, in yuan, after the shares of tutors and referrers. */
  const platformIncome = ({ goodsId: orderId, outTradeNo, totalFee }: Order) =>
    totalFee / 100
    - tutorWork.records.sum({ orderId }, 'tutorDeserveFee')
    - earnings.incomes.sum({ outTradeNo, serviceType: referralIncomeTypes }, 'orderDeserveFee')
  // An order of 129 yuan with a tutor's fee of 90 and no referral leaves the platform 39, so a
  // voucher of 5 yuan is given. One that equals the remainder is withheld too.
  sales.open(orderType, {
    applianceType: couponScopes.tutors,
    // The result of `checkIncluded` isn't used, so it can only stop the sale by throwing.
    product(goodsId, user) {
      const product = tutorSales.product(goodsId, user)
      workspaces.checkIncluded(goodsId, user)
      return product
    },
    grant: (_, { goodsId }) => tutorSales.begin(orderOf(goodsId)),
    revoke: (_, { goodsId }, reason) => tutorWork.endOrder(orderOf(goodsId), reason),
    stop: ({ goodsId }, reason) => tutorWork.endOrder(orderOf(goodsId), reason),
    revokePart: ({ goodsId }, part) => tutorWork.refundPart(orderOf(goodsId), part),
    // If a voucher was worth more than the platform keeps, tutors could profit from endless orders by their friends.
    vouchers: order => tutorVouchers(order).filter(({ yuan }) => yuan < platformIncome(order)),
    referral: ({ goodsId }) => tutorSales.referral(goodsId),
    automaticRefund: ({ goodsId }) => tutorWork.automaticRefund(orderOf(goodsId)),
    details(bill) {
      const order = orderOf(bill.goodsId)
      // A `tutorId` of 0 means that the buyer left the choice to the platform. Details of the work
      // are added once the bill has a settled status.
      const notes = order.tutorId ? [] : ['由平台安排导师']
      return settledStates.includes(bill.status) ? { notes, ...tutorWork.orderDetails(order, bill) } : { notes }
    },
  })
}
