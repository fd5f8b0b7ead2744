import { expect, it } from 'vitest'
import { openApp, student } from '../../../../tests/kit'

it('points buy a membership once they suffice, and every one of them is accounted for', async () => {
  const app = await openApp('/pages/user/purse/integralMall', { as: student, given: ({ points }, user) => points.add(user!, 290, '活动奖励') })
  await app.sees('290')
  await app.tap('300积分')
  await app.sees('积分不足')
  app.services.points.add(app.user, 15, '活动奖励')
  await app.tap('积分明细')
  await app.sees('+15')
  await app.tap('返回')
  await app.sees('305')
  await app.tap('300积分')
  await app.tap('确认')
  await app.sees('兑换成功')
  await app.tap('我知道了')
  expect(app.services.users.get(app.user.id)!.ifMember).toBe(1)
  expect(app.services.points.balance(app.user)).toBe(5)
  await app.sees('1人已兑')
})
