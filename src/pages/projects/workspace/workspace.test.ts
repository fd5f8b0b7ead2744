/*
 * Exercises the workspace of a project or camp: the agreement, homework and its drafts, questions,
 * bookings and the certificate. Each test puts a participant into the services, works through the
 * rendered pages, and checks both the text on screen and the stored records. Many steps lose a
 * reply or the connection on purpose, then repeat the action and expect one record with the latest
 * input. Changes made directly in the services or on the clock stand for other devices, staff and
 * passing time, and an open page may have to be loaded again before it shows them.
 */
import type { User } from '@domain/records'
import type { Services } from '@server/services'
import { orderTypes } from '@domain/money/orders'
import { phases } from '@domain/projects/workspace'
import { largestFile } from '@domain/uploads'
import { expect, it, vi } from 'vitest'
import { goBack, closeAndBack as goBackByHand, openPage } from '@/platform/pages'
import { visiblePage } from '@/platform/stack'
import { openApp, student } from '../../../../tests/kit'
import { joinProject, joinProjectAsChild } from '../../../../tests/participation'

const xlsx = new File([Buffer.from('504b0304', 'hex')], '登记表.xlsx')

/** A user with a public profile, who takes part in a project that began five days ago. */
function participant(services: Services, user: User) {
  // The name matters later: the certificate is issued to 小红, and the homework queue shows it to
  // the teacher.
  services.profiles.records.update(services.profiles.of(user).id, { name: '小红', headImg: 'me.png' })
  return joinProject(services, user)
}

it('users who don\'t accept the agreement leave the workspace after a question', async () => {
  const given = (services: Services, user?: User) => void participant(services, user!)
  const app = await openApp('/pages/projectmanage/index?projectType=0&applyId=1&applyNo=20260301093000', { as: student, at: '2026-03-06T09:00:00', given })
  await app.sees('项目参与协议')
  // Leaving brings up a question instead of closing at once. 否 must keep the agreement open, and
  // only the second attempt, answered with 是, leaves.
  await goBackByHand()
  await app.tap('否')
  await app.sees('项目参与协议')
  await goBackByHand()
  await app.tap('是')
  await app.misses('关闭即视为暂不同意')
  // The app was opened right at the workspace, so leaving ends at the `home` of its route.
  await app.at('pages/project/myApply')
})

