// @vitest-environment node
import { expect, it } from 'vitest'
import { createServices } from '..'
import { codeTo } from '../../../tests/codes'
import * as limits from '../../limits'

function open() {
  let time = new Date('2026-03-01T08:00:00')
  const services = createServices({ now: () => time })
  return {
    ...services,
    pass: (seconds: number) => time = new Date(time.getTime() + seconds * 1000),
    code: (to: string) => codeTo(to, services),
  }
}
const tel = '13800000000'
const me = '10.0.0.1'
const stranger = '10.0.0.2'

it('a code is valid once, for one purpose, for five minutes', () => {
  const { codes, pass, code } = open()
  codes.send(tel, 'login', me)
  expect(() => codes.use(tel, 'cancel', code(tel), me)).toThrow('短信验证码不正确')
  expect(() => codes.send(tel, 'cancel', me)).toThrow('请60秒后再试')
  const first = code(tel)
  codes.send(tel, 'login', me)
  expect(code(tel)).toBe(first)
  codes.use(tel, 'login', code(tel), me)
  expect(() => codes.use(tel, 'login', code(tel), me)).toThrow('不正确')

  // Used codes don't count towards the limit.
  for (let times = 0; times < 30; times++) {
    codes.send(tel, 'login', me)
    codes.use(tel, 'login', code(tel), me)
  }
  codes.send(tel, 'login', me)
  pass(301)
  expect(() => codes.use(tel, 'login', code(tel), me)).toThrow('已失效')
})

it('guessing codes is limited, but the owner can still sign in', () => {
  const { attempts, codes, store, pass, code } = open()
  codes.send(tel, 'login', me)
  const mine = code(tel)
  // Any name can be typed when signing in by password.
  for (let caller = 0; caller < 100; caller++)
    attempts.begin({ caller: `10.0.3.${caller}`, target: `code ${tel} by ${me}`, isStranger: true }, String)
  codes.send(tel, 'login', stranger)
  // Failed attempts count even though their transaction is undone.
  for (let tries = 0; tries < 10; tries++)
    expect(() => store.transaction(() => codes.use(tel, 'login', 'wrong', stranger))).toThrow('不正确')
  expect(() => codes.use(tel, 'login', mine, stranger)).toThrow('请10分钟后再试')
  for (let caller = 0; caller < 100; caller++)
    expect(() => codes.use(tel, 'login', 'wrong', `10.0.1.${caller}`)).toThrow()
  expect(() => codes.use(tel, 'login', mine, '10.0.2.1')).toThrow('后再试')
  codes.use(tel, 'login', mine, me)

  pass(600)
  codes.send(tel, 'login', stranger)
  codes.use(tel, 'login', code(tel), stranger)
})

it('many wrong codes from one address are possible, but there is a limit', () => {
  const { attempts, codes, pass, code } = open()
  const [[times]] = limits.guessLimits.total
  // After too many passwords, the message suggests a code.
  for (let student = 0; student < times; student++)
    attempts.begin({ caller: me, target: `student 1 ${student}`, isStranger: true }, String)
  const typeWrongly = (to: string) => expect(() => codes.use(to, 'login', 'wrong', me), to).toThrow('不正确')
  for (let student = 0; student < 400; student++) {
    const to = String(13900000000 + student)
    codes.send(to, 'login', me, true)
    typeWrongly(to)
    codes.use(to, 'login', code(to), me)
    pass(30)
  }

  pass(600)
  for (let number = 0; number < times; number++)
    typeWrongly(String(13700000000 + number))
  expect(() => codes.use('13600000000', 'login', 'wrong', me)).toThrow('请10分钟后再试')
})

it('many callers together can\'t guess better, and the owner still gets a code', () => {
  const { codes, users, code } = open()
  const owner = `user ${users.create({ tel }).id}`
  const sent = (caller: string) => {
    codes.send(tel, 'login', caller, true)
    return code(tel)
  }
  const [mine, other, latest] = [sent(owner), sent('10.0.1.1'), sent('10.0.1.2')]
  for (const [known, caller] of [[mine, '10.0.1.1'], [other, '10.0.1.2'], [mine, stranger]])
    expect(() => codes.check(tel, 'login', known, caller)).toThrow('不正确')
  // The owner's phone has switched to another network.
  for (const [known, caller] of [[mine, owner], [other, '10.0.1.1'], [latest, stranger]])
    codes.check(tel, 'login', known, caller)

  const guess = (caller: string) => {
    sent(caller)
    for (let tries = 0; tries < 10; tries++)
      expect(() => codes.check(tel, 'login', 'wrong', caller)).toThrow()
  }
  for (let caller = 0; caller < 100; caller++)
    guess(`10.0.2.${caller}`)
  const late = sent('10.0.3.1')
  expect(() => codes.check(tel, 'login', late, '10.0.3.1')).toThrow('后再试')
  codes.use(tel, 'login', mine, owner)
})

