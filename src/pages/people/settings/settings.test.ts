/*
 * Tests the account settings: binding a mail address or phone number, privacy, identity, and
 * closing an account. The tests operate the pages and then check the services, because a change
 * also has to reach resumes, forwarding addresses and orders. Lost responses, reloads and late
 * earnings are brought in between steps to see that a retry neither fails nor hides a change.
 */
import { orderTypes } from '@domain/money/orders'
import { skillGroups } from '@domain/resumes/newResume'
import { noChoice, noCustomer } from '@domain/tutors/orderForm'
import { expect, it } from 'vitest'
import { http } from '@/common/service'
import { storage } from '@/platform/storage'
import { codeTo } from '../../../../tests/codes'
import { openApp, student } from '../../../../tests/kit'

type App = Awaited<ReturnType<typeof openApp>>
/**
 * Gets the code for a phone number or mail address, by default the student's own number. It has to
 * be requested first.
 */
const codeFor = (app: App, to = student.tel!) => codeTo(to, app.services)

it('a mail address is bound by a code, earns points, and can only belong to one account', async () => {
  const app = await openApp('/pages/user/set/accountSecurity', {
    as: student,
    given({ resumes, store, users }, user) {
      users.create({ email: 'taken@mail.cn' })
      // The capital letter differs from the address bound below, and the resume must follow the
      // next change all the same.
      resumes.create(user!, { basic: { email: 'Hong@mail.cn' }, sort: [], info: {} })
      store.records('shareLink').insert({ userId: user!.id, mailbox: 'Hong@mail.cn' } as never)
    },
  })
  // Goes through the whole form, from the address to the code. The code is looked up under the
  // plain address, so the full-width input has to be converted before it is sent.
  const bind = async (email: string) => {
    // Chinese keyboards type full-width characters.
    await app.type('请输入新邮箱地址', email.replace('@', '＠').replace('.', '。'))
    await app.tap('获取验证码')
    await app.sees('60s后重新获取')
    await app.type('请输入验证码', codeFor(app, email))
    await app.tap('确认')
  }
  await app.tap('邮箱绑定')
  // The code is correct here, so it is the other account that prevents the binding.
  await bind('taken@mail.cn')
  await app.sees('该邮箱已绑定其他账号，如仍需绑定请联系在线客服')
  await app.tap('取消')
  await bind('hong@mail.cn')
  await app.sees('已完成【绑定邮箱】任务')
  // The message about the points disappears by itself before the page is checked.
  await app.misses('已完成【绑定邮箱】任务')
  await app.at('pages/user/set/accountSecurity')
  expect(app.services.users.get(app.user.id)!.email).toBe('hong@mail.cn')

  await app.tap('邮箱绑定')
  await bind('xiaohong@mail.cn')
  // The resume is updated shortly after the binding, hence the polling.
  await expect.poll(() => app.services.resumes.basic(1).email).toBe('xiaohong@mail.cn')
  // Resumes of students are forwarded to the teacher's new address.
  expect(app.services.store.records('shareLink').first({ userId: app.user.id })!.mailbox).toBe('xiaohong@mail.cn')

  // The user can keep the old address in resumes. The phone may unload the page before the change is sent.
  await app.tap('邮箱绑定')
  await app.type('请输入新邮箱地址', 'own@mail.cn')
  // The option is on by default, as the binding before this one showed, so this tap turns it off.
  await app.tap('简历里的xiaohong@mail.cn也改成新的')
  await app.reload()
  // bind types the address again but doesn't touch the option, so the choice must have outlived
  // the reload.
  await bind('own@mail.cn')
  await expect.poll(() => app.services.users.get(app.user.id)!.email).toBe('own@mail.cn')
  expect(app.services.resumes.basic(1).email).toBe('xiaohong@mail.cn')
})

