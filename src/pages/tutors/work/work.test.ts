/*
 * Plays whole scenes between a student and her tutor in the opened app: orders, written
 * consultations, meetings, revisions, refunds and the calendar. A scene signs somebody in through
 * `given`, acts by visible text, and compares the page with the records of the services behind it.
 * Some scenes change those records directly, as if the other side had acted meanwhile, or lose a
 * reply to see what a second attempt does. The numbers in serviceId refer to the sample records,
 * so a change to those can break a scene.
 */
import type { ServiceItem } from '@domain/records'
import type { Services } from '@server/services'
import { addDays, formatDate } from '@domain/dates'
import { orderTypes } from '@domain/money/orders'
import { noChoice } from '@domain/tutors/orderForm'
import { expect, it, onTestFinished, vi } from 'vitest'
import { goBack, openPage } from '@/platform/pages'
import { storage } from '@/platform/storage'
import { openApp } from '../../../../tests/kit'

/** The sample student, or her tutor. They have orders for many services with each other. */
const as = (tel: string) => ({ samplePeople: true, given: ({ sessions, users }: Services) => storage.set('token', sessions.start(users.by({ tel })!)) })
/**
 * Both are options for openApp. A test that spreads one and adds its own `given` replaces the
 * sign-in, so it has to call student.given or tutor.given itself.
 */
const student = as('13800000035')
const tutor = as('13800000036')

// The list is opened a second time because the first tap has left it for the service.
it('the list of orders links to services, and to the form for an evaluation', async () => {
  const orders = '/pages/user/member/memberList?from=service'
  const app = await openApp(orders, student)
  await app.tap('Ruth · 英文简历修改')
  await app.at('pages/service/user/orderInfo')
  void openPage(orders)
  await app.tap('去评价')
  await app.at('pages/service/user/evaluate')
})

it('messages appear at once and only once, although a reply is lost', async () => {
  const app = await openApp('/pages/service/user/chatUser?serviceId=11', student)
  const { consultations, tutorWork } = app.services
  const item = tutorWork.records.get(11)!
  await app.type('您还可以发送 2 条 信息', '终面过了！')
  // The first attempt reaches the service but its reply is lost, so the student sees an error and
  // taps again with the same text.
  app.loseResponse('sendMessageToTutor')
  await app.tap('发送')
  await app.sees('网络不给力')
  // This time sending gets its reply, and the request that loads the conversation afterwards loses
  // its own.
  app.loseResponse('getChatServiceInfoById')
  await app.tap('发送')
  // The message has arrived, although reloading the page fails. The field is empty, so that it isn't sent again.
  await vi.waitFor(() => expect(document.querySelector('textarea')!.value).toBe(''))
  // Two taps count as one message: the field offered 2 more before and offers 1 below, with 4
  // used.
  expect(consultations.messagesUsed(item)).toBe(4)

  // The tutor's message is written straight into the service. The open page has to show it without
  // being loaded again.
  consultations.send(item, 'tutor', '今晚好好睡一觉', 0)
  await app.sees('今晚好好睡一觉')
  await app.type('您还可以发送 1 条 信息', '')
  // Messages are marked as read some time after they appear, so the count is polled until 1 unread
  // message is left.
  await expect.poll(() => consultations.messages.count({ relateServiceId: 11, ifRead: 0 })).toBe(1)

  await app.tap('结束咨询')
  await app.tap('确定')
  await app.type('导师帮你解决了什么', '每一问都答在点上')
  // The evaluation is reported as a success although this reply is lost. No score is tapped, so
  // the 5 below is what the form sends by itself.
  app.loseResponse('saveEvalute')
  await app.tap('提交评价')
  await app.sees('评价成功')
  expect(tutorWork.evaluationOf(item)).toMatchObject({ userScore: 5 })
})

