/*
 * Follows paid services through the work of the tutor: reading, delivering, objections,
 * confirmation, payment, refunds and deadlines. `setUp` gives a buyer and the tutor Vivian, who
 * act through the server's calls as `student` and `tutor`, while `buy` and `ask` prepare paid
 * orders directly through the services. The state of a work item decides which calls are accepted,
 * and the tutor's income appears when an item is confirmed, by the buyer or by a deadline. `wait`
 * moves the shared clock and then runs what is due, so the order of calls and waits matters in
 * each test.
 */
import type { Order, User } from '@domain/records'
import { orderTypes } from '@domain/money/orders'
import { taskIds } from '@domain/money/tasks'
import { basePrice } from '@domain/tutors/fees'
import { orderState } from '@domain/tutors/items'
import { itemStates } from '@domain/tutors/itemStates'
import { offerFrom } from '@domain/tutors/offers'
import { noChoice, noCustomer } from '@domain/tutors/orderForm'
import { createServer } from '@server/app'
import { expect, it } from 'vitest'
import { callsFrom } from '../../../tests/calls'
import { codeTo } from '../../../tests/codes'

const contact = { ...noCustomer, userName: '林小满', userPhone: '13800000001', userWechat: 'xiaoman', workYear: 1, targetIndustry: '互联网', targetPosition: '运营' }
const question = '两份录用通知怎么选？'.repeat(4)

/** A server with a buyer and the tutor Vivian, who can both send requests. */
function setUp() {
  // The date is a Monday, which matters for deadlines that count working days. Tests replace
  // `clock.now`, and the server reads the new value through the function below.
  const clock = { now: new Date('2026-03-02T10:00:00') }
  const { services, fetch } = createServer({ now: () => clock.now })
  const { deadlines, tutorMarket, orders, resumes, sessions, tutors, tutorSales, users, tutorWork } = services
  const buyer = users.create({ tel: '13800000001', userName: '林小满' })
  const resume = resumes.create(buyer, { basic: { name: '林小满' }, sort: [], info: {} })
  const vivian = tutors.records.first({ tutorNameEn: 'Vivian' })!
  // Needs no more than an id, so it serves tutors' accounts, strangers and the buyer alike. Each
  // use starts a separate session.
  const phone = ({ id }: Pick<User, 'id'>) => callsFrom(sessions.start({ id }), fetch)
  const pay = (goodsId: number) =>
    orders.pay(orders.create(users.get(buyer.id)!, { orderType: orderTypes.tutorService, goodsId }))
  return {
    services,
    buyer,
    pay,
    phone,
    clock,
    resume,
    vivian,
    student: phone(buyer),
    tutor: phone({ id: vivian.userId! }),
    stranger: phone(users.create({ tel: '13800000009' })),
    /** Buys Vivian's services with these names. An object changes the buyer's choices. */
    buy(...wanted: (string | Partial<typeof noChoice>)[]) {
      // Names are matched against Vivian's offers. An unknown name is dropped without an error,
      // and the items follow the order of the offers, not that of the arguments.
      const names = wanted.filter(entry => typeof entry === 'string')
      const choice = Object.assign({}, ...wanted.filter(entry => typeof entry !== 'string'))
      const chosen = tutorMarket.offersOf(vivian).filter(({ serviceName }) => names.includes(serviceName))
      const orderFee = chosen.reduce((sum, offer) => sum + basePrice(offer), 0)
      // `choice` comes after the defaults, so it can replace the resume or set a time, but
      // `serviceId` comes last and can't be changed by it.
      const request = {
        tutorId: vivian.id,
        services: chosen.map(({ id }) => ({ ...noChoice, userSubmitCvId: resume.id, ...choice, serviceId: id })),
        customer: contact,
        orderFee,
        shareUserId: 0,
      }
      const order = pay(tutorSales.save(buyer, request).id)
      return { order, items: tutorWork.records.find({ orderId: order.goodsId }) }
    },
    ask() {
      const order = pay(
        tutorSales.ask(buyer, { tutorId: vivian.id, question, images: [], orderFee: 39, shareUserId: 0 }).id,
      )
      return { order, id: tutorWork.records.first({ orderId: order.goodsId })!.id }
    },
    /** Lets some days pass. */
    wait(days: number) {
      // `days` may be a fraction: 0.5 adds 43,200,000 ms. The clock jumps in one step without
      // heartbeats, so this doesn't imitate a server that keeps running.
      clock.now = new Date(clock.now.getTime() + days * 86_400_000)
      deadlines.runDue()
    },
    state: (id: number) => tutorWork.records.get(id)!.serviceStatus,
    /** What the tutor has earned with an order. */
    income: ({ outTradeNo }: Order) =>
      services.earnings.incomes
        .find({ userId: vivian.userId, outTradeNo })
        .map(({ orderDeserveFee }) => orderDeserveFee),
  }
}

