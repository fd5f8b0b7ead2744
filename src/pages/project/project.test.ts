/*
 * Walks through buying a camp, searching the catalogue, choosing a member's gift and handing in a
 * work, each in an app of its own from openApp. User actions go through visible labels, while
 * staff decisions and changes of stock or time are made directly on the services. Lost answers
 * recur here: the server has done its part, so the page has to recover without a second order or
 * record.
 */
import { giftStock } from '@domain/projects/memberGifts'
import { expect, it, vi } from 'vitest'
import { openApp, student } from '../../../tests/kit'

it('a camp is chosen, bought with a coupon though an answer is lost, and evaluated', async () => {
  const app = await openApp('/pages/project/index?projectId=1&projectType=camp', { as: student, given: ({ coupons }, user) =>
    coupons.give(user!, { name: '课程券', couponsType: 2, coupons: 100, fullAmount: 0, maxAmount: 0, applianceType: 3 }) })
  const { camps, evaluations, orders } = app.services
  await app.sees('这一期还有60个名额')
  await app.tap('选择套餐')
  await app.tap('小班版')
  await app.sees('到手价 ¥1199 已用优惠券减¥100')
  await app.tap('立即报名')
  await app.sees('校招冲刺营（小班版）')
  await app.sees('¥1199')
  await app.tap('立即支付')
  app.loseAnswer('alipay')
  await app.tap('确认支付')
  await app.at('pages/project/paySuccess')
  // One paid order and no second one, although the answer about the payment was lost. totalFee is
  // in cents: ¥1199 after the ¥100 coupon is stored as 119900.
  expect(orders.records.find({ userId: app.user.id }).map(({ status, totalFee }) => [status, totalFee])).toEqual([
    [1, 1199_00],
  ])
  expect(camps.whole(camps.get(1)).jobTrainingCampTermList[0].placesLeft).toBe(59)

  camps.terms.update(camps.packages.get(2)!.termId, { gmtStart: '2026-01-05' })
  await app.tap('查看订单')
  await app.tap('评价课程')
  await app.type('评价', '第一周就投出了三份')
  await app.tap('提交评价')
  await app.at('pages/user/member/memberList')
  expect(evaluations.page('camp-1', {}).records[0]).toMatchObject({ userEvaluation: '第一周就投出了三份', ifSample: 0 })
  // The new evaluation has ifSample 0 and belongs to camp-1, so no entry of that sort may turn up
  // under camp-4.
  expect(evaluations.page('camp-4', {}).records.map(({ ifSample }) => ifSample)).not.toContain(0)
})

it('the catalogue sorts and narrows down, and the search finds or offers something else', async () => {
  const app = await openApp('/pages/project/info?projectType=volunteer')
  // Reads the page anew at each call. The doubled backslash leaves one in the selector, which
  // escapes the dot of the class name space-y-2.5.
  const first = () => document.querySelector('[data-page] .space-y-2\\.5 b')?.textContent
  await app.tap('综合排序：不限')
  await app.tap('价格升序')
  await vi.waitFor(() => expect(first()).toBe('把海龟课本翻译成中文'))
  await app.tap('地点：不限')
  await app.tap('厦门')
  await app.misses('把海龟课本翻译成中文')
  await app.sees('海滩垃圾从哪里漂来')
  await app.tap('科研项目')
  await app.sees('抢救外婆说的那种话')
  // Changing to another kind of project has reset the place, so the filter is labelled 不限 again.
  await app.tap('地点：不限')
  await app.tap('郑州')
  await app.misses('抢救外婆说的那种话')
  const { records, terms } = app.services.projects
  const { id: projectId } = records.first({ projectName: '一块稻田今天渴不渴' })!
  records.update(projectId, { ifSample: 0 })
  // Without any term there is no price to show. The page must say that no dates are open and not
  // present the project as free.
  terms.remove({ projectId })
  await app.reload()
  await app.sees('团期暂未开放')
  await app.misses('免费')
  await app.sees('价格升序')
  await app.misses('抢救外婆说的那种话')

  await app.tap('搜索')
  app.lose()
  await app.type('搜索项目、课程名称', '单车')
  await app.sees('加载失败')
  app.lose(false)
  await app.tap('加载失败，点击重试')
  // Retrying repeats the failed search for the same word. This title doesn't contain it, so the
  // search covers more than titles.
  await app.sees('数据分析实战营')
  await app.type('搜索项目、课程名称', '不存在的东西')
  await app.sees('没有找到“不存在的东西”，看看大家喜欢的')
  await app.type('搜索项目、课程名称', '训练营')
  await app.misses('看看大家喜欢的')
  await app.tap('产品经理作品营')
  await app.tap('更多项目')
  await app.at('pages/project/home')
})

