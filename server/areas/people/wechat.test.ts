// @vitest-environment node
import { expect, it, onTestFinished } from 'vitest'
import { startGateways } from '../../../scripts/gateways'
import { people } from '../../../scripts/gateways/wechatUsers'
import { wechatCode } from '../../../tests/wechatCode'
import { createServer } from '../../app'

const site = 'https://velto.example'

async function open() {
  const { settings, close } = await startGateways()
  onTestFinished(close)
  const { fetch, services } = createServer({ address: site, wechat: settings.WECHAT })
  async function ask(path: string, body?: object, headers: Record<string, string> = {}) {
    const request = { method: body ? 'POST' : 'GET', headers, body: JSON.stringify(body) }
    const reply = await fetch(new Request(`${site}/halvorin/${path}`, request))
    return { ...await reply.json(), cookies: reply.headers.getSetCookie().join() }
  }
  const official = await ask('app/common/checkIfShowWechatLogin')
  const codeOf = ({ openid }: { openid: string }, scope?: string) => wechatCode(official, openid, scope)
  return { ask, official, codeOf, services }
}

it('a code from WeChat works once, also for users without a `unionId`', async () => {
  const { ask, codeOf, services: { users, wechat } } = await open()
  const stranger = wechat.bind(users.create({}), { openid: 'other', unionId: '', nickname: '', headImgUrl: '' })
  const signIn = async (code: string) => ask('app/user/checkAppUserByUnionid', { code })
  for (const person of people) {
    const code = await codeOf(person)
    const { user } = await signIn(code)
    expect(user).toMatchObject({ nickName: person.nickname, bindingWechat: 1 })
    expect(user.id).not.toBe(stranger.id)
    expect(await signIn(code)).toMatchObject({ code: 2, msg: '微信授权已失效，请重新授权' })
    expect((await signIn(await codeOf(person))).user.id).toBe(user.id)
  }
  // Codes from silent authorization don't contain a name, but are enough for WeChat Pay.
  expect(await signIn(await codeOf(people[0], 'snsapi_base'))).toMatchObject({ code: 1 })
  const { cookies } = await ask('wx/common/keepOpenid', { code: await codeOf(people[0], 'snsapi_base') })
  expect(cookies).toContain(`openid=${people[0].openid}; Path=/halvorin; HttpOnly`)
})

it('users from WeChat keep their account when the official account is replaced', () => {
  const { services: { users, wechat } } = createServer()
  const identity = { openid: 'old', unionId: '', nickname: '', headImgUrl: '' }
  const { id } = wechat.bind(users.create({}), identity)
  // Both official accounts belong to the same open platform now.
  expect(wechat.account({ ...identity, unionId: 'same' })?.id).toBe(id)
  expect(wechat.account({ ...identity, unionId: 'same', openid: 'new' })?.id).toBe(id)
})

it('a link to a call can\'t sign the user in to another account', async () => {
  const { ask, codeOf } = await open()
  for (const followed of [{ 'sec-fetch-mode': 'navigate' }, { accept: 'text/html,application/xhtml+xml,*/*;q=0.8' }] as Record<string, string>[]) {
    const link = `app/user/checkAppUserByUnionid?code=${await codeOf(people[0])}`
    expect(await ask(link, undefined, followed)).toMatchObject({ code: 0, cookies: '' })
  }
})

it('an official account only works in WeChat\'s own browser', () => {
  const { services: { wechat } } = createServer({ wechat: 'https://wx1:secret@api.weixin.qq.com' })
  const authorizePage = 'https://open.weixin.qq.com/connect/oauth2/authorize'
  expect(wechat.signInOptions('Safari MicroMessenger/8.0.50')).toEqual({ ifShow: true, appId: 'wx1', authorizePage })
  for (const browser of ['Safari', 'Safari wxwork/4.1 MicroMessenger/7.0.1'])
    expect(wechat.signInOptions(browser).ifShow).toBe(false)
})

it('only pages of this site are signed', async () => {
  const { ask, official: { appId } } = await open()
  const sign = (url: string, id = appId) => ask(`wx/common/createJsapiSignature/${id}`, { url })
  expect(await sign(`${site}/pages/my/my?a=1`)).toMatchObject({ appId, signature: expect.stringMatching(/^[\da-f]{40}$/) })
  for (const refused of [sign('https://velto.example.cn/'), sign('pages/my/my'), sign(site, 'wx1')])
    expect(await refused).toMatchObject({ code: 1 })
})
