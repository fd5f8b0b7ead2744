import { identities } from '@server/services/people/wechat'
import { emptySource } from '@server/services/resumes/resumes'
import { expect, it, onTestFinished, vi } from 'vitest'
import { forgetUser } from '@/common/login'
import { http, httpNoToken, isRequesting } from '@/common/service'
import { loadSession } from '@/common/session'
import { system } from '@/platform/device'
import { openPage, restartAt } from '@/platform/pages'
import { stack } from '@/platform/stack'
import { storage } from '@/platform/storage'
import { codeTo, placeInPuzzle, wordsInPuzzle } from '../../../../tests/codes'
import { openApp, student } from '../../../../tests/kit'

type App = Awaited<ReturnType<typeof openApp>>
const tel = '13800000000'
const codeFor = (app: App, to = tel) => codeTo(to, app.services)

async function solvePuzzle(app: App) {
  await app.sees('安全验证')
  await app.type('拖动滑块完成拼图', placeInPuzzle(app.services))
  await app.tap('确认')
}

/** Someone who has told what they look for. */
const settled = ({ users }: App['services'], user = users.by({ tel })!) => users.changeJobInfo(user, { identityType: 1, preferenceJob: '产品经理' })

async function enterCode(app: App) {
  await app.tap('验证码登录')
  // As phones fill it in
  await app.type('请输入手机号', `+86 ${tel.replace(/(?=(?:.{4})+$)/g, ' ')}`)
  await app.tap('获取验证码')
  await app.tap('同意并继续')
  await solvePuzzle(app)
  await app.at('pages/user/login/loginByMsg')
}

/** Begins a registration, code included. */
async function enterNewNumber(app: App) {
  await app.type('请输入注册手机号', tel)
  await app.tap('获取验证码')
  await solvePuzzle(app)
  await app.sees('60s后可重新获取')
  await app.type('请输入短信验证码', codeFor(app))
}

it('a guest signs in with a code, answers the wizard, and comes back to the page that asked', async () => {
  const app = await openApp('/pages/my/my')
  await app.tap('登录')
  await app.at('pages/user/login/login')
  await enterCode(app)
  await app.sees('138****0000')
  await app.type('验证码', '000000')
  await app.sees('短信验证码不正确')
  await app.type('验证码', codeFor(app).repeat(2))
  await app.at('pages/user/jobInfo')
  for (const answer of ['职场人', '全职', '成都', '下一步', '互联网与软件', '电子商务', '下一步', 'Java开发工程师', '完成'])
    await app.tap(answer)
  await app.at('pages/my/my')
  expect(storage.get('loginPhone')).toBe(tel)
})

it('no code for a number in Canada goes to whoever has its digits in China', async () => {
  const app = await openApp('/pages/user/login/login')
  await app.tap('验证码登录')
  // As iPhones copy it, between signs that nobody sees.
  await app.type('请输入手机号', '\u202D+1 (780) 555-0182\u202C')
  await app.tap('获取验证码')
  await app.sees('目前只支持国内手机号')
})

it('what a guest had tapped is done after the sign-in, though the phone dropped the app for the code, and given up by going back', async () => {
  const app = await openApp('/pages/recruitment/positionDetail?jobId=2', { given: services => settled(services, services.users.create({ tel })) })
  const isCollected = () => app.services.jobs.collected.count(2)
  const isForgotten = () => expect(['backUrl', 'wish'].map(key => storage.get(key as 'backUrl'))).toEqual(['', ''])
  await app.tap('收藏')
  await app.at('pages/user/login/login')
  await app.reload()
  await app.tap('返回')
  await app.at('pages/recruitment/positionDetail')
  isForgotten()

  await app.tap('收藏')
  await enterCode(app)
  await expect.poll(() => codeFor(app)).toBeTruthy()
  await app.reload()
  // They are signed in, although the connection is lost right after.
  app.loseAnswer('getUserAndJobInfo')
  await app.type('验证码', codeFor(app))
  await app.at('pages/recruitment/positionDetail')
  await expect.poll(isCollected).toBe(1)
  isForgotten()
})