// The account already has its address but not the points, which is the state that a lost response
// leaves behind.
it('if the response to binding got lost, the points are added when the page opens again', async () => {
  const app = await openApp('/pages/user/set/updateEmail', { as: { ...student, email: 'hong@mail.cn' } })
  await app.sees('已完成【绑定邮箱】任务')
})

it('after changing the phone number, the next sign-in and codes use the new one', async () => {
  // The device remembers the number for the next sign-in, and has to learn the new one.
  storage.set('loginPhone', student.tel!)
  const app = await openApp('/pages/user/set/accountSecurity', {
    as: { ...student, pwd: 'old' },
    // Only the first resume has the account's number. The second has a different one, which must
    // stay as it is.
    given: ({ resumes }, user) => [student.tel, '13900000001'].forEach(phone =>
      resumes.create(user!, { basic: { phone: `+86 ${phone}` }, sort: [], info: {} })),
  })
  await app.tap('修改手机号')
  // No phone number begins with 129.
  await app.type('请输入新手机号', '12900000000')
  await app.tap('获取验证码')
  await app.sees('请填写正确的手机号')
  // Full-width digits are accepted, and the code goes to the number in plain digits.
  await app.type('请输入新手机号', '１３９００００００００')
  await app.tap('获取验证码')
  await app.sees('60s后重新获取')
  await app.type('请输入短信验证码', codeFor(app, '13900000000'))
  await app.tap('确认修改手机号码')
  await app.at('pages/user/set/accountSecurity')
  // The resumes have the new number.
  expect([1, 2].map(id => app.services.resumes.basic(id).phone)).toEqual(['+86 13900000000', '+86 13900000001'])
  expect([app.services.users.get(app.user.id)!.tel, storage.get('loginPhone')]).toEqual(['13900000000', '13900000000'])
  await app.tap('设置密码')
  // The code is sent at once and to the new number, although the session began with the old one.
  await app.tap('忘记旧密码？')
  await app.sees('已将验证码发送至手机13900000000')
  await expect.poll(() => app.services.outbox.lastTo('13900000000')!.text).toContain('重置登录密码')
})

it('the only way to sign in can\'t be removed, and is also shown outside WeChat', async () => {
  // The account has a mail address but no phone number, and the mail address doesn't count as
  // another way to sign in.
  const app = await openApp('/pages/user/set/accountSecurity', {
    as: { nickName: '小满', email: 'man@mail.cn', bindingWechat: 1 },
    address: 'https://velto.example',
  })
  await app.tap('微信绑定')
  await app.tap('确认解绑')
  await app.sees('请先绑定手机号，否则解绑微信后就登录不了了')
  await app.sees('小满')
})

it('a privacy setting that can\'t be saved is reset', async () => {
  const app = await openApp('/pages/user/set/privacy', { as: { ...student, ifRecommend: 1 } })
  const isOn = () => document.querySelector('[aria-label="将在线简历推荐给HR"]')?.getAttribute('aria-checked')
  // The switch shows the saved value only after loading, so the test waits for it before it cuts
  // the connection.
  await expect.poll(isOn).toBe('true')
  app.disconnect()
  await app.tap('将在线简历推荐给HR')
  await app.sees('网络不给力，请稍后再试')
  expect(isOn()).toBe('true')
  app.reconnect()
  await app.tap('将在线简历推荐给HR')
  await expect.poll(isOn).toBe('false')
  // Switched off is stored as -1, not as 0.
  expect(app.services.users.get(app.user.id)!.ifRecommend).toBe(-1)
})

it('a student can switch to employed in the settings', async () => {
  // The user starts as a student, identity type 1, so the page offers the change to employed.
  const app = await openApp('/pages/user/set/index', { as: student, given: ({ users }, user) => users.changeJobInfo(user!, { identityType: 1 }) })
  await app.tap('身份设置')
  await app.tap('切换为职场人')
  await app.at('pages/user/set/index')
  await app.sees('当前身份为职场人')
})

