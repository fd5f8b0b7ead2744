/*
 * Drives the course pages through the running app and compares what the user sees with the records
 * of the services behind it. A test opens an address with `openApp`, which takes the signed-in
 * user in `as` and prepares records in `given`, then acts by visible texts. Buying is followed
 * from the course through checkout and cashier to the evaluation, and later tests enter this path
 * halfway.
 */
import { orderTypes } from '@domain/money/orders'
import { expect, it, vi } from 'vitest'
import { launch } from '@/platform/launch'
import { openPage } from '@/platform/pages'
import { openApp, student } from '../../../tests/kit'

const tenOff = { name: '课程券', couponsType: 2, coupons: 10, fullAmount: 0, maxAmount: 0, applianceType: 3 } as const

it('a course is bought with the best coupon, and evaluated only once although a reply is lost', async () => {
  const app = await openApp('/pages/course/webview?courseId=1', {
    as: student,
    given: ({ coupons }, user) => coupons.give(user!, tenOff),
  })
  const { orders, courses, evaluations } = app.services
  await app.tap('¥49 立即购买')
  await app.at('pages/course/settlement')
  await app.sees('-¥10')
  await app.tap('提交订单')
  await app.tap('立即支付')
  await app.sees('课程是你的了')
  // `49_00` is ¥49 in fen, so the amount charged equals the one on the button, before the checkout
  // was opened.
  expect(
    orders.records.find({ orderType: orderTypes.course }).map(({ status, totalFee }) => [status, totalFee]),
  ).toEqual([[1, 49_00]])

  await app.tap('查看订单')
  await app.tap('加交流群')
  await app.sees('加入求职交流群')
  await app.tap('评价课程')
  await app.tap('提交评价')
  await app.sees('请输入评价!')
  await app.type('评价', '周日晚上投了第一份。')
  // The evaluation reaches the service but its reply doesn't reach the page, so the user sees a
  // network error and submits again. The second request mustn't add a second record, which the
  // length of 1 below checks.
  app.loseResponse('saveEvalute')
  await app.tap('提交评价')
  await app.sees('网络不给力')
  await app.tap('提交评价')
  await app.tap('已评价')
  await app.sees('周日晚上投了第一份。')
  expect(evaluations.records.find({ userId: app.user.id })).toHaveLength(1)
  expect(courses.mayWatchAll(app.user, 1)).toBe(true)
})

it.each([
  ['/pages/course/settlement?courseId=1', '提交订单'],
  ['/pages/user/member/aiPoint', '立即购买'],
])('if the chosen coupon is no longer valid, %s uses the best of the others', async (page, button) => {
  const app = await openApp(page, {
    as: student,
    // Both coupons get `applianceType: 0` in place of 3, as they are used for a course and for AI
    // points. `{}` keeps the ¥10 of `tenOff`.
    given: ({ coupons }, user) => [{}, { name: '小额券', coupons: 2 }].forEach(coupon => coupons.give(user!, { ...tenOff, applianceType: 0, ...coupon })),
  })
  await app.tap('-¥10')
  await app.tap('小额券')
  // The checkout closes the list of coupons itself. In the store for AI points, the user confirms the choice.
  if (button === '立即购买')
    await app.tap('确定')
  await app.misses('选择折扣/满减券')
  await app.sees('-¥2')
  const { records } = app.services.coupons
  // Makes the chosen coupon unusable while the page still offers it, so the failure shows when the
  // order is submitted. The page must then fall back from ¥2 to the remaining ¥10.
  records.update(records.first({ name: '小额券' })!.id, { status: 1 })
  await app.tap(button)
  await app.sees('该优惠券已不可用')
  await app.sees('-¥10')
})

it('guests can see courses but must log in to buy them, and members pay less', async () => {
  const app = await openApp('/pages/course/home')
  await app.tap('职业技能')
  await app.sees('Excel够用课')
  await app.misses('面试前一周')
  await app.tap('Excel够用课')
  // The test environment has no H.264.
  await app.sees('这个浏览器放不了课程视频')
  await app.tap('目录 12')
  await app.tap('清理脏数据')
  await app.sees('购买后可观看全部课程')
  await app.tap('单独购买此课')
  await app.at('pages/user/login/login')

  // The membership lowers the price to ¥29; the next test shows ¥39 to a student for the same
  // course.
  const member = await openApp('/pages/course/settlement?courseId=5', { as: { ...student, ifLifeMember: 1 } })
  await member.sees('29')
  await member.tap('提交订单')
  await member.sees('立即支付')
  expect(member.services.orders.records.first({ userId: member.user.id })!.totalFee).toBe(29_00)
})

