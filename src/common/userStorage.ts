import type { Keys } from '@/platform/storage'
import { keepPerSession, storage } from '@/platform/storage'
import { renameDrafts } from './draftNames'

declare module '@/platform/storage' {
  interface Keys {
    /** The account (`userDesId`) that the stored data belongs to. */
    draftsOf: string
    /** The account whose pages are open in this tab. It may have been signed out in another tab since. */
    pagesOf: string
    /** Unsent data of the account (`of`) that has signed out last. */
    setAside: { of: string, values: Record<string, unknown> }
  }
}
keepPerSession('pagesOf')

/** The state of a sign-in that isn't finished yet. */
export const signInKeys: (keyof Keys)[] = ['smsSignIn', 'schoolSignIn', 'wish', 'wechatState', 'left']

/** Data that stays when the user signs out. */
const deviceKeys: (keyof Keys)[] = [
  // Who has invited the user
  'shareLinkId',
  'channelId',
  'friendId',
  'inviteUserId',
  'shareTutorUserId',
  'shareMockIntUserId',
  'inviteMockIntUserId',
  // Payments in the app store
  'receipts',
  // Hints that were shown already
  'cvPreviewGuide',
  'cvHomeGuide',
  'ifGuideKol',
  'showIndexAiInterviewGuide',
  'showFirstAiPointUsePrompt',
  // Signing in
  'nextCodeAt',
  'loginPhone',
  'backUrl',
  ...signInKeys,
  // The current user
  'token',
  'draftsOf',
  'pagesOf',
  'setAside',
]
const userKeys = () => storage.keys('').filter(key => !deviceKeys.includes(key))

/** Forms for practice interviews. They are stored as soon as they open, even if nothing was filled in. */
const interviewForms = ['mockInterview', 'interviewGenerate']
const interviewFields
  = ['jobName', 'interviewJobName', 'interviewCompanyName', 'interviewSchoolName', 'interviewJobDescription']
const isEmptyForm = (key: keyof Keys) =>
  interviewForms.includes(key) && !interviewFields.some(field => (storage.get(key) as Record<string, unknown>)[field])

/** Data that the server doesn't have. It is restored when the same user signs in again. */
const unsentKeys = [
  'unanswered',
  'orderInHand',
  'personalizedPush',
  'letOut',
  ...interviewForms,
]
const isUnsent = (key: string) => /^(?:draft|answers)\./.test(key) || unsentKeys.includes(key)

/**
 * Removes a previous user's data from this tab's storage. It is still there if they have signed out in another tab
 * while this one was closed or inactive.
 */
export function dropOthersTabData() {
  const previous = storage.get('pagesOf')
  if (previous && previous !== storage.get('draftsOf'))
    userKeys().forEach(key => sessionStorage.removeItem(`velto.${key}`))
}

/** Removes the user's data from the device, and sets aside those entries that they get back at their next sign-in. */
export function stashUserData(isKept = isUnsent) {
  const account = storage.get('draftsOf')
  const keys = userKeys()
  const keptKeys = keys.filter(key => isKept(key) && storage.get(key) !== '')
  const values = Object.fromEntries(keptKeys.map(key => [key, storage.get(key)]))
  storage.remove(...keys)
  // Without an account, another tab has already set the data aside. That must not be overwritten.
  if (account)
    storage.set('setAside', { of: account, values })
  // Removed last, because other tabs reload when `draftsOf` changes.
  storage.remove('token', 'draftsOf')
}

/** Sets aside all data if the login has expired, for example because the password was changed on another device. */
export function stashAfterLoginEnded() {
  if (!storage.get('token') && storage.get('draftsOf'))
    stashUserData(() => true)
}

/** Stores data of this account. If it has been signed out meanwhile, the data is set aside for its next sign-in. */
export function stashFor(account: string, data: Record<string, unknown>) {
  const setAside = storage.get('setAside')
  if (account && !storage.get('draftsOf')) {
    return setAside && setAside.of === account
      && storage.set('setAside', { of: account, values: { ...setAside.values, ...data } })
  }
  for (const [key, value] of Object.entries(data) as [keyof Keys, any][])
    value ? storage.set(key, value) : storage.remove(key)
}

/** Call this when it is known who has signed in. Restores their data, and removes that of other users. */
export function restoreUserData(userDesId: string) {
  storage.set('pagesOf', userDesId)
  const previous = storage.get('draftsOf')
  if (previous && previous !== userDesId)
    storage.remove(...userKeys())
  const setAside = storage.get('setAside')
  storage.remove('setAside')
  if (setAside && setAside.of === userDesId) {
    const { unanswered, ...others } = setAside.values as Partial<Keys>
    // Data that the user has written as a guest since then takes precedence.
    for (const [key, value] of Object.entries(others) as [keyof Keys, any][])
      storage.set(key, isEmptyForm(key) ? value : storage.get(key) || value)
    // Keeps the unanswered requests of the guest, too, because signing in has added some.
    storage.set('unanswered', { ...unanswered, ...storage.get('unanswered') || {} })
    renameDrafts()
  }
  if (previous !== userDesId)
    storage.set('draftsOf', userDesId)
}