it('an account can be closed when the balance is 0, and its number can register again', async () => {
  const app = await openApp('/pages/user/set/cancellationAccount', {
    as: student,
    given: ({ earnings }, user) => earnings.add(user!, { serviceType: 1, orderDeserveFee: 60 }),
  })
  await app.sees('还有¥60，解冻以后才能提现，也可以放弃')
  const { tel } = app.user
  const { careerPlans, earnings, users, sessions, store, resumes, files, profiles } = app.services
  // Counts the records of each kind that can hold a user's texts.
  const written = () => (['resume', 'cvBasic', 'resumeItem', 'skillEntry', 'file', 'careerPlan'] as const).map(kind => [kind, store.records(kind).count()])
  // The counts are taken before anything is created, so equal counts at the end mean that nothing
  // of it is left.
  const before = written()
  profiles.records.update(profiles.of(app.user).id, { name: '小红' })
  const photo = files.save(new Uint8Array([1]), 'me.png', app.user)
  careerPlans.start(app.user, 'a-plan-of-hers')
  resumes.create(app.user, {
    basic: { phone: tel, headImg: photo.url },
    sort: [],
    info: { skillOrCert: skillGroups(0) },
  })
  // Kept here because the session ends with the account, and the test then asks the server about
  // this very token.
  const token = storage.get('token')
  await http.post('user/login/logoutUserVerificationCode')
  const leave = () => http.post('app/user/logoutUser', { smsCode: codeFor(app), cancelReason: 1, feedbackContent: '不需要了' })
  // The balance of 60 still stands in the way, even with a correct code.
  await expect(leave()).rejects.toThrow('账号暂不满足注销条件')

  // Accounts can't be closed during a withdrawal, because it may still fail.
  const payout = earnings.withdrawals.insert({ userId: app.user.id, withdrawNum: '1', withdrawMoney: 60, status: 0 })
  await expect(leave()).rejects.toThrow('账号暂不满足注销条件')
  // The withdrawal succeeds with status 1, and nothing is left to keep the account open.
  earnings.settle(payout.id, 1)
  // The account now meets the conditions, so this refusal is about the code alone.
  await expect(http.post('app/user/logoutUser', { smsCode: 'guess', feedbackContent: 'x' })).rejects.toThrow('短信验证码不正确')
  // The first request has closed the account and ended the session, but its response got lost. The retry succeeds.
  app.loseResponse('logoutUser', 1)
  await leave()
  // The token no longer leads to a user, and the number no longer leads to an account.
  expect(sessions.user(token)).toBeUndefined()
  expect(users.by({ tel })).toBeUndefined()
  expect(store.records('supportMessage').find()).toMatchObject([{ content: '注销账号（这是多余的账号）：不需要了' }])
  // The user's texts are deleted.
  expect(written()).toEqual(before)
  expect(profiles.records.count({ name: '小红' })).toBe(0)
  // The picture itself is gone too, not just its record.
  expect(() => files.read(photo)).toThrow()
  // The number can be used again, but for a new account with an id of its own.
  expect(users.create({ tel }).id).not.toBe(app.user.id)
})