it.each([
  ['/pages/index/index', '发布', '导入简历'],
  ['/pages/cv/index', '新建', '导入已有简历'],
])('a guest who imports a resume on %s chooses the file right after the sign-in', async (page, ...taps) => {
  const app = await openApp(page, { given: services => settled(services, services.users.create({ tel })) })
  for (const tap of taps)
    await app.tap(tap)
  await enterCode(app)
  await expect.poll(() => codeFor(app)).toBeTruthy()
  await app.type('验证码', codeFor(app))
  await app.sees('手机文件')
})

it('what was wanted at a sign-in that the app was closed on doesn\'t happen after a later one', async () => {
  const app = await openApp('/pages/my/my', { given: (services) => {
    settled(services, services.users.create({ tel }))
    storage.set('wish', { what: 'import', path: 'pages/index/index', query: {}, about: [] })
    storage.set('backUrl', '/pages/index/index')
  } })
  void openPage('/pages/user/login/login')
  await enterCode(app)
  await expect.poll(() => codeFor(app)).toBeTruthy()
  await app.type('验证码', codeFor(app))
  await app.at('pages/my/my')
  expect(storage.get('wish')).toBe('')
})

it('whoever goes back from the sign-in of a page for members leaves that, too, also after a reload', async () => {
  const app = await openApp('/pages/index/index')
  for (const page of ['user/set/index', 'cv/trans?resumeId=1', 'service/user/courseLoading?courseId=1001']) {
    void openPage(`/pages/${page}`)
    await app.at('pages/user/login/login')
    await app.reload()
    await app.tap('返回')
    await app.at('pages/index/index')
  }

  // Behind a link there is no page below, and the entry of its area is for members, too: one answer is enough.
  await restartAt('/pages/projectmanage/index')
  await app.at('pages/user/login/login')
  await app.tap('返回')
  await app.at('pages/project/home')
})

it('whose login has ended, and who wants no other, sees a page as guests do', async () => {
  const app = await openApp('/pages/index/webview', { as: student })
  const { sessions } = app.services
  // The second is for members alone: one is back on the first.
  for (const page of ['recruitment/positionDetail?jobId=1', 'my/myInfo']) {
    const token = sessions.start(app.user)
    sessions.end(token)
    storage.set('token', token)
    void openPage(`/pages/${page}`)
    await app.at('pages/user/login/login')
    await app.tap('返回')
    await app.at('pages/recruitment/positionDetail')
    await app.sees('职位描述')
  }
  // A new password, set elsewhere, may have ended it on a computer that others use now.
  const token = sessions.start(app.user)
  storage.set('token', token)
  await loadSession()
  storage.set('history', ['护士'])
  const { resumes } = app.services
  void openPage('/pages/cv/home', { cvId: resumes.create(app.user, emptySource(0)).id })
  await app.tap('预览')
  await app.at('pages/cv/previewCvNew')
  sessions.end(token)
  await app.tap('返回')
  await app.at('pages/user/login/login')
  await app.tap('返回')
  await app.sees('登录后才能查看')
  expect(storage.get('history')).toBe('')
  await app.tap('登录')
  await app.at('pages/user/login/login')
})

it('whoever has missed too many puzzles is told how long to wait', async () => {
  const app = await openApp('/pages/user/login/login', { given: ({ captcha }) => {
    for (let times = 0; times < 20; times++)
      expect(() => captcha.solve('blind', 0, '127.0.0.1')).toThrow()
  } })
  await app.tap('验证码登录')
  await app.type('请输入手机号', tel)
  await app.tap('获取验证码')
  await app.tap('同意并继续')
  // Whoever gives up while another one is on its way sees none any more.
  await app.sees('安全验证')
  const late = app.holdAnswers('captcha')
  await app.tap('换一张')
  await vi.waitFor(() => expect(late).toHaveLength(1))
  await app.tap('关闭验证')
  app.holdAnswers('')
  late[0]()
  await vi.waitFor(() => expect(isRequesting.value).toBe(false))
  await new Promise(shown => setTimeout(shown))
  await app.misses('安全验证')
  await app.tap('获取验证码')
  await solvePuzzle(app)
  await app.sees('验证失败次数过多，请10分钟后再试')
  await app.misses('安全验证')
})

