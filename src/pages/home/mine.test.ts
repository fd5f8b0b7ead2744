/*
 * Runs the account pages through the test kit: points and signing out, a guest's way through the
 * login page, and a profile form that outlives a lost connection. The server's data is changed
 * through `app.services`, while the user acts through visible texts. The last test needs no app
 * and passes fixed random numbers to `drawTip`.
 */
import { expect, it, vi } from 'vitest'
import { storeLogin } from '@/common/login'
import { afterLogin } from '@/common/people/afterLogin'
import { storage } from '@/platform/storage'
import { openApp, student } from '../../../tests/kit'
import { drawTip, firstTip } from './tutorTips'

it('shows the user\'s points, and signs out after a confirmation', async () => {
  const app = await openApp('/pages/my/my', { as: { ...student, email: 'hong@example.com' }, given: ({ tasks }, user) => tasks.report(user!, 24) })
  await app.sees('10积分')
  // This changes the server alone. The page goes from 10 to 15 points once the event below makes
  // it load them again.
  app.services.points.add(app.user, 5, '活动奖励')
  // As if the user returned from another app
  document.dispatchEvent(new Event('visibilitychange'))
  await app.sees('15积分')
  await app.tap('全部任务')
  await app.sees('绑定邮箱+10积分已完成')
  storage.set('backUrl', '/pages/my/my')
  await app.tap('退出登录')
  await app.tap('取消')
  // The token is kept here because signing out clears it from storage, and the last check needs it
  // to look up the session on the server.
  const token = storage.get('token')
  expect(token).not.toBe('')
  await app.tap('退出登录')
  await app.tap('确定')
  await app.at('pages/index/index')
  expect([storage.get('token'), storage.get('backUrl')]).toEqual(['', '/pages/my/my'])
  await vi.waitFor(() => expect(app.services.sessions.user(token)).toBeUndefined())
})

it('a guest who taps a link signs in, gets to that page, and can go back', async () => {
  const app = await openApp('/pages/my/my')
  await app.tap('设置')
  await app.at('pages/user/login/login')
  const { sessions, users } = app.services
  const user = users.create(student)
  users.changeJobInfo(user, { identityType: 1, preferenceJob: '会计' })
  // Replaces filling in the login form: the session's token is stored, and `afterLogin` then leads
  // to the page the guest had tapped.
  storeLogin(sessions.start(user))
  await afterLogin()
  await app.at('pages/user/set/index')
  await app.tap('返回')
  await app.at('pages/my/my')
})

it('keeps the form when the server refuses, and goes back once it has saved', async () => {
  const app = await openApp('/pages/my/myInfo', {
    as: { ...student, educationBackground: 4 as any },
    given: ({ users }, user) => users.changeJobInfo(user!, { preferenceJob: '会计' }),
  })
  await app.sees('本科')
  expect(document.querySelector('[aria-pressed=true]')?.textContent?.trim()).toBe('本科')
  await app.type('姓名', '周小红')
  app.disconnect()
  await app.tap('保存')
  await app.sees('网络不给力，请稍后再试')
  await app.sees('周小红')
  app.reconnect()
  await app.tap('保存')
  await app.at('pages/my/my')
  expect(app.services.users.get(app.user.id)).toMatchObject({ userName: '周小红', educationBackground: 4, targetJob: '会计' })
})

it('shows a random tip to tutors, and keeps the current one if the new one doesn\'t apply', () => {
  const rate = { noEvaluationServiceNum: 2, overCourseNum: 2 } as any
  expect(drawTip(firstTip, rate, 0).text).toBe('当前有2个已完成订单未收到用户评价')
  // There are 13 tips, so 11.5 / 13 picks index 11, the course tip. It needs fewer than 2 courses,
  // and 2 are done, so the current tip stays.
  expect(drawTip(firstTip, rate, 11.5 / 13)).toBe(firstTip)
  expect(drawTip(firstTip, null, 0)).toBe(firstTip)
})
