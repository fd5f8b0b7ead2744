/*
 * Tests the home page in the running app: its shortcuts, popups, advertisements, resumes and
 * articles. Records are prepared in `given` before the page opens, or changed later through
 * `app.services` to act as another device. The page learns of such later changes when a test sends
 * `visibilitychange` or emits `refreshData`. Popups can cover the page, so several tests first tap
 * `关闭`.
 */
import type { User } from '@domain/records'
import type { Services } from '@server/services'
import { blankArticle } from '@server/services/community/articles'
import { emptySource } from '@server/services/resumes/resumes'
import { expect, it } from 'vitest'
import { emit } from '@/platform/events'
import { closeAndBack, switchTab } from '@/platform/pages'
import { storage } from '@/platform/storage'
import { openApp, student } from '../../../tests/kit'

const home = '/pages/index/index'
/** A user who has registered some time ago. */
const regular = { ...student, gmtCreate: '2026-01-01 08:00:00' }
/**
 * Nearly twelve months after `regular` registered.
 */
const at = '2026-12-22T10:00:00'

it('shows shortcuts, positions and posts to guests, and asks them to sign in for everything else', async () => {
  const app = await openApp(home, {
    given: ({ positions }) => positions.records.update(4, { views: 1, jobExperience: 0 }),
  })
  await app.sees('我的简历')
  await app.sees('前端开发工程师')
  await app.sees('投了六十份简历没有回音，我只改了这三处')
  await app.tap('最新')
  await app.tap('自定义')
  await app.at('pages/user/login/login')
  // The tab `最新` that the guest chose is part of the address as `order=1`, so it isn't lost by
  // logging in.
  expect(storage.get('backUrl')).toBe(`${home}?order=1`)
})

it('saves the user\'s arrangement of the shortcuts', async () => {
  const app = await openApp(home, { as: student })
  await app.tap('关闭')
  await app.tap('自定义')
  await app.at('pages/common/entranceCustom')
  await app.sees('所有功能都已添加到首页')
  await app.tap('移除简历模板')
  await app.tap('移除校招日历')
  await app.tap('添加简历模板')
  await app.tap('保存')
  await app.at('pages/index/index')
  const stored = app.services.store.records('entrances').first({ userId: app.user.id })!
  expect(stored.ids[0]).toBe(15)
  // The shortcut that was removed and added again has moved behind others. If 16 were missing,
  // `indexOf` would give -1, which can't be greater, so this also proves that it was added.
  expect(stored.ids.indexOf(16)).toBeGreaterThan(stored.ids.indexOf(21))
  await app.misses('校招日历')

  app.disconnect()
  await app.tap('自定义')
  await app.at('pages/common/entranceCustom')
  // Without the list of shortcuts, there is nothing to save.
  expect([...document.querySelectorAll('button')].find(button => button.textContent?.trim() === '保存')!.disabled).toBe(true)
})

it('shows one popup at a time, and each only once a day', async () => {
  const app = await openApp(home, { as: regular, at })
  await app.sees('你的经验值得被看见')
  await app.misses('新手大礼包等你领取')
  await closeAndBack()
  await app.sees('新手大礼包等你领取')
  await app.tap('关闭')
  // Makes the page load its data again, which would bring back the popups if they weren't
  // remembered for the day.
  await emit('refreshData')
  await app.misses('你的经验值得被看见')
  await app.misses('新手大礼包等你领取')
})

it.each([
  ['before other popups', {}],
  ['even without other popups', { preferenceJob: '产品经理', identityType: 1 as const }],
])('after leaving the editor empty, the user gets advice for writing, %s', async (_, jobInfo) => {
  const app = await openApp(home, { as: regular, at, given: ({ users }, user) => users.changeJobInfo(user!, jobInfo) })
  await app.tap('写文章')
  await app.at('pages/community/publishArticle')
  await app.misses('新手大礼包等你领取')
  await app.tap('返回')
  await app.sees('不知道写什么？')
  await app.misses('新手大礼包等你领取')
})

it.each([
  ['that runs every spring', {}],
  ['with fixed dates', { gmtStart: '2027-02-20', gmtEnd: '2027-03-20' }],
])('shows an advertisement %s before invitations', async (_, days) => {
  // 1 March lies within the fixed dates, 20 February to 20 March. In the other case `days` is
  // empty, and the rule keeps its own yearly dates, which include this day too.
  const app = await openApp(home, {
    as: regular,
    at: '2027-03-01T10:00:00',
    given: ({ store }) => store.records('adRule').update(1, { ...days, from: 2, companyId: 1 }),
  })
  await app.sees('看看在招职位')
  await app.misses('你的经验值得被看见')
})

// At 10 o'clock, the expected hours are 3 * 24 + 23 - 10 = 85: three days and the 13 full hours
// that are left of today.
it('shows the time until the welcome gift expires', async () => {
  const app = await openApp(home, { as: student, given: ({ users, coupons }, user) => {
    // Filling in the job information gives the user the welcome gift, which is why the first
    // usable coupon can be taken as the gift below.
    users.changeJobInfo(user!, { preferenceJob: '产品经理', identityType: 1 })
    const [gift] = coupons.usable(user!)
    // This coupon ends at the start of the gift's last day. A countdown to the coupon that expires
    // first, instead of to the gift, would show too few hours.
    coupons.records.insert({ ...gift, name: '会员日优惠券', gmtOverdue: gift.gmtOverdue.replace(/ .*/, ' 00:00:00') })
  } })
  // The welcome gift expires three days later, at the end of the day.
  await app.sees(`新手大礼包 ${3 * 24 + 23 - new Date().getHours()}:`)
  const { coupons } = app.services
  coupons.usable(app.user).forEach(({ id }) => coupons.records.update(id, { status: 1 }))
  document.dispatchEvent(new Event('visibilitychange'))
  await app.misses('新手大礼包')
})

