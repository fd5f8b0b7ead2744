/*
 * Checks how a login and a page address pass between a host app and this one. The first two tests
 * restart the opened app with a token in `launch` and watch which token ends up in storage. The
 * others call the address functions directly, with a faked address bar or host bridge.
 */
import { expect, it, vi } from 'vitest'
import { launch, readLaunchAddress } from '@/platform/launch'
import { restartAt } from '@/platform/pages'
import { storage } from '@/platform/storage'
import { openApp, student } from '../../tests/kit'
import { tryOpenInHost } from './hostApp'

it('a link with the login of another account asks before switching to it', async () => {
  const app = await openApp('/pages/my/my', { as: student })
  const { sessions, users } = app.services
  const [own, other] = [storage.get('token'), sessions.start(users.create({ tel: '13900000000' }))]
  // Declining comes first because it leaves `own` signed in, so the second round has to ask again.
  for (const [answer, token] of [['不切换', own], ['切换', other]]) {
    // Set anew in each round, since `acceptHostToken` empties it after either answer.
    launch.token = other
    await restartAt('/pages/user/jobInfo')
    await app.sees('这个链接会登录另一个账号')
    await app.tap(answer)
    await app.sees('您的性别')
    await expect.poll(() => storage.get('token')).toBe(token)
  }
})

it('a login from a link is used after a reload if there was no connection', async () => {
  const app = await openApp('/pages/my/my')
  const { sessions, users } = app.services
  const token = launch.token = sessions.start(users.create({ tel: '13900000000' }))
  // `accountOf` now throws before `launch.token` is cleared, so the reload can try the same token
  // again.
  app.disconnect()
  await restartAt('/pages/user/jobInfo')
  await app.sees('点击重新加载')
  app.reconnect()
  await app.tap('点击重新加载')
  await expect.poll(() => storage.get('token')).toBe(token)
})

it.each([
  ['pages/index/index?channelId=5&token=abc', '', '/pages/index/index?channelId=5', 'abc'],
  ['pages/cv/home?token=abc&cvId=12//rest', '/pages/cv/home?cvId=12', '/', 'abc'],
  ['pages/course/indexWeApp?courseId=1&tokenFromWebView=abc', '/pages/course/indexWeApp?courseId=1', '/', 'abc'],
  ['pages/no/such', '', '/', ''],
  ['', '', '/', ''],
])('the link veltocv://%s opens its page and leaves no login in the address', (link, onTop, address, token) => {
  // Encoding keeps the link's own `?` and `&` inside the single `launch` parameter.
  history.replaceState(null, '', `/?launch=${encodeURIComponent(`veltocv://${link}`)}`)
  // `readLaunchAddress` must stay first: the elements are evaluated in order, and the other two
  // show its effects.
  expect([readLaunchAddress(), location.pathname + location.search, launch.token]).toEqual([onTop, address, token])
})

it('passes query fields to a mini program without encoding them', async () => {
  const navigateTo = vi.fn()
  vi.stubGlobal('swan', { webView: { navigateTo } })
  // `navigateHost` picks the bridge by user agent, then takes `swan.webView` from the globals, so
  // both are faked.
  vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue('swan')
  await tryOpenInHost('/pages/cv/cvName', { resumeId: 1, resumeName: '未命名的简历' })
  expect(navigateTo).toHaveBeenCalledWith({ url: '/packageCv/cv/cvName?resumeId=1&resumeName=未命名的简历' })
})
