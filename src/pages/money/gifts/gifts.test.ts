/*
 * Tests claiming memberships and coupons through gift links, for new users, for accounts without a
 * phone number and for signed-in users. The tests go through the claim page and its SMS code,
 * which `codeTo` reads from the services, and then check accounts, invitations and coupons there.
 * Dates depend on the clock that `openApp` sets with `at`.
 */
import { expect, it } from 'vitest'
import { cardOf } from '@/common/shareCards'
import { openPage } from '@/platform/pages'
import { visiblePage } from '@/platform/stack'
import { captchaPosition, codeTo } from '../../../../tests/codes'
import { openApp, student } from '../../../../tests/kit'

// The sender of the link has a fixed `userDesId`, because the link is built before any user
// exists.
it('a gift link gives days to a new user and to the friend, once each', async () => {
  const friend = 'friend'
  const app = await openApp(`/pages/member-benefits/receiveMember?id=1&userId=${friend}`, {
    at: '2026-03-01T10:00:00',
    given: ({ users }) => users.create({ ...student, userDesId: friend }),
  })
  const { users, giftActivities, invitations, messages } = app.services
  await app.sees('送你7天简历会员')
  // Sharing the page onwards must keep the original sender in the link.
  expect(cardOf(visiblePage.value!).url).toContain(`userId=${friend}`)
  await app.type('请输入您的手机号码', '')
  await app.tap('马上领取')
  await app.sees('请输入手机号')
  await app.type('请输入您的手机号码', '13900000000')
  await app.tap('马上领取')
  await app.tap('获取验证码')
  await app.sees('重新发送(60s)')
  // The phone closes the app while the user reads the SMS.
  await app.reload()
  // The typed number has to survive the reload, otherwise the code that is already on its way
  // would be useless.
  await app.sees('13900000000')
  await app.tap('马上领取')
  await app.type('请输入短信验证码', codeTo('13900000000', app.services))
  await app.tap('马上领取')
  await app.tap('同意并继续')
  await app.sees('会员领取成功')
  await app.sees('139****0000')
  await app.sees('安装应用')
  const member = users.by({ tel: '13900000000' })!
  // Seven days from 1 March, extended to the end of the last day: 1 + 7 gives 8 March, 23:59:59.
  expect(member.gmtEnd).toBe('2026-03-08 23:59:59')

  await app.tap('返回')
  await app.tap('马上领取')
  // The second attempt is refused, and the end date below must still be 8 March rather than 15
  // March.
  await app.sees('当前会员您已经领取过了')
  expect(users.get(member.id)!.gmtEnd).toBe('2026-03-08 23:59:59')

  // Opening the link again shows the claimed gift, and the page of an unclaimed gift leads to the offer.
  void openPage('/pages/member-benefits/receiveMember', { id: 1 })
  // The first address offers the gift but was already used with this number, so it forwards to the
  // membership. The next one is the reverse: gift 2 is unclaimed, so its result page forwards to
  // the offer.
  await app.at('pages/member-benefits/myMember')
  void openPage('/pages/member-benefits/myCoupons', { id: 2, tel: member.tel })
  await app.at('pages/member-benefits/receiveCoupons')

  // A new account with the same phone number can't claim the gift again.
  expect(giftActivities.claim(users.create({}), 1, 'another', friend)).toBe(true)
  // Both claims come from freshly created accounts, so the refusal can only rest on the string
  // `another`, which they share.
  expect(() => giftActivities.claim(users.create({}), 1, 'another', friend)).toThrow('已经领取过了')
  const sender = users.by({ userDesId: friend })!
  // The sender earns seven days for each of the two successful claims: 1 March + 7 + 7 gives 15
  // March. The refused claim adds nothing.
  expect(sender.gmtEnd).toBe('2026-03-15 23:59:59')
  // `toMatchObject` also compares the length of arrays, so exactly one friend is expected. The
  // account that claimed directly through the service isn't among them.
  expect(invitations.friends(sender)).toMatchObject([{ tel: member.tel }])
  expect(messages.records.find({ userId: sender.id }).map(({ title }) => title).slice(0, 2)).toEqual(['您邀请的好友已注册', '7天简历会员已到账'])
})