it('whoever gets no code can enter the one that the staff read to them', async () => {
  const app = await openApp('/pages/user/login/login', {
    given: ({ outbox, postman }) => void vi.spyOn(postman, 'hurry').mockImplementation(async id => ({ ...outbox.get(Number(id))!, journey: 'waiting' })),
  })
  await enterCode(app)
  await app.sees('验证码可能没有发出')
  await new Promise(later => setTimeout(later, 2100))
  await app.type('验证码', codeFor(app))
  await app.at('pages/user/jobInfo')
})

it('whoever has signed in finds their number again, for a password as for a code', async () => {
  const app = await openApp('/pages/user/login/login', { given: services => settled(services, services.users.create({ tel })) })
  await enterCode(app)
  await expect.poll(() => storage.get('loginPhone')).toBe(tel)
  await app.type('验证码', codeFor(app))
  await app.at('pages/index/index')
  await forgetUser()
  void openPage('/pages/user/login/login')
  await app.sees('登录后，简历在每台设备上都在手边')
  await app.sees(tel)
  await app.tap('验证码登录')
  await app.sees(tel)
})

it('a password is set, used, forgotten and set anew by a code', async () => {
  const app = await openApp('/pages/user/set/accountSecurity', { as: { tel, email: 'hong@mail.cn' }, given: settled })
  const signIn = async (account: string, password: string) => {
    await app.tap('密码登录')
    await app.type('请输入手机号或邮箱', account)
    await app.type('请输入密码', password)
    await app.tap('登录')
  }
  await app.tap('设置密码')
  await app.type('请输入密码', 'first1')
  await app.type('再次输入密码', 'first2')
  await app.tap('确定')
  await app.sees('两次输入的密码不一致')
  await app.type('再次输入密码', 'first1')
  // It has ended the login with which it is sent once more.
  app.loseAnswer('setUserPwdApp', 1)
  await app.tap('确定')
  await app.tap('确认')
  await app.at('pages/user/login/login')
  await app.sees('登录后，简历在每台设备上都在手边')
  await signIn('hong@mail.cn', 'first1')
  await app.tap('同意并继续')
  await app.at('pages/index/index')

  // Signed in, but without a code nobody sets another password.
  const setPassword = (newPwd: string) => http.post('user/login/setUserPwdApp', { newPwd, reNewPwd: newPwd })
  await expect(setPassword('stolen1')).rejects.toThrow('短信验证码不正确')
  await expect(setPassword('123456')).rejects.toThrow('密码格式不正确，6-20位数字字母组合')

  void openPage('/pages/user/set/updatePassword')
  await app.tap('忘记旧密码？')
  await app.sees('已将验证码发送至手机13800000000')
  await app.sees('60s后重新获取')
  await app.type('请输入验证码', codeFor(app))
  await app.tap('确认')
  await app.type('请输入密码', 'second2')
  await app.type('再次输入密码', 'second2')
  await app.tap('确定')
  await app.tap('确认')
  await app.at('pages/user/login/login')
  await signIn(tel, 'first1')
  await app.tap('同意并继续')
  await app.sees('账号或密码不正确')
  await signIn(tel, 'second2')
  await app.at('pages/index/index')
  expect(app.services.users.by({ tel })!.pwd).not.toContain('second')
})