it('a course that the user owns or that their membership includes can\'t be bought', async () => {
  const app = await openApp('/pages/course/index?courseId=5', { as: student })
  await app.tap('¥39 立即购买')
  const queue = app.services.desk.queues.find(({ title }) => title === '兑换码')!
  queue.decide(1, '求职月度会员', '')
  await app.tap('使用兑换码')
  // The code is the word before the name of the membership, in the context of the first request
  // that is still waiting.
  await app.type('兑换码', queue.waiting()[0].context!.match(/(\w+) 求职月度会员/)![1])
  await app.tap('立即兑换')
  // Returns to the page that was opened by the shared link, instead of opening the course again.
  await app.at('pages/course/index')
  await app.sees('开始学习')

  const member = await openApp('/pages/course/settlement?courseId=5', { as: { ...student, gmtEndCourse: '2999-01-01 00:00:00' } })
  await member.at('pages/course/webview')

  const owner = await openApp('/pages/course/settlement?courseId=5', { as: student, given: ({ courses }, user) => void courses.giveAccess(user!, 5, 0) })
  await owner.at('pages/course/webview')
  await owner.sees('开始学习')

  // The user buys a membership on a page that was opened from the checkout.
  const buyer = await openApp('/pages/course/settlement?courseId=5', { as: student })
  await buyer.sees('提交订单')
  void openPage('/pages/user/member/course')
  await buyer.tap('立即开通')
  await buyer.tap('确认支付')
  await buyer.at('pages/user/member/paySuccessCourse')
  await buyer.tap('返回')
  // The purchase began at the checkout, but the new membership includes the course, so the user
  // ends at the course with nothing left to buy.
  await buyer.at('pages/course/webview')
})

it('the payment is recognised if the phone has closed the app meanwhile', async () => {
  const app = await openApp('/pages/course/settlement?courseId=5', { as: student })
  await app.tap('提交订单')
  await app.sees('立即支付')
  // Drops what the page held in memory. The order exists already, so the cashier has to find it
  // again and complete its payment.
  await app.reload()
  await app.tap('立即支付')
  await app.sees('课程是你的了')
})

it('the link after a payment opens the paid course, not another one that is already open', async () => {
  const app = await openApp('/pages/course/index?courseId=1', { as: student })
  app.services.orders.create(app.user, { orderType: orderTypes.course, goodsId: 5 })
  // Waits until course 1 is on the screen, so that it is really open when the order for course 5
  // is paid.
  await app.sees('立即购买')
  void openPage('/pages/user/member/memberList', { from: 'course' })
  await app.tap('立即付款')
  await app.tap('立即支付')
  await app.tap('返回课程')
  await app.at('pages/course/webview')
  await app.sees('Excel够用课')
})

it('the study centre shows the user\'s progress, and the collection their saved courses', async () => {
  const app = await openApp('/pages/course/study', {
    as: { ...student, gmtEndCourse: '2999-01-01 00:00:00' },
    given({ courses, users }, user) {
      const member = users.get(user!.id)!
      // One lesson is finished and another only begun, so the course counts as 13% done and the
      // list of finished courses stays empty.
      courses.markWatched(member, 1101)
      courses.stopAt(member, 1102, 30, 89)
    },
  })
  await app.sees('不知道做什么，先听这一门')
  await app.sees('13%')
  await app.sees('1min')
  await app.tap('已完成')
  await app.sees('暂无相关数据')
  const collection = await openApp('/pages/recruitment/myCollect', { as: student, given: ({ courses }, user) => courses.collected.add(user!, 3) })
  await collection.tap('课程')
  await collection.sees('群面，让讨论往前走')
})

it('in a mini program, its login is used, and links open its own pages', async () => {
  const app = await openApp('/pages/course/home')
  const { courses, sessions, users } = app.services
  const buyer = users.create({ tel: '13900000000' })
  courses.giveAccess(buyer, 1, 0)
  // The app was opened as a guest, so the token has to be set before the page opens. `开始学习` then
  // proves that the login of the buyer, who has course 1, was used.
  launch.token = sessions.start(buyer)
  void openPage('/pages/course/indexWeApp', { courseId: 1 })
  await app.sees('开始学习')

  // Links to other courses open in the mini program.
  const navigateTo = vi.fn()
  vi.stubGlobal('swan', { webView: { navigateTo } })
  vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue('swan')
  await app.tap('介绍')
  await app.tap('面试前一周')
  await expect.poll(() => navigateTo.mock.lastCall).toEqual([{ url: '/packageProject/course/webview?courseId=2' }])
})