it('a participant fulfils all conditions for the certificate', async () => {
  // Assigned inside `given`, while the app is being opened. The compiler can't see that, hence the
  // `!`.
  let way!: ReturnType<typeof joinProject>
  const given = (services: Services, user?: User) => way = participant(services, user!)
  const app = await openApp('/pages/projectmanage/index?projectType=0&applyId=1&applyNo=20260301093000', { as: student, at: '2026-03-06T09:00:00', given })
  const { certificates, desk, evaluations, projectHomework, printer, store, users, workspaces } = app.services
  // Replaces the drawing of the certificate with fixed bytes and records the call, so the test can
  // inspect what would have been drawn.
  const drawing = vi.spyOn(printer, 'drawing').mockResolvedValue(Buffer.from('89504e47', 'hex'))

  await app.sees('项目参与协议')
  // This tap comes too early and must not count. The agreement can be accepted once the countdown,
  // recognised by 秒）, has gone from the page.
  await app.tap('同意并继续')
  await app.sees('请先读一读协议')
  await vi.waitFor(() => expect(document.body.textContent).not.toContain('秒）'))
  await app.tap('同意并继续')
  await vi.waitFor(() => expect(workspaces.records.first()!.ifAgreement).toBe(1))
  await app.sees('共7节，已学习3节')

  // Goes to another page and back, which makes the workspace fetch its data again. Without it the
  // page would still show the state from before the homework was saved or the clock moved.
  async function reloadWorkspace() {
    await app.tap('项目权益')
    await app.at('pages/projectmanage/myEquity')
    await goBack()
  }

  await app.tap('历史日程')
  await app.tap('抽签领工具')
  await app.sees('评价课程')
  // The project began five days before 2026-03-06, so its first lesson falls on 03.01.
  expect(visiblePage.value!.shared).toMatchObject({ title: '抽签领工具', text: '时间：2026.03.01 09:30–12:00，一个人管一家海外小店' })
  await app.tap('评价课程')
  await app.type('点此进行评价', '浇花壶比修枝剪好卖，没想到吧')
  // The evaluation is stored but its reply is lost, so the second tap sends it again.
  app.loseResponse('saveEvalute')
  await app.tap('提交评价')
  await app.sees('网络不给力')
  await app.tap('提交评价')
  await app.sees('恭喜你已获赠 7天 简历会员')
  // One evaluation and one gift despite two requests: seven days lead to 2026-04-12, and a second
  // gift would have moved the end to 04-19.
  expect([evaluations.records.count({ userId: app.user.id }), users.get(app.user.id)!.gmtEnd]).toEqual([1, '2026-04-12 23:59:59'])
  await goBack(undefined, 3)

  // The conditions are reported one at a time: first the missing reflection, then the homework,
  // and last the end of the project.
  await app.tap('证书下载')
  await app.sees('撰写项目感言后方可下载')
  await app.tap('立即完成')
  await app.at('pages/projectmanage/publishArticle')
  await app.sees('#一个人管一家海外小店')
  await app.type('请输入标题', '浇花壶教我的事')
  await app.type('写下这几周印象最深的一件事', '<p>抽到浇花壶那天我有点眼红，后来它卖得最好。</p>')
  await app.tap('社区公约')
  await app.tap('同意并继续创作')
  await app.tap('提交')
  await app.tap('确定')
  await app.tap('下载结业证书')

  // The certificate requires all homework, and the end of the project.
  await app.sees('未达到毕业条件，无法下载：还有5项作业没有提交')
  const place = workspaces.enter(app.user, way)
  // Submits all five assignments through the service, with status 3 for submitted work. The open
  // page doesn't learn of it until it is reloaded.
  projectHomework.assignments(place).forEach(({ id }) => projectHomework.save(app.user, { practiceId: id, title: '作业', content: '<p>写完了</p>', status: 3 }))
  await app.tap('我知道了')
  await reloadWorkspace()
  await app.sees('待做0项，已完成5项')
  await app.tap('证书下载')
  await app.sees('项目仍在进行中，无法下载')
  await app.tap('我知道了')

  app.clock('2026-03-22T09:00:00')
  await reloadWorkspace()
  await app.sees('已结束')
  await app.tap('下载结业证书')
  await app.sees('证书已保存')
  // `[\s\S]+` lets name and project title stand on different lines, which a plain dot wouldn't
  // match.
  expect(drawing.mock.calls[0][0]).toMatch(/小红[\s\S]+《一个人管一家海外小店》/)
  const { certId } = store.records('certificate').first({ userName: '小红' })!
  await app.sees(`证书编号 ${certId}`)
  expect(certificates.search(certId, '小红', 'an employer')).toMatchObject({ projectName: '一个人管一家海外小店', ifValid: true })
  // The reflection is still waiting for approval, so the certificate depends on its being
  // submitted, not on its being approved.
  expect(desk.queues.find(({ title }) => title === '待审核的文章和面经')!.waiting()[0].title).toBe('项目感言：浇花壶教我的事')
})