// The order also contains the revision of a resume. This must not lead the server to demand a
// revised resume for the custom service, whose result is plain text.
it.each([
  ['求职信', '求职信润色'],
  ['简历修改', '作品集点评'],
])('the text for a custom service in the category %s can be delivered, even if the order has a resume', async (category, serviceName) => {
  const { buy, services: { tutorMarket }, tutor, vivian } = setUp()
  const offer = { category, serviceName, prices: [60], extent: '一轮', serviceDescribe: '', preparation: '' }
  tutorMarket.offers.insert({ ...offerFrom(offer), tutorId: vivian.id })
  const { id } = buy('中文简历修改', serviceName).items.find(item => item.serviceName === serviceName)!
  // The tutor has to accept the service by reading the order before anything can be delivered.
  await tutor('app/serviceorder/tutor/readOrder', { id, serviceStatus: itemStates.underway })
  expect(await tutor('app/serviceorder/tutor/deliver', { id, text: '尊敬的李经理：' })).toMatchObject({ code: 0 })
})

it('a resume is revised in a copy, delivered in versions, and saved by the buyer', async () => {
  const { buy, income, resume, services: { resumes, tasks, users }, state, stranger, student, tutor, vivian } = setUp()
  const { order, items: [{ id, submitCvId, gmtEndService }] } = buy('中文简历修改')
  // The deadline of the service is after four working days.
  expect(gmtEndService).toBe('2026-03-06 10:00:00')
  for (const path of [`app/serviceorder/tutor/getTutorRelateServiceByServiceId/${id}`, `tutorcv/getResumeInfo/${submitCvId}`])
    expect(await stranger(path)).toMatchObject({ code: 404 })
  // The buyer can see the service but can't mark it as done in the tutor's place; for this call
  // the item doesn't exist for them.
  expect(await student('app/serviceorder/tutor/updateServiceStatus', { id })).toMatchObject({ code: 404 })

  // The tutor sees the snapshot, not the buyer's later changes.
  resumes.basics.update(resumes.basic(resume.id).id, { name: '别的', email: 'new@mail.cn' })
  expect((await tutor(`tutorcv/cvbasic/getCvBasicInfoByResumeId/${submitCvId}`)).cvBasicEntity.name).toBe('林小满')

  await tutor('app/serviceorder/tutor/readOrder', { id })
  // A revision can't be completed before something was delivered, or the deadline for objections
  // would start without a result.
  expect((await tutor('app/serviceorder/tutor/updateServiceStatus', { id })).msg).toBe('请先把修改稿交给学员')
  const { cvId } = await tutor('app/serviceorder/tutor/reviseCv', { id })
  // A repeated request returns the same working copy, so a second tap doesn't discard or split the
  // tutor's edits.
  expect((await tutor('app/serviceorder/tutor/reviseCv', { id })).cvId).toBe(cvId)
  // The working copy belongs to the tutor's account technically, but it must not appear among
  // their own resumes or, as the next line checks, earn them the reward for creating one.
  expect(resumes.exceptOnline({ id: vivian.userId! })).toEqual([])
  expect(tasks.report(users.get(vivian.userId!)!, taskIds.createResume).taskFlag).toBe(false)
  await tutor('app/cv/updateCvBasicInfoByResumeId', { resumeId: cvId, phone: contact.userPhone, expectJob: '用户运营', targetCityName: '杭州' })
  // The wanted job in a revised resume must not become the tutor's own.
  expect(users.jobInfo({ id: vivian.userId! })?.preferenceCity ?? '').toBe('')
  await tutor('app/serviceorder/tutor/deliver', { id, remark: '目标写清楚' })
  await student('app/serviceorder/user/returnResult', { id, note: '再改一处' })
  // Changes the working copy after the first delivery. The first version must keep the old job,
  // which proves that each delivery is a copy of its own.
  resumes.basics.update(resumes.basic(cvId).id, { expectJob: '海外用户运营' })
  await tutor('app/serviceorder/tutor/deliver', { id })

  const { toturCvEntityList: versions } = await student('tutorcv/getHistoryCvSubmit', { orderId: order.goodsId, serviceId: 1 })
  const jobs = await Promise.all(
    versions.map(
      async (version: any) =>
        (await student(`tutorcv/cvbasic/getCvBasicInfoByResumeId/${version.id}`)).cvBasicEntity.expectJob,
    ),
  )
  // Versions are listed from newest to oldest. `Promise.all` keeps that order whichever answer
  // arrives first.
  expect(jobs).toEqual(['海外用户运营', '用户运营'])
  for (let times = 0; times < 2; times++)
    expect(await student(`app/tutor/userserviceorder/sendTutorCvToMyCvList/${versions[0].id}`, {})).toMatchObject({ code: 0 })
  const own = resumes.exceptOnline(users.by({ tel: '13800000001' })!)
  // The original and one saved revision: saving the same version twice must not add a third
  // resume.
  expect(own).toHaveLength(2)
  const kept = own.find(({ resumeName }) => resumeName === '林小满的简历（导师修改）')!
  expect(kept.score).toBeGreaterThan(0)
  // The email wasn't edited by the tutor, so the buyer's current one is used.
  expect(resumes.basic(kept.id)).toMatchObject({ phone: contact.userPhone, email: 'new@mail.cn' })

  await tutor('app/serviceorder/tutor/updateServiceStatus', { id })
  // Marking the service as done isn't enough for a payment. The income appears after the buyer's
  // confirmation, and a second confirmation is refused, so the 90 yuan are paid once.
  expect(income(order)).toEqual([])
  await student('app/serviceorder/user/updateConfirmOrderOver', { id })
  expect((await student('app/serviceorder/user/updateConfirmOrderOver', { id })).code).toBe(1)
  expect([state(id), income(order)]).toEqual([2, [90]])
  // A `delFlag` of 0 means deleted. The tutor loses the working copy when the service is
  // confirmed, and with it the buyer's data.
  expect(resumes.records.get(cvId)!.delFlag).toBe(0)
})