it('the number of codes is limited for each caller and for each number', () => {
  const { codes, users, pass } = open()
  const numbers = Array.from({ length: 21 }, (_, index) => `139000000${10 + index}`)
  numbers.slice(0, 20).forEach(number => codes.send(number, 'login', stranger))
  expect(() => codes.send(numbers[20], 'login', stranger)).toThrow('请先完成滑块验证')
  // A lecture hall shares one address.
  const hall = Array.from({ length: 300 }, (_, index) => `13700000${100 + index}`)
  hall.forEach(number => codes.send(number, 'login', stranger, true))

  const sent = Array.from({ length: 30 }, (_, index) => {
    pass(61)
    try {
      codes.send(tel, 'login', `10.0.1.${index % 5}`)
      return 1
    }
    catch {
      return 0
    }
  })
  expect(sent.filter(Boolean)).toHaveLength(20)
  // The limit doesn't apply to the owner, nor after solving a puzzle.
  expect(() => codes.send(tel, 'login', me)).toThrow('请先完成滑块验证')
  codes.send(tel, 'login', me, true)
  const owner = users.create({ tel })
  codes.send(tel, 'login', `user ${owner.id}`)
})

it('codes and limits work after a clock that was ahead is corrected', () => {
  const { codes, outbox, pass } = open()
  codes.send(tel, 'login', stranger)
  pass(-8 * 3600)
  codes.send(tel, 'login', stranger)
  expect(outbox.latest()).toHaveLength(2)
  for (let number = 10; number < 40; number++) {
    pass(10)
    codes.send(`139000000${number}`, 'login', stranger)
  }
})

it('each puzzle allows one attempt, its result one request, and guessing is limited', async () => {
  const { captcha } = open()
  const solution = (id: string) => captcha.unsolved.get(id)!.left!
  const missed = await captcha.create(me)
  const left = solution(missed.id)
  expect(() => captcha.solve(missed.id, left + 6, me)).toThrow('没有对准')
  expect(() => captcha.solve(missed.id, left, me)).toThrow('没有对准')

  const { id } = await captcha.create(me)
  const result = captcha.solve(id, solution(id) - 4, me)
  captcha.use(result)
  expect(() => captcha.use(result)).toThrow('请先完成滑块验证')

  // In the word puzzle, exactly the wanted words must be selected.
  const ask = () => {
    const { id, words } = captcha.createInWords(me)
    return { id, words, wanted: captcha.unsolved.get(id)!.wanted! }
  }
  const [all, some, right, twice] = [ask(), ask(), ask(), ask()]
  expect(() => captcha.solve(all.id, all.words, me)).toThrow('没有选对')
  expect(() => captcha.solve(some.id, some.wanted.slice(1), me)).toThrow('没有选对')
  expect(() => captcha.solve(twice.id, twice.wanted.map(() => twice.wanted[0]), me)).toThrow('没有选对')
  captcha.use(captcha.solve(right.id, right.wanted.toReversed(), me))

  // A lecture hall shares one address, and one in ten attempts fails.
  await Promise.all(Array.from({ length: 50 }, () => captcha.create('10.0.0.3')))
  for (let student = 1; student <= 300; student++) {
    const { id } = captcha.createInWords('10.0.0.3')
    const { wanted } = captcha.unsolved.get(id)!
    if (student % 10 === 0)
      expect(() => captcha.solve(id, [], '10.0.0.3')).toThrow('没有选对')
    else captcha.solve(id, wanted!, '10.0.0.3')
  }

  const [[times]] = limits.captchaLimits.failures
  for (let tries = 0; tries < times; tries++)
    expect(() => captcha.solve('blind', 100, stranger)).toThrow('没有对准')
  const next = await captcha.create(stranger)
  expect(() => captcha.solve(next.id, solution(next.id), stranger)).toThrow('验证失败次数过多，请10分钟后再试')
})