it('a WeChat user without a phone number keeps the account, unless the number belongs to another one', async () => {
  // Runs the same steps twice: with a free number, which gets bound to the WeChat account, and
  // with a number that another account already has.
  for (const isTaken of [false, true]) {
    const app = await openApp('/pages/member-benefits/receiveMember?id=1&userId=friend', {
      as: { nickName: '周知行', bindingWechat: 1 },
      given({ users }) {
        users.create({ ...student, userDesId: 'friend' })
        if (isTaken)
          users.create({ tel: '13900000000' })
      },
    })
    const { users, invitations } = app.services
    await app.type('请输入您的手机号码', '13900000000')
    await app.tap('马上领取')
    await app.sees('13900000000，新号码会绑定到当前账号')
    await app.tap('获取验证码')
    await app.sees('重新发送(60s)')
    await app.type('请输入短信验证码', codeTo('13900000000', app.services))
    // The first attempt at binding ends with the network message. Tapping again has to complete
    // the claim without asking for a new code.
    app.loseResponse('userBindingPhone')
    await app.tap('马上领取')
    await app.tap('同意并继续')
    await app.sees('网络不给力')
    await app.tap('马上领取')
    await app.sees('139****0000')
    const owner = users.by({ tel: '13900000000' })!
    // With a free number its owner is the current user; with a taken one it is the other account.
    // In both cases the owner of the number gets the membership.
    expect([owner.id === app.user.id, owner.gmtEnd]).toEqual([!isTaken, expect.stringContaining('23:59:59')])
    // Only a number that is new to the app counts as an invited friend. An account that existed
    // before brings the sender nothing.
    expect(invitations.friends(users.by({ userDesId: 'friend' })!)).toHaveLength(isTaken ? 0 : 1)
  }
})

it('after others have requested many codes for a number, its owner gets one by solving a captcha', async () => {
  const app = await openApp('/pages/member-benefits/receiveMember?id=1', {
    // Three requests from different senders use up what is allowed for this number without a
    // check. The owner's request is then the fourth and requires the captcha.
    given: ({ codes }) => ['10.0.0.1', '10.0.0.2', '10.0.0.3'].forEach(stranger => codes.send('13900000000', 'login', stranger)),
  })
  await app.tap('马上领取')
  await app.type('请输入您的手机号码', '13900000000')
  await app.tap('马上领取')
  await app.tap('获取验证码')
  await app.sees('安全验证')
  await app.type('拖动滑块完成拼图', captchaPosition(app.services))
  await app.tap('确认')
  await app.sees('重新发送(60s)')
})

// The number is filled in from the account, so no code is needed and one tap is enough to receive
// three coupons.
it('coupons are added to the account with the entered number', async () => {
  const app = await openApp('/pages/member-benefits/receiveCoupons', { as: student })
  await app.sees('好友礼包·导师辅导9折券')
  await app.sees('13800000000')
  await app.tap('马上领取')
  await app.sees('领取成功')
  await app.sees('优惠券已存入138****0000')
  expect(app.services.coupons.usable(app.user)).toHaveLength(3)
  await app.tap('查看优惠券')
  await app.at('pages/user/purse/myCoupons')
})

it('used and expired coupons have no button', async () => {
  const app = await openApp(`/pages/member-benefits/myCoupons?id=2&tel=${student.tel}`, {
    as: student,
    given({ coupons, giftActivities }, user) {
      // Gives the user the coupons of gift 2. The first is then marked as used and the others as
      // expired, so that no usable one is left on the page.
      giftActivities.claim(user!, 2, 'somebody')
      const [spent, ...others] = coupons.usable(user!)
      coupons.records.update(spent.id, { status: 1 })
      others.forEach(({ id }) => coupons.records.update(id, { gmtOverdue: '2020-01-01 23:59:59' }))
    },
  })
  await app.sees('2020.01.01 过期')
  await app.misses('立即使用')
})