it('drafts of homework aren\'t lost, and don\'t replace the submitted version', async () => {
  const app = await openApp('/pages/projectmanage/practicalInfo?linkId=1&id=1001', { as: student, given: (services, user) => participant(services, user!) })
  const { desk, projectHomework } = app.services
  // A function, because the record changes during the test and each check needs its current state.
  const submit = () => projectHomework.submits.first()!

  await app.tap('写作业')
  await app.at('pages/projectmanage/publishPractical')
  // From here on nothing reaches the server, so the title and text found again after reconnecting
  // must have been kept on the device.
  app.disconnect()
  await app.type('请输入作业标题', '左撇子的锁扣')
  await app.type('请输入作业正文', '<p>一共十一个人说锁扣在错的一边。</p>')
  await goBack()
  await app.sees('网络不给力')
  // Waits until the page that was left has tried to save.
  await new Promise(done => setTimeout(done))
  app.reconnect()
  await app.tap('网络不给力，点击重新加载')
  await app.misses('网络不给力')
  await app.tap('写作业')
  await app.sees('左撇子的锁扣')
  await app.tap('上传附件')
  // One byte above the limit, the smallest size that has to be refused.
  await app.chooses(new File([new Uint8Array(largestFile + 1)], '录像.xlsx'))
  await app.sees('文件不能超过20MB')
  // The file arrives but the reply doesn't, so the user uploads it a second time. The submitted
  // work must still list it once.
  app.loseResponse('SubmitfileSave')
  await app.tap('上传附件')
  await app.chooses(xlsx)
  await app.sees('网络不给力')
  await app.tap('上传附件')
  await app.chooses(xlsx)
  await app.sees('登记表')
  app.loseResponse('projectPracticeSubmit')
  await app.tap('提交')
  await app.tap('确定')
  await app.sees('网络不给力')
  await app.tap('提交')
  await app.tap('确定')
  await app.sees('我的作业：左撇子的锁扣')
  // Submitting clears the draft, and the attachment is stored under its name without the
  // extension. An array in `toMatchObject` must also match in length, so a duplicate file would
  // fail here.
  expect(submit()).toMatchObject({ status: 3, draft: null, projectPracticeSubmitFileList: [{ name: '登记表' }] })
  expect(projectHomework.submits.count()).toBe(1)

  const queue = desk.queues.find(({ title }) => title === '待批改的项目作业')!
  const [{ title, details }] = queue.waiting()
  expect([title, details]).toEqual([expect.stringMatching(/ · 小红/), expect.stringMatching(/^项目：一个人管一家海外小店\n任务：/)])
  // Marking moves the homework from status 3 to 1, the value checked at the end of this test.
  queue.decide(submit().id, '批改', '第三条最好，再多写两句原话')
  await app.tap('修改作业')
  await app.sees('老师批改：第三条最好，再多写两句原话')
  // Nothing was changed, so the page closes without asking whether to save. After the edit below
  // the same button does ask.
  await app.tap('返回')
  await app.at('pages/projectmanage/practicalInfo')
  await app.tap('修改作业')
  await app.type('请输入作业标题', '锁扣，第二稿')
  // The reload comes before anything was submitted, so the new title can return only from a draft.
  await app.reload()
  await app.sees('锁扣，第二稿')
  await app.tap('返回')
  await app.tap('不保存')
  await app.at('pages/projectmanage/practicalInfo')
  await app.sees('修改作业')
  // Declining to save also removes what had been kept of this edit, although the reload had just
  // restored it.
  expect(submit().draft).toBeNull()

  await app.tap('修改作业')
  await app.type('请输入作业标题', '锁扣，第二稿')
  await app.tap('返回')
  await app.tap('保存草稿并退出')
  await app.at('pages/projectmanage/practicalInfo')
  await app.sees('老师批改：第三条最好，再多写两句原话')
  await app.sees('已编辑·未提交')
  await app.tap('继续写')
  await app.sees('锁扣，第二稿')
  await app.tap('返回')
  // Discards what was done since 继续写, not the draft that was saved on purpose before. The
  // submitted title stays as it was, with the new one in `draft` alone.
  await app.tap('不保存')
  await app.at('pages/projectmanage/practicalInfo')
  expect(submit()).toMatchObject({ status: 1, title: '左撇子的锁扣', draft: { title: '锁扣，第二稿' } })
})

it('siblings who share a device have separate drafts', async () => {
  const children: number[] = []
  const app = await openApp('/pages/my/my', { as: student, given: (services, user) =>
    void children.push(...['林小雨', '林小晨'].map(name => joinProjectAsChild(services, user!, name))) })
  const [sister, brother] = children
  // Both children write the same assignment, 1001, on the same device and account. Only `applyId`
  // tells their drafts apart.
  const write = (applyId: number) => void openPage('/pages/projectmanage/publishPractical', { projectType: 0, applyId, practiceId: 1001 })
  write(sister)
  await app.at('pages/projectmanage/publishPractical')
  // The sister's title is typed offline, so it is still waiting on the device when the brother
  // opens the same page.
  app.disconnect()
  await app.type('请输入作业标题', '酸梅汤')
  await goBack()
  app.reconnect()
  write(brother)
  await app.type('请输入作业正文', '<p>打气筒</p>')
  await app.sees('草稿已保存')
  const drafts = app.services.projectHomework.submits.find().map(({ draft }) => [draft!.title, draft!.content])
  // The empty fields are the point: no title from the sister in the brother's draft, and no text
  // from him in hers.
  expect(drafts).toEqual([['酸梅汤', ''], ['', '<p>打气筒</p>']])
})

