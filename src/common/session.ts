import type { User, UserJobInfo } from '@domain/records'
import { reactive, watch } from 'vue'
import { ask } from '@/platform/dialogs'
import { storage } from '@/platform/storage'
import { forgetUser, isLoggedIn } from './login'
import { http } from './service'
import { restoreUserData } from './userStorage'

interface Session {
  user?: User
  userJobInfo?: UserJobInfo
  userDesId: string
  /** How many resumes there are in Chinese and in English. */
  langChn: number
  langEng: number
  /** Whether translations hold the sentences, too. */
  ifTransText: boolean
}

const nobody: Session = { user: undefined, userJobInfo: undefined, userDesId: '', langChn: 0, langEng: 0, ifTransText: false }

/** The signed-in user, for every page that shows or asks something of them. Empty for a guest. */
export const session = reactive<Session>({ ...nobody })

let loading: Promise<Session> | undefined

// Whoever signs out or in as someone else leaves nothing of the former user behind.
watch(() => storage.get('token'), () => {
  Object.assign(session, nobody)
  loading = undefined
}, { flush: 'sync' })

/** Asks the server for the user anew: `onShow(loadSession)`. Pages that ask at the same time share the answer. */
export function loadSession(): Promise<Session> {
  if (!isLoggedIn())
    return Promise.resolve(session)
  const token = storage.get('token')
  return loading ??= http.get('app/user/getUserAndJobInfo').then(({ user, userJobInfo, userDesId, langChn, langEng, ifTransText = false }) => {
    if (token === storage.get('token')) {
      Object.assign(session, { user, userJobInfo: userJobInfo ?? undefined, userDesId, langChn, langEng, ifTransText })
      restoreUserData(userDesId)
    }
    return session
  }).finally(() => token === storage.get('token') && (loading = undefined))
}

/** Signs out after asking: on this device in any case, and on the server when it can be reached. */
export async function signOut() {
  if (!await ask('确认退出当前账号？'))
    return
  http.post('app/user/signOut').catch(() => {})
  await forgetUser()
}
