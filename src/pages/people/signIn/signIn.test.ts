/*
 * Tests signing in, registering, passwords and connecting WeChat by operating the pages like a
 * user, while `app.services` gives direct access to the state of the server. Accounts and other
 * records are mostly prepared in `given`; then the test taps and types, and compares the page, the
 * device storage and the records. The helpers below bring a phone number to the point where a code
 * has been requested, and `codeFor` reads that code from the services. Codes arrive
 * asynchronously, so several tests poll for one before typing it.
 */
import { wechatUsers } from '@server/services/people/wechat'
import { emptySource } from '@server/services/resumes/resumes'
import { expect, it, onTestFinished, vi } from 'vitest'
import { signOutOnDevice } from '@/common/login'
import { http, httpNoToken, isRequesting } from '@/common/service'
import { loadSession } from '@/common/session'
import { system } from '@/platform/device'
import { openPage, restartAt } from '@/platform/pages'
import { stack } from '@/platform/stack'
import { storage } from '@/platform/storage'
import { captchaPosition, captchaWords, codeTo } from '../../../../tests/codes'
import { openApp, student } from '../../../../tests/kit'

type App = Awaited<ReturnType<typeof openApp>>
const tel = '13800000000'
/**
 * Gives nothing usable until a code was sent to the number, which is why callers wait for a
 * countdown or poll first.
 */
const codeFor = (app: App, to = tel) => codeTo(to, app.services)

/**
 * Expects that the dialog is opening already. The right position is read from the services and
 * typed into the slider instead of dragging it.
 */
async function solvePuzzle(app: App) {
  await app.sees('安全验证')
  await app.type('拖动滑块完成拼图', captchaPosition(app.services))
  await app.tap('确认')
}

/** Gives the user job preferences, so that signing in doesn't ask for them. */
const addPreferences = ({ users }: App['services'], user = users.by({ tel })!) => users.changeJobInfo(user, { identityType: 1, preferenceJob: '产品经理' })

/**
 * Starts on the sign-in page and stops on the code page, where the caller types the code. The
 * expression inserts a space wherever 8 or 4 digits remain, so 13800000000 is typed as +86 138
 * 0000 0000.
 */
async function enterCode(app: App) {
  await app.tap('验证码登录')
  // Phones fill in numbers with the country code and spaces.
  await app.type('请输入手机号', `+86 ${tel.replace(/(?=(?:.{4})+$)/g, ' ')}`)
  await app.tap('获取验证码')
  await app.tap('同意并继续')
  await solvePuzzle(app)
  await app.at('pages/user/login/loginByMsg')
}

/** Starts registering a number, up to the code. */
async function enterNewNumber(app: App) {
  await app.type('请输入注册手机号', tel)
  await app.tap('获取验证码')
  await solvePuzzle(app)
  // The countdown starts once the code was sent, so `codeFor` can find it from here on.
  await app.sees('60s后可重新获取')
  await app.type('请输入短信验证码', codeFor(app))
}

it('a guest signs in by code, answers the questions, and returns to the page that asked', async () => {
  const app = await openApp('/pages/my/my')
  await app.tap('登录')
  await app.at('pages/user/login/login')
  await enterCode(app)
  await app.sees('138****0000')
  // The wrong code comes first, to show that a failed attempt doesn't use up the right one.
  await app.type('验证码', '000000')
  await app.sees('短信验证码不正确')
  // A code such as 123456 arrives in the field as 123456123456, and has to sign the user in all
  // the same.
  await app.type('验证码', codeFor(app).repeat(2))
  // This account is new and has no job preferences, so the questions come before the return to the
  // page that asked.
  await app.at('pages/user/jobInfo')
  for (const answer of ['职场人', '全职', '成都', '下一步', '互联网与软件', '电子商务', '下一步', 'Java开发工程师', '完成'])
    await app.tap(answer)
  await app.at('pages/my/my')
  expect(storage.get('loginPhone')).toBe(tel)
})

