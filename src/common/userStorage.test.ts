/*
 * Follows stored data through sign-outs, expired logins and changes of user, partly across several
 * tabs. The tests that run the whole app sign users in by storing a token of the test server and
 * loading the session, then compare what storage or the page holds. Two shorter tests call the
 * storage functions directly with accounts such as 'the first'. `draftsOf` names the owner of the
 * stored data and `setAside` holds what a signed-out owner gets back, so most expectations come
 * down to these two keys.
 */
import type { Keys } from '@/platform/storage'
import { emptySource } from '@server/services/resumes/resumes'
import { expect, it } from 'vitest'
import { dialogs } from '@/platform/dialogs'
import { storage } from '@/platform/storage'
import { openApp, student } from '../../tests/kit'
import { signOutOnDevice } from './login'
import { afterLogin } from './people/afterLogin'
import { http, httpNoToken } from './service'
import { loadSession, signOut } from './session'
import { dropOthersTabData, stashFor, stashUserData } from './userStorage'

/** All keys with a value, except for `ifMember`, which the home tab sets for every visitor. */
const storedKeys = () => storage.keys('').filter(key => storage.get(key) !== '' && key !== 'ifMember').sort()
/**
 * The casts switch off type checking for keys and values, so a misspelt key is stored without a
 * compile error.
 */
const set = (values: object) =>
  Object.entries(values).forEach(([key, value]) => storage.set(key as keyof Keys, value as never))

/**
 * Covers both ways in which `isUnsent` recognizes a key: the prefixes `draft.` and `answers.`, and
 * the names listed in `unsentKeys`.
 */
const unsent = {
  'draft.feedback': { text: '没写完' },
  'answers.t1': { 1: 2 },
  'personalizedPush': true,
  'mockInterview': { jobName: '护士' },
}
/**
 * These keys are all listed in `deviceKeys`, so they stay whoever signs in next.
 */
const deviceData = { receipts: [{ outTradeNo: '1' }], shareLinkId: '9', cvPreviewGuide: true, loginPhone: '13800000000' }

// When `stashUserData` runs a second time, `draftsOf` is already empty and no user keys are left.
// Storing `setAside` again would then replace the saved entries with nothing, which is what the
// case with two sign-outs guards against.
it.each([
  ['signing out', async () => signOutOnDevice()],
  ['signing out in two tabs', async () => signOutOnDevice().then(() => signOutOnDevice())],
  ['the login has expired', async () => storage.remove('token')],
])('after %s, the next user gets none of the previous user\'s data', async (_, signOut) => {
  const app = await openApp('/pages/my/my', { as: student })
  const signIn = async (user: typeof app.user) => {
    storage.set('token', app.services.sessions.start(user))
    await loadSession()
  }
  await loadSession()
  // `aiWritingInfo`, `describedJob` and `history` are neither device data nor unsent, so a normal
  // sign-out drops them for good. `interviewGenerate` is set aside, as it is one of
  // `interviewForms`.
  set({
    ...unsent,
    ...deviceData,
    aiWritingInfo: { instruct: '我的经历' },
    describedJob: { text: '岗位职责' },
    history: ['护士'],
    interviewGenerate: { interviewCompanyName: '木棉' },
  })
  // This is the parameter of the test, which hides the imported `signOut`.
  await signOut()

  // The same user gets their data back, even if the form has been opened again meanwhile.
  if (!storage.get('mockInterview'))
    set({ mockInterview: { jobName: '' } })
  await signIn(app.user)
  // A stored form with `jobName: ''` counts as empty for `isEmptyForm`, so the `jobName` '护士' that
  // was set aside replaces it.
  expect([storage.get('draft.feedback'), storage.get('mockInterview')]).toEqual([unsent['draft.feedback'], unsent.mockInterview])
  // Other keys may be there too: `stashAfterLoginEnded` keeps even the `history`, while a sign-out
  // keeps only unsent data.
  expect(storedKeys()).toEqual(expect.arrayContaining([...Object.keys(unsent), ...Object.keys(deviceData)]))

  await signOut()
  await signIn(app.services.users.create({ tel: '13900000000' }))
  // This list is exact. `setAside` is missing from it because `restoreUserData` removes that key
  // even if it belongs to somebody else.
  expect(storedKeys()).toEqual([...Object.keys(deviceData), 'draftsOf', 'pagesOf', 'token'].sort())
})

it('input stays when another tab signs the same user in again, and disappears when it signs in another one', async () => {
  const app = await openApp('/pages/tutor/userOrder?tutorId=0&services=3', { as: student })
  // Does to the storage what a sign-in in another tab does. `draftsOf` is set last because tabs
  // react to its change, and the new token should be there by then.
  const signInElsewhere = (user: typeof app.user) => {
    stashUserData()
    storage.set('token', app.services.sessions.start(user))
    storage.set('draftsOf', user.userDesId)
  }
  await app.sees(student.tel!)
  await app.type('导师打给你的号码', '13800000001')
  signInElsewhere(app.user)
  // The number is on the screen already, so without this pause the next check could pass before
  // the page has reacted.
  await new Promise(later => setTimeout(later, 50))
  await app.sees('13800000001')
  signInElsewhere(app.services.users.create({ tel: '13900000000' }))
  await app.sees('现在登录的是另一个账号')
  await app.sees('13900000000')
})

