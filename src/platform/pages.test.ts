import { expect, it } from 'vitest'
import { closeAndBack, goBack, locate, openPage, stack } from '@/platform/pages'
import { openApp, student } from '../../tests/kit'

it('a guest is led to sign in and comes back to the page that asked', async () => {
  const app = await openApp('/pages/my/my')
  await app.tap('登录')
  await app.at('pages/user/login/login')
  await app.type('手机号', '13800000000')
  await app.tap('获取验证码')
  await app.type('验证码', '000000')
  await app.tap('登录')
  await app.sees('验证码不正确')
  await app.type('验证码', /\d{6}/.exec(app.services.outbox.lastTo('13800000000')!.text)![0])
  await app.tap('登录')
  await app.at('pages/my/my')
  await app.sees('13800000000')
})

it('a lost connection is told, and what was typed stays', async () => {
  const app = await openApp('/pages/user/login/login')
  await app.type('手机号', '13800000000')
  app.lose()
  await app.tap('获取验证码')
  await app.sees('网络不给力，请稍后再试')
  await app.sees('13800000000')
  app.lose(false)
  await app.tap('获取验证码')
  await app.sees('验证码')
})

it('pages are opened twice, hand back a result, and lead home when they stand alone', async () => {
  await openApp('/pages/my/my', { as: student })
  const first = openPage('/pages/index/webview', { jumpUrl: '"a&b=c"' })
  void openPage('webview')
  expect(stack.map(page => page.route.path)).toEqual(['pages/my/my', 'pages/index/webview', 'pages/index/webview'])
  expect(stack[1].query.jumpUrl).toBe('"a&b=c"')
  await goBack()
  await goBack('chosen')
  expect(await first).toBe('chosen')
  await closeAndBack()
  expect(stack.map(page => page.route.path)).toEqual(['pages/index/index'])
  await openPage('/pages/no/such')
  expect(stack).toHaveLength(1)
  expect(locate('/pages/cv/index?name=a%26b').query).toEqual({ name: 'a&b' })
})
