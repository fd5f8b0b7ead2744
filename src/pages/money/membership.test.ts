/*
 * Tests buying memberships and AI points, including coupons, reloads during payment and purchases
 * on an iPhone. Each test drives the store page and the cashier by visible text and compares the
 * outcome with orders, users or stored receipts. Prices on the page are in yuan, while orders hold
 * them in cents.
 */
import { findSample } from '@domain/resumes/samples'
import { expect, it, onTestFinished, vi } from 'vitest'
import { http } from '@/common/service'
import { system } from '@/platform/device'
import { openPage } from '@/platform/pages'
import { storage } from '@/platform/storage'
import { openApp, student } from '../../../tests/kit'

it('a user who needs a membership buys one, and returns to the previous page', async () => {
  const app = await openApp('/pages/cv/index', {
    as: student,
    given({ coupons, resumes }, user) {
      // The user needs an existing résumé, because copying it is the step that asks for a
      // membership.
      resumes.create(user!, { ...findSample(785)! }, { resumeName: '产品实习' })
      coupons.giveWelcomeGift(user!)
    },
  })
  await app.tap('产品实习的操作')
  await app.tap('复制')
  await app.tap('升级会员')
  // The preselected offer costs ¥96, and the coupon of ¥10 from the welcome gift is already
  // deducted. The monthly offer has no usable coupon.
  await app.sees('¥86')
  await app.tap('月度会员')
  await app.sees('暂无可用')
  await app.tap('季度会员')
  await app.sees('¥28')

  // An abandoned payment doesn't use up the coupon.
  await app.tap('立即开通')
  await app.sees('不会真实扣款')
  await app.tap('取消')
  await app.tap('年度会员')
  // The abandoned quarterly order still holds the coupon. Choosing 用在这里 takes it from that order,
  // so the yearly price falls from ¥88 to ¥78.
  await app.tap('正用于其他订单')
  await app.tap('正用于待付款的“简历季度会员”')
  await app.tap('用在这里')
  await app.sees('¥78')
  await app.tap('确定')
  await app.tap('立即开通')
  await app.sees('简历年度会员')
  await app.sees('-¥10')
  await app.tap('确认支付')
  await app.sees('支付成功')
  // The purchase began on the résumé page, so going back must skip the store. Copying then works
  // with the same two taps that failed before.
  await app.tap('返回')
  await app.at('pages/cv/index')
  await app.tap('产品实习的操作')
  await app.tap('复制')
  await app.sees('产品实习（副本）')
  // The latest order comes first: the yearly one is paid (1) with 7800 cents. The quarterly one is
  // cancelled (-1), since its coupon was moved away.
  expect(
    app.services.orders.records
      .find({ userId: app.user.id }, { latestFirst: true })
      .map(({ totalFee, status }) => [totalFee, status]),
  ).toEqual([
    [78_00, 1],
    [28_00, -1],
  ])
})

it('a coupon can be deselected, and if it covers the whole price, there is no cashier', async () => {
  const app = await openApp('/pages/user/member/member', {
    as: student,
    // Worth ¥100 against a price of ¥96. The discount is limited to the price, so the page shows
    // -¥96 and nothing remains to be paid.
    given: ({ coupons }, user) =>
      coupons.records.insert({
        userId: user!.id,
        name: '会员代金券',
        couponsType: 2,
        coupons: 100,
        fullAmount: 0,
        maxAmount: 0,
        applianceType: 0,
        gmtOverdue: '2999-01-01 00:00:00',
        status: 0,
      }),
  })
  await app.tap('-¥96')
  await app.tap('会员代金券')
  await app.sees('不使用优惠券')
  // The code is stored in capitals and typed in small letters below, so redeeming must ignore the
  // case.
  app.services.store.records('redeemCode').insert({ code: 'HAOYUN', offer: '全场通用5元代金券', remark: '' })
  await app.type('请输入兑换码', 'haoyun')
  await app.tap('兑换')
  // Redeeming a code ends the deselection, and the better coupon is chosen again rather than the
  // new one of ¥5.
  await app.sees('-¥96')
  await app.tap('会员代金券')
  await app.sees('不使用优惠券')
  // After a reload, the coupon stays deselected, also after the cashier was open.
  await app.tap('确定')
  await app.reload()
  await app.sees('不使用优惠券')
  await app.tap('立即开通')
  await app.sees('不会真实扣款')
  // Reloads while the cashier is open. After cancelling, the store must still know that the user
  // wanted no coupon.
  await app.reload()
  await app.tap('取消')
  await app.tap('不使用优惠券')
  await app.tap('会员代金券')
  await app.tap('确定')
  await app.tap('立即开通')
  // With the coupon back in use the price is zero, so success follows directly, without a tap on
  // the payment button.
  await app.sees('支付成功')
  await app.sees('永久有效')
  await app.tap('返回首页')
  await app.at('pages/index/index')
})

