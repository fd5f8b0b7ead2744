// @vitest-environment node
import { expect, it } from 'vitest'
import { createServices } from '..'

function open() {
  let time = new Date('2026-03-01T08:00:00')
  const services = createServices({ now: () => time })
  return {
    ...services,
    pass: (seconds: number) => time = new Date(time.getTime() + seconds * 1000),
    code: (to: string) => /\d{6}/.exec(services.outbox.lastTo(to)!.text)![0],
  }
}
const tel = '13800000000'

it('a code opens one thing once, for five minutes and five tries', () => {
  const { codes, store, pass, code } = open()
  codes.send(tel, 'login')
  expect(() => codes.use(tel, 'cancel', code(tel))).toThrow('短信验证码不正确')
  expect(() => codes.send(tel, 'cancel')).toThrow('请60秒后再试')
  codes.use(tel, 'login', code(tel))
  expect(() => codes.use(tel, 'login', code(tel))).toThrow('不正确')

  // A used code makes room for the next at once. Wrong tries count although their transaction is undone.
  codes.send(tel, 'login')
  for (let tries = 0; tries < 5; tries++)
    expect(() => store.transaction(() => codes.use(tel, 'login', 'wrong'))).toThrow('不正确')
  expect(() => codes.use(tel, 'login', code(tel))).toThrow('已失效')

  pass(60)
  codes.send(tel, 'login')
  pass(301)
  expect(() => codes.use(tel, 'login', code(tel))).toThrow('已失效')
})

it('a puzzle takes one attempt, and its result serves one request', () => {
  const { captcha } = open()
  const solution = (id: string) => captcha.open.get(id)!.left
  const missed = captcha.create()
  const left = solution(missed.id)
  expect(() => captcha.solve(missed.id, left + 6)).toThrow('没有对准')
  expect(() => captcha.solve(missed.id, left)).toThrow('没有对准')

  const { id } = captcha.create()
  const result = captcha.solve(id, solution(id) - 4)
  captcha.use(result)
  expect(() => captcha.use(result)).toThrow('请先完成滑块验证')
})
