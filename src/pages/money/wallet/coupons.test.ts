/*
 * Tests the coupon page through the opened app: which coupons each tab shows and where they lead,
 * and how a code issued by the staff is redeemed. The first test inserts coupons straight into the
 * records. The second gets its codes from the staff's queue and types them in as a user would, and
 * its steps build on each other.
 */
import type { Coupon } from '@domain/records'
import { expect, it } from 'vitest'
import { openApp, student } from '../../../../tests/kit'

/**
 * Defaults for each test coupon; a test overrides just the fields it is about.
 */
const coupon = { couponsType: 0, coupons: 10, fullAmount: 30, maxAmount: 0, applianceType: 1, status: 0 } as const

it('coupons are listed by their state, and lead to the page where they can be used', async () => {
  // The Swedish locale writes a date as 2026-03-01 10:00:00, in local time. Negative days give a
  // moment in the past.
  const ends = (days: number) => new Date(Date.now() + days * 86_400_000).toLocaleString('sv')
  const app = await openApp('/pages/user/purse/myCoupons', {
    as: student,
    given: ({ coupons, users }, user) => {
      // The given fields come last, so they win over the defaults and over the end in four days.
      const give = (fields: Partial<Coupon>) => coupons.records.insert({ ...coupon, userId: user!.id, name: '', gmtOverdue: ends(4), ...fields })
      give({ name: '会员券', gmtOverdue: ends(2) })
      give({ name: '职业规划券', applianceType: 6 })
      give({ name: '用过的券', status: 1 })
      give({ name: '过期的券', gmtOverdue: ends(-1) })
      give({ name: '别人的券', userId: users.create({}).id })
    },
  })
  // Waiting for a coupon that must appear comes first; otherwise the checks for absent ones could
  // pass before the list has loaded.
  await app.sees('职业规划券')
  for (const other of ['用过的券', '过期的券', '别人的券'])
    await app.misses(other)
  const cards = () => [...document.querySelectorAll('h2')].map(name => name.closest('.rounded-3')?.textContent)
  // 会员券 ends in two days and is marked 即将过期; 职业规划券 ends in four and isn't. Both can be used.
  expect(cards().map(text => [text?.includes('即将过期'), text?.includes('立即使用')])).toEqual([[true, true], [false, true]])
  await app.tap('已使用')
  await app.sees('用过的券')
  await app.tap('已过期')
  await app.sees('过期的券')
  await app.misses('即将过期')
  await app.tap('可使用')
  await app.tap('立即使用')
  await app.at('pages/career/index')
})

it('a redeem code from the staff works once, for a coupon or a membership', async () => {
  const app = await openApp('/pages/user/purse/myCoupons', { as: student })
  const { desk } = app.services
  const queue = desk.queues.find(({ title }) => title === '兑换码')!
  // Issues a code for the named product, then reads it from the context of the first waiting
  // entry, where it stands right before the name and the note.
  const newCode = (name: string) => {
    queue.decide(1, name, '给小红')
    return queue.waiting()[0].context!.match(`(\\w+) ${name} 给小红`)![1]
  }
  const redeem = async (code: string) => {
    await app.tap('兑换')
    await app.type('兑换码', code)
    await app.tap('立即兑换')
  }

  await app.tap('已使用')
  await redeem(' ')
  await app.sees('请输入兑换码')
  const code = newCode('全场通用5元代金券')
  // Codes are accepted in lower case too.
  await redeem(code.toLowerCase())
  await app.sees('兑换成功')
  await app.sees('全场通用5元代金券')
  // The same code again, now in its original case, counts as wrong because it has been used.
  await redeem(code)
  await app.sees('兑换码错误')
  // This makes the user a lifetime member, which the next step relies on.
  await redeem(newCode('简历终身会员'))
  await app.sees('会员兑换成功')

  // Lifetime members can't redeem a membership, and the code remains valid.
  const spare = newCode('简历月度会员')
  await redeem(spare)
  await app.sees('您已是终身会员，不需要更多天数')
  expect(queue.waiting()[0].context).toContain(spare)
  // A coupon for everything leads to the tutors.
  await app.tap('全场通用5元代金券')
  await app.at('pages/mentor-tutor/index')
})
