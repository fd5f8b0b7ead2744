/*
 * Takes one user through the stages of tutor work and returns the pages that show them: a meeting
 * that is bought, delivered and closed, an answered question, and one that still waits. The same
 * user is then made a tutor, if they aren't one yet, and gets a copy of an evaluated work item,
 * because some pages show the tutor's side.
 */
import type { SubjectExamples } from '.'
import { orderTypes } from '@domain/money/orders'
import { basePrice } from '@domain/tutors/fees'
import { noChoice, noCustomer } from '@domain/tutors/orderForm'

export default ((
  { consultations, evaluations, tutorMarket, orders, revisions, tutors, tutorSales, users, tutorWork },
  { id: userId },
) => {
  const user = users.get(userId)!
  const tutor = tutors.records.first({ tutorNameEn: '乔老师' })!
  const offer = (type: number) => tutorMarket.offersOf(tutor).find(({ serviceType }) => serviceType === type)!
  // `goodsId` is the id of the tutor order. Paying for it must come first, because the work is
  // then looked up by that id, not by the id of the payment.
  const bought = (goodsId: number) => {
    orders.pay(orders.create(users.get(userId)!, { orderType: orderTypes.tutorService, goodsId }))
    return tutorWork.records.first({ orderId: goodsId })!
  }
  const customer = {
    ...noCustomer,
    userName: '小红',
    userPhone: '13800000000',
    userWechat: 'xiaohong',
    targetIndustry: '互联网',
    targetPosition: '运营',
  }
  const meeting = bought(
    tutorSales.save(user, {
      tutorId: tutor.id,
      services: [{ ...noChoice, serviceId: offer(1).id }],
      customer,
      orderFee: basePrice(offer(1)),
      shareUserId: 0,
    }).id,
  )
  // The work is read again by its id before delivering and closing, so that both steps get the
  // stored record and not the object from the purchase.
  tutorWork.open(meeting)
  revisions.deliver(tutorWork.records.get(meeting.id)!, { text: '先写下三件会忘记时间的事', remark: '' })
  tutorWork.close(tutorWork.records.get(meeting.id)!, 'buyer')
  const ask = (question: string) => bought(
    tutorSales.ask(user, {
      tutorId: tutor.id,
      question: question.repeat(3),
      images: [],
      orderFee: basePrice(offer(2)),
      shareUserId: 0,
    }).id,
  )
  // Just the first question is answered below, so that the reply page has one that is still open.
  const [question, waiting] = [ask('两份录用通知怎么选？'), ask('期望薪资那一栏怎么填？')]
  consultations.answer(question, '先看哪一份的直属上司愿意教你，再看钱。'.repeat(2), [])

  // `status: 4` is a former tutor, who still sees their work.
  const own
    = tutors.records.first({ userId })
      ?? tutors.add({ userId, status: 4, tutorNameEn: '小红', photo: tutor.photo, job: '用户运营' })
  // Skips evaluations whose `serviceItemId` is 0, as the work item and its order are needed next.
  const sample = evaluations.records.find().find(({ serviceItemId }) => serviceItemId)!
  const item = tutorWork.records.get(sample.serviceItemId)!
  // The ids returned by the inserts link the copies: order to work item, work item to evaluation.
  const { id: orderId } = tutorSales.records.insert(tutorSales.records.get(item.orderId)!)
  const done = tutorWork.records.insert({ ...item, orderId, tutorId: own.id })
  evaluations.records.insert({ ...sample, about: `tutor-${own.id}`, serviceItemId: done.id })

  return {
    pages: {
      'pages/service/': { serviceId: meeting.id },
      'pages/service/user/chatUser': { serviceId: question.id },
      'pages/service/tutor/chat': { serviceId: question.id },
      'pages/service/tutor/chatReply': { serviceId: waiting.id },
      'pages/service/tutor/shareEvaluation': { serviceId: done.id },
      'pages/service/tutor/myService': { tutorId: tutor.id, serviceId: offer(1).id },
      'pages/wechat/': { serviceItemId: meeting.id, orderId: meeting.orderId },
    },
  }
}) satisfies SubjectExamples