/**
 * Returns a function for `given` that creates a resume without content under this name. It needs a
 * signed-in user, so `as` must be set too.
 */
function withResume(resumeName: string) {
  return ({ resumes }: Services, user?: User) => resumes.create(user!, emptySource(0), { resumeName })
}

it('shows the new online resume after it was replaced on another device', async () => {
  const app = await openApp(home, { as: student, given: ({ onlineResumes, resumes }, user) => {
    resumes.create(user!, emptySource(0))
    onlineResumes.putOnline(resumes.create(user!, emptySource(0)), user!)
  } })
  await app.sees('小红在线简历')
  // The popup appears after all requests.
  await app.sees('新手大礼包等你领取')
  const { onlineResumes, resumes, users } = app.services
  // Holds back the reply about the old resume. The poll ensures that this request is under way
  // before the resume is replaced, and `delayResponses('')` lets the reply about the new one
  // through.
  const late = app.delayResponses('getCvBasicInfo')
  document.dispatchEvent(new Event('visibilitychange'))
  await expect.poll(() => late.length).toBe(1)
  app.delayResponses('')
  onlineResumes.putOnline(resumes.create(app.user, { ...emptySource(0), basic: { name: '周小红' } }), users.get(app.user.id)!)
  document.dispatchEvent(new Event('visibilitychange'))
  await app.sees('周小红在线简历')
  // The late response about the old resume is ignored.
  late[0]()
  // Gives the page time to handle the late reply; checked at once, the old name might not have
  // appeared yet.
  await new Promise(done => setTimeout(done, 100))
  await app.sees('周小红在线简历')
  await app.misses('内容不存在或已删除')

  await app.tap('关闭')
  // Simulates that another device has started the recommendation.
  users.records.update(app.user.id, { ifRecommend: 1 })
  await app.tap('推荐我')
  await app.sees('系统检测到您尚未完善在线简历,立即前往完善?')
  await app.tap('立即完善')
  await app.at('pages/onlinecv/onlineCv')
})

it('limits the number of resumes of a free account', async () => {
  // This resume takes the free place for its language, so a copy would exceed the limit.
  const app = await openApp(home, { as: student, given: withResume('未命名的简历') })
  await app.tap('关闭')
  await app.tap('未命名的简历的操作')
  await app.tap('复制')
  await app.sees('普通用户可免费创建1份中文和1份英文简历,请升级会员')
  await app.tap('再想想')
})

it.each([
  ['简历命名', 'pages/cv/cvName'],
  ['跳过', 'pages/cv/downCvV3'],
])('asks for a name before a resume without one is downloaded: %s', async (answer, page) => {
  const app = await openApp(home, { as: student, given: withResume('未命名的简历') })
  await app.tap('关闭')
  await app.tap('未命名的简历的操作')
  await app.tap('下载')
  await app.sees('检测到您的简历尚未命名，完整的简历名称可提升网申通过率！')
  await app.tap(answer)
  await app.at(page)
})

it('imports one file for free', async () => {
  const app = await openApp(home, { as: student })
  await app.tap('关闭')
  const text = '张三\n13900000000\n教育经历\n2020.09-2024.06 同济大学 会计学 本科\n实习经历\n2023.07-2023.09 禾木科技 财务实习生\n整理凭证'
  async function importFile() {
    await app.tap('发布')
    await app.tap('导入简历')
  }
  await importFile()
  await app.tap('手机文件')
  await app.chooses(new File([text], '简历.txt', { type: 'text/plain' }))
  await app.at('pages/cv/home')
  // The import ended on the page of the resume, so the second attempt has to start from the home
  // page again.
  await switchTab(home)
  await importFile()
  await app.sees('简历导入次数已用尽，开通会员可无限导入!')
})

it('shows the author of an article if they still have an account, and its readers until it has reactions', async () => {
  const content = `<p>${'字'.repeat(68)}</p><img src="https://example.com/a.png" onerror="alert(1)">`
  const article = { userId: 1, title: '已注销的导师', content, coverPic: '', from: 1, status: 1, views: 12345, gmtModify: '2099-01-01 00:00:00' } as const
  const app = await openApp(home, { given: ({ tutors, profiles, articles, reactions }) => {
    profiles.records.update(1, { ifLogOff: -2 })
    // Both authors have closed their accounts, but user 1 is still linked to a tutor, whose name
    // is shown. Nothing replaces user 2.
    tutors.records.update(1, { userId: 1 })
    articles.show(articles.records.insert({ ...blankArticle, ...article }))
    profiles.records.update(2, { ifLogOff: -2 })
    const other = articles.records.insert({ ...blankArticle, ...article, userId: 2, title: '没有作者' })
    articles.show(other)
    reactions.liked.article.add({ id: 7 }, other.id)
  } })
  await app.tap('最新')
  // 12345 readers are shortened to 1.23万. The other article has a like, so its reactions are shown
  // instead.
  await app.sees(`已注销的导师Vivian导师互联网公司招聘负责人（示例）${'字'.repeat(68)}1.23万 阅读`)
  await app.sees(`没有作者${'字'.repeat(68)}1 赞0 评论`)
  // A missing image would give `undefined`, not `null`, so this checks that the picture is shown
  // and that its `onerror` is gone.
  expect(document.querySelector('.card img[src="https://example.com/a.png"]')?.getAttribute('onerror')).toBeNull()
})
