import type { Keys } from '@/platform/storage'
import { keepPerSession, storage } from '@/platform/storage'
import { renameDrafts } from './draftNames'

declare module '@/platform/storage' {
  interface Keys {
    /** Whose things lie on this phone. */
    draftsOf: string
    /** Whose pages are open in this tab, also once they have signed out in another one. */
    pagesOf: string
    /** What somebody hadn't sent yet when they signed out. */
    setAside: { of: string, values: Record<string, unknown> }
  }
}
keepPerSession('pagesOf')

/** How far somebody has come who is signing in, perhaps by way of WeChat. */
export const signInKeys: (keyof Keys)[] = ['smsSignIn', 'schoolSignIn', 'wish', 'wechatState', 'left']

/** Belongs to the phone, whoever holds it. */
const ofThePhone: (keyof Keys)[] = [
  // Who has invited its holder
  'shareLinkId',
  'channelId',
  'friendId',
  'inviteUserId',
  'shareTutorUserId',
  'shareMockIntUserId',
  'inviteMockIntUserId',
  // What was paid in its own store
  'receipts',
  // Hints that were seen
  'cvPreviewGuide',
  'cvHomeGuide',
  'ifGuideKol',
  'showIndexAiInterviewGuide',
  'showFirstAiPointUsePrompt',
  // The way in
  'nextCodeAt',
  'loginPhone',
  'backUrl',
  ...signInKeys,
  // Who is here
  'token',
  'draftsOf',
  'pagesOf',
  'setAside',
]
const belongings = () => storage.keys('').filter(key => !ofThePhone.includes(key))

/** Forms of interviews to practise. */
const forms = ['mockInterview', 'interviewGenerate']
/** One is stored as soon as it is opened: by these it was filled in. */
const told = ['jobName', 'interviewJobName', 'interviewCompanyName', 'interviewSchoolName', 'interviewJobDescription']
const isOnlyOpened = (key: keyof Keys) =>
  forms.includes(key) && !told.some(field => (storage.get(key) as Record<string, unknown>)[field])

/** Isn't on the server yet, or stands on this device alone: whoever signs in again has it back. */
const unsent = [
  'unanswered',
  'orderInHand',
  'personalizedPush',
  'letOut',
  ...forms,
]
const isUnsent = (key: string) => /^(?:draft|answers)\./.test(key) || unsent.includes(key)

/** A tab that was closed or asleep while its user signed out in another one has kept what it had apart. */
export function dropOthersTabData() {
  const former = storage.get('pagesOf')
  if (former && former !== storage.get('draftsOf'))
    belongings().forEach(key => sessionStorage.removeItem(`velto.${key}`))
}

/** Takes everything of whoever signs out out of the next one's sight. */
export function stashUserData(isKept = isUnsent) {
  const of = storage.get('draftsOf')
  const own = belongings()
  const kept = own.filter(key => isKept(key) && storage.get(key) !== '')
  const values = Object.fromEntries(kept.map(key => [key, storage.get(key)]))
  storage.remove(...own)
  // Whoever does so in a second tab, too, has nothing left there.
  if (of)
    storage.set('setAside', { of, values })
  // Other tabs begin anew with the last of these, and must find nothing more.
  storage.remove('token', 'draftsOf')
}

/**
 * The same where a login has ended by itself, say by a new password that was set on another device. Whoever signs in
 * again goes on with all of it.
 */
export function stashAfterLoginEnded() {
  if (!storage.get('token') && storage.get('draftsOf'))
    stashUserData(() => true)
}

/** Stores what isn't sent yet. Whoever has signed out meanwhile, say in another tab, has that back, and nobody else. */
export function stashFor(owner: string, unsent: Record<string, unknown>) {
  const aside = storage.get('setAside')
  if (owner && !storage.get('draftsOf'))
    return aside && aside.of === owner && storage.set('setAside', { of: owner, values: { ...aside.values, ...unsent } })
  for (const [key, value] of Object.entries(unsent) as [keyof Keys, any][])
    value ? storage.set(key, value) : storage.remove(key)
}

/**
 * Says who has signed in. They get back what they had put aside, and nothing of anybody else, also where a login has
 * run out without a word. What a guest has begun is theirs.
 */
export function restoreUserData(userDesId: string) {
  storage.set('pagesOf', userDesId)
  const before = storage.get('draftsOf')
  if (before && before !== userDesId)
    storage.remove(...belongings())
  const kept = storage.get('setAside')
  storage.remove('setAside')
  if (kept && kept.of === userDesId) {
    const { unanswered, ...others } = kept.values as Partial<Keys>
    for (const [key, value] of Object.entries(others) as [keyof Keys, any][])
      storage.set(key, isOnlyOpened(key) ? value : storage.get(key) || value)
    // Signing in has left its own traces there.
    storage.set('unanswered', { ...unanswered, ...storage.get('unanswered') || {} })
    renameDrafts()
  }
  if (before !== userDesId)
    storage.set('draftsOf', userDesId)
}
