import { orderTypes } from '@domain/money/orders'
import { skillGroups } from '@domain/resumes/newResume'
import { noChoice, noCustomer } from '@domain/tutors/orderForm'
import { expect, it } from 'vitest'
import { http } from '@/common/service'
import { storage } from '@/platform/storage'
import { codeTo } from '../../../../tests/codes'
import { openApp, student } from '../../../../tests/kit'

type App = Awaited<ReturnType<typeof openApp>>
const codeFor = (app: App, to = student.tel!) => codeTo(to, app.services)

it('a mailbox is bound by its code, earns its points, and belongs to one account', async () => {
  const app = await openApp('/pages/user/set/accountSecurity', {
    as: student,
    given({ resumes, store, users }, user) {
      users.create({ email: 'taken@mail.cn' })
      resumes.create(user!, { basic: { email: 'Hong@mail.cn' }, sort: [], info: {} })
      store.records('shareLink').insert({ userId: user!.id, mailbox: 'Hong@mail.cn' } as never)
    },
  })
  const bind = async (email: string) => {
    // As keyboards for Chinese write it.
    await app.type('请输入新邮箱地址', email.replace('@', '＠').replace('.', '。'))
    await app.tap('获取验证码')
    await app.sees('60s后重新获取')
    await app.type('请输入验证码', codeFor(app, email))
    await app.tap('确认')
  }
  await app.tap('邮箱绑定')
  await bind('taken@mail.cn')
  await app.sees('该邮箱已绑定其他账号，如仍需绑定请联系在线客服')
  await app.tap('取消')
  await bind('hong@mail.cn')
  await app.sees('已完成【绑定邮箱】任务')
  await app.misses('已完成【绑定邮箱】任务')
  await app.at('pages/user/set/accountSecurity')
  expect(app.services.users.get(app.user.id)!.email).toBe('hong@mail.cn')

  await app.tap('邮箱绑定')
  await bind('xiaohong@mail.cn')
  await expect.poll(() => app.services.resumes.basic(1).email).toBe('xiaohong@mail.cn')
  // To a teacher's mailbox go the resumes of their students.
  expect(app.services.store.records('shareLink').first({ userId: app.user.id })!.mailbox).toBe('xiaohong@mail.cn')

  // Employers may have another one, also where the phone drops the page while its code is looked up.
  await app.tap('邮箱绑定')
  await app.type('请输入新邮箱地址', 'own@mail.cn')
  await app.tap('简历里的xiaohong@mail.cn也改成新的')
  await app.reload()
  await bind('own@mail.cn')
  await expect.poll(() => app.services.users.get(app.user.id)!.email).toBe('own@mail.cn')
  expect(app.services.resumes.basic(1).email).toBe('xiaohong@mail.cn')
})

it('a mailbox whose binding got no answer earns its points when the page opens again', async () => {
  const app = await openApp('/pages/user/set/updateEmail', { as: { ...student, email: 'hong@mail.cn' } })
  await app.sees('已完成【绑定邮箱】任务')
})

it('after a change of phone the next sign-in begins with the new number, and a new password with a code of its own', async () => {
  storage.set('loginPhone', student.tel!)
  const app = await openApp('/pages/user/set/accountSecurity', {
    as: { ...student, pwd: 'old' },
    given: ({ resumes }, user) => [student.tel, '13900000001'].forEach(phone =>
      resumes.create(user!, { basic: { phone: `+86 ${phone}` }, sort: [], info: {} })),
  })
  await app.tap('修改手机号')
  // Nobody has such a number.
  await app.type('请输入新手机号', '12900000000')
  await app.tap('获取验证码')
  await app.sees('请填写正确的手机号')
  await app.type('请输入新手机号', '１３９００００００００')
  await app.tap('获取验证码')
  await app.sees('60s后重新获取')
  await app.type('请输入短信验证码', codeFor(app, '13900000000'))
  await app.tap('确认修改手机号码')
  await app.at('pages/user/set/accountSecurity')
  // Employers would call a number that nobody answers.
  expect([1, 2].map(id => app.services.resumes.basic(id).phone)).toEqual(['+86 13900000000', '+86 13900000001'])
  expect([app.services.users.get(app.user.id)!.tel, storage.get('loginPhone')]).toEqual(['13900000000', '13900000000'])
  await app.tap('设置密码')
  await app.tap('忘记旧密码？')
  await app.sees('已将验证码发送至手机13900000000')
  await expect.poll(() => app.services.outbox.lastTo('13900000000')!.text).toContain('重置登录密码')
})

