// @vitest-environment node
import { orderTypes } from '@domain/money/orders'
import { expect, it } from 'vitest'
import { openInBrowser } from './openInBrowser'

// The first half goes through the pages from the order to the rating, with the student and the
// tutor in separate browser contexts. The second half orders a question through the services, and
// plays just the conversation in the pages.
it('a student buys two services of a tutor with a coupon, gets a revised resume, rates it, and asks a question', async () => {
  const { page: student, services, user, site, faults } = await openInBrowser('/pages/index/download', { as: { tel: '13800000001', userName: '林小满' } })
  const { coupons, earnings, resumes, sessions, tutors, users } = services
  // With `fullAmount: 0` and `coupons: 28`, the checkout is expected to show -¥28 further down.
  coupons.give(user, { name: '导师券', couponsType: 2, coupons: 28, fullAmount: 0, maxAmount: 0, applianceType: 2 })
  resumes.create(user, { basic: { name: '林小满' }, sort: [], info: {} }, { resumeName: '运营简历' })
  const vivian = tutors.records.first({ tutorNameEn: 'Vivian' })!
  const before = earnings.balance({ id: vivian.userId! })
  // A second context has a localStorage of its own. In the student's context the tutor's token
  // would replace the student's, as both use the key `velto.token`.
  const context = await student
    .context()
    .browser()!
    .newContext({ viewport: { width: 375, height: 812 }, hasTouch: true })
  await context.addInitScript(token => localStorage.setItem('velto.token', JSON.stringify(token)), sessions.start(users.get(vivian.userId)!))
  const tutor = await context.newPage()
  // Taps the texts one after another. Each may be a visible text or an accessible label. Where
  // several visible elements match, the last one in the document is tapped.
  const tap = async (on: typeof student, ...texts: string[]) => {
    for (const text of texts)
      await on.getByText(text, { exact: true }).or(on.getByLabel(text, { exact: true })).locator('visible=true').last().click()
  }

  await student.goto(`${site}/pages/tutor/chooseService?tutorId=${vivian.id}`)
  await tap(student, '中文简历修改', '面试辅导', '下一步')
  await student.getByLabel('姓名').fill('林小满')
  await student.getByLabel('微信号').fill('xiaoman')
  await student.getByLabel('目标岗位').fill('用户运营')
  await tap(student, '目标行业', '互联网与软件', '工作年限', '在校生（含应届生）', '中文简历', '运营简历', '去结算', '仍要发出')
  await student.getByText('-¥28').first().waitFor()
  await tap(student, '提交订单', '立即支付')
  await student.getByText('导师看到订单就会开始').waitFor()
  const [revision] = services.tutorWork.records.find({ userId: user.id })

  // The student and the tutor have opened the same service. Each sees the actions of the other at once.
  await student.goto(`${site}/pages/service/user/orderInfo?serviceId=${revision.id}`)
  // The student has to see 待开始 before the tutor opens the service, because opening it changes the
  // state to 服务中. The student's page isn't reloaded in between.
  await student.getByText('待开始').waitFor()
  await tutor.goto(`${site}/pages/service/tutor/orderInfo?serviceId=${revision.id}`)
  await student.getByText('服务中').waitFor()
  await tap(tutor, '修改简历')
  await tutor.getByText('运营简历').waitFor()
  await tutor.goBack()
  await tap(tutor, '交给学员')
  await tutor.getByPlaceholder('改了哪里，为什么（选填）').fill('目标写清楚了')
  // The same label is tapped twice: first to get to the note, then to hand over the resume
  // together with it.
  await tap(tutor, '交给学员')
  await student.getByText('目标写清楚了').waitFor()
  await tutor.getByText('共1个版本').waitFor()
  // A tap in the same place within 300 ms would count as a double tap.
  await tutor.waitForTimeout(300)
  await tap(tutor, '完成服务', '确定')
  await student.getByText('待确认').waitFor()
  await tap(student, '确认完成', '确定')
  await student.getByPlaceholder('导师帮你解决了什么').fill('改完就约到了面试')
  await tap(student, '提交评价', '暂不')
  await tutor.getByText('改完就约到了面试').waitFor()
  // The balance was read before the purchase, so the difference must be exactly the tutor's share
  // of this one service.
  expect(earnings.balance({ id: vivian.userId! })).toBe(before + revision.tutorDeserveFee)

  // A question, with messages from both
  const order = { tutorId: vivian.id, question: '终面有五分钟自我展示，讲实习时写的打印机说明合适吗？要不要换一件？', images: [], orderFee: 39, shareUserId: 0 }
  const paidQuestion = services.orders.create(users.get(user.id)!, {
    orderType: orderTypes.tutorService,
    goodsId: services.tutorSales.ask(user, order).id,
  })
  services.orders.pay(paidQuestion)
  // The service refers to the order made by `ask`, whose id is the `goodsId` of the paid order,
  // and not to the paid order itself.
  const { id: serviceId } = services.tutorWork.records.first({ orderId: paidQuestion.goodsId })!
  await student.goto(`${site}/pages/service/user/chatUser?serviceId=${serviceId}`)
  await tutor.goto(`${site}/pages/service/tutor/chatInfo?serviceId=${serviceId}`)
  await tap(tutor, '接受并开始回答', '确定')
  await tutor.getByPlaceholder('请根据用户所提的问题').fill('能讲，但只讲你怎么发现问题、怎么写清楚，公司的名字和图都不要放出来。')
  await tap(tutor, '提交', '确定')
  await student.getByText('能讲，但只讲').waitFor()
  await student.getByPlaceholder('您还可以发送 5 条 信息').fill('那封面放什么？')
  await tap(student, '发送')
  await tutor.getByText('那封面放什么？').waitFor()
  await tutor.getByPlaceholder('请输入回复内容').fill('放那句“连不上”。')
  await tap(tutor, '发送')
  await student.getByText('放那句“连不上”。').waitFor()
  // The count goes from 5 to 4 for the student's one message. The tutor's reply has arrived by
  // then, and doesn't use one up.
  await student.getByPlaceholder('您还可以发送 4 条 信息').waitFor()
  expect(faults).toEqual([])
})
