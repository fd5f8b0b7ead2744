// @vitest-environment node
import { expect, it, onTestFinished, vi } from 'vitest'
import { isOfficialAccount, OfficialAccount } from './officialAccount'

it.each([
  ['https://wx1234567890abcdef:0123456789abcdef0123456789abcdef@api.weixin.qq.com', true],
  ['http://wx1234567890abcdef:secret@localhost:9100/', true],
  ['http://wx1234567890abcdef:secret@api.weixin.qq.com', false],
  ['https://wx1234567890abcdef@api.weixin.qq.com', false],
  ['https://0123456789abcdef:wx1234567890abcdef@api.weixin.qq.com', false],
  ['https://wx1234567890abcdef:secret@api.weixin.qq.com/cgi-bin', false],
])('is %s a valid official account? %s', (address, isOne) => {
  expect(isOfficialAccount(address)).toBe(isOne)
})

it('the ticket is requested once for parallel calls, and again before it expires or after WeChat has ended the token', async () => {
  let time = Date.now()
  let token = 'first'
  const asked: string[] = []
  vi.spyOn(globalThis, 'fetch').mockImplementation(async (input) => {
    const { pathname, searchParams } = new URL(String(input))
    asked.push(pathname.split('/').at(-1)!)
    if (pathname.endsWith('stable_token'))
      return Response.json({ access_token: token, expires_in: 7200 })
    return Response.json(searchParams.get('access_token') === token ? { errcode: 0, ticket: 'x', expires_in: 1800 } : { errcode: 40001 })
  })
  onTestFinished(() => void vi.restoreAllMocks())
  const account = new OfficialAccount('https://wx1:secret@api.weixin.qq.com', () => new Date(time))
  const sign = async () => {
    await Promise.all([1, 2, 3].map(page => account.signatureFor(`https://velto.example/${page}`)))
    return asked.splice(0)
  }
  expect(await sign()).toEqual(['stable_token', 'getticket'])
  expect(await sign()).toEqual([])
  time += 1750_000
  expect(await sign()).toEqual(['getticket'])
  token = 'second'
  time += 1750_000
  expect(await sign()).toEqual(['getticket', 'stable_token', 'getticket'])
})