// Without its plus sign and punctuation the number reads 17805550182, eleven digits that look like
// a Chinese mobile number. Only the +1 tells them apart, so it mustn't be dropped before the
// check.
it('a Canadian number isn\'t taken for the Chinese one with the same digits', async () => {
  const app = await openApp('/pages/user/login/login')
  await app.tap('验证码登录')
  // iPhones copy numbers with invisible characters.
  await app.type('请输入手机号', '\u202D+1 (780) 555-0182\u202C')
  await app.tap('获取验证码')
  await app.sees('目前只支持国内手机号')
})

it('an action that required signing in is completed after that, also after a reload, but not after going back', async () => {
  // The account has preferences already, so signing in leads straight back to the position and not
  // to the questions.
  const app = await openApp('/pages/recruitment/positionDetail?jobId=2', { given: services => addPreferences(services, services.users.create({ tel })) })
  const isCollected = () => app.services.positions.collected.count(2)
  // Both the address to return to and the pending action have to be gone, or a later sign-in could
  // still act on them. The cast merely satisfies the type of the storage keys.
  const isForgotten = () => expect(['backUrl', 'wish'].map(key => storage.get(key as 'backUrl'))).toEqual(['', ''])
  await app.tap('收藏')
  await app.at('pages/user/login/login')
  // The reload clears what is held in memory, so the way back has to be restored from the device.
  await app.reload()
  await app.tap('返回')
  await app.at('pages/recruitment/positionDetail')
  isForgotten()

  await app.tap('收藏')
  await enterCode(app)
  // The code page can show before the code exists. Reloading too early could interrupt the request
  // for it.
  await expect.poll(() => codeFor(app)).toBeTruthy()
  await app.reload()
  // The user is signed in even if the connection is lost right after.
  app.loseResponse('getUserAndJobInfo')
  await app.type('验证码', codeFor(app))
  await app.at('pages/recruitment/positionDetail')
  // Exactly one record shows that the action was completed after the reload, and that it wasn't
  // carried out twice.
  await expect.poll(isCollected).toBe(1)
  isForgotten()
})

// Each row holds a page and then the labels to tap on it in order, which the rest parameter
// collects as `taps`.
it.each([
  ['/pages/index/index', '发布', '导入简历'],
  ['/pages/cv/index', '新建', '导入已有简历'],
])('a guest who imports a resume on %s chooses the file right after signing in', async (page, ...taps) => {
  const app = await openApp(page, { given: services => addPreferences(services, services.users.create({ tel })) })
  for (const tap of taps)
    await app.tap(tap)
  await enterCode(app)
  await expect.poll(() => codeFor(app)).toBeTruthy()
  await app.type('验证码', codeFor(app))
  // Nothing is tapped after the code, so this choice can only come from the import that was
  // pending.
  await app.sees('手机文件')
})

it('an action from a sign-in that was abandoned isn\'t completed after a later one', async () => {
  // The stored action and address imitate what a sign-in leaves behind when the app is closed in
  // the middle of it.
  const app = await openApp('/pages/my/my', { given: (services) => {
    addPreferences(services, services.users.create({ tel }))
    storage.set('wish', { what: 'import', path: 'pages/index/index', query: {}, about: [] })
    storage.set('backUrl', '/pages/index/index')
  } })
  // The promise isn't awaited, because the next step waits for the page itself.
  void openPage('/pages/user/login/login')
  await enterCode(app)
  await expect.poll(() => codeFor(app)).toBeTruthy()
  await app.type('验证码', codeFor(app))
  // The user returns to the page below the sign-in, not to the stored address of the index page.
  await app.at('pages/my/my')
  expect(storage.get('wish')).toBe('')
})

it('going back from the sign-in also leaves the page that required it, even after a reload', async () => {
  const app = await openApp('/pages/index/index')
  // Two of the addresses have a query, which has to survive the reload along with the pages below.
  for (const page of ['user/set/index', 'cv/trans?resumeId=1', 'service/user/courseLoading?courseId=1001']) {
    void openPage(`/pages/${page}`)
    await app.at('pages/user/login/login')
    await app.reload()
    await app.tap('返回')
    // One tap closes two pages, since returning to the page that requires signing in would ask for
    // it again.
    await app.at('pages/index/index')
  }

  // The sign-in page was opened by a link, so there is no previous page. Going back opens a page for guests.
  await restartAt('/pages/projectmanage/index')
  await app.at('pages/user/login/login')
  await app.tap('返回')
  await app.at('pages/project/home')
})