it('a tutor\'s letter doesn\'t become the default for other applications', async () => {
  const { buy, buyer, services: { coverLetters, tutorMarket }, student, tutor, vivian } = setUp()
  const offer = { category: '求职信', serviceName: '中文求职信修改', prices: [60], extent: '一轮', serviceDescribe: '', preparation: '' }
  tutorMarket.offers.insert({ ...offerFrom(offer), tutorId: vivian.id })
  // The offer was inserted without a number, but `offerFrom` recognises the standard service by
  // its name, so the item carries the fixed id 5.
  const { id } = buy('中文简历修改', '中文求职信修改').items.find(({ serviceFixedId }) => serviceFixedId === 5)!
  await tutor('app/serviceorder/tutor/readOrder', { id })
  await tutor('app/serviceorder/tutor/deliver', { id, text: '尊敬的李经理：' })
  await student('tutor/userserviceorder/v2/sendTutorEmailToMyEmailList', { tutorSendEmail: '尊敬的李经理：', serviceFixedId: 5 })
  // The letter is stored among the buyer's Chinese ones, but `defaultJobEmailInfo` stays null,
  // because a text written for one employer would be wrong for the next.
  expect(coverLetters.of(buyer)).toMatchObject({ langChn: 1, defaultJobEmailInfo: null })
})

it('each service is evaluated once, and finished work is paid automatically if the buyer doesn\'t object', async () => {
  const { buy, income, services: { evaluations, messages }, state, student, tutor, vivian, wait } = setUp()
  // The tutor may already have evaluations on a new server, so the test compares with this count
  // instead of expecting exactly two.
  const before = evaluations.records.count({ about: `tutor-${vivian.id}` })
  const { order, items: [revision, meeting] } = buy('中文简历修改', '面试辅导')
  const evaluation = { userScore: 4, userEvaluation: '讲得明白', ifAnonymous: true }
  await tutor('app/serviceorder/tutor/readOrder', { id: meeting.id })
  await tutor('app/serviceorder/tutor/updateServiceStatus', { id: meeting.id })
  // An evaluation is refused while the service is done but not yet confirmed.
  expect((await student('app/serviceorder/user/saveEvalute', { relateServiceId: meeting.id, ...evaluation })).code).toBe(1)
  // After 15 days the time for objections is over and the meeting is confirmed without the buyer.
  // The revision wasn't finished, so it earns nothing yet.
  wait(15)
  expect([state(meeting.id), income(order)]).toEqual([2, [meeting.tutorDeserveFee]])
  await tutor('app/serviceorder/tutor/readOrder', { id: revision.id })
  const confirm = () => student('app/serviceorder/user/updateConfirmOrderOver', { id: revision.id })
  // The buyer can't confirm a service without a result. After the delivery below it works, even
  // though the tutor never marked the revision as done.
  expect((await confirm()).msg).toBe('服务还没有完成，完成后再确认')
  await tutor('app/serviceorder/tutor/reviseCv', { id: revision.id })
  await tutor('app/serviceorder/tutor/deliver', { id: revision.id })
  await confirm()
  for (let times = 0; times < 2; times++)
    await tutor('app/serviceorder/tutor/invitationUserEvaluate', { id: revision.id })
  expect(messages.records.count({ title: '导师邀请您评价' })).toBe(1)
  // The meeting comes twice. Its second evaluation must not be counted, so two are added and not
  // three.
  for (const { id } of [meeting, revision, meeting])
    await student('app/serviceorder/user/saveEvalute', { relateServiceId: id, ...evaluation })
  expect(evaluations.records.count({ about: `tutor-${vivian.id}` })).toBe(before + 2)

  await tutor('app/serviceorder/tutor/replyEvaluation', { id: meeting.id, reply: '加油' })
  const { userOrderRelateService } = await tutor(`app/serviceorder/tutor/getTutorRelateServiceByServiceId/${meeting.id}`)
  expect(userOrderRelateService.tutorEvaluation).toMatchObject({ userName: '匿名用户', serviceName: '面试辅导', tutorReply: '加油' })
})