it('a page that needs a login waits for it, and lets go of whoever doesn\'t want to', async () => {
  let address = 0
  const app = await openApp('/pages/index/webview', { given: ({ users, store }) => {
    address = store.records('address').insert({ userId: users.create(student).id, name: '小红', tel: '', address: '杭州', addressDetail: '', ifSelect: 1 }).id
  } })
  void openPage('/pages/my/myInfo')
  await app.at('pages/user/login/login')
  await app.tap('返回')
  await app.at('pages/index/webview')

  const waiting = 'pages/user/set/addAddress'
  void openPage(`/${waiting}`, { id: address })
  await app.at('pages/user/login/login')
  await app.tap('返回')
  await app.at(waiting)
  await app.tap('返回')
  await app.at('pages/index/webview')

  // What is missing there a page says itself, not the sign-in on top of it.
  for (const [page, refusal] of [['activity/myMember', '内容不存在或已删除'], ['community/publishInterview?positionId=99999', '职位不存在或已下架']]) {
    void openPage(`/pages/${page}`)
    await app.at('pages/user/login/login')
    await expect.poll(() => stack.at(-2)!.refusal).toBe(refusal)
    await app.tap('返回')
    await app.at('pages/index/webview')
  }

  void openPage(`/${waiting}`, { id: address })
  await app.at('pages/user/login/login')
  settled(app.services)
  await enterCode(app)
  await app.sees('验证码已发送到')
  await expect.poll(() => app.services.outbox.lastTo(tel)).toBeTruthy()
  await app.type('验证码', codeFor(app))
  // The last digit has signed in already.
  await app.tap('登录')
  await app.at(waiting)
  await app.sees('小红')
})

it('a new number registers once the agreements are accepted, and comes to what it was for', async () => {
  const app = await openApp('/pages/user/register/register?from=1')
  await enterNewNumber(app)
  await app.type('请设置密码', '123456')
  await app.tap('注册')
  await app.sees('密码格式不正确，6-20位数字字母组合')
  await app.type('请设置密码', 'abc123')
  await app.tap('注册')
  await app.sees('请先阅读并同意相关协议')
  await app.tap('同意用户协议和隐私政策')
  await app.tap('注册')
  await app.at('pages/user/jobInfo')
  await app.tap('稍后完善')
  await app.tap('放弃领取')
  await app.at('pages/school-friend/apply')
})

it('whoever goes on typing while a code is on its way isn\'t drawn away', async () => {
  const app = await openApp('/pages/user/register/register')
  const late = app.holdAnswers('getRegisterSMSVerificationCodeV2')
  await app.type('请输入注册手机号', tel)
  await app.tap('获取验证码')
  await solvePuzzle(app)
  await expect.poll(() => late.length).toBe(1)
  const field = document.querySelector<HTMLInputElement>('[placeholder="请设置密码"]')!
  field.focus()
  late.forEach(come => come())
  await app.sees('60s后可重新获取')
  expect(document.activeElement).toBe(field)
})

it('whoever has asked for a code while their phone\'s clock was hours ahead can ask for the next one', async () => {
  onTestFinished(() => void vi.useRealTimers())
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 12 * 3_600_000 })
  const app = await openApp('/pages/user/register/register')
  await enterNewNumber(app)
  vi.useRealTimers()
  await app.misses('后可重新获取')
})

it('whoever finds their number registered signs in with the code at hand', async () => {
  const app = await openApp('/pages/user/register/register', { given: services => settled(services, services.users.create(student)) })
  // Somebody else has signed in on this phone before.
  storage.set('loginPhone', '13911112222')
  // They have mistyped their own for a code.
  storage.set('smsSignIn', { tel: '13800000009', captchaVerification: '' })
  await enterNewNumber(app)
  await app.type('请设置密码', 'abc123')
  await app.tap('同意用户协议和隐私政策')
  await app.tap('注册')
  await app.sees('该手机号已注册，请直接登录')
  await app.tap('直接登录')
  // Neither way asks for the number again.
  await app.tap('密码登录')
  await app.sees(tel)
  await app.tap('验证码登录')
  await app.tap('获取验证码')
  await app.tap('同意并继续')
  await app.type('验证码', codeFor(app))
  await app.at('pages/index/index')
})