it('after a session has expired, users who don\'t sign in again see pages as guests', async () => {
  const app = await openApp('/pages/index/webview', { as: student })
  const { sessions } = app.services
  // The second page requires signing in, so going back leads to the first.
  for (const page of ['recruitment/positionDetail?jobId=1', 'my/myInfo']) {
    // Starting and ending a session at once gives a token that the device still holds but the
    // server refuses.
    const token = sessions.start(app.user)
    sessions.end(token)
    storage.set('token', token)
    void openPage(`/pages/${page}`)
    await app.at('pages/user/login/login')
    await app.tap('返回')
    // In the first round this page was opened itself and stays, as guests may see it. In the
    // second it lies below myInfo, which closes together with the sign-in.
    await app.at('pages/recruitment/positionDetail')
    await app.sees('职位描述')
  }
  // A new password may have ended the session on a shared computer.
  const token = sessions.start(app.user)
  storage.set('token', token)
  // Signs the device in with the new token, since the rounds before have left it as a guest.
  await loadSession()
  storage.set('history', ['护士'])
  const { resumes } = app.services
  void openPage('/pages/cv/home', { cvId: resumes.create(app.user, emptySource(0)).id })
  await app.tap('预览')
  await app.at('pages/cv/previewCvNew')
  // The session ends while the preview is open, so the device learns of it only on the way back to
  // the resume.
  sessions.end(token)
  await app.tap('返回')
  await app.at('pages/user/login/login')
  await app.tap('返回')
  await app.sees('登录后才能查看')
  // The search history belongs to the user whose session ended, so the next person on the device
  // mustn't find it.
  expect(storage.get('history')).toBe('')
  await app.tap('登录')
  await app.at('pages/user/login/login')
})

it('after too many failed puzzles, users learn how long to wait', async () => {
  const app = await openApp('/pages/user/login/login', { given: ({ captcha }) => {
    // Each blind attempt has to fail, and together they use up what is allowed for this address.
    // The correct solution further down is then refused as well.
    for (let times = 0; times < 20; times++)
      expect(() => captcha.solve('blind', 0, '127.0.0.1')).toThrow()
  } })
  await app.tap('验证码登录')
  await app.type('请输入手机号', tel)
  await app.tap('获取验证码')
  await app.tap('同意并继续')
  // Closing the dialog while the next puzzle loads keeps it closed.
  await app.sees('安全验证')
  // Responses for the captcha are held back from here on, and `late` collects the functions that
  // release them.
  const late = app.delayResponses('captcha')
  await app.tap('换一张')
  await vi.waitFor(() => expect(late).toHaveLength(1))
  await app.tap('关闭验证')
  // Later requests are answered normally again, while the one already held waits for the call
  // below.
  app.delayResponses('')
  late[0]()
  await vi.waitFor(() => expect(isRequesting.value).toBe(false))
  // Gives the page a turn to render the late puzzle. Otherwise the check below could pass before
  // the dialog had a chance to reopen.
  await new Promise(shown => setTimeout(shown))
  await app.misses('安全验证')
  await app.tap('获取验证码')
  await solvePuzzle(app)
  await app.sees('验证失败次数过多，请10分钟后再试')
  await app.misses('安全验证')
})

it('users who don\'t get a code can enter one that the staff tell them', async () => {
  const app = await openApp('/pages/user/login/login', {
    // The code is created and stored, but its message stays `waiting` instead of being sent. That
    // lets the page warn the user while the code itself is valid.
    given: ({ outbox, postman }) => void vi.spyOn(postman, 'sendNow').mockImplementation(async id => ({ ...outbox.get(Number(id))!, journey: 'waiting' })),
  })
  await enterCode(app)
  await app.sees('验证码可能没有发出')
  await new Promise(later => setTimeout(later, 2100))
  await app.type('验证码', codeFor(app))
  await app.at('pages/user/jobInfo')
})