it('all tutors of a standard order can read the buyer\'s resume', async () => {
  const { buyer, pay, phone, resume, services: { tutorSales, tutorWork } } = setUp()
  const services = [
    { ...noChoice, serviceId: 1, userSubmitCvId: resume.id },
    { ...noChoice, serviceId: 3, gmtReservation: '2026-03-09', reservationStart: '20:00' },
  ]
  const request = { tutorId: 0, services, customer: { ...contact, remark: '运营还是产品？' }, shareUserId: 0 }
  const { goodsId: orderId } = pay(tutorSales.save(buyer, request).id)
  const items = tutorWork.records.find({ orderId })
  // The loop proves little if one tutor gets both services, so the test first makes sure that
  // there are two.
  expect(new Set(items.map(({ tutorId }) => tutorId)).size).toBe(2)
  for (const item of items) {
    const tutor = phone({ id: tutorWork.tutorOf(item).userId! })
    const { userOrderRelateService } = await tutor(`app/serviceorder/tutor/getTutorRelateServiceByServiceId/${item.id}`)
    // Only the revision was ordered with a resume, yet the tutor of the meeting also gets a
    // `submitCvId` and has the right to open it.
    const { submitCvId } = userOrderRelateService.userOrderRelateInfoEntity
    expect((await tutor(`tutorcv/getResumeInfo/${submitCvId}`)).code).toBe(0)
  }
})

it('the time of a meeting must be confirmed by the tutor', async () => {
  const { buy, student, tutor } = setUp()
  const { items: [{ id }] } = buy('面试辅导')
  const path = 'tutor/userorderrelateservice/v2/updateServiceTime'
  const seen = async () => (await student(`app/serviceorder/tutor/getTutorRelateServiceByServiceId/${id}`)).userOrderRelateService
  expect((await student(path, { id, gmtReservation: '2026-03-01', reservationStart: '20:00' })).msg).toBe('请选择将来的时间')
  await student(path, { id, gmtReservation: '2026-03-05', reservationStart: '20:00' })
  // A meeting lasts an hour, so a start at 20:00 gives an end at 21:00. A new time from the buyer
  // is unconfirmed until the tutor agrees.
  expect(await seen()).toMatchObject({ serviceTimeConfirm: 0, gmtEndService: '2026-03-05 21:00:00' })
  await tutor('tutor/userorderrelateservice/confirmServiceTime', { id })
  expect(await seen()).toMatchObject({ serviceTimeConfirm: 1 })
  // A repeated request adds no second comment, and a comment doesn't cancel the agreed time.
  const word = { id, gmtReservation: '2026-03-05', reservationStart: '20:00', note: '我会提前十分钟上线' }
  await student(path, word)
  await student(path, word)
  expect(await seen()).toMatchObject({ serviceTimeConfirm: 1 })
  expect((await seen()).steps.filter(({ note }: { note?: string }) => note === word.note)).toHaveLength(1)
  const day = async (chooseDate: string) =>
    (
      await tutor(`app/serviceorder/tutor/userServiceWechatTaskList?chooseDate=${chooseDate}`)
    ).userServiceOrderTaskList.map((item: any) => item.id)
  expect([await day('2026-03-05'), await day('2026-03-06')]).toEqual([[id], []])

  // The calendar shows the meeting on the day when it begins, even if it ends on the next one.
  await student(path, { id, gmtReservation: '2026-03-06', reservationStart: '23:30' })
  expect(await day('2026-03-06')).toEqual([id])
  expect(await student('app/serviceorder/tutor/userServiceWechatTaskList?chooseDate=2026-03-07'))
    .toMatchObject({ userServiceOrderTaskListOther: [], dateList: ['2026-03-06'] })
})