// Three separate scenes, each in a newly opened app. A reason must have more than 5 characters: 没空
// has 2 and is turned down, the second one has 10 and passes.
it('a tutor refuses a question with a reason, and sets the time of a meeting', async () => {
  const app = await openApp('/pages/service/tutor/chatInfo?serviceId=16', tutor)
  await app.tap('拒绝')
  await app.tap('残忍拒绝')
  await app.type('请输入拒绝回答的理由', '没空')
  await app.tap('确认拒绝')
  await app.sees('拒绝理由应多于5个字！')
  await app.type('请输入拒绝回答的理由', '公司的材料我不方便看')
  await app.tap('确认拒绝')
  await app.sees('您已拒绝回答')

  const answering = await openApp('/pages/service/tutor/chatInfo?serviceId=14', tutor)
  await answering.tap('继续回答')
  await answering.type('请根据用户所提的问题', '其他公司写“有一家在初面”就够了，不用写名字。到岗时间写七月一日，实习可以提前，每周三天。')
  // The answer counts as given despite the lost reply: the tutor still arrives at the
  // conversation, which is now under way.
  answering.loseResponse('repalyChatServiceTutor')
  await answering.tap('提交')
  await answering.tap('确定')
  await answering.at('pages/service/tutor/chatInfo')
  await answering.sees('咨询中')
  await answering.type('请输入回复内容', '有消息告诉我')
  // Enter sends the message. The event bubbles, so that a listener further up in the page would
  // hear it, too.
  const enter = () => document.querySelector('textarea')!.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true }))
  enter()
  // The tutor continues to type before the message has arrived.
  await answering.type('请输入回复内容', '有消息告诉我祝顺利')
  enter()
  const { messages } = answering.services.consultations
  // When the first message has arrived, its text is cut from the front of the field and what was
  // typed since remains. The second Enter therefore sends 祝顺利 and not the whole line.
  await expect.poll(() => messages.find({ relateServiceId: 14 }).map(({ sendContent }) => sendContent)).toEqual(['有消息告诉我', '祝顺利'])
  await expect.poll(() => document.querySelector('textarea')!.value).toBe('')

  const time = await openApp('/pages/service/tutor/orderInfo?serviceId=12', tutor)
  await time.tap('修改服务时间')
  await time.type('想对学员说的（选填）', '换到周末')
  const { records } = time.services.tutorWork
  // A confirmed copy of meeting 12 is added while the form is open. Saving then finds another
  // meeting at that time and asks first, and 确定 saves nevertheless.
  records.insert({ ...records.get(12)!, ifTimeConfirmed: 1 })
  await time.tap('保存')
  await time.sees('您还有面试辅导')
  await time.tap('确定')
  await time.at('pages/service/tutor/orderInfo')
  await time.sees('换到周末')
})

it('a service that was free isn\'t described as refunded', async () => {
  // Signs the student in and sets the bill of a service to 0. The updated bill is returned, so
  // that it can be refunded at once.
  const free = (services: Services, itemId: number) => {
    const { orders, tutorSales, tutorWork } = services
    student.given(services)
    const { id } = tutorSales.billOf({ id: tutorWork.records.get(itemId)!.orderId })!
    return orders.records.update(id, { totalFee: 0 })
  }
  const question = await openApp('/pages/service/tutor/chatInfoReject?serviceId=8', {
    ...student,
    given: services => void free(services, 8),
  })
  await question.sees('导师已拒绝回答 优惠券已退回')
  const meeting = await openApp('/pages/service/user/orderInfo?serviceId=9', {
    ...student,
    // The argument is evaluated first, so the bill is already 0 when it is refunded.
    given: services => void services.orderRefunds.refund(free(services, 9), '项目费已退还'),
  })
  await meeting.sees('服务已取消')
  await meeting.misses('钱按原来的付款方式退回')
  await meeting.misses('已退款')
  await meeting.misses('推荐导师')
  const late = await openApp('/pages/service/user/orderInfo?serviceId=2', {
    ...student,
    given(services) {
      free(services, 2)
      // Nothing has been delivered for this service. Because it cost nothing, the page offers
      // 申请取消, where a paid one offers 申请退款.
      services.tutorWork.records.update(2, { serviceStatus: 0, tutorSubmitCvId: 0 })
    },
  })
  await late.tap('申请取消')
  await late.at('pages/index/kfWebview')
})