it('the last number is prefilled for both ways to sign in', async () => {
  const app = await openApp('/pages/user/login/login', { given: services => addPreferences(services, services.users.create({ tel })) })
  await enterCode(app)
  // The number is remembered when the code is requested, before the user is signed in.
  await expect.poll(() => storage.get('loginPhone')).toBe(tel)
  await app.type('验证码', codeFor(app))
  await app.at('pages/index/index')
  // Signing out has to keep the number, because both forms below are filled from it.
  await signOutOnDevice()
  void openPage('/pages/user/login/login')
  await app.sees('登录后，简历在每台设备上都在手边')
  await app.sees(tel)
  await app.tap('验证码登录')
  await app.sees(tel)
})

it('a password can be set, used, and reset by a code', async () => {
  // `addPreferences` is passed as it is, so its default finds the account from `as` by its phone
  // number.
  const app = await openApp('/pages/user/set/accountSecurity', { as: { tel, email: 'hong@mail.cn' }, given: addPreferences })
  // The account may be an email address or a phone number. Accepting the agreements is left to the
  // caller, since it is asked only the first time on the page.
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
  // Setting the password has ended the session that the repeated request uses.
  app.loseResponse('setUserPwdApp', 1)
  await app.tap('确定')
  await app.tap('确认')
  await app.at('pages/user/login/login')
  await app.sees('登录后，简历在每台设备上都在手边')
  await signIn('hong@mail.cn', 'first1')
  await app.tap('同意并继续')
  await app.at('pages/index/index')

  // A session alone isn't enough to set a new password.
  const setPassword = (newPwd: string) => http.post('user/login/setUserPwdApp', { newPwd, reNewPwd: newPwd })
  // This password is well formed, so the missing code is what gets it refused.
  await expect(setPassword('stolen1')).rejects.toThrow('短信验证码不正确')
  // Digits alone break the format. That error comes first, although the code is missing here too.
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
  // The old password has to stop working once the new one is set.
  await signIn(tel, 'first1')
  await app.tap('同意并继续')
  await app.sees('账号或密码不正确')
  // The agreements were accepted in the failed attempt just before, so no prompt comes in between.
  await signIn(tel, 'second2')
  await app.at('pages/index/index')
  // The record must not contain the readable password, not even as a part of a longer value.
  expect(app.services.users.by({ tel })!.pwd).not.toContain('second')
})

it('a page that requires signing in waits for it, and closes if the user doesn\'t', async () => {
  // Filled in by `given`, where the record is created, and needed later to open the address by its
  // id.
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
  // Unlike myInfo above, this page is still there after the sign-in was left, and needs a step
  // back of its own.
  await app.at(waiting)
  await app.tap('返回')
  await app.at('pages/index/webview')

  // Errors are shown on the page, not on the sign-in above it.
  for (const [page, refusal] of [['activity/myMember', '内容不存在或已删除'], ['community/publishInterview?positionId=99999', '职位不存在或已下架']]) {
    void openPage(`/pages/${page}`)
    await app.at('pages/user/login/login')
    // The sign-in is on top of the stack, so the second entry from the end is the page that
    // required it.
    await expect.poll(() => stack.at(-2)!.refusal).toBe(refusal)
    await app.tap('返回')
    await app.at('pages/index/webview')
  }

  void openPage(`/${waiting}`, { id: address })
  await app.at('pages/user/login/login')
  // Preferences are added only now, before the one sign-in that succeeds, so that it leads back to
  // the address and not to the questions.
  addPreferences(app.services)
  await enterCode(app)
  await app.sees('验证码已发送到')
  await expect.poll(() => app.services.outbox.lastTo(tel)).toBeTruthy()
  await app.type('验证码', codeFor(app))
  // The user is signed in after typing the last digit, so the button has no further effect.
  await app.tap('登录')
  await app.at(waiting)
  // The name comes from the stored address, so the page has loaded its data after waiting for the
  // sign-in.
  await app.sees('小红')
})