it('a wished time in the past is ignored, and a tutor can only confirm the time that they were shown', async () => {
  const { buy, services: { tutorWork }, student, tutor } = setUp()
  const { items: [{ id }] } = buy('面试辅导')
  const set = (gmtReservation: string) =>
    student('tutor/userorderrelateservice/updateServiceTime', { id, gmtReservation, reservationStart: '20:00' })
  await set('2026-03-05')
  const seen = { id, gmtReservation: '2026-03-05', reservationStart: '20:00' }
  await set('2026-03-06')
  // The tutor's request contains the time on their screen, 5 March, but the buyer has since moved
  // the meeting. It is refused, and the message names the current time so that the tutor can
  // decide again.
  expect((await tutor('tutor/userorderrelateservice/confirmServiceTime', seen)).msg).toContain('3月6日 20:00')
  expect(tutorWork.records.get(id)!.ifTimeConfirmed).toBe(0)

  const late = buy('面试辅导', { gmtReservation: '2026-03-01', reservationStart: '20:00' }).items[0]
  // The purchase isn't refused because of a past time. The wish is emptied together with the
  // deadline derived from it, and the two can arrange a new time.
  expect(late).toMatchObject({ gmtReservation: '', gmtEndService: '' })
})

it('a meeting that was marked as done too early isn\'t paid before it took place', async () => {
  const { buy, income, services: { messages }, buyer, state, student, tutor, wait } = setUp()
  const { order, items: [{ id, tutorDeserveFee }] } = buy('面试辅导', { gmtReservation: '2026-03-27', reservationStart: '20:00' })
  await tutor('app/serviceorder/tutor/readOrder', { id })
  await tutor('app/serviceorder/tutor/updateServiceStatus', { id })
  // The time for objections is counted from the meeting, not from the early click: 27 March plus
  // 14 days is 10 April.
  expect(JSON.stringify(messages.records.find({ userId: buyer.id }))).toContain('有意见请在4月10日前提出')
  // The buyer can object until the end of that day.
  wait(39.5)
  expect([state(id), income(order)]).toEqual([1, []])
  wait(0.5)
  expect([state(id), income(order)]).toEqual([2, [tutorDeserveFee]])

  // A time in the past can't be confirmed.
  const late = buy('面试辅导', { gmtReservation: '2026-04-12', reservationStart: '20:00' }).items[0]
  // The clock goes from 11 to 14 April, past the meeting on 12 April that nobody confirmed.
  // Neither side can then settle it by a confirmation.
  wait(3)
  expect((await tutor('tutor/userorderrelateservice/confirmServiceTime', { id: late.id })).msg).toContain('已经过了')
  expect((await student('app/serviceorder/user/updateConfirmOrderOver', { id: late.id })).code).toBe(1)
})

it('both sides can send messages up to the limit, and are informed about them at once', async () => {
  const { ask, income, services: { live, sessions, users }, stranger, student, tutor, vivian } = setUp()
  const { id, order } = ask()
  const heard: string[] = []
  // Both listeners write into the same array, so a notification that reached the wrong user would
  // show up in the comparison below.
  live.listen(sessions.start(users.get(vivian.userId)!), about => heard.push(about))
  live.listen(sessions.start(users.create({ tel: '13800000008' })), () => heard.push('a stranger'))
  // An unknown session isn't connected, and the caller learns this from the missing return value.
  expect(live.listen('', () => {})).toBeUndefined()

  // The buyer can't add messages before the tutor has given the first answer.
  expect((await student('app/serviceorder/tutor/sendMessageToTutor', { relateServiceId: id, sendContent: '在吗' })).code).toBe(1)
  await tutor(`app/serviceorder/tutor/startAnswerChatService/${id}`, {})
  await tutor('app/serviceorder/tutor/repalyChatServiceTutor', { id, answerQuestion: '先看哪一份的直属上司愿意教你。'.repeat(3) })
  // Forgets what was heard about the payment and the first answer. The array is emptied in place
  // because the listeners hold on to this very object.
  heard.length = 0
  const answers = []
  for (let count = 0; count < 6; count++)
    answers.push((await student('app/serviceorder/tutor/sendMessageToTutor', { relateServiceId: id, sendContent: `追问${count}` })).code)
  // Five further messages are accepted and the sixth is refused. The refused one must not notify
  // the tutor, so exactly five notifications are expected.
  expect(answers).toEqual([0, 0, 0, 0, 0, 1])
  expect(heard).toEqual(Array.from({ length: 5 }).fill(`service-${id}`))
  expect((await stranger('app/serviceorder/tutor/sendMessageToUser', { relateServiceId: id, sendContent: '我来' })).code).toBe(404)
  // The limit applies to the buyer's messages. The tutor can still reply after it is reached,
  // until the consultation is ended.
  expect((await tutor('app/serviceorder/tutor/sendMessageToUser', { relateServiceId: id, sendContent: '加油' })).code).toBe(0)
  await student('app/serviceorder/tutor/endChatService', { id })
  expect((await tutor('app/serviceorder/tutor/sendMessageToUser', { relateServiceId: id, sendContent: '还有' })).msg).toBe('咨询已结束')
  expect(income(order)).toHaveLength(1)
})

