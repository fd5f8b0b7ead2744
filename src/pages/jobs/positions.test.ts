/*
 * Runs the job pages in the opened app and checks what is shown against the state of the services
 * behind it. Each test opens a page with `openApp`, taps and types by visible text, then reads or
 * changes `app.services` directly to act as the server or as another device. Changes made that way
 * reach the page only after a new session load or a navigation, which is why `loadSession` follows
 * several of them. Results that arrive later are polled rather than read once.
 */
import { takesBeginners } from '@domain/jobs/positionSearch'
import { expect, it } from 'vitest'
import { storeLogin } from '@/common/login'
import { afterLogin } from '@/common/people/afterLogin'
import { loadSession } from '@/common/session'
import { openPage } from '@/platform/pages'
import { openApp, student } from '../../../tests/kit'

const list = '/pages/recruitment/recommendPosition'
/**
 * Reads the position names from the page in display order. It is a function because `expect.poll`
 * has to query the document anew on each attempt.
 */
const shown = () => [...document.querySelectorAll('[data-page] button b')].map(name => name.textContent)

it('a guest can filter positions, open one, and sign in to collect it', async () => {
  const app = await openApp(list)
  await expect.poll(shown).toHaveLength(10)
  await app.tap('城市')
  await app.tap('厦门')
  await app.sees('酒店前台')
  await app.misses('客户成功专员')
  // The phone has unloaded the app meanwhile.
  await app.reload()
  // Both checks are repeated to prove that the city filter survived the reload, and not only the
  // page.
  await app.sees('酒店前台')
  await app.misses('客户成功专员')
  await app.tap('类型')
  await app.tap('校招')
  await app.sees('没有找到合适的职位')
  await app.tap('查看全部职位')
  await app.type('搜索职位、公司或行业', '厦门 前台')
  // `app.type` only fills the field, so the search is started by a separate Enter key (code 13).
  // The event doesn't bubble by default and therefore has to be dispatched on the input itself.
  document.querySelector('input')!.dispatchEvent(new KeyboardEvent('keypress', { keyCode: 13 }))
  await expect.poll(shown).toEqual(['酒店管理实习生', '酒店前台'])
  await app.type('搜索职位、公司或行业', '历史老师 杭州')
  document.querySelector('input')!.dispatchEvent(new KeyboardEvent('keypress', { keyCode: 13 }))
  // The query says 老师 while the titles say 教师, so the search has to match by meaning rather than
  // by the literal words. The position for the exact subject comes first.
  await expect.poll(shown).toEqual(['中学历史教师', '中学地理教师'])
  await app.type('搜索职位、公司或行业', '厦门 前台')
  document.querySelector('input')!.dispatchEvent(new KeyboardEvent('keypress', { keyCode: 13 }))
  await app.tap('酒店前台')
  await app.sees('示例职位')
  await app.sees('1 次浏览')
  await app.tap('收藏')
  // A guest can't collect, so the tap leads to the login page. The wish to collect has to outlive
  // this detour, since nothing below taps the button again.
  await app.at('pages/user/login/login')
  const { positions, sessions, users } = app.services
  const user = users.create(student)
  users.changeJobInfo(user, { identityType: 1, preferenceJob: '酒店前台' })
  // Replaces the login form: the session is started on the server side and its token stored.
  // `afterLogin` must come after this, because it finishes what the guest began.
  storeLogin(sessions.start(user))
  await afterLogin()
  await expect.poll(() => positions.collected.of(user)).toHaveLength(1)
})