it('a new number is registered after accepting the agreements, and the user continues', async () => {
  const app = await openApp('/pages/user/register/register?from=1')
  await enterNewNumber(app)
  await app.type('请设置密码', '123456')
  await app.tap('注册')
  await app.sees('密码格式不正确，6-20位数字字母组合')
  // The code was typed once, in `enterNewNumber`. The refused attempts neither use it up nor clear
  // it.
  await app.type('请设置密码', 'abc123')
  await app.tap('注册')
  await app.sees('请先阅读并同意相关协议')
  await app.tap('同意用户协议和隐私政策')
  await app.tap('注册')
  await app.at('pages/user/jobInfo')
  await app.tap('稍后完善')
  // Skipping the questions asks for a confirmation, and this tap gives it.
  await app.tap('放弃领取')
  await app.at('pages/school-friend/apply')
})

it('the focus stays in another field when a code was sent', async () => {
  const app = await openApp('/pages/user/register/register')
  const late = app.delayResponses('getRegisterSMSVerificationCodeV2')
  await app.type('请输入注册手机号', tel)
  await app.tap('获取验证码')
  await solvePuzzle(app)
  await expect.poll(() => late.length).toBe(1)
  const field = document.querySelector<HTMLInputElement>('[placeholder="请设置密码"]')!
  // The focus moves while the response is still held back, as when a user goes on typing on a slow
  // connection.
  field.focus()
  late.forEach(come => come())
  // The countdown proves that the response was handled, so the focus is compared after it could
  // have moved.
  await app.sees('60s后可重新获取')
  expect(document.activeElement).toBe(field)
})

it('a clock that was hours ahead doesn\'t block the next code', async () => {
  // Registered before the clock is faked, so the real one returns even if the test fails halfway.
  onTestFinished(() => void vi.useRealTimers())
  // Only `Date` is faked, 12 × 3,600,000 ms or twelve hours ahead. Timers keep running, so waiting
  // for the page still works.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 12 * 3_600_000 })
  const app = await openApp('/pages/user/register/register')
  await enterNewNumber(app)
  // The clock falls back by twelve hours. A countdown to a stored time would now show about 43,260
  // seconds instead of 60.
  vi.useRealTimers()
  await app.misses('后可重新获取')
})

it('users whose number is registered already can sign in with the same code', async () => {
  const app = await openApp('/pages/user/register/register', { given: services => addPreferences(services, services.users.create(student)) })
  // Another user has signed in on this device before.
  storage.set('loginPhone', '13911112222')
  // The user has mistyped the phone number before.
  storage.set('smsSignIn', { tel: '13800000009', captchaVerification: '' })
  await enterNewNumber(app)
  await app.type('请设置密码', 'abc123')
  await app.tap('同意用户协议和隐私政策')
  await app.tap('注册')
  await app.sees('该手机号已注册，请直接登录')
  await app.tap('直接登录')
  // The phone number is prefilled for signing in by code and by password.
  await app.tap('密码登录')
  await app.sees(tel)
  await app.tap('验证码登录')
  // No puzzle follows this time, and the code from the registration is typed again below.
  await app.tap('获取验证码')
  await app.tap('同意并继续')
  await app.type('验证码', codeFor(app))
  await app.at('pages/index/index')
})