it('a message on the last day of a consultation can still be answered', async () => {
  const { ask, state, student, tutor, wait } = setUp()
  const { id } = ask()
  await tutor('app/serviceorder/tutor/repalyChatServiceTutor', { id, answerQuestion: question })
  // The consultation would end 14 days after the answer, and this message arrives 0.1 days before
  // that. The reply after 15.8 days is still accepted, so the message has extended the time; after
  // 16.8 days it is over.
  wait(13.9)
  await student('app/serviceorder/tutor/sendMessageToTutor', { relateServiceId: id, sendContent: '试用期呢' })
  wait(1.9)
  expect((await tutor('app/serviceorder/tutor/sendMessageToUser', { relateServiceId: id, sendContent: '看合同' })).code).toBe(0)
  wait(1)
  expect(state(id)).toBe(itemStates.confirmed)
})

it('the calendar lists open tasks before those that wait for the buyer', async () => {
  const { ask, buy, student, tutor, wait } = setUp()
  const { items: [{ id }] } = buy('中文简历修改')
  await tutor('app/serviceorder/tutor/readOrder', { id })
  await tutor('app/serviceorder/tutor/deliver', { id, text: '经历写到第一页' })
  wait(5)
  const question = ask().id
  // The tutor may have other tasks in the calendar, so the list is reduced to the two from this
  // test, in the order in which the server returned them.
  const open = async () =>
    (await tutor('app/serviceorder/tutor/userServiceWechatTaskList?chooseDate=2026-03-07'))
      .userServiceOrderTaskListOther
      .filter((item: any) => [id, question].includes(item.id))
      .map(({ id, turn }: any) => [id, turn])
  // The revision was delivered and waits for the buyer, so the new question comes first although
  // it was bought later. Once the buyer returns the result, it is the tutor's turn and the
  // revision moves to the top.
  expect(await open()).toEqual([[question, undefined], [id, 'buyer']])
  await student('app/serviceorder/user/returnResult', { id, note: '再改一处' })
  expect(await open()).toEqual([[id, 'tutor'], [question, undefined]])
})

it('refused and expired questions are refunded, and points and coupons are only given for answered ones', async () => {
  const { ask, buyer, services: { coupons, orders, points }, state, student, tutor, wait } = setUp()
  const [refused, forgotten, answered] = [ask(), ask(), ask()]
  const gifts = () => [points.balance(buyer), coupons.usable(buyer).length]
  await tutor('app/serviceorder/tutor/repalyChatServiceTutor', { id: answered.id, answerQuestion: question })
  await student('app/serviceorder/tutor/endChatService', { id: answered.id })
  // Ending the consultation doesn't give the rewards at once. They appear at the end of the test,
  // after the deadlines have run.
  expect(gifts()).toEqual([0, 0])
  // The reason 没空 isn't accepted, so the question stays open and can be refused again with a
  // better one.
  expect((await tutor('app/serviceorder/tutor/rejectAnswerChatService', { id: refused.id, refuseReason: '没空' })).code).toBe(1)
  await tutor('app/serviceorder/tutor/rejectAnswerChatService', { id: refused.id, refuseReason: '这家公司我要避嫌' })
  // Beginning an answer doesn't stop the deadline. Without an answer, the question expires after
  // two days all the same.
  await tutor(`app/serviceorder/tutor/startAnswerChatService/${forgotten.id}`, {})
  wait(2.01)
  // The first number is the state of the service, -2 for refused and -3 for expired. The second is
  // the status of the bill, where -2 means refunded in both cases.
  expect([refused, forgotten].map(({ id, order }) => [state(id), orders.records.get(order.id)!.status])).toEqual([
    [-2, -2],
    [-3, -2],
  ])
  // Of three questions at 39 yuan, just the answered one counts: 39 points and one coupon.
  expect(gifts()).toEqual([39, 1])
})

it.each([
  ['before the buyer confirms', true],
  ['after the buyer has confirmed', false],
])('after a refund of a quarter %s, the tutor gets the rest', async (_, isBefore) => {
  const { buy, income, services: { desk, orders }, student, tutor, wait } = setUp()
  const { order, items: [{ id, tutorDeserveFee }] } = buy('中文简历修改')
  await tutor('app/serviceorder/tutor/readOrder', { id })
  await tutor('app/serviceorder/tutor/reviseCv', { id })
  await tutor('app/serviceorder/tutor/deliver', { id })
  // The steps are functions, so nothing happens until the loop calls them, and the same two steps
  // can run in either order.
  const steps = [
    () => student('app/serviceorder/user/updateConfirmOrderOver', { id }),
    () => desk.queues.find(({ title }) => title === '退款')!.decide(order.id, '退款', '交晚了', { 退百分之几: '25' }),
  ]
  for (const step of isBefore ? steps.reverse() : steps)
    await step()
  wait(30)
  // If the buyer confirms first, the full fee is credited before a part is taken back, so the sum
  // of all entries is compared: 90 * 0.75 = 67.5 yuan. The bill stays paid, with 3225 of 12900 fen
  // refunded.
  expect(income(order).reduce((sum, fee) => sum + fee, 0)).toBeCloseTo(tutorDeserveFee * 0.75)
  expect(orders.records.get(order.id)).toMatchObject({ status: 1, refundedFee: order.totalFee / 4 })
})

