import type { User, UserJobInfo } from '@domain/records'
import { reactive, watch } from 'vue'
import { ask } from '@/platform/dialogs'
import { storage } from '@/platform/storage'
import { isLoggedIn, signOutOnDevice } from './login'
import { http } from './service'
import { restoreUserData } from './userStorage'

interface Session {
  user?: User
  userJobInfo?: UserJobInfo
  userDesId: string
  /** The numbers of Chinese and English resumes. */
  langChn: number
  langEng: number
  /** Whether whole sentences are translated, which needs a language model. */
  ifTransText: boolean
}

const guest: Session = { user: undefined, userJobInfo: undefined, userDesId: '', langChn: 0, langEng: 0, ifTransText: false }

/** The signed-in user. Empty for a guest, and until `loadSession` has finished. */
export const session = reactive<Session>({ ...guest })

let loading: Promise<Session> | undefined

// Clears the data of the previous user.
watch(() => storage.get('token'), () => {
  Object.assign(session, guest)
  loading = undefined
}, { flush: 'sync' })

/** Loads the user from the server, e.g. `onShow(loadSession)`. Simultaneous calls share one request. */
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

/** Signs out, after a confirmation. Works without a connection, too; the server then doesn't end the session. */
export async function signOut() {
  if (!await ask('确认退出当前账号？'))
    return
  http.post('app/user/signOut').catch(() => {})
  await signOutOnDevice()
}