it('a WeChat user gets an account, binds a phone number, and is recognized next time', async () => {
  const app = await openApp('/pages/user/login/login')
  await app.tap('微信登录')
  await app.tap('同意并继续')
  await app.sees('模拟授权页')
  await app.tap('小满')
  // The WeChat account has no phone number yet, so the user is asked for one before going on.
  await app.at('pages/user/login/bindPhoneMy')
  await app.type('请输入手机号', tel)
  await app.tap('发送验证码')
  // The captcha can be solved without seeing the picture.
  await app.tap('看不清图片？改用文字验证')
  await app.sees('请选出所有的')
  const focused = () => document.activeElement?.textContent
  expect(focused()).toContain('请选出所有的')
  // Screen readers only read a status element that existed before its text changed.
  const note = document.querySelector('[role=dialog] [role=status]')!
  // One word isn't the whole answer, so this attempt has to fail.
  await app.tap(captchaWords(app.services)[0])
  await app.tap('确认')
  await expect.poll(() => note.textContent).toContain('没有选对')
  // After a mistake the focus returns to the question, so that it is read out again.
  await expect.poll(focused).toContain('请选出所有的')
  // The words are read from the services again, because the failed attempt may have brought
  // another puzzle.
  for (const word of captchaWords(app.services))
    await app.tap(word)
  await app.tap('确认')
  await app.sees('60s重新发送')
  await app.type('请输入短信验证码', codeFor(app))
  await app.type('设置登录密码', 'abc123')
  await app.tap('绑定手机号')
  await app.at('pages/user/jobInfo')
  expect(app.services.users.by({ tel })).toMatchObject({ nickName: '小满', bindingWechat: 1 })

  // The same WeChat identity authorizes once more, now by direct requests. The account that comes
  // back has to be the one that the phone number was bound to.
  const { wxCode } = await httpNoToken.post('wx/common/localAuthorize', { openid: 'local-openid-1' })
  // This uses up the code, which is why the same one is refused in the loop below.
  const again = await httpNoToken.post('app/user/checkAppUserByUnionid', { code: wxCode })
  expect(again.user.tel).toBe(tel)
  // Neither ids from the device nor used codes are accepted.
  for (const body of [{ code: '', openId: 'local-openid-1', unionId: 'local-unionid-1' }, { code: wxCode }])
    await expect(httpNoToken.post('app/user/checkAppUserByUnionid', body)).rejects.toThrow('微信授权已失效，请重新授权')
})

it('the code from the authorization page of WeChat remains valid after a connection error', async () => {
  const app = await openApp('/pages/my/my')
  const { wxCode } = await httpNoToken.post('wx/common/localAuthorize', { openid: 'local-openid-2' })
  // The connection is lost before the page can exchange the code, so the code is still unused when
  // the user retries.
  app.disconnect()
  void openPage('/pages/user/login/bindPhone', { code: wxCode })
  await app.sees('点击重新加载')
  app.reconnect()
  await app.tap('点击重新加载')
  await app.tap('跳过')
  await app.at('pages/user/jobInfo')
  // Skipping the phone number still leaves an account, found by its WeChat nickname and without a
  // number.
  expect(app.services.users.records.first({ nickName: '阿哲' })).toMatchObject({ tel: '', bindingWechat: 1 })
})

it('a code in a link can\'t switch a signed-in user to another account without asking', async () => {
  const app = await openApp('/pages/my/my', { as: { ...student, nickName: '小红' } })
  const { sessions, users, wechat } = app.services
  // Gives the second WeChat identity an account of its own, while the first has none in this test.
  const other = wechat.bind(users.create({}), wechatUsers[1])
  const signedIn = () => sessions.user(storage.get('token'))?.id
  // Each row holds the WeChat identity in the link, the answer, and the account expected after it.
  // The question also comes for the identity without an account, and only the last row switches.
  for (const [identity, answer, account] of [[0, '不切换', app.user], [1, '不切换', app.user], [1, '切换', other]] as const) {
    void openPage('/pages/user/login/bindPhone', { code: wechat.codeFor(wechatUsers[identity]) })
    await app.sees('这个链接会登录另一个账号')
    // As long as the question is open, the session has to remain that of the current user.
    expect(signedIn()).toBe(app.user.id)
    await app.tap(answer)
    await app.at('pages/user/jobInfo')
    expect(signedIn()).toBe(account.id)
  }
})