// Three unfinished orders and a balance are set up first. Then the user gives up the balance,
// earns more in the meantime, and closes the account while the response gets lost.
it('before closing an account, users can withdraw the rest of the balance or give it up', async () => {
  const app = await openApp('/pages/user/set/cancellationAccount', {
    as: student,
    given: ({ earnings }, user) => earnings.add(user!, { serviceType: 1, orderDeserveFee: 60, gmtRelease: '' }),
  })
  const { earnings, orders, resumes, store, tutorMarket, tutors, tutorSales, tutorWork } = app.services
  // An app store has charged for this order, and its receipt hasn't arrived yet.
  const { id, outTradeNo } = orders.create(app.user, { orderType: orderTypes.aiPoint, goodsId: 1 })
  // This record stands for a purchase that is still open, and it must not prevent the account from
  // being closed.
  store.records('phoneSale').insert({ outTradeNo, payload: '' })
  // No tutor has begun to answer this question.
  const { id: tutorId } = tutors.records.first({ tutorNameEn: '江河' })!
  const asked = tutorSales.ask(app.user, { tutorId, question: '怎么选？'.repeat(20), images: [], shareUserId: 0 })
  const question = orders.pay(orders.create(app.user, { orderType: orderTypes.tutorService, goodsId: asked.id }))
  // The tutor has viewed this order, but not begun to work on it.
  const vivian = tutors.records.first({ tutorNameEn: 'Vivian' })!
  const { id: serviceId } = tutorMarket.offersOf(vivian).find(({ serviceFixedId }) => serviceFixedId === 1)!
  const { id: userSubmitCvId } = resumes.create(app.user, { basic: { name: '小红' }, sort: [], info: {} })
  // noChoice and noCustomer fill in the fields that don't matter here.
  const { id: goodsId } = tutorSales.save(app.user, {
    tutorId: vivian.id,
    services: [{ ...noChoice, serviceId, userSubmitCvId }],
    customer: { ...noCustomer, userName: '小红', userPhone: student.tel!, userWechat: 'hong', targetIndustry: '设计', targetPosition: '设计师', workYear: 1 },
    shareUserId: 0,
  })
  const revision = orders.pay(orders.create(app.user, { orderType: orderTypes.tutorService, goodsId }))
  // Opening the order marks it as viewed without starting the work.
  tutorWork.open(tutorWork.records.first({ orderId: goodsId })!)
  earnings.accounts.insert({ userId: app.user.id, accountName: '小红', accountIdCard: '1', accountBank: '中国银行', bankCity: '成都', bankCardNumber: '1' })
  // The minimum of 100 applies to ordinary withdrawals. Someone who is leaving may take out less.
  expect(() => earnings.withdraw(app.user, 60)).toThrow('提现金额不低于100')
  // The withdrawal fails with status 2 and the 60 return to the balance, so they can still be
  // given up below.
  earnings.settle(earnings.withdraw(app.user, 60, { isLeaving: true }).id, 2)

  await app.tap('放弃余额')
  await app.tap('放弃')
  await app.tap('下一步')
  await app.sees('为什么要离开')
  await http.post('user/login/logoutUserVerificationCode')
  const smsCode = codeFor(app)
  // givenUp is the amount that the user agreed to lose, and the server compares it with the
  // balance.
  const leave = (givenUp: number) => http.post('app/user/logoutUser', { smsCode, feedbackContent: '不需要了', givenUp })
  // These earnings arrive after the user agreed to give up 60. The balance is now 60 + 500 = 560,
  // so the request with 60 has to be refused.
  earnings.add(app.user, { serviceType: 2, orderDeserveFee: 500, gmtRelease: '' })
  await expect(leave(60)).rejects.toThrow('账号暂不满足注销条件')
  await app.tap('返回')
  await app.sees('还有¥560')
  await app.tap('放弃余额')
  await app.tap('放弃')
  await app.tap('下一步')
  // After a lost response, going back still shows that the account was closed, without asking to sign in.
  app.loseResponse('logoutUser')
  // The server has closed the account by now, although the request looks like a failure.
  await expect(leave(560)).rejects.toThrow('no response')
  // Collects requests for the conditions. None may be made, because the account that they would
  // ask about is gone.
  const looks = app.delayResponses('cancellationrecord/conditions')
  await app.tap('返回')
  // The same request again succeeds, although the account no longer exists.
  await leave(560)
  expect(looks).toEqual([])
  expect([earnings.balance(app.user), app.services.users.get(app.user.id)]).toEqual([0, undefined])
  // All three orders end with the status -2: the unconfirmed purchase, the unanswered question and
  // the order that was only viewed.
  expect(orders.records.find({ id: [id, question.id, revision.id] }).map(({ status }) => status)).toEqual([-2, -2, -2])
})