it('the summary of a meeting can be delivered although the buyer has confirmed it meanwhile', async () => {
  const app = await openApp('/pages/service/tutor/orderInfo?serviceId=9', tutor)
  const { tutorWork } = app.services
  await app.tap('写小结')
  await app.type('学员可以带走的几条', '先说结果，再说怎么做到的')
  // The buyer confirms while the tutor is still writing. Waiting for 邀请学员评价 makes sure that the
  // page knows of it before the summary is delivered.
  tutorWork.confirm(tutorWork.records.get(9)!)
  await app.sees('邀请学员评价')
  await app.tap('交给学员')
  await app.sees('已交给学员')
  expect(tutorWork.records.get(9)!.tutorSendEmail).toBe('先说结果，再说怎么做到的')
})

it('a tutor can finish a service although the buyer has closed their account', async () => {
  const app = await openApp('/pages/service/tutor/orderInfo?serviceId=12', {
    ...tutor,
    given(services) {
      tutor.given(services)
      // The sample data is complete before the account is closed, so the services keep existing
      // and only what the student wrote is replaced by a notice.
      services.accounts.close(services.users.by({ tel: '13800000035' })!)
    },
  })
  await app.tap('完成服务')
  await app.tap('确定')
  await app.sees('您已完成服务')
  void openPage('/pages/service/tutor/orderInfo?serviceId=2')
  await app.sees('下单时说的 学员注销了账号，内容已删除')
  await app.tap('查看修改稿')
  await app.at('pages/service/user/serviceInfo')
  await app.sees('学员注销了账号，内容已删除')
  void openPage('/pages/service/tutor/chatTutor?serviceId=7')
  await app.sees('已注销用户向您咨询')
  await app.misses('邀请学员评价')
})

it('the calendar shows meetings by time, and for today all open services', async () => {
  const app = await openApp('/pages/service/user/taskList', student)
  await app.sees('毕业季全程陪跑')
  // Service 12 is a meeting from 21:00 to 22:00. Its date is read from the sample data instead of
  // being written here, and passed on as the chosen day.
  const { gmtReservation } = app.services.tutorWork.records.get(12)!
  const day = await openApp(`/pages/service/tutor/taskList?chooseDate=${gmtReservation}`, tutor)
  await day.sees('21:00–22:00')
  // This group belongs to today's view, so another day must not show it.
  await day.misses('进行中')
  await day.tap('面试辅导')
  await day.at('pages/service/tutor/orderInfo')
})

it('a calendar that was open overnight shows the new day', async () => {
  onTestFinished(() => void vi.useRealTimers())
  // Only Date is faked, so that timers and polling go on as usual. The shift counts from the date
  // faked before: the calls with -1, 1, 1 and 1 lead to yesterday, today, tomorrow and the day
  // after.
  const setDay = (days: number) => vi.useFakeTimers({ toFake: ['Date'], now: addDays(new Date(), days) })
  // Compares the pressed day with the day of the month. From 2026-03-05, slice(8) takes 05, which
  // becomes 5. Without a pressed day the result is NaN, and polling continues.
  const seesToday = () => expect
    .poll(() => Number(document.querySelector('[aria-pressed=true]')?.textContent))
    .toBe(Number(formatDate(new Date()).slice(8)))
  setDay(-1)
  const app = await openApp('/pages/service/tutor/taskList?chooseDate=2026-03-01', tutor)
  // The address names a fixed day. The calendar moves on overnight after the user has chosen
  // today.
  await app.tap('今天')
  await app.sees('其他')
  void openPage('/pages/service/tutor/orderInfo?serviceId=12')
  await app.at('pages/service/tutor/orderInfo')
  setDay(1)
  await goBack()
  await seesToday()
  setDay(1)
  // Tells the page that its visibility changed, as when somebody comes back to the app.
  document.dispatchEvent(new Event('visibilitychange'))
  await seesToday()
  await app.sees('21:00–22:00')
  // The user unlocks the phone first without a connection, and later with one.
  setDay(1)
  app.disconnect()
  document.dispatchEvent(new Event('visibilitychange'))
  await app.sees('点击重新加载')
  app.reconnect()
  // Coming back a second time is enough to load the day. Nobody taps 点击重新加载.
  document.dispatchEvent(new Event('visibilitychange'))
  await seesToday()
})

