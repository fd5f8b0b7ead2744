/*
 * Follows points from earning to spending: tasks and reports bring them, and exchanges turn them
 * into memberships, texts or goods sent by post. The tests act in the opened app and then compare
 * the balance, the user's record or the queue at the desk, where staff decide about deliveries and
 * reports.
 */
import { emptySource } from '@server/services/resumes/resumes'
import { expect, it } from 'vitest'
import { openPage } from '@/platform/pages'
import { openApp, student } from '../../../../tests/kit'

// The membership costs 240 points, so 230 don't suffice. After 1500 more there are 1730, the
// membership leaves 1490, and the folder for 1300 leaves the 190 checked at the end.
it('points buy a membership once they suffice, and goods that are sent home', async () => {
  const app = await openApp('/pages/user/purse/integralMall', { as: student, given: ({ points }, user) => points.add(user!, 230, '活动奖励') })
  const { desk, points, users } = app.services
  await app.sees('230')
  await app.tap('简历会员7天')
  await app.tap('立即兑换')
  await app.sees('积分不足')
  // Added behind the open page, which shows the new balance after going back.
  points.add(app.user, 1500, '活动奖励')
  await app.tap('返回')
  await app.sees('1730')
  await app.tap('简历会员7天')
  await app.sees('现有1730积分')
  await app.tap('立即兑换')
  await app.tap('确认')
  await app.sees('会员将直接充值到账')
  await app.tap('我知道了')
  expect(users.get(app.user.id)!.ifMember).toBe(1)
  await app.sees('1人已兑')

  await app.tap('返回')
  await app.tap('全部礼包')
  await app.tap('1000以上')
  await app.tap('硬面文件夹和一支黑笔')
  await app.tap('立即兑换')
  await app.tap('确认')
  await app.sees('1300积分')
  // Whoever leaves it for later sees in their list what is missing.
  void openPage('/pages/user/purse/integralDetail?id=2')
  await app.tap('填写地址')
  await app.sees('填好以后，七个工作日内寄出')
  await app.tap('填写地址')
  await app.at('pages/user/set/addAddress')
  const addresses = app.services.store.records('address')
  const to = { userId: app.user.id, name: '小红', tel: '13800000000', address: '成都' }
  // The address with ifSelect 1 is the one proposed at first.
  addresses.insert({ ...to, addressDetail: '家里', ifSelect: 1 })
  addresses.insert({ ...to, addressDetail: '科华路1号', ifSelect: 0 })
  await app.tap('返回')
  await app.tap('成都家里')
  await app.tap('成都科华路1号')
  await app.at('pages/user/purse/exchangeDetailInkind')
  // The other address has been chosen but not confirmed. That choice survives a reload.
  await app.reload()
  await app.sees('成都科华路1号')
  await app.tap('返回')
  await app.tap('填写地址')
  // After leaving and coming back, the proposal is 家里 again, and the queue below shows that the
  // goods go there.
  await app.tap('寄到这里')
  await app.sees('等待寄出')
  await app.tap('返回')
  await app.sees('查看详情')
  const queue = desk.queues.find(({ title }) => title === '礼品寄送')!
  expect(queue.waiting()[0].details).toContain('小红 13800000000 成都家里')
  // A decision takes the entry out of the queue.
  queue.decide(queue.waiting()[0].id, '已寄出', '')
  expect(queue.waiting()).toEqual([])
  expect(points.balance(app.user)).toBe(190)
})

// The text costs 30 of the 60 points. The second exchange is refused, so 30 remain.
it('a text that stays readable costs points once', async () => {
  const app = await openApp('/pages/user/purse/mallAll', { as: student, given: ({ points }, user) => points.add(user!, 60, '活动奖励') })
  await app.tap('面试当天早上的清单')
  await app.tap('立即兑换')
  await app.tap('确认')
  await app.tap('我知道了')
  await app.tap('立即兑换')
  await app.tap('确认')
  await app.sees('已经兑换过了')
  expect(app.services.points.balance(app.user)).toBe(30)
})

