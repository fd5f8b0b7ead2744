/*
 * Checks which stored values survive when a user leaves a phone and the same user, another one or
 * a guest goes on there. The tests write keys straight into storage, leave, then sign in by
 * storing a token and loading the session, in that order. What remains is read back from storage.
 */
import type { Keys } from '@/platform/storage'
import { expect, it } from 'vitest'
import { storage } from '@/platform/storage'
import { openApp, student } from '../../tests/kit'
import { forgetUser } from './login'
import { loadSession } from './session'

/** But for what the home tab notes of whoever looks at it. */
const left = () => storage.keys('').filter(key => storage.get(key) !== '' && key !== 'ifMember').sort()
const set = (values: object) =>
  Object.entries(values).forEach(([key, value]) => storage.set(key as keyof Keys, value as never))

/**
 * Expected back when the same user returns, and gone for another user.
 */
const unsent = {
  'draft.feedback': { text: '没写完' },
  'answers.t1': { 1: 2 },
  'restyled.7': { styleId: 4 },
  'personalizedPush': true,
}
const ofThePhone = { receipts: [{ outTradeNo: '1' }], shareLinkId: '9', cvPreviewGuide: true, loginPhone: '13800000000' }

// The second case removes only the token, so the outcome can't depend on a call of `forgetUser`.
it.each([
  ['has signed out', async () => forgetUser()],
  ['is signed out, as their login has run out', async () => storage.remove('token')],
])('nothing of somebody who %s reaches the next one on the same phone', async (_, leave) => {
  const app = await openApp('/pages/my/my', { as: student })
  const signIn = async (user: typeof app.user) => {
    storage.set('token', app.services.sessions.start(user))
    await loadSession()
  }
  await loadSession()
  set({
    ...unsent,
    ...ofThePhone,
    aiWritingInfo: { instruct: '我的经历' },
    describedJob: { text: '岗位职责' },
    history: ['护士'],
    interviewGenerate: { interviewCompanyName: '木棉' },
  })
  await leave()

  // They go on where they were.
  await signIn(app.user)
  expect(storage.get('draft.feedback')).toEqual(unsent['draft.feedback'])
  expect(left()).toEqual(expect.arrayContaining([...Object.keys(unsent), ...Object.keys(ofThePhone)]))

  await leave()
  await signIn(app.services.users.create({ tel: '13900000000' }))
  // An exact list, unlike the check above: a leftover `history` or draft would fail here. Keys
  // that hold an empty text count as gone.
  expect(left()).toEqual([...Object.keys(ofThePhone), 'draftsOf', 'token'].sort())
})

it('what a guest has typed after somebody else is theirs', async () => {
  const app = await openApp('/pages/my/my', { as: student })
  await loadSession()
  await forgetUser()
  // Written while no token is stored, so the account that signs in next keeps it.
  set({ 'draft.feedback': { text: '新的' }, 'history': ['厨师'] })
  storage.set('token', app.services.sessions.start(app.services.users.create({ tel: '13900000000' })))
  await loadSession()
  expect(storage.get('draft.feedback')).toEqual({ text: '新的' })
  expect(storage.get('history')).toEqual(['厨师'])
})
