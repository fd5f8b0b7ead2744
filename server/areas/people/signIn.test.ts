// @vitest-environment node
import { setTimeout } from 'node:timers/promises'
import { expect, it } from 'vitest'
import { codeTo } from '../../../tests/codes'
import { createServer } from '../../app'
import { hashed } from '../../services/people/passwords'
import { wechatUsers } from '../../services/people/wechat'

/**
 * The number of the account that `open` creates, used wherever a test needs one that is already
 * registered.
 */
const tel = '13800000000'

/**
 * Starts a new server with one account, whose password is `right-1`. The server's clock stands
 * still until `pass` moves it, so a test can cross a time limit without waiting.
 */
async function open() {
  let time = new Date('2026-03-01T08:00:00')
  const { fetch, services } = createServer({ now: () => time })
  const user = services.users.create({ tel, pwd: await hashed('right-1') })
  /** Sends a request through a local proxy that passes on the caller's address. */
  async function ask(path: string, body: object, { from = '10.0.0.1', ...headers }: Record<string, string> = {}) {
    const reply = await fetch(
      new Request(`http://localhost/halvorin/${path}`, {
        method: 'POST',
        headers: { 'x-forwarded-for': from, ...headers },
        body: JSON.stringify(body),
      }),
    )
    // Keeps only the `name=value` part of the cookie, which a later request can send back
    // unchanged as its `cookie` header.
    return { ...await reply.json(), cookie: reply.headers.get('set-cookie')?.split(';')[0] ?? '' }
  }
  const signIn = (pwd: string, headers = {}, name = tel) => ask('app/login', { tel: name, email: name, pwd }, headers)
  return { services, user, ask, signIn, pass: (minutes: number) => time = new Date(time.getTime() + minutes * 60_000) }
}

it('guessing passwords is limited without revealing accounts or locking out their owners', async () => {
  const { services, ask, signIn, pass } = await open()
  const known = await signIn('right-1')
  expect(known).toMatchObject({ code: 0 })
  // The second number has no account. Both must get the same replies, or the difference would show
  // which numbers are registered.
  for (const name of [tel, '13900000000']) {
    // All 11 guesses are sent at once. The last one is only refused for the limit if each guess is
    // counted before its slow password check has finished.
    const replies = await Promise.all(Array.from({ length: 11 }, () => signIn('wrong-1', {}, name)))
    expect(replies.map(({ msg }) => msg)).toEqual([...Array.from({ length: 10 }).fill('账号或密码不正确'), '密码错误次数过多，请10分钟后再试，或改用验证码'])
  }
  // Now even the right password is refused from this address. The owner can still get in by SMS
  // code, from another address, or with the cookie of an earlier sign-in.
  expect(await signIn('right-1')).toMatchObject({ code: 429 })
  services.codes.send(tel, 'login', '10.0.0.1')
  const smsCode = codeTo(tel, services)
  expect(await ask('app/user/userLoginByPhone', { tel, smsCode })).toMatchObject({ code: 0 })
  expect(await signIn('right-1', { from: '10.0.0.2' })).toMatchObject({ code: 0 })
  // The limit of a shared address doesn't apply to devices on which the owner has signed in before.
  expect(await signIn('right-1', { cookie: known.cookie })).toMatchObject({ code: 0 })
  // The clock hasn't moved since the guesses, so this is exactly the wait that the refusal asked
  // for.
  pass(10)
  // A phone number with its country code
  expect(await signIn('right-1', {}, '+86 138 0000 0000')).toMatchObject({ code: 0 })
})

it('a shared address only limits guests: users on a campus can sign in all day', async () => {
  const { services: { schoolStudents, rateLimiter }, ask, signIn } = await open()
  // Allows one count in 24 hours for this address and throws at the next. The returned function
  // takes the count back.
  const oneMore = () => rateLimiter.count({ 'change by 10.0.0.1': [[1, 24 * 3_600_000]] })
  const { schoolId, studentId, firstPwd } = schoolStudents.enrol({ schoolId: 1, studentId: '2023001', userName: '王小明', className: '' })
  await signIn('right-1')
  await signIn('wrong-1')
  expect(await ask('app/sch/checkSchStudentInfo', { schoolId, studentId, pwd: firstPwd })).toMatchObject({ code: -1 })
  await ask('app/user/getLoginSMSVerificationCode', { tel: '13900000000' })
  await ask('app/tutor/tutorinfo/getTutorListHome', { page: 1, limit: 10 })
  // This first count passes only if none of the requests above was counted for the address. Taking
  // it back leaves the allowance unspent, so the refusal at the end must come from the support
  // message.
  const takeBack = oneMore()
  takeBack()
  await ask('common/supportMessage', { content: '收不到验证码', contact: '13900000000' })
  expect(oneMore).toThrow('操作太频繁了')
})

it('a whole lecture hall can sign in from one address, also after typing errors', async () => {
  // The new accounts share the hash of the first one, so `right-1` fits all of them and no further
  // slow hashing is needed.
  const { services, user: { pwd }, signIn } = await open()
  const phones = Array.from({ length: 70 }, (_, index) => String(13900000000 + index))
  phones.forEach(tel => services.users.create({ tel, pwd }))
  // That makes 70 failures from one address, but just one for each account. The first test is
  // stopped after ten for a single name.
  await Promise.all(phones.map(tel => signIn('mistyped', {}, tel)))
  const replies = await Promise.all(phones.map(tel => signIn('right-1', {}, tel)))
  // One distinct message means that all 70 were let in.
  expect([...new Set(replies.map(({ msg }) => msg))]).toEqual(['success'])
})

