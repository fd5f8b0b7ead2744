/*
 * Drives the catalogue, the purchase of a camp and the members' gifts through the rendered pages,
 * and then compares the outcome with the records in `app.services`. Each test opens its own app,
 * with a coupon given beforehand where the price depends on one. Where time, a lost reply or a
 * broken connection matters, the test sets that condition just before the tap or the input it
 * should affect.
 */
import { expect, it, vi } from 'vitest'
import { restartAt } from '@/platform/pages'
import { openApp, student } from '../../../tests/kit'

it('a camp is bought with a coupon although a reply is lost, and evaluated', async () => {
  const app = await openApp('/pages/project/index?projectId=1&projectType=camp', { as: student, given: ({ coupons }, user) =>
    coupons.give(user!, { name: '课程券', couponsType: 2, coupons: 100, fullAmount: 0, maxAmount: 0, applianceType: 3 }) })
  const { camps, evaluations, orders } = app.services
  await app.sees('这一期还有60个名额')
  await app.tap('选择套餐')
  await app.tap('小班版')
  // The price shown already includes the coupon: 1299 − 100 = 1199. Coupons count in yuan, while
  // the order below stores `totalFee` in cents, hence 1199_00.
  await app.sees('到手价 ¥1199 已用优惠券减¥100')
  await app.tap('立即报名')
  await app.sees('校招冲刺营(小班版)')
  await app.sees('¥1199')
  await app.tap('立即支付')
  await app.sees('待支付金额')
  // The reply to the payment request gets lost, yet the single tap below must still end on the
  // success page, with one paid order and not two.
  app.loseResponse('alipay')
  await app.tap('立即支付')
  await app.at('pages/project/paySuccess')
  expect(orders.records.find({ userId: app.user.id }).map(({ status, totalFee }) => [status, totalFee])).toEqual([
    [1, 1199_00],
  ])
  // One sale takes one place: the page showed 60 before the purchase.
  expect(camps.withDetails(camps.get(1)).jobTrainingCampTermList[0].placesLeft).toBe(59)

  void restartAt('/pages/project/index?projectId=1&projectType=camp')
  await app.tap('选择套餐')
  await app.tap('一对一版')
  await app.tap('立即报名')
  // Choosing another package of a camp that is already bought leads to the refund of the first
  // one, not to a second order.
  await app.sees('为“小班版”申请退款')

  // The buyer can't evaluate a camp before its first day.
  const order = orders.records.first({ userId: app.user.id })!
  void restartAt('/pages/user/member/memberList?from=camp')
  await app.sees('继续学习')
  await app.misses('评价课程')
  void restartAt(`/pages/project/evaluate?orderId=${order.id}`)
  await app.sees('开营后才能评价')
  const review = { userScore: 5, userEvaluation: '好', ifAnonymous: 0 } as const
  // The service is called directly because hiding the button isn't enough: the rule must also hold
  // for a request that doesn't come from the page.
  expect(() => evaluations.add(order, app.user, review)).toThrow('开营后才能评价')
  // Nine in the morning of the first day is late enough, so the same list now offers the
  // evaluation.
  app.clock(`${camps.firstDayOf(order)}T09:00:00`)
  void restartAt('/pages/user/member/memberList?from=camp')
  await app.tap('评价课程')
  await app.type('评价', '第一周就投出了三份')
  await app.tap('提交评价')
  await app.at('pages/user/member/memberList')
  expect(evaluations.page('camp-1', {}).records[0]).toMatchObject({ userEvaluation: '第一周就投出了三份', ifSample: 0 })
  // Real evaluations have `ifSample` 0. None may turn up under camp-4, which shows that the new
  // one was filed under its own camp alone.
  expect(evaluations.page('camp-4', {}).records.map(({ ifSample }) => ifSample)).not.toContain(0)
})

it('a camp that is free with a coupon needs no checkout', async () => {
  // Worth more than the package costs, so the test also covers the lower bound: the price stops at
  // ¥0 and doesn't become negative.
  const coupon = { name: '全额券', couponsType: 2, coupons: 2000, fullAmount: 0, maxAmount: 0, applianceType: 3 } as const
  const app = await openApp('/pages/project/index?projectId=1&projectType=camp', {
    as: student,
    given: ({ coupons }, user) => coupons.give(user!, coupon),
  })
  await app.tap('选择套餐')
  await app.sees('到手价 ¥0')
  await app.tap('立即报名')
  await app.sees('购买成功，即将跳转订单页！')
  const { coupons, orders } = app.services
  expect(orders.records.find({ userId: app.user.id })).toMatchObject([{ status: 1, totalFee: 0 }])
  // The coupon must be marked as used even though no payment took place; otherwise it could be
  // spent again.
  expect(coupons.records.first({ userId: app.user.id })!.status).toBe(1)
})

it('the catalogue can be sorted and filtered, and the search offers alternatives', async () => {
  const app = await openApp('/pages/project/info?projectType=volunteer')
  // Reads the first tile anew at each call, since `waitFor` has to see the list change after
  // sorting.
  const first = () => document.querySelector('[data-page] .tile b')?.textContent
  await app.tap('综合排序：不限')
  await app.tap('价格升序')
  await vi.waitFor(() => expect(first()).toBe('把海龟课本翻译成中文'))
  await app.tap('地点：不限')
  await app.tap('厦门')
  await app.misses('把海龟课本翻译成中文')
  await app.sees('海滩垃圾从哪里漂来')
  await app.tap('科研项目')
  await app.sees('抢救外婆说的那种话')
  await app.tap('地点：不限')
  await app.tap('郑州')
  await app.misses('抢救外婆说的那种话')
  const { records, terms } = app.services.projects
  const { id: projectId } = records.first({ projectName: '一块稻田今天渴不渴' })!
  records.update(projectId, { ifSample: 0 })
  // Without any term the project has no date to offer, and as `ifSample` is 0 it must not be
  // presented as free either.
  terms.remove({ projectId })
  await app.reload()
  await app.sees('团期暂未开放')
  await app.misses('免费')
  // Sort order and place both survive the reload: the label still shows the sorting, and the
  // project that 郑州 excluded stays hidden.
  await app.sees('价格升序')
  await app.misses('抢救外婆说的那种话')

  await app.tap('搜索')
  // Cut before typing, so that the search itself fails. The retry further down must then search
  // for the text that is already in the field.
  app.disconnect()
  await app.type('搜索项目、课程名称', '单车')
  await app.sees('加载失败')
  app.reconnect()
  await app.tap('加载失败，点击重试')
  await app.sees('数据分析实战营')
  await app.type('搜索项目、课程名称', '不存在的东西')
  await app.sees('没有找到“不存在的东西”，看看大家喜欢的')
  // A search with results must remove the alternatives that the search before it brought up.
  await app.type('搜索项目、课程名称', '训练营')
  await app.misses('看看大家喜欢的')
  await app.tap('产品经理作品营')
  await app.tap('更多项目')
  await app.at('pages/project/home')
})

it('a member chooses one of five gifts, and sees whom to contact', async () => {
  const app = await openApp('/pages/project/jobActivity')
  await app.tap('立即领取')
  await app.sees('请先选择任一权益！')
  await app.tap('AI点数80点')
  await app.tap('立即领取')
  await app.sees('奖品权益已保留')
  await app.sees('Velto简历AI点数80点')
})