it('a member gets one gift, as long as there are some', async () => {
  const app = await openApp('/pages/project/jobActivity', { as: { ...student, ifLifeMember: 1 }, given: ({ store, users }) => {
    // As many other users as there are gifts take gift 1 beforehand, so the stock is exhausted
    // when the member asks for it.
    const others = Array.from({ length: giftStock }, () => users.create({}).id)
    store.records('chosenGift').insertAll(others.map(userId => ({ userId, giftId: 1, gmtUntil: '', gmtGiven: '2026-01-01 00:00:00' })))
  } })
  const { aiPoints, courses, desk, store } = app.services
  await app.tap('立即领取')
  await app.sees('请先选择任一权益！')
  await app.tap('15分钟名企导师职业问诊')
  await app.tap('立即领取')
  await app.sees('已经领完了')
  await app.tap('AI点数80点')
  await app.tap('立即领取')
  await app.sees('奖品权益已保留')
  const queue = desk.queues.find(({ title }) => title === '会员五选一')!
  const before = aiPoints.balance(app.user)
  // Deciding on an entry hands out the gift and removes it from the queue: the balance grows by
  // exactly 80 points and nothing is left waiting.
  queue.waiting().forEach(({ id }) => queue.decide(id, '已发放', ''))
  expect([aiPoints.balance(app.user) - before, queue.waiting()]).toEqual([80, []])
  await app.reload()
  await app.sees('AI点数80点已发给你')
  // Moves the end of the reservation into the past. The page then reports it as expired, and the
  // staff no longer see it in the queue.
  store.records('chosenGift').update(store.records('chosenGift').first({ userId: app.user.id })!.id, { gmtUntil: '2026-01-01 00:00:00', gmtGiven: '' })
  await app.reload()
  await app.sees('保留时间已过')
  expect(queue.waiting()).toEqual([])

  // Of another kind the staff say which.
  const { id } = store.records('chosenGift').insert({ userId: app.user.id, giftId: 3, gmtUntil: '2099-01-01 00:00:00', gmtGiven: '' })
  // Returns a function so that toThrow can call it and catch the error. A refused decision leaves
  // the entry waiting, which is why the same id can be decided again with a real course name.
  const decide = (course: string) => () => store.transaction(() => queue.decide(id, '已发放', '', { 选的课程: course }))
  expect(queue.waiting()[0].details).toContain(`${student.userName} ${student.tel}`)
  expect(decide('不是课程礼包')).toThrow('请先问清楚要哪一门课')
  const { courseName, id: courseId } = courses.records.first()!
  decide(courseName)()
  expect(courses.right(app.user, courseId)).toBeTruthy()
})

it('a work is handed in once, though the answer was lost', async () => {
  const app = await openApp('/pages/project/create', { as: student })
  await app.tap('已发布，去审核')
  await app.type('粘贴作品的链接', 'https://example.com/my-story')
  app.loseAnswer('creation/save')
  await app.tap('提交')
  await app.sees('网络不给力')
  // The first attempt was stored although its answer was lost. Handing in the same work again must
  // succeed and still leave a single record.
  await app.tap('提交')
  await app.sees('已交上来')
  expect(app.services.store.records('creation').count()).toBe(1)
})