it('deselecting a coupon doesn\'t affect the next user of the same phone', async () => {
  // Both users get the same kind of coupon with different amounts, so the page shows by the amount
  // whose coupon it applies.
  const off = (coupons: number) => ({ name: '点数券', couponsType: 2, coupons, fullAmount: 0, maxAmount: 0, applianceType: 0 } as const)
  const app = await openApp('/pages/user/member/aiPoint', { as: student, given: ({ coupons }, user) => coupons.give(user!, off(10)) })
  await app.tap('-¥10')
  await app.tap('点数券')
  await app.tap('确定')
  await app.sees('不使用优惠券')
  const { coupons, sessions, users } = app.services
  const next = users.create({})
  coupons.give(next, off(7))
  // Signs in the next user by swapping the stored token. `draftsOf` is set along with it, so the
  // storage looks as it does once that user has taken over the phone.
  storage.set('token', sessions.start(next))
  storage.set('draftsOf', next.userDesId)
  await app.reload()
  // The coupon is applied by itself, which proves that the first user's deselection wasn't carried
  // over.
  await app.sees('-¥7')
})

it('with too few AI points, a feature leads to the store, and the list shows what was bought and spent', async () => {
  const app = await openApp('/pages/user/member/aiPoint?from=generate', { as: student })
  await app.sees('AI点数不足，请购买后重试!')
  await app.tap('50点')
  await app.sees('购买后共50点')
  await app.tap('立即购买')
  await app.sees('不会真实扣款')
  // The reload happens at the cashier. Cancelling must lead back to the store with the 50 points
  // still selected.
  await app.reload()
  await app.tap('取消')
  await app.sees('购买后共50点')
  await app.tap('立即购买')
  await app.tap('确认支付')
  await app.sees('AI点数已到账')
  await app.sees('12 积分')
  // Spends the points on the server, without running an interview. The entry then appears only
  // under 消耗, not in the list that opens first.
  app.services.aiPoints.spend(app.user, 10, '模拟面试')

  void openPage('/pages/user/member/aiPointRecord')
  await app.sees('购买“50点AI点数”')
  await app.misses('模拟面试')
  await app.tap('消耗')
  await app.sees('模拟面试')
  await app.sees('-10')
})

it('an iPhone pays through the app store, and a purchase is completed after a lost connection', async () => {
  // Set before `openApp`, so that the app starts as on an iPhone. The object is shared by the
  // tests, and `onTestFinished` resets it even when an assertion fails.
  system.platform = 'ios'
  onTestFinished(() => void (system.platform = 'web'))
  const app = await openApp('/pages/user/member/member', { as: student, given: ({ coupons }, user) => coupons.giveWelcomeGift(user!) })
  await app.tap('年度会员')
  // The full price of the yearly membership: the user has a coupon, but payment through the app
  // store doesn't offer any.
  await app.sees('¥88')
  await app.misses('优惠券')
  await app.tap('立即开通')
  await app.sees('苹果支付')
  const { fetch } = globalThis
  // Fails only the request that reports the purchase to the server; other requests still go
  // through.
  globalThis.fetch = async (input, init) => {
    if (String(input).includes('iospay'))
      throw new TypeError('fetch failed')
    return fetch(input, init)
  }
  await app.tap('确认支付')
  // The receipt has to be stored on the phone before the server confirms it. Without it, a paid
  // purchase would be lost with the connection.
  await vi.waitFor(() => expect(storage.get('receipts')).toHaveLength(1))
  await app.sees('网络不给力')
  expect(app.services.users.get(app.user.id)!.ifMember).toBe(0)
  globalThis.fetch = fetch
  // With the connection restored, leaving the cashier is enough to send the stored receipt again.
  // It may be removed only after the membership was granted.
  await app.tap('取消')
  await app.sees('支付订单恢复成功')
  expect(app.services.users.get(app.user.id)!.ifMember).toBe(1)
  expect(storage.get('receipts')).toEqual([])
  await expect(http.post('app/applepay/iospay', { payload: 'x', transactionId: '1' })).rejects.toThrow('支付凭证无效')
})