it.each([
  [['evaluated', 'refunded'], '已完成'],
  [['confirmed', 'underway', 'evaluated'], '服务中'],
  [['refunded', 'refunded'], '已退款'],
  [['refunded', 'half'], '已部分退款'],
])('the state of an order with services that are %j is %s', (states, name) => {
  // A partly refunded service has the same state as a fully refunded one and differs in its
  // `refundShare`: 0.5 instead of 1. `orderState` needs both fields to tell the last two cases
  // apart.
  const items = states.map(state => state === 'half'
    ? { serviceType: 1, serviceStatus: itemStates.refunded, refundShare: 0.5 } as const
    : { serviceType: 1, serviceStatus: itemStates[state as keyof typeof itemStates], refundShare: state === 'refunded' ? 1 : 0 } as const)
  expect(orderState(items)).toBe(name)
})

it('deadlines are extended by the time that the server was down', async () => {
  const { ask, buy, clock, services: { deadlines, tutorWork }, state, tutor } = setUp()
  const { items: [revision, meeting] } = buy('中文简历修改', '面试辅导')
  await tutor('app/serviceorder/tutor/readOrder', { id: meeting.id })
  await tutor('app/serviceorder/tutor/updateServiceStatus', { id: meeting.id })
  const asked = ask()
  const states = () => [state(asked.id), state(meeting.id)]
  // Imitates a running server with a heartbeat every ten minutes, 144 a day. A single jump of the
  // clock would look like another outage and extend the deadlines again.
  const runFor = (days: number) => {
    for (let left = days * 144; left > 0; left--) {
      clock.now = new Date(clock.now.getTime() + 10 * 60_000)
      deadlines.heartbeat()
    }
    deadlines.runDue()
  }
  deadlines.heartbeat()
  // A wrong clock reports a time far in the past. This heartbeat must not count as the last sign
  // of life, or the outage would seem to have lasted for years.
  clock.now = new Date('2020-01-01T00:00:00')
  deadlines.heartbeat()
  // A request arrives right after the restart.
  clock.now = new Date('2026-03-23T10:00:00')
  // The deadlines are run before the first heartbeat after the restart. The extension has to be
  // applied here already, or the question would be refunded on the spot.
  deadlines.runDue()
  runFor(1.9)
  expect(states()).toEqual([-1, 1])
  // The server was down from 2 to 23 March. These 21 days are added to the original deadline, 6
  // March at 10:00.
  expect(tutorWork.records.get(revision.id)!.gmtEndService).toBe('2026-03-27 10:00:00')
  // The question now has had 2.1 days of running time, more than its two days. The meeting needs
  // 14 days and is confirmed after 14.6.
  runFor(0.2)
  expect(states()).toEqual([-3, 1])
  runFor(12.5)
  expect(states()).toEqual([-3, 2])
})

it('a refund also ends the service if the buyer\'s account is gone', async () => {
  const { ask, services: { accountRecords, orders, orderRefunds, users }, state } = setUp()
  const { id, order } = ask()
  // The records go first and the user after them. The refund then has to manage with the bill
  // alone, since its `userId` leads nowhere.
  accountRecords.remove({ id: order.userId })
  users.erase({ id: order.userId })
  orderRefunds.refund(order)
  expect([state(id), orders.records.get(order.id)!.status]).toEqual([-4, -2])
})

it('services that haven\'t begun are refunded when the buyer closes their account', async () => {
  const { buy, buyer, services, state, student } = setUp()
  const { items } = buy('面试辅导', '中文简历修改')
  services.codes.send(buyer.tel, 'cancel', buyer.tel)
  // Closing the account needs the code that was just sent for this purpose. Neither service was
  // read by the tutor, so both are refunded instead of being left open.
  await student('app/user/logoutUser', { smsCode: codeTo(buyer.tel, services), feedbackContent: '不需要了' })
  expect(items.map(({ id }) => state(id))).toEqual([itemStates.refunded, itemStates.refunded])
})

