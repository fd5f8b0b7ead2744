/*
 * Creates three orders for the same meeting with one tutor, each stopped at a different stage, and
 * returns the pages that show them. One is paid, one has a payment that is still open, and one has
 * no payment yet. It also names the pages that redirect this user or are empty for them.
 */
import type { SubjectExamples } from '.'
import { orderTypes } from '@domain/money/orders'
import { basePrice } from '@domain/tutors/fees'
import { noChoice, noCustomer } from '@domain/tutors/orderForm'

export default (({ tutorMarket, orders, tutors, tutorSales, users }, { id }) => {
  const user = users.get(id)!
  const tutor = tutors.records.first({ tutorNameEn: '江河' })!
  const meeting = tutorMarket.offersOf(tutor).find(({ serviceType }) => serviceType === 1)!
  const customer = { ...noCustomer, userName: '小红', userPhone: '13800000000', userWechat: 'xiaohong' }
  // A function, because each page state needs an order of its own: paying for a shared one would
  // change the other pages too.
  const order = () =>
    tutorSales.save(user, {
      tutorId: tutor.id,
      services: [{ ...noChoice, serviceId: meeting.id }],
      customer,
      orderFee: basePrice(meeting),
      shareUserId: 0,
    })
  const buy = (goodsId: number) => orders.create(user, { orderType: orderTypes.tutorService, goodsId })
  // The success pages find the order by the `outTradeNo` of its payment, whereas the settlement
  // pages take the id of the tutor order itself.
  const { outTradeNo } = orders.pay(buy(order().id))
  const waiting = buy(order().id)
  const orderId = order().id
  const ofTutor = { tutorId: tutor.id }

  return {
    pages: {
      'pages/tutor/tutorDetails': ofTutor,
      'pages/tutor/tutorService': { ...ofTutor, serviceId: meeting.id },
      'pages/tutor/chooseService': ofTutor,
      'pages/tutor/userOrder': { ...ofTutor, services: meeting.id },
      'pages/tutor/userChatOrder': ofTutor,
      'pages/tutor/settlement': { orderId },
      'pages/tutor/payService': { orderId },
      'pages/tutor/payorder': { outTradeNo: waiting.outTradeNo },
      'pages/tutor/paySuccess': { outTradeNo },
      'pages/mentor-tutor/tutorDetails': ofTutor,
      'pages/mentor-tutor/chooseServe': { standard: true },
      'pages/mentor-tutor/orderDetails': { orderId },
      'pages/mentor-tutor/paySuccess': { outTradeNo },
    },
    // This page is only for tutors, so other users are redirected.
    redirects: { 'pages/tutor/editInfo': 'pages/tutor/rate' },
    empty: ['pages/tutor/rate', 'pages/tutor/editInfo'],
  }
}) satisfies SubjectExamples
