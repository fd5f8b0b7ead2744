import type { User } from '@domain/records'
import type { Services } from '@server/services'
import { orderTypes } from '@domain/money/orders'
import { expect, it } from 'vitest'
import { http } from '@/common/service'
import { createPlanFor, people } from '../../../tests/careerPeople'
import { openApp, student } from '../../../tests/kit'

const careerId = 'a-plan-of-this-nurse'
const at = '2026-09-21T10:00:00'
const given = (services: Services, user?: User) => void createPlanFor(services, user!, people.nursingStudent, careerId)

it('a report is bought, read and exported', async () => {
  const app = await openApp(`/pages/career/reportLock?careerId=${careerId}`, { as: student, at, given })
  const plan = () => app.services.careerPlans.get(careerId, app.user)
  await app.tap('解锁报告 ¥45')
  await app.at('pages/career/settlement')
  await app.sees('目标职位：护士')
  await app.misses('优惠券')
  await app.tap('解锁报告')
  await app.sees('模拟收银台')
  // Going back without paying unlocks nothing.
  await app.tap('取消')
  await app.at('pages/career/settlement')
  expect(plan().status).toBe(1)
  await expect.poll(() => document.querySelector('.van-button--loading')).toBeNull()
  await app.tap('解锁报告')
  app.loseResponse('alipay')
  await app.tap('确认支付')
  await app.sees('解锁报告成功!')
  await app.sees('奶奶住院时')
  // The report shows the current score of the resume, which has changed since the user chose the resume.
  await app.sees('简历制作得分（75）')
  await app.sees('做护士要护士执业资格证')
  await app.sees('教育竞争力')
  await app.tap('第10题，答错了')
  expect(app.services.orders.records.count({ userId: app.user.id, status: 1 })).toBe(1)

  await app.tap('导出报告')
  await app.type('姓名', '林晓禾')
  await app.tap('下一步')
  await app.tap('导出文档')
  await app.sees('请先选择一个报告封面！')
  await app.tap('松绿')
  await expect.poll(() => document.querySelector('[role=radio][aria-checked=true]')?.getAttribute('aria-label')).toBe('松绿')
  await app.tap('导出文档')
  await app.sees('下载成功')
  await app.tap('演示稿')
  await app.sees('林晓禾的职业规划')
  expect(await http.get('ignore/toWord/toPPT/:cover/:careerId', { cover: 3, careerId })).toMatchObject({ name: '林晓禾_职业生涯规划报告.pptx' })

  // A refund locks the report.
  const again = { outTradeNo: '1', orderType: orderTypes.careerReport, goodsId: 1, linkId: careerId }
  await expect(http.post('app/member/createMemberOrder', again)).rejects.toThrow('报告已经解锁')
  const { orders, orderRefunds } = app.services
  orderRefunds.refund(orders.records.first({ orderType: orderTypes.careerReport, status: 1 })!)
  await expect(http.get('ignore/toWord/resume/:cover/:careerId', { cover: 1, careerId })).rejects.toThrow('请先解锁报告')
})

it('a prepaid use unlocks one report, and those of the school come first', async () => {
  const app = await openApp(`/pages/career/reportLock?careerId=${careerId}`, { as: student, at, given: (services, user) => {
    given(services, user)
    createPlanFor(services, user!, people.nurse, 'a-second-plan-here')
    services.aiTasks.grant(user!, 'careerReport', 1)
    const { schoolId } = services.store.records('schoolRight').first()!
    services.store.records('schoolRight').update(services.store.records('schoolRight').first({ schoolId })!.id, { perStudent: 1 })
    services.store.records('schoolStudent').update(services.store.records('schoolStudent').first({ schoolId })!.id, { userId: user!.id })
  } })
  app.loseResponse('unlockCareerReportBySchoolEquity')
  await app.tap('用学校的权益解锁')
  await app.sees('网络')
  await app.tap('用学校的权益解锁')
  await app.at('pages/career/report')
  expect(app.services.store.records('schoolRightUse').count()).toBe(1)

  const means = await http.get('app/user/getUserHomepageAndCareerNumV2')
  expect(means).toMatchObject({ schoolEquityCanUse: 0, userEquityNum: 1 })
  await expect(
    http.post('app/career/unlockCareerReportBySchoolEquity', {
      linkId: 'a-second-plan-here',
      payLinkId: means.schoolEquityId,
    }),
  ).rejects.toThrow('本年个人使用数量已达学校设置上限')
  await http.post('app/career/unlockCareerReportByEquity', { linkId: 'a-second-plan-here', payLinkId: means.userEquityId })
  expect(await http.get('app/user/getUserHomepageAndCareerNumV2')).toMatchObject({ userEquityNum: 0 })
})