it('whose exchange got no answer isn\'t told that points are missing, but what they have brought', async () => {
  const app = await openApp('/pages/user/purse/mallAll', { as: student, given: ({ points }, user) => points.add(user!, 240, '活动奖励') })
  await app.tap('简历会员7天')
  await app.sees('现有240积分')
  // The exchange takes all 240 points although its answer is lost. Repeating it brings the same
  // success instead of a complaint about 0 points, and only a new exchange after that fails.
  app.loseAnswer('exchangeSave')
  await app.tap('立即兑换')
  await app.tap('确认')
  await app.sees('现有0积分')
  await app.tap('立即兑换')
  await app.tap('确认')
  await app.sees('会员将直接充值到账')
  await app.tap('我知道了')
  await app.tap('立即兑换')
  await app.sees('积分不足')
})

it('a file that came with an application earns its points where one looks for them', async () => {
  const app = await openApp('/pages/user/purse/integralMall', { as: student })
  const file = { userId: app.user.id, name: '证书', suffix: 'pdf', url: 'a.pdf', size: 100 }
  // The file is put straight into the store, without the upload page. Its 10 points are credited
  // when the user goes to the task.
  app.services.store.records('fileCollection').insert(file)
  await app.tap('全部任务')
  await app.tap('去完成上传附件')
  await app.sees('已完成【上传附件】任务')
  expect(app.services.points.balance(app.user)).toBe(10)
})

it('whoever has no resume is led to the templates for an online one', async () => {
  const app = await openApp('/pages/user/purse/integralMall', { as: student })
  await app.tap('全部任务')
  await app.tap('去完成创建在线简历')
  await app.at('pages/cv/newOnlineCv')
})

// Both tasks have to lead to the existing online resume or the list, and count as done there.
it.each([
  ['更新在线简历', 'pages/onlinecv/onlineCv'],
  ['创建在线简历', 'pages/cv/index'],
])('whoever has an online resume and no other makes no second one for the task %s', async (task, page) => {
  const app = await openApp('/pages/user/purse/integralMall', { as: student, given({ resumes, users }, user) {
    const { id } = resumes.create(user!, emptySource(0), { ifOnline: 1 })
    // The user's record must point to the resume, too, as creating it is a separate step.
    users.records.update(user!.id, { onlineCvId: id })
  } })
  await app.tap('全部任务')
  await app.tap(`去完成${task}`)
  await app.at(page)
  await app.sees(`已完成【${task}】任务`)
})

it('a report earns its points once, after somebody has read it', async () => {
  const app = await openApp('/pages/user/purse/reviewIntegral?type=experience', { as: student })
  const queue = app.services.desk.queues.find(({ title }) => title === '积分任务审核')!
  const picture = new File([new Uint8Array([0x89, 0x50, 0x4E, 0x47, 1])], 'me.png')
  await app.type('使用体验', '帮我改掉了三处错别字')
  await app.tap('提交审核')
  await app.sees('请上传图片')
  await app.tap('添加图片')
  await app.chooses(picture)
  // Waits until the picture is in the form, since a report without one is refused.
  await expect.poll(() => document.querySelectorAll('[aria-label=删除图片1]').length).toBe(1)
  await app.tap('提交审核')
  await app.sees('正在审核中')
  // A refusal brings no points. The form keeps text and picture, so the report can be submitted
  // again as it is.
  queue.decide(queue.waiting()[0].id, '不通过', '图片看不清')
  await app.tap('去积分商城')
  await app.tap('返回')
  await app.tap('查看原因')
  await app.sees('图片看不清')
  await app.tap('我知道了')
  await app.sees('帮我改掉了三处错别字')
  await app.tap('提交审核')
  await app.sees('正在审核中')
  queue.decide(queue.waiting()[0].id, '通过', '')
  await app.tap('去积分商城')
  await app.sees('500')
  await app.tap('返回')
  await app.sees('已通过')
  // Two submissions and one approval make 500 points, not 1000.
  expect(app.services.points.balance(app.user)).toBe(500)
})
