/*
 * Pays for one course and leaves another unpaid, so that the course page shows a purchase while
 * the settlement and payment pages still have something to pay.
 */
import type { SubjectExamples } from '.'
import { orderTypes } from '@domain/money/orders'

export default (({ courses, orders, tutors }, user) => {
  const allCourses = courses.records.find({})
  // The first and the last one, because some of the others are part of a camp.
  const [bought, wanted] = [allCourses[0], allCourses.at(-1)!]
  // Creates a new unpaid order at each call. Only the one for `bought` is paid below.
  const order = (goodsId: number) => orders.create(user, { orderType: orderTypes.course, goodsId })
  const paid = orders.pay(order(bought.id))
  // `courseList` needs a tutor with at least one course; a length of 0 is skipped as falsy.
  return {
    pages: {
      'pages/course/': { courseId: bought.id, orderId: paid.id, outTradeNo: paid.outTradeNo },
      'pages/course/settlement': { courseId: wanted.id },
      'pages/course/payorder': { outTradeNo: order(wanted.id).outTradeNo },
      'pages/community/courseList': { tutorId: tutors.records.find({}).find(({ id }) => courses.byTutor(id).length)!.id },
    },
  }
}) satisfies SubjectExamples