it('a WeChat user gets an account, binds a phone, and is known the next time', async () => {
  const app = await openApp('/pages/user/login/login')
  await app.tap('微信登录')
  await app.tap('同意并继续')
  await app.sees('模拟授权页')
  await app.tap('小满')
  await app.at('pages/user/login/bindPhoneMy')
  await app.type('请输入手机号', tel)
  await app.tap('发送验证码')
  // Also without seeing a picture.
  await app.tap('看不清图片？改用文字验证')
  await app.sees('请选出所有的')
  const focused = () => document.activeElement?.textContent
  expect(focused()).toContain('请选出所有的')
  // A note is only heard in a place that was there before.
  const note = document.querySelector('[role=dialog] [role=status]')!
  await app.tap(wordsInPuzzle(app.services)[0])
  await app.tap('确认')
  await expect.poll(() => note.textContent).toContain('没有选对')
  await expect.poll(focused).toContain('请选出所有的')
  for (const word of wordsInPuzzle(app.services))
    await app.tap(word)
  await app.tap('确认')
  await app.sees('60s重新发送')
  await app.type('请输入短信验证码', codeFor(app))
  await app.type('设置登录密码', 'abc123')
  await app.tap('绑定手机号')
  await app.at('pages/user/jobInfo')
  expect(app.services.users.by({ tel })).toMatchObject({ nickName: '小满', bindingWechat: 1 })

  const { wxCode } = await httpNoToken.post('wx/common/localAuthorize', { openid: 'local-openid-1' })
  const again = await httpNoToken.post('app/user/checkAppUserByUnionid', { code: wxCode })
  expect(again.user.tel).toBe(tel)
  // What a device tells about itself opens nothing, and neither does a code that was used.
  for (const body of [{ code: '', openId: 'local-openid-1', unionId: 'local-unionid-1' }, { code: wxCode }])
    await expect(httpNoToken.post('app/user/checkAppUserByUnionid', body)).rejects.toThrow('微信授权已失效，请重新授权')
})

it('the web authorisation leads back with a code, which a lost connection doesn\'t use up', async () => {
  const app = await openApp('/pages/my/my')
  const { wxCode } = await httpNoToken.post('wx/common/localAuthorize', { openid: 'local-openid-2' })
  app.lose()
  void openPage('/pages/user/login/bindPhone', { code: wxCode })
  await app.sees('点击重新加载')
  app.lose(false)
  await app.tap('点击重新加载')
  await app.tap('跳过')
  await app.at('pages/user/jobInfo')
  expect(app.services.users.records.first({ nickName: '阿哲' })).toMatchObject({ tel: '', bindingWechat: 1 })
})

it('a code in a link moves nobody who is signed in into another account unasked', async () => {
  const app = await openApp('/pages/my/my', { as: { ...student, nickName: '小红' } })
  const { sessions, users, wechat } = app.services
  const other = wechat.bind(users.create({}), identities[1])
  const signedIn = () => sessions.user(storage.get('token'))?.id
  for (const [identity, answer, account] of [[0, '不切换', app.user], [1, '不切换', app.user], [1, '切换', other]] as const) {
    void openPage('/pages/user/login/bindPhone', { code: wechat.codeFor(identities[identity]) })
    await app.sees('这个链接会登录另一个账号')
    expect(signedIn()).toBe(app.user.id)
    await app.tap(answer)
    await app.at('pages/user/jobInfo')
    expect(signedIn()).toBe(account.id)
  }
})