it('matches for the user come first, and views by others cause no duplicates in the list', async () => {
  const app = await openApp(list, { as: student })
  await expect.poll(shown).not.toEqual([])
  await loadSession()
  const { users } = app.services
  // Changes the preference on the server only. The next `loadSession` brings it to the page, which
  // then names the job and city and puts the match first.
  users.changeJobInfo(app.user, { preferenceJob: '律师助理', preferenceCity: '上海' })
  await loadSession()
  await app.sees('为你推荐：律师助理 · 上海')
  await expect.poll(() => shown()[0]).toBe('律师助理')
  users.changeJobInfo(app.user, { preferenceJob: '运输调度员' })
  await loadSession()
  await expect.poll(() => shown()[0]).toBe('运输调度员')
  // A filter chosen by hand replaces the personal recommendation, as the changed heading shows.
  await app.tap('城市')
  await app.tap('上海')
  await app.sees('符合筛选条件的职位')
  users.changeJobInfo(app.user, { preferenceJob: '律师助理' })

  const { positions } = app.services
  // The order before the view, kept to prove that a view on the same day moves nothing.
  const before = positions.find()
  // A view counts from the next day on. Then this position becomes the most popular one for beginners.
  const last = before.findLast(id => takesBeginners(positions.get(id)))!
  // `last` is the lowest position in the list that takes beginners, so its later rise to the top
  // can't be a coincidence.
  positions.countView(last)
  expect(positions.find()).toEqual(before)
  // Moving the clock makes the view count. It also moves the window for publication dates, which
  // are compared as strings; this works because their year, month and day come in order of size.
  app.clock('2036-01-01T12:00:00')
  expect(positions.find()[0]).toBe(last)
  // The publication dates of sample positions are always recent.
  expect(positions.find().map(id => positions.get(id)).every(({ gmtPublish }) => gmtPublish > '2035-12-10' && gmtPublish <= '2036-01-01 12:00:00')).toBe(true)
})

it('without an exact match, the same work in other cities is offered but not selected', async () => {
  const app = await openApp('/pages/recruitment/recommendPositionRecommend', {
    as: student,
    // No position fits job, city and job type together, so the page falls back to the same work
    // elsewhere. Tapping 投递 without choosing one then gives a hint instead of applying.
    given: ({ users }, user) => users.changeJobInfo(user!, { preferenceJob: '护士', preferenceCity: '昆明', jobType: 1 }),
  })
  await app.sees('没有新的护士职位完全符合')
  await app.sees('心内科护士')
  await app.tap('投递')
  await app.sees('请选择要投递的职位')
})

it('a collected position stays in the collection until it is removed, even when it is closed', async () => {
  const app = await openApp('/pages/recruitment/myCollect', { as: student })
  await app.sees('暂无收藏职位')
  void openPage('/pages/recruitment/positionDetail?jobId=1')
  await app.tap('收藏')
  await expect.poll(() => app.services.positions.collected.count(1)).toBe(1)
  // Closes the position on the server while its page is open. The collection must still list it,
  // marked as closed, and must still let the user open and remove it.
  app.services.positions.records.update(1, { jobStatus: 0 })
  await app.tap('返回')
  await app.sees('职位已关闭')
  await app.tap('产品经理（应届）')
  await app.tap('取消收藏')
  await expect.poll(() => app.services.positions.collected.count(1)).toBe(0)
  await app.tap('返回')
  await app.sees('暂无收藏职位')
  void openPage('/pages/recruitment/positionDetailShare?jobId=999')
  await app.sees('职位不存在或已下架')
})

it('subscribed users are invited to a matching position, and can unsubscribe', async () => {
  const app = await openApp('/pages/job/unsubscribe', {
    as: student,
    // Only the email channel is switched on here, yet unsubscribing at the end must leave both
    // channels off.
    given: ({ users }, user) => users.changeJobInfo(user!, { preferenceJob: '律师助理', ifPushByEmail: true }),
  })
  const { messages, users } = app.services
  await app.tap('确认')
  await app.sees('请先选择是或否')
  // The question is whether to unsubscribe, so 否 keeps the invitations on. An invitation for the
  // preferred job must then exist among the user's messages.
  await app.tap('否')
  await app.tap('确认')
  await app.sees('您已成功开启')
  const [invitation] = messages.records.find({ userId: app.user.id })
  expect(invitation.content).toContain('律师助理')
  // Follows the address stored in the message itself, so the test also covers that the link leads
  // to the invitation page.
  void openPage(invitation.page)
  await app.sees('有职位邀请你投递')
  await app.tap('退订邀约')
  await app.tap('是')
  await app.tap('确认')
  await app.sees('您已成功退订')
  expect(users.jobInfo(app.user)).toMatchObject({ ifPushByWechat: false, ifPushByEmail: false })
})

it('job preferences can be changed on the page of a position', async () => {
  const app = await openApp('/pages/recruitment/positionDetail?jobId=1', { as: student })
  await app.tap('说说想找什么样的工作')
  await app.tap('兼职')
  // The choice is saved without a confirming button: the server has job type 3 before the panel is
  // closed.
  await expect.poll(() => app.services.users.jobInfo(app.user)?.jobType).toBe(3)
  await app.tap('关闭')
  await app.sees('求职意向兼职')
})