it('a buyer can object, and after a refund both sides see that the service is over', async () => {
  const app = await openApp('/pages/service/user/orderInfo?serviceId=9', student)
  await app.sees('前没有提出意见，就自动确认')
  await app.tap('提出意见')
  await app.type('哪里还没有完成', '约好的时间导师没有来')
  await app.tap('提交')
  await app.sees('约好的时间导师没有来')
  // An objection keeps the service open and takes away the notice that it will be confirmed by
  // itself.
  await app.sees('服务中')
  await app.misses('就自动确认')

  // The parameter hides the helper `as` from above. Half of the bill is refunded before the person
  // signs in, so the page opens with the service already over.
  const refunded = (as: typeof student) => ({
    ...as,
    given(services: Services) {
      const { orderRefunds, tutorWork } = services
      const item = tutorWork.records.get(9)!
      orderRefunds.refundPart(tutorWork.billOf(item), { share: 0.5, name: item.serviceName, reason: '只改了一半' })
      as.given(services)
    },
  })
  for (const as of [student, tutor]) {
    const page = await openApp('/pages/service/user/orderInfo?serviceId=9', refunded(as))
    await page.sees('已部分退款')
    await page.sees('只改了一半')
    await page.misses('去评价')
    await page.misses('邀请学员评价')
    await page.misses('写小结')
  }
})

it('a late revision can be refunded until it is delivered', async () => {
  // Puts revision 2 back to status 0. With tutorSubmitCvId 0 it also counts as not delivered, and
  // `more` is spread last so that it can add this.
  const underway = (as: typeof student, more = {}) => ({
    ...as,
    given(services: Services) {
      as.given(services)
      services.tutorWork.records.update(2, { serviceStatus: 0, ...more })
    },
  })
  const late = await openApp('/pages/service/user/orderInfo?serviceId=2', underway(student, { tutorSubmitCvId: 0 }))
  await late.sees('逾期')
  await late.tap('申请退款')
  await late.at('pages/index/kfWebview')

  // Moves meeting 12 to a day long gone. The buyer is then offered a refund, and the tutor is
  // asked to finish the service.
  const past = (as: typeof student) => ({
    ...as,
    given(services: Services) {
      as.given(services)
      services.tutorWork.records.update(12, { gmtReservation: '2026-01-02', gmtEndService: '2026-01-02 22:00:00' })
    },
  })
  const missed = await openApp('/pages/service/user/orderInfo?serviceId=12', past(student))
  await missed.tap('没有聊成？申请退款')
  await missed.at('pages/index/kfWebview')
  const held = await openApp('/pages/service/tutor/orderInfo?serviceId=12', past(tutor))
  await held.sees('都聊完了，请点“完成服务”')
  // Many buyers and tutors agree on a time outside the app. A delivered summary shows that the meeting took place.
  const change = (changes: Partial<ServiceItem>) =>
    held.services.tutorWork.change(held.services.tutorWork.records.get(12)!, changes)
  // The hint vanishes when the time isn't confirmed, and returns with a summary although the time
  // stays unconfirmed.
  change({ ifTimeConfirmed: 0 })
  await held.misses('都聊完了')
  change({ tutorSendEmail: '先说结果' })
  await held.sees('都聊完了')

  const delivered = await openApp('/pages/service/tutor/orderInfo?serviceId=2', underway(tutor))
  await delivered.sees('请点“完成服务”')
  await delivered.misses('逾期')

  // The resume has changed since the lost reply, so this is another version, even without a comment.
  const { results } = delivered.services.tutorWork
  const versions = () => results.count({ serviceItemId: 2 })
  // Counted before the first delivery. With n versions here, the delivery whose reply is lost
  // makes n + 1, and the one after it n + 2.
  const before = versions()
  await delivered.tap('修改简历')
  await delivered.at('pages/cv/home')
  await delivered.tap('返回')
  await delivered.tap('交给学员')
  await delivered.sees('学员会收到简历现在的样子')
  delivered.loseResponse('tutor/deliver')
  await delivered.tap('交给学员')
  await delivered.sees('网络不给力')
  expect(versions()).toBe(before + 1)
  await delivered.tap('返回')
  await delivered.misses('学员会收到简历现在的样子')
  await delivered.tap('交给学员')
  await delivered.sees('学员会收到简历现在的样子')
  await delivered.tap('交给学员')
  await expect.poll(versions).toBe(before + 2)
})