it('whoever has signed in by WeChat beside their account can tie it to that, as long as nothing is lost', async () => {
  const app = await openApp('/pages/user/set/accountSecurity', {
    // Another WeChat was theirs before.
    as: { tel, nickName: '橙子' },
    given: ({ coupons, invitations, memberships, points, profiles, users, resumes, wechat }) => {
      const [empty, other] = [0, 1].map(place => wechat.bind(users.create({}), identities[place]))
      coupons.giveWelcomeGift(empty)
      // A friend has taken a gift by their link.
      memberships.giveResume(empty, { days: 7 })
      // Twenty have come by it, and use the app.
      memberships.giveResume(empty, {})
      invitations.credit(empty.id, users.create({}))
      points.add(empty, 4, '分享文章')
      profiles.records.update(profiles.of(empty).id, { name: '小满' })
      resumes.create(other, { basic: {}, sort: [], info: {} })
    },
  })
  for (const [name, answer, lost] of [['阿哲', '该微信已绑定其他账号', 0], ['小满', '微信绑定成功', 1]] as const) {
    await app.tap('微信绑定')
    await app.tap('立即绑定')
    app.loseAnswer('bindAppUnionidUserByApply', lost)
    await app.tap(name)
    await app.sees(answer)
  }
  const accounts = identities.slice(0, 2).map(identity => app.services.wechat.account(identity))
  expect(accounts).toMatchObject([{ id: app.user.id, nickName: '小满' }, { nickName: '阿哲', bindingWechat: 1 }])
  expect(app.services.profiles.records.count({ name: '小满' })).toBe(0)
  const { coupons, invitations, points, users } = app.services
  const left = [coupons.usable(app.user).length, points.balance(app.user), invitations.friends(app.user).length]
  expect(left).toEqual([4, 4, 1])
  expect(users.get(app.user.id)).toMatchObject({ ifMember: 1, ifLifeMember: 1 })
})

it('whoever follows an invitation is credited to the friend', async () => {
  let friend = ''
  const app = await openApp('/pages/user/inviteRegister', { given: ({ users }) => friend = users.create(student).userDesId })
  storage.set('friendId', friend)
  await app.type('请输入您的手机号码', '13900000000')
  await app.tap('立即领取')
  await app.tap('获取验证码')
  await app.sees('重新发送(60s)')
  await app.type('请输入短信验证码', codeFor(app, '13900000000'))
  await app.tap('立即领取')
  await app.tap('同意并继续')
  await app.at('pages/user/jobInfo')
  const { users, invitations } = app.services
  expect(invitations.friends(users.by({ tel })!).map(user => user.tel)).toEqual(['13900000000'])
  // The gift has come along.
  expect(users.by({ tel: '13900000000' })!.ifMember).toBe(1)
})

it('where others come, nobody signs in as one of four people', async () => {
  const address = 'https://velto.example'
  const app = await openApp('/pages/user/login/login', { address })
  await app.sees('合作院校学生登录')
  await app.misses('微信登录')
  await expect(httpNoToken.post('wx/common/localAuthorize', { openid: 'local-openid-1' })).rejects.toThrow('没有这个微信账号')

  const student = await openApp('/pages/school-friend/joinAmbassador', { address, as: { tel } })
  await student.tap('立即申请')
  await student.at('pages/school-friend/apply')
})

it('the version that a store reviews offers no WeChat', async () => {
  Object.assign(system, { platform: 'ios', appVersionCode: 7 })
  onTestFinished(() => void (system.platform = 'web'))
  const app = await openApp('/pages/user/login/login', { given: ({ store }) => store.records('veltoConfig').insert({ appVersionCode: 7 }) })
  await app.sees('验证码登录')
  await app.misses('微信登录')
})

it('a guest signs in before they see a store, and redeems a code there', async () => {
  const app = await openApp('/pages/user/member/member', { given: services => settled(services, services.users.create({ tel })) })
  await enterCode(app)
  await expect.poll(() => codeFor(app)).toBeTruthy()
  await app.type('验证码', codeFor(app))
  await app.tap('使用兑换码')
  await app.sees('立即兑换')
})
