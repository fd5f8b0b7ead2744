import type { CodePath, CodePurpose } from '@domain/people/codeRequests'
import { codeRequest } from '@domain/people/codeRequests'
import { useNow } from '@vueuse/core'
import { watch } from 'vue'
import { isLoggedIn } from '@/common/login'
import { http, httpNoToken } from '@/common/service'
import { storage } from '@/platform/storage'

// Stored on the device: the phone may unload the app while the user looks up the code in their messages.
declare module '@/platform/storage' {
  interface Keys {
    /** When another code can be requested, by purpose and number. */
    nextCodeAt: Record<string, number>
    /** Passed from the sign-in page to the page where the code is entered. */
    smsSignIn: { tel: string, captchaVerification: string }
  }
}

// After a sign-in the next code can be requested at once.
watch(() => storage.get('token'), () => storage.remove('nextCodeAt', 'smsSignIn'), { flush: 'sync' })

const nextTimes = () => storage.get('nextCodeAt') || {}
/** Each purpose has its own countdown, as a code for one purpose can't be used for another. */
const keyOf = (purpose: CodePurpose, to: string) => `${purpose} ${to}`

/** When the next code can be requested. Times far in the future are ignored: the clock was corrected since. */
function nextAt(purpose: CodePurpose, to: string) {
  const next = nextTimes()[keyOf(purpose, to)] ?? 0
  return next < Date.now() + 120_000 ? next : 0
}

/** Returns a function with the seconds until a number can get its next code. */
export function useSecondsLeft(purpose: CodePurpose) {
  const now = useNow({ interval: 250 })
  return (to: string) => Math.min(Math.max(Math.ceil((nextAt(purpose, to) - now.value.getTime()) / 1000), 0), 60)
}

/** Whether a code was sent that is still valid. */
export const isSent = (purpose: CodePurpose, to: string) => nextAt(purpose, to) > Date.now() - 4 * 60_000

/** The number that got the last valid code. It prefills the form if the phone has unloaded the page meanwhile. */
export function lastRecipient(purpose: CodePurpose) {
  const keys = Object.keys(nextTimes()).filter(key => key.startsWith(keyOf(purpose, '')))
  return keys.map(key => key.slice(keyOf(purpose, '').length)).filter(to => isSent(purpose, to)).at(-1) ?? ''
}

/** Requests a code. `captchaVerification` is the token of a solved puzzle, if one is required. */
export async function sendCode(path: CodePath, to: string, captchaVerification = '') {
  const request = codeRequest(path)
  await (request.signedIn || isLoggedIn() ? http : httpNoToken).post(path, { [request.to]: to, captchaVerification })
  storage.set('nextCodeAt', { ...nextTimes(), [keyOf(request.purpose, to)]: Date.now() + 60_000 })
}

/** Finds the code in typed or pasted text, which may be the whole message. */
export const sixDigits = (text: string) => text.normalize('NFKC').replace(/\D/g, '').slice(0, 6)