it('the only way in can\'t be taken away, and is seen outside WeChat, too', async () => {
  const app = await openApp('/pages/user/set/accountSecurity', {
    as: { nickName: '小满', email: 'man@mail.cn', bindingWechat: 1 },
    address: 'https://velto.example',
  })
  await app.tap('微信绑定')
  await app.tap('确认解绑')
  await app.sees('请先绑定手机号，否则解绑微信后就登录不了了')
  await app.sees('小满')
})

it('a privacy switch that could not be saved goes back', async () => {
  const app = await openApp('/pages/user/set/privacy', { as: { ...student, ifRecommend: 1 } })
  const isOn = () => document.querySelector('[aria-label="将在线简历推荐给HR"]')?.getAttribute('aria-checked')
  await expect.poll(isOn).toBe('true')
  app.lose()
  await app.tap('将在线简历推荐给HR')
  await app.sees('网络不给力，请稍后再试')
  expect(isOn()).toBe('true')
  app.lose(false)
  await app.tap('将在线简历推荐给HR')
  await expect.poll(isOn).toBe('false')
  expect(app.services.users.get(app.user.id)!.ifRecommend).toBe(-1)
})

it('a student becomes a worker and finds it in the settings', async () => {
  const app = await openApp('/pages/user/set/index', { as: student, given: ({ users }, user) => users.changeJobInfo(user!, { identityType: 1 }) })
  await app.tap('身份设置')
  await app.tap('切换为职场人')
  await app.at('pages/user/set/index')
  await app.sees('当前身份为职场人')
})

it('an account is closed once nothing is owed to it, and the number can begin anew', async () => {
  const app = await openApp('/pages/user/set/cancellationAccount', {
    as: student,
    given: ({ earnings }, user) => earnings.add(user!, { serviceType: 1, orderDeserveFee: 60 }),
  })
  await app.sees('还有¥60，解冻以后才能提现，也可以放弃')
  const { tel, careers, earnings, users, sessions, store, resumes, files, profiles } = { ...app.user, ...app.services }
  const written = () => (['resume', 'cvBasic', 'resumeItem', 'skillEntry', 'file', 'careerPlan'] as const).map(kind => [kind, store.records(kind).count()])
  const before = written()
  profiles.records.update(profiles.of(app.user).id, { name: '小红' })
  const photo = files.keep(new Uint8Array([1]), 'me.png', app.user)
  careers.start(app.user, 'a-plan-of-hers')
  resumes.create(app.user, {
    basic: { phone: tel, headImg: photo.url },
    sort: [],
    info: { skillOrCert: skillGroups(0) },
  })
  const token = storage.get('token')
  await http.post('user/login/logoutUserVerificationCode')
  const leave = () => http.post('app/user/logoutUser', { smsCode: codeFor(app), cancelReason: 1, feedbackContent: '不需要了' })
  await expect(leave()).rejects.toThrow('账号暂不满足注销条件')

  // A payout that is under way may still come back.
  const payout = earnings.withdrawals.insert({ userId: app.user.id, withdrawNum: '1', withdrawMoney: 60, status: 0 })
  await expect(leave()).rejects.toThrow('账号暂不满足注销条件')
  earnings.settle(payout.id, 1)
  await expect(http.post('app/user/logoutUser', { smsCode: 'guess', feedbackContent: 'x' })).rejects.toThrow('短信验证码不正确')
  // It has ended the login with which it is sent once more.
  app.loseAnswer('logoutUser', 1)
  await leave()
  expect(sessions.user(token)).toBeUndefined()
  expect(users.by({ tel })).toBeUndefined()
  expect(store.records('supportMessage').find()).toMatchObject([{ content: '注销账号（这是多余的账号）：不需要了' }])
  // What they wrote about themselves is really gone.
  expect(written()).toEqual(before)
  expect(profiles.records.count({ name: '小红' })).toBe(0)
  expect(() => files.read(photo)).toThrow()
  expect(users.create({ tel }).id).not.toBe(app.user.id)
})