it('signing out ends the session, and a new password ends all of them', async () => {
  const { services: { sessions, users }, user, ask, signIn } = await open()
  const { token } = await signIn('right-1')
  const other = sessions.start(user)
  await ask('app/user/signOut', {}, { token })
  expect(sessions.user(token)).toBeUndefined()
  expect(await ask('app/user/updateUserInfo', {}, { token })).toMatchObject({ code: 401 })

  // Hashed in advance, so that the password can be replaced without delay while the sign-in below
  // is still running.
  const pwd = await hashed('other-1')
  const late = signIn('right-1')
  // Gives the request time to start checking the old password. It must then be refused although
  // the password was right when it was sent, or a session would outlive the change.
  await setTimeout(20)
  users.records.update(user.id, { pwd })
  sessions.endAll(user)
  expect(await late).toMatchObject({ msg: '账号或密码不正确' })
  expect(sessions.user(other)).toBeUndefined()
})

it('a new password is required on every device', async () => {
  const { services: { sessions }, ask, signIn } = await open()
  // Two sign-ins give two separate sessions. Each is reduced to its token, which `ask` can send as
  // a header.
  const [phone, laptop] = [await signIn('right-1'), await signIn('right-1')].map(({ token }) => ({ token }))
  const change = (pwd: string) =>
    ask('user/login/resetUserPwdByOldPwdApp', { pwd, newPwd: 'maple7leaf', reNewPwd: 'maple7leaf' }, phone)
  expect(await change('wrong-1')).toMatchObject({ msg: '旧密码不正确' })
  // A failed attempt must not sign out the other devices.
  expect(sessions.user(laptop.token)).toBeDefined()
  expect(await change('right-1')).toMatchObject({ code: 0 })
  // The phone that made the change is signed out as well.
  expect([phone, laptop].map(({ token }) => sessions.user(token))).toEqual([undefined, undefined])
  expect(await signIn('right-1')).toMatchObject({ msg: '账号或密码不正确' })
  expect(sessions.user((await signIn('maple7leaf')).token)).toBeDefined()
})

it('only the second step of registering by invitation accepts the device without a token', async () => {
  const { ask, signIn } = await open()
  const { token } = await signIn('right-1')
  // The token is sent in a cookie only, without the `token` header that a signed-in request has.
  const cookie = `proven=${token}`
  expect(await ask(`wx/common/inviteRegisterByTel/${tel}/undefined`, {}, { cookie })).toMatchObject({ code: '0', token })
  expect(await ask(`wx/common/inviteRegisterByTel/${tel}/undefined`, {})).toMatchObject({ code: '1' })
  // The same cookie isn't enough for an ordinary call.
  expect(await ask('app/user/updateUserInfo', {}, { cookie })).toMatchObject({ code: 401 })
})

it('a friend counts once, even after closing the account and registering again', async () => {
  const { services: { codes, outbox, users, invitations }, user, ask } = await open()
  const register = async (tel: string) => {
    codes.send(tel, 'login', '10.0.0.1')
    const smsCode = codeTo(tel, { outbox })
    expect(await ask('wx/common/inviteRegisterByTelAndCode', { tel, smsCode, friendId: user.userDesId })).toMatchObject({ code: 0 })
  }
  // Erasing the account frees the number, so each round registers a new user. The friend must be
  // recognised by something that outlasts the account.
  for (let times = 0; times < 3; times++) {
    await register('13900000001')
    users.erase(users.by({ tel: '13900000001' })!)
  }
  await register('13900000002')
  // The erased accounts are no longer listed, although the first friend has still been counted
  // once.
  expect(invitations.friends(user).map(({ tel }) => tel)).toEqual(['13900000002'])
  expect(users.get(user.id)!.ifCourseMember).toBe(1)
  await register('13900000003')
  // Two invited friends have accounts now, but only one of them is still in the recent list.
  expect(invitations.recentFriends(user)).toHaveLength(1)
})

it('a friend who comes from WeChat counts when they bind a new phone number', async () => {
  const { services: { codes, invitations, outbox, sessions, store, wechat }, user, ask } = await open()
  // Signs in as one of the WeChat test users with the inviter's id, then binds a phone number by
  // the given path and returns the reply's code.
  const bindPhone = async (place: number, tel: string, path = 'app/user/bindPhoneByWeixinInfo') => {
    const code = wechat.codeFor(wechatUsers[place])
    const { token } = await ask('app/user/checkAppUserByUnionid', { code, shareLinkId: user.id })
    store.records('resume').insert({ userId: sessions.user(token)!.id } as any)
    codes.send(tel, 'login', '10.0.0.1')
    // One body serves both paths.
    const proven = { id: 0, tel, smsCode: codeTo(tel, { outbox }), password: 'right1' }
    return (await ask(path, proven, { token })).code
  }
  // The second number is the inviter's own, so binding it is refused with 409.
  expect([await bindPhone(0, '13900000001'), await bindPhone(1, tel)]).toEqual([0, 409])
  // Users can also bind the number later, in the settings.
  expect(await bindPhone(2, '13900000002', 'user/login/userBindingPhone')).toBe(0)
  // The latest friend comes first. The WeChat user whose binding was refused is missing, as
  // signing in by the link alone doesn't count.
  expect(invitations.friends(user).map(friend => [friend.tel, invitations.hasUsedApp(friend)]))
    .toEqual([['13900000002', true], ['13900000001', true]])
})