it('a locked report can\'t be read, nor one of another user', async () => {
  const theirs = 'a-plan-of-somebody-else'
  const app = await openApp('/pages/career/index', { as: student, at, given: (services, user) => {
    given(services, user)
    const stranger = services.users.create({ tel: '13900000000' })
    services.careerReports.unlock(createPlanFor(services, stranger, people.clerk, theirs))
    services.careerReports.withReport(services.careerPlans.get(theirs, stranger), stranger)
  } })
  const { goals, get } = app.services.careerPlans
  const answersOf = (id: string) => {
    const owner = app.services.users.get(app.services.careerPlans.plans.first({ key: id })!.userId)!
    const { job } = goals.call(app.services.careerPlans, get.call(app.services.careerPlans, id, owner))
    return [
      http.get('career/careerquestion/queryJobTestQuestionByCareerId', { id, linkId: job!.id }),
      http.get('career/careerquestion/queryTestQuestionByTestRecordId', { testRecordId: job!.id * 100 + 1 }),
      http.get('ignore/toWord/resume/:cover/:careerId', { cover: 1, careerId: id }),
      http.get('ignore/toWord/toPPT/:cover/:careerId', { cover: 1, careerId: id }),
    ]
  }
  for (const answer of await Promise.allSettled(answersOf(careerId)))
    expect(String((answer as PromiseRejectedResult).reason)).toContain('请先解锁报告')
  for (const answer of await Promise.allSettled([
    ...answersOf(theirs),
    http.get('app/career/queryCareerReportByCareerId', { careerId: theirs }),
    http.post('app/career/unlockCareerReportByEquity', { linkId: theirs, payLinkId: 1 }),
  ]))
    expect(String((answer as PromiseRejectedResult).reason)).toContain('内容不存在')

  // Clients can't set the price or the scores.
  await expect(
    http.post('app/career/saveZeroFromCareer', {
      outTradeNo: '1',
      orderType: orderTypes.careerReport,
      goodsId: 1,
      linkId: careerId,
    }),
  ).rejects.toThrow('价格有变化')
  await http.post('app/career/updateCareerUserInfo', { id: careerId, cvSc: 100, linkJobSc: 100, status: 3 } as any)
  expect(await http.get('app/career/queryCareerReportByCareerId', { careerId })).toMatchObject({ careerUserInfo: { status: 1, cvSc: 82, linkJobSc: 70 } })
})

it('the list shows the current state of plans', async () => {
  const app = await openApp('/pages/career/myCareer', { as: student, at, given: (services, user) => {
    given(services, user)
    services.careerReports.unlock(createPlanFor(services, user!, people.nurse, 'a-second-plan-here'))
  } })
  await app.sees('待解锁')
  await app.sees('完成')
  const { careerPlans, resumes } = app.services
  resumes.records.update(careerPlans.get(careerId, app.user).cvId!, { delFlag: 0 })
  await app.reload()
  await app.sees('继续规划')
  await app.misses('待解锁')
  expect(await http.get('app/career/checkIfUnfinishedOrNoPay')).toMatchObject({ noOverNum: 1, noPayNum: 0 })
})

it('if the resume was deleted, only that step must be repeated', async () => {
  const app = await openApp(`/pages/career/settlement?careerId=${careerId}`, { as: student, at, given: (services, user) => {
    given(services, user)
    const { resumes } = services
    const [first] = resumes.records.find({ userId: user!.id })
    resumes.copy(first)
    resumes.records.update(first.id, { delFlag: 0 })
  } })
  await app.sees('请先完成个人简历评估')
  await app.tap('去完成')
  await app.tap('下一步')
  await app.tap('先继续')
  await app.at('pages/career/interest')
  expect(app.services.careerPlans.get(careerId, app.user)).toMatchObject({ status: 1, linkJobName: '护士' })
})

it.each([
  ['goal', '重新选择', '目标已经定下'],
  ['cvComplete', '重新选择', '简历已经选好'],
  ['interestComplete', '换一份测评', '你的职业兴趣'],
])('after unlocking the report, choices on %s can\'t be changed any more', async (page, again, chosen) => {
  const app = await openApp(`/pages/career/${page}?careerId=${careerId}`, { as: student, at, given })
  await app.sees(chosen)
  await app.tap(again)
  await app.misses(chosen)
  await app.tap('报告')
  await app.at('pages/career/reportLock')
  app.services.careerReports.unlock(app.services.careerPlans.get(careerId, app.user))
  await app.tap('返回')
  await app.sees(chosen)
  await app.misses(again)
})