it('whoever leaves takes the rest of their earnings along, however little, or leaves it here', async () => {
  const app = await openApp('/pages/user/set/cancellationAccount', {
    as: student,
    given: ({ earnings }, user) => earnings.add(user!, { serviceType: 1, orderDeserveFee: 60, gmtRelease: '' }),
  })
  const { earnings, orders, resumes, store, tutorMarket, tutors, tutorSales, tutorWork } = app.services
  // A phone's store has charged for this one, and its receipt is still to come.
  const { id, outTradeNo } = orders.create(app.user, { orderType: orderTypes.aiPoint, goodsId: 1 })
  store.records('phoneSale').insert({ outTradeNo, payload: '' })
  // No tutor has begun to answer this one.
  const { id: tutorId } = tutors.records.first({ tutorNameEn: '江河' })!
  const asked = tutorSales.ask(app.user, { tutorId, question: '怎么选？'.repeat(20), images: [], shareUserId: 0 })
  const question = orders.pay(orders.create(app.user, { orderType: orderTypes.tutorService, goodsId: asked.id }))
  // And this one was only looked at.
  const vivian = tutors.records.first({ tutorNameEn: 'Vivian' })!
  const { id: serviceId } = tutorMarket.offersOf(vivian).find(({ serviceFixedId }) => serviceFixedId === 1)!
  const { id: userSubmitCvId } = resumes.create(app.user, { basic: { name: '小红' }, sort: [], info: {} })
  const { id: goodsId } = tutorSales.save(app.user, {
    tutorId: vivian.id,
    services: [{ ...noChoice, serviceId, userSubmitCvId }],
    customer: { ...noCustomer, userName: '小红', userPhone: student.tel!, userWechat: 'hong', targetIndustry: '设计', targetPosition: '设计师', workYear: 1 },
    shareUserId: 0,
  })
  const revision = orders.pay(orders.create(app.user, { orderType: orderTypes.tutorService, goodsId }))
  tutorWork.open(tutorWork.records.first({ orderId: goodsId })!)
  earnings.accounts.insert({ userId: app.user.id, accountName: '小红', accountIdCard: '1', accountBank: '中国银行', bankCity: '成都', bankCardNumber: '1' })
  expect(() => earnings.withdraw(app.user, 60)).toThrow('提现金额不低于100')
  earnings.settle(earnings.withdraw(app.user, 60, { isLeaving: true }).id, 2)

  await app.tap('放弃余额')
  await app.tap('放弃')
  await app.tap('下一步')
  await app.sees('为什么要离开')
  await http.post('user/login/logoutUserVerificationCode')
  const smsCode = codeFor(app)
  const leave = (givenUp: number) => http.post('app/user/logoutUser', { smsCode, feedbackContent: '不需要了', givenUp })
  earnings.add(app.user, { serviceType: 2, orderDeserveFee: 500, gmtRelease: '' })
  await expect(leave(60)).rejects.toThrow('账号暂不满足注销条件')
  await app.tap('返回')
  await app.sees('还有¥560')
  await app.tap('放弃余额')
  await app.tap('放弃')
  await app.tap('下一步')
  // Whoever turns back because the answer got lost isn't sent to sign in, and can still hear that they have left.
  app.loseAnswer('logoutUser')
  await expect(leave(560)).rejects.toThrow('no answer')
  const looks = app.holdAnswers('cancellationrecord/conditions')
  await app.tap('返回')
  await leave(560)
  expect(looks).toEqual([])
  expect([earnings.balance(app.user), app.services.users.get(app.user.id)]).toEqual([0, undefined])
  expect(orders.records.find({ id: [id, question.id, revision.id] }).map(({ status }) => status)).toEqual([-2, -2, -2])
})