it('a WeChat user with a second account can connect WeChat to the first one, if nothing gets lost', async () => {
  const app = await openApp('/pages/user/set/accountSecurity', {
    // This account was connected to another WeChat user before.
    as: { tel, nickName: '橙子' },
    given: ({ coupons, invitations, memberships, points, profiles, users, resumes, wechat }) => {
      // `empty` belongs to the first WeChat identity and `other` to the second. What they own
      // decides whether they can be merged.
      const [empty, other] = [0, 1].map(place => wechat.bind(users.create({}), wechatUsers[place]))
      coupons.giveWelcomeGift(empty)
      // The second account has a gift that it earned by inviting a friend.
      memberships.giveResume(empty, { days: 7 })
      // This account also has the lifetime membership for twenty active friends.
      memberships.giveResume(empty, {})
      invitations.credit(empty.id, users.create({}))
      points.add(empty, 4, '分享文章')
      profiles.records.update(profiles.of(empty).id, { name: '小满' })
      // A resume is what would get lost, so this account has to keep its WeChat connection.
      resumes.create(other, { basic: {}, sort: [], info: {} })
    },
  })
  // The last value is the number of responses to lose. With 1, the server has already merged the
  // accounts when the request is repeated, and the repetition has to succeed as well.
  for (const [name, answer, lost] of [['阿哲', '该微信已绑定其他账号', 0], ['小满', '微信绑定成功', 1]] as const) {
    await app.tap('微信绑定')
    await app.tap('立即绑定')
    app.loseResponse('bindAppUnionidUserByApply', lost)
    await app.tap(name)
    await app.sees(answer)
  }
  const accounts = wechatUsers.slice(0, 2).map(identity => app.services.wechat.account(identity))
  // The first identity now leads to the current user, whose nickname has become 小满. The second
  // still leads to its own account.
  expect(accounts).toMatchObject([{ id: app.user.id, nickName: '小满' }, { nickName: '阿哲', bindingWechat: 1 }])
  // The profile of the merged account had this name, so none may be left behind.
  expect(app.services.profiles.records.count({ name: '小满' })).toBe(0)
  const { coupons, invitations, points, users } = app.services
  // Coupons, points and friends all have to arrive with the current user: the 4 points were added
  // above, and the 1 friend was credited there.
  const left = [coupons.usable(app.user).length, points.balance(app.user), invitations.friends(app.user).length]
  expect(left).toEqual([4, 4, 1])
  expect(users.get(app.user.id)).toMatchObject({ ifMember: 1, ifLifeMember: 1 })
})

it('registering by an invitation credits the friend', async () => {
  // Assigned in `given`, because the inviting user exists only once the services do.
  let friend = ''
  const app = await openApp('/pages/user/inviteRegister', { given: ({ users }) => friend = users.create(student).userDesId })
  // Puts the id of the inviting user on the device, where the registration picks it up.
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
  // The gift from the other account was moved.
  expect(users.by({ tel: '13900000000' })!.ifMember).toBe(1)
})

it('public servers don\'t offer the simulated WeChat sign-in', async () => {
  const address = 'https://velto.example'
  const app = await openApp('/pages/user/login/login', { address })
  await app.sees('合作院校学生登录')
  await app.misses('微信登录')
  // Hiding the button isn't enough: the server has to refuse the request as well.
  await expect(httpNoToken.post('wx/common/localAuthorize', { openid: 'local-openid-1' })).rejects.toThrow('没有这个微信账号')

  const student = await openApp('/pages/school-friend/joinAmbassador', { address, as: { tel } })
  // Without WeChat on this server, a signed-in user goes on to the application without being asked
  // to connect it.
  await student.tap('立即申请')
  await student.at('pages/school-friend/apply')
})

it('the version that an app store is reviewing doesn\'t offer WeChat', async () => {
  Object.assign(system, { platform: 'ios', appVersionCode: 7 })
  // `system` is shared by all tests in this file, so the platform has to be set back even after a
  // failure.
  onTestFinished(() => void (system.platform = 'web'))
  // The record names the version under review, and 7 equals the version that the device reports
  // above.
  const app = await openApp('/pages/user/login/login', { given: ({ store }) => store.records('veltoConfig').insert({ appVersionCode: 7 }) })
  // Waiting for another button first ensures that the page is shown, since an empty page would
  // also lack WeChat.
  await app.sees('验证码登录')
  await app.misses('微信登录')
})

it('a guest signs in before opening a store, and can redeem a code there', async () => {
  // With preferences in place, the sign-in returns to the store directly.
  const app = await openApp('/pages/user/member/member', { given: services => addPreferences(services, services.users.create({ tel })) })
  await enterCode(app)
  await expect.poll(() => codeFor(app)).toBeTruthy()
  await app.type('验证码', codeFor(app))
  // The sign-in led back to the store, where the user can go on at once.
  await app.tap('使用兑换码')
  await app.sees('立即兑换')
})