it('an earlier draft that is loaded late is merged with what was typed meanwhile', async () => {
  const app = await openApp('/pages/projectmanage/practicalInfo?linkId=1&id=1001', { as: student, given: (services, user) => {
    participant(services, user!)
    services.projectHomework.save(user!, { practiceId: 1001, title: '初稿', content: '<p>一共十一个人说锁扣在错的一边。</p>', status: 0 })
  } })
  const answered = globalThis.fetch
  // A promise runs its executor at once, so `release` already refers to the resolver before
  // `fetch` is replaced.
  let release = () => {}
  const released = new Promise<void>(done => release = done)
  // Requests go out as usual, but the answer with the homework is held back until `release()`. The
  // user can thus type while the earlier draft is still on its way.
  globalThis.fetch = async (input, init) => {
    const answer = await answered(input, init)
    if (String(input).includes('getPracticalInfoById?'))
      await released
    return answer
  }
  await app.tap('继续写')
  await app.type('请输入作业标题', '左撇子的锁扣')
  // Announces a restored connection while the draft is still missing. A save sent now would carry
  // a title without the earlier text, and the 100 ms below leave time for such a mistake to
  // happen.
  window.dispatchEvent(new Event('online'))
  await new Promise(done => setTimeout(done, 100))
  release()
  // The title is the one typed meanwhile, the text comes from the earlier draft. Merging goes
  // field by field, so neither side replaces the other as a whole.
  const draft = { title: '左撇子的锁扣', content: '<p>一共十一个人说锁扣在错的一边。</p>' }
  await vi.waitFor(() => expect(app.services.projectHomework.submits.first()).toMatchObject({ draft }))
})

it('conflicting changes to homework on two devices aren\'t overwritten without a question', async () => {
  const at = '2026-12-22T10:00:00'
  const app = await openApp('/pages/projectmanage/practicalInfo?linkId=1&id=1001', { as: student, at, given: (services, user) => participant(services, user!) })
  const { projectHomework } = app.services
  const work = { practiceId: 1001, title: '左撇子的锁扣', content: '<p>电脑上写了一晚。</p>' }
  await app.tap('写作业')
  // Opening the page creates the record before anything is typed, yet the user must not be told
  // that a draft was saved.
  await expect.poll(() => projectHomework.submits.count()).toBe(1)
  await app.misses('草稿已保存')
  await app.type('请输入作业标题', '锁扣')
  await app.sees('草稿已保存')
  app.clock('2026-12-22T11:00:00')
  // Plays the second device: an hour later it submits a version that the open page knows nothing
  // about.
  projectHomework.save(app.user, { ...work, status: 3 })
  await app.type('请输入作业标题', '锁扣在左边')
  await app.tap('用这里写的')
  // Only the title was changed here, so the answer 用这里写的 keeps that title and takes the text from
  // the other device.
  await app.sees('电脑上写了一晚。')
  const draft = { title: '锁扣在左边', content: work.content }
  // The submitted version remains untouched, and the combined one waits beside it as a draft.
  await expect.poll(() => projectHomework.submits.first()).toMatchObject({ ...work, status: 3, draft })
})