it('a tutor whose buyer has left gets a message how to be paid', async () => {
  const { buy, buyer, income, services, student, tutor, vivian, wait } = setUp()
  const { order, items: [{ id, tutorDeserveFee }] } = buy('中文简历修改')
  // The tutor has accepted and delivered the revision, so closing the account doesn't refund it as
  // it does with untouched services.
  for (const path of ['readOrder', 'reviseCv', 'deliver'])
    await tutor(`app/serviceorder/tutor/${path}`, { id })
  const { items: [ahead] } = buy('面试辅导', { gmtReservation: '2026-03-20', reservationStart: '19:00' })
  for (const path of ['readOrder', 'deliver'])
    await tutor(`app/serviceorder/tutor/${path}`, { id: ahead.id, text: '先想三个例子' })
  services.codes.send(buyer.tel, 'cancel', buyer.tel)
  await student('app/user/logoutUser', { smsCode: codeTo(buyer.tel, services), feedbackContent: '不需要了' })
  // For the meeting, the tutor has delivered preparations, but it lies in the future and can't
  // take place any more. An objection is recorded so that it isn't paid automatically.
  expect(services.tutorWork.records.get(ahead.id)!.objection).toBe('学员注销了账号')
  wait(60)
  // Waiting alone doesn't pay the tutor, because the revision was delivered but never marked as
  // done. The message explains this step, and 15 days after it the fee is paid.
  expect(income(order)).toEqual([])
  expect(services.messages.records.find({ userId: vivian.userId }).map(({ content }) => content).join()).toContain('请点“完成服务”')
  await tutor('app/serviceorder/tutor/updateServiceStatus', { id })
  wait(15)
  expect(income(order)).toEqual([tutorDeserveFee])
})

it('after all paid rounds, the staff decide on the buyer\'s complaint', async () => {
  const { buy, income, services: { desk, orders, orderRefunds }, state, student, tutor, wait } = setUp()
  const { order, items: [{ id }, meeting] } = buy('中文简历修改', '面试辅导')
  // Both helpers add the common path and the id of the revision, so the rounds below read as a
  // dialogue between buyer and tutor.
  const [mine, theirs] = [student, tutor].map(ask => (path: string, more = {}) => ask(`app/serviceorder/${path}`, { id, ...more }))
  await theirs('tutor/readOrder')
  await theirs('tutor/reviseCv')
  // Each round is a complete delivery that the buyer returns. The second objection uses up the
  // paid rounds, so the matter goes to the desk instead of back to the tutor.
  for (const round of [1, 2]) {
    await theirs('tutor/deliver')
    await theirs('tutor/updateServiceStatus')
    expect(state(id)).toBe(1)
    await mine('user/returnResult', { note: `第${round}次还是不行` })
  }
  const queue = desk.queues.find(({ title }) => title === '导师服务的异议')!
  const [matter] = queue.waiting()
  expect(matter.details).toContain('第2次还是不行')
  // An open objection stops the automatic confirmation, however long the staff take.
  wait(30)
  expect([state(id), income(order)]).toEqual([1, []])
  queue.decide(matter.id, '退一半', '第二稿没有改到目标岗位')
  expect(queue.waiting()).toEqual([])

  // Half of one service was refunded, and the tutor gets half of the fee. The other service continues.
  const { totalFee, refundedFee, status } = orders.records.get(order.id)!
  // The revision cost 129 yuan, so half is 6450 fen, and half of the tutor's 90 yuan is 45. The
  // bill keeps status 1 because the meeting is still to come.
  expect([refundedFee, status, income(order)]).toEqual([64_50, 1, [45]])
  expect((await student(`app/serviceorder/tutor/getTutorRelateServiceByServiceId/${id}`)).userOrderRelateService)
    .toMatchObject({ refundFee: 64.5, refundReason: '第二稿没有改到目标岗位' })
  expect((await student('app/serviceorder/user/saveEvalute', { relateServiceId: id, userScore: 5, userEvaluation: '好' })).code).toBe(1)
  expect(state(meeting.id)).toBe(-1)

  // A refund of the whole order also covers the other service.
  orderRefunds.refund(order, '学员放弃')
  // The refund of the whole order adds just what wasn't refunded before, so `refundedFee` ends at
  // the total and not above it.
  expect(orders.records.get(order.id)).toMatchObject({ status: -2, refundedFee: totalFee })
  // The 45 yuan already credited are balanced by a deduction. `reduce` has no start value and
  // would throw if the entries had been deleted instead.
  expect([state(meeting.id), income(order).reduce((sum, fee) => sum + fee)]).toEqual([-4, 0])
  expect((await student(`app/serviceorder/tutor/getTutorRelateServiceByServiceId/${id}`)).userOrderRelateService)
    .toMatchObject({ refundFee: 129, refundShare: 1 })
})