it('late input of a user who has signed out isn\'t set aside for another one', () => {
  // Without `draftsOf`, `stashFor` may only add to a `setAside` of the same account. Here that
  // belongs to 'the second', so the draft is neither stored nor set aside. A missing key reads as
  // ''.
  storage.remove('draftsOf')
  storage.set('setAside', { of: 'the second', values: {} })
  stashFor('the first', { 'draft.feedback': { text: '没写完' } })
  expect([storage.get('draft.feedback'), storage.get('setAside')]).toEqual(['', { of: 'the second', values: {} }])
})

it('an inactive tab drops the data of a previous user, but keeps the state of a running sign-in', () => {
  storage.set('pagesOf', 'the first')
  // Written as JSON under the `velto.` prefix, the form in which `dropOthersTabData` finds it.
  // `wechatState` survives because `signInKeys` are part of `deviceKeys`.
  sessionStorage.setItem('velto.currentModuleItem', '{"companyName":"木棉"}')
  sessionStorage.setItem('velto.wechatState', '"7"')
  storage.set('draftsOf', 'the second')
  dropOthersTabData()
  expect([storage.get('currentModuleItem'), storage.get('wechatState')]).toEqual(['', '7'])
})

it('signing out in one tab removes the resume from the screen of another', async () => {
  const app = await openApp('/pages/cv/home?cvId=1', {
    as: student,
    given: ({ resumes }, user) => resumes.basics.update(resumes.create(user!, emptySource(0)).id, { phone: '13811112222' }),
  })
  await loadSession()
  await app.sees('13811112222')
  // Input that the user has left on other pages
  set(unsent)
  // Stands for the sign-out in the other tab: only the storage changes, and this page has to leave
  // by itself.
  stashUserData()
  await app.at('pages/user/login/login')
  await app.tap('返回')
  await app.sees('登录后才能查看')
})

it('input of a guest stays when they sign in, even if another user has signed out before', async () => {
  const app = await openApp('/pages/my/my', { as: student })
  await loadSession()
  await signOutOnDevice()
  set({ 'draft.feedback': { text: '新的' }, 'history': ['厨师'] })
  storage.set('token', app.services.sessions.start(app.services.users.create({ tel: '13900000000' })))
  await loadSession()
  // `restoreUserData` clears user keys only if `draftsOf` names a different account. A guest has
  // none, so their input stays, while the data set aside for the first user is discarded.
  expect(storage.get('draft.feedback')).toEqual({ text: '新的' })
  expect(storage.get('history')).toEqual(['厨师'])
})

it.each([
  ['an article', '/pages/community/publishArticle', '请输入标题'],
  ['an application', '/pages/school-tutor/apply', '姓名'],
])('%s is only restored for its author after their login has expired', async (_, path, field) => {
  const app = await openApp(path, { as: student })
  const others = app.services.users.create({ tel: '13900000000' })
  await loadSession()
  const signIn = async (user: typeof app.user) => {
    storage.set('backUrl', path)
    storage.set('token', app.services.sessions.start(user))
    app.services.users.changeJobInfo(user, {})
    await afterLogin({ needed: [] })
    await app.at(path)
  }
  await app.type(field, '小红写的')
  // Only the token goes. `draftsOf` without a token is how `stashAfterLoginEnded` recognizes an
  // expired login.
  storage.remove('token')
  await signIn(others)
  await app.type(field, '别人写的')
  // Looks for the first author's text both in what the second user has saved on the server and in
  // the whole local storage, including `setAside`.
  expect(JSON.stringify([app.services.articles.records.find({ userId: others.id }), localStorage])).not.toContain('小红')

  storage.remove('token')
  await signIn(app.user)
  // The second user's sign-in has cleared the first text from the device, so it is typed again
  // before restoring is tested.
  await app.type(field, '小红写的')
  await signOutOnDevice()
  await signIn(app.user)
  await app.sees('小红写的')
})

it('a repeated request is applied once, even if the user has signed out and in again before repeating it', async () => {
  const app = await openApp('/pages/my/my', { as: student })
  await loadSession()
  const save = () => http.post('app/mywelfareaddress/save', { name: '小红', tel: '13800000000', address: '武汉', addressDetail: '珞喻路1号' })
  app.loseResponse('mywelfareaddress/save')
  await expect(save()).rejects.toThrow()
  // Two rounds show that `unanswered` is still set aside and restored after it has been through
  // this once.
  for (const _ of [1, 2]) {
    const token = storage.get('token')
    // Not awaited yet, because `signOut` waits for the answer to its question, which the next line
    // gives.
    const left = signOut()
    dialogs.questions.shift()!.answer(true)
    await left
    await expect.poll(() => app.services.sessions.user(token)).toBeUndefined()
    await httpNoToken.post('app/user/loginOnDevice')
    storage.set('token', app.services.sessions.start(app.user))
    await loadSession()
  }
  await save()
  // A count of 2 would mean that the server took the repetition for a new request.
  expect(app.services.store.records('address').count({ userId: app.user.id })).toBe(1)
})