it('after the payment, the workspace of a camp asks for a name and accepts questions', async () => {
  const app = await openApp('/pages/my/my', { as: student, given: ({ profiles }, user) =>
    void profiles.records.update(profiles.of(user!).id, { name: '小红', headImg: 'me.png' }) })
  const { camps, orders, questions } = app.services
  const { id: goodsId } = camps.packages.first({ packageName: '小班版' })!
  // Buys the camp through the services, as the checkout has its own test. The order number is all
  // that the success page gets.
  const { outTradeNo } = orders.pay(orders.create(app.user, { orderType: orderTypes.camp, goodsId }))
  void openPage('/pages/project/paySuccess', { outTradeNo })
  await app.tap('进入训练营')
  await app.type('请输入姓名', '王小红')
  // The first name is stored although the page reports a failure. The corrected one must then
  // replace it, not be ignored as a repeated request.
  app.loseResponse('jobtrainingcamporderupdate')
  await app.tap('确认')
  await app.sees('网络不给力')
  await app.type('请输入姓名', '王晓红')
  await app.tap('确认')
  await app.sees('学员：王晓红')
  await app.tap('课程问答')
  await app.sees('当前项目暂无提问')
  await app.tap('我要提问')
  await app.type('写下你的问题', '简历要带纸质的吗？')
  app.loseResponse('askQuestionFromProject')
  await app.tap('发布问题')
  await app.sees('网络不给力')
  await app.type('写下你的问题', '第一天要带纸质简历吗？')
  await app.tap('发布问题')
  await app.sees('提问成功')
  // Again the later wording wins, and there is one question, not one for each attempt.
  expect(questions.records.find({ userId: app.user.id })).toMatchObject([{ question: '第一天要带纸质简历吗？' }])
})

it('after a refund, the open workspace is replaced by an explanation', async () => {
  const app = await openApp('/pages/my/my', { as: student })
  const { camps, orders, orderRefunds, workspaces } = app.services
  const { id: goodsId } = camps.packages.first({ packageName: '小班版' })!
  const order = orders.pay(orders.create(app.user, { orderType: orderTypes.camp, goodsId }))
  // A camp is addressed by project type 2, the id of the package and the number of the order.
  // Entering below fails to match the purchase if these don't belong together.
  const way = { projectType: 2, applyId: goodsId, applyNo: order.outTradeNo } as const
  // Sets the confirmation and the agreement beforehand, so that neither step stands between the
  // user and the schedule.
  workspaces.records.update(workspaces.enter(app.user, way).participation.id, { ifConfirm: 1, ifAgreement: 1 })
  void openPage('/pages/projectmanage/index', way)
  await app.tap('全部日程')
  await app.at('pages/projectmanage/taskListAll')
  // Refunded while the workspace lies open underneath the schedule. Going back must not show the
  // old content: the page offers a retry, which then explains the refund.
  orderRefunds.refund(order)
  await goBack()
  await app.tap('重试')
  await app.sees('已经退款，不再参加这个训练营')
})

it('an included service is booked without payment', async () => {
  const app = await openApp('/pages/projectmanage/reservationService?linkId=1&taskId=7', { as: student, given: (services, user) => {
    // The booking form asks for a resume to work on, so one must exist before the page opens.
    services.resumes.create(user!, { basic: {}, sort: [], info: {} }, { resumeName: '门店运营' })
    participant(services, user!)
  } })
  await app.tap('去预约')
  await app.tap('请选择要修改的简历')
  await app.tap('门店运营')
  await app.tap('工作年限')
  await app.tap('在校生（含应届生）')
  await app.tap('目标行业')
  await app.tap('互联网与软件')
  await app.type('目标岗位', '产品运营')
  await app.type('姓名', '小红')
  await app.type('微信号', 'xiaohong')
  await app.tap('下一步')
  await app.tap('仍要发出')
  // The order passes through the usual confirmation, but with nothing to pay it leads to the
  // success page without a cashier.
  await app.sees('¥0')
  await app.tap('提交订单')
  await app.at('pages/tutor/paySuccess')
  await app.tap('完成')
  await app.sees('我的预约')
  // The project includes a limited number of bookings, and this one used up what was left.
  await app.sees('包含的次数已用完')
})

it('a lesson can\'t be evaluated before it begins', async () => {
  const app = await openApp('/pages/my/my', { as: student, at: '2026-03-06T09:00:00', given: (services, user) => void participant(services, user!) })
  // On 2026-03-06 three of the seven lessons are over, so one that lies ahead is sure to be found.
  const next = app.services.workspaces.schedule(app.user).find(({ ifEnd }) => ifEnd === phases.ahead)!
  // Opens the address directly, as a link would, so the page itself has to refuse and can't rely
  // on a hidden button.
  void openPage('/pages/service/user/courseEvaluate', { courseId: next.id })
  await app.sees('课程开始后才能评价')
  await app.misses('提交评价')
})