it('the drafts for a portfolio\'s text and for the comment on its resume are separate', async () => {
  const app = await openApp('/pages/service/tutor/orderInfo?serviceId=2', {
    ...tutor,
    given(services) {
      tutor.given(services)
      // Turns sample service 2 into an undelivered portfolio review, which offers a form for a
      // text next to the one for the resume.
      services.tutorWork.records.update(2, { serviceStatus: 0, serviceFixedId: 0, serviceName: '作品集点评' })
    },
  })
  // 8 characters 200 times make a draft of 1600. It has to survive closing the form and opening
  // the other one.
  const text = '第一页换成草图。'.repeat(200)
  await app.tap('写修改稿')
  await app.type('把改好的内容粘贴到这里', text)
  await app.tap('关闭')
  await app.tap('交给学员')
  await app.sees('学员会收到简历现在的样子')
  await app.tap('关闭')
  await app.tap('写修改稿')
  await app.sees(text)
})

it('a missing letter is mentioned to the tutor, and buyers of a coaching plan can contact an adviser', async () => {
  const app = await openApp('/pages/service/tutor/orderInfo?serviceId=10', {
    samplePeople: true,
    given(services) {
      const { orders, tutorMarket, tutors, tutorSales, tutorWork, users, sessions } = services
      const ruth = tutors.records.first({ tutorNameEn: 'Ruth' })!
      // The sample services include none that fits, so the student buys this offer from Ruth.
      // Spreading noChoice leaves the original letter out, which is what the tutor must be told.
      const letter = tutorMarket.offersOf(ruth).find(({ serviceFixedId }) => serviceFixedId === 6)!
      const buyer = users.by({ tel: '13800000035' })!
      const { customer } = tutorSales.records.get(tutorWork.records.get(10)!.orderId)!
      const order = tutorSales.save(buyer, {
        tutorId: ruth.id,
        services: [{ ...noChoice, serviceId: letter.id }],
        customer: { ...customer, userWechat: 'yutong' },
        shareUserId: 0,
      })
      orders.pay(orders.create(buyer, { orderType: orderTypes.tutorService, goodsId: order.id }))
      // Here the tutor signs in through her record, after the purchase is paid.
      storage.set('token', sessions.start(users.get(ruth.userId)!))
    },
  })
  // The id exists only after the purchase, so the app opens with service 10 and moves on from
  // there. The latest record is the one just bought.
  const { id } = app.services.tutorWork.records.first({ serviceFixedId: 6 }, { latestFirst: true })!
  void openPage('/pages/service/tutor/orderInfo', { serviceId: id })
  await app.sees('未提供原始求职信文字')
  await app.sees('学员还没有给原文')

  const plan = await openApp('/pages/service/user/orderInfo1v1?serviceId=13', student)
  await plan.tap('联系求职顾问')
  await plan.at('pages/project/1V1ConsultingQR')
})
