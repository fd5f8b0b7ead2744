import type { CodePath, CodePurpose } from '@domain/people/codeRequests'
import { codeRequest } from '@domain/people/codeRequests'
import { useNow } from '@vueuse/core'
import { watch } from 'vue'
import { isLoggedIn } from '@/common/login'
import { http, httpNoToken } from '@/common/service'
import { storage } from '@/platform/storage'

// Kept on the device: whoever looks the code up in their messages may find the app started anew.
declare module '@/platform/storage' {
  interface Keys {
    /** When another code may be asked for, by what it is for and the number or mailbox. */
    nextCodeAt: Record<string, number>
    /** What the sign-in page hands to the one where the code is entered. */
    smsSignIn: { tel: string, captchaVerification: string }
  }
}

// A code that was used to sign in makes room for the next one.
watch(() => storage.get('token'), () => storage.remove('nextCodeAt', 'smsSignIn'), { flush: 'sync' })

const waiting = () => storage.get('nextCodeAt') || {}
/** A code for one thing is none for another: whoever needs that mustn't look for it in their messages. */
const keyOf = (purpose: CodePurpose, to: string) => `${purpose} ${to}`

/** What lies further ahead is of a clock that was wrong, and has been put right since. */
function nextAt(purpose: CodePurpose, to: string) {
  const next = waiting()[keyOf(purpose, to)] ?? 0
  return next < Date.now() + 120_000 ? next : 0
}

/** How many seconds a number has to wait for its next code for this, for a view to follow. */
export function useSecondsLeft(purpose: CodePurpose) {
  const now = useNow({ interval: 250 })
  return (to: string) => Math.min(Math.max(Math.ceil((nextAt(purpose, to) - now.value.getTime()) / 1000), 0), 60)
}

/** Whether a code for this was sent that is still good. */
export const isSent = (purpose: CodePurpose, to: string) => nextAt(purpose, to) > Date.now() - 4 * 60_000

/** Where the last one went: with that a form begins which the phone has dropped while its code was looked up. */
export function sentTo(purpose: CodePurpose) {
  const all = Object.keys(waiting()).filter(key => key.startsWith(keyOf(purpose, '')))
  return all.map(key => key.slice(keyOf(purpose, '').length)).filter(to => isSent(purpose, to)).at(-1) ?? ''
}

/** Has a code sent. `captchaVerification` is the result of a puzzle, where one comes first. */
export async function sendCode(path: CodePath, to: string, captchaVerification = '') {
  const request = codeRequest(path)
  await (request.signedIn || isLoggedIn() ? http : httpNoToken).post(path, { [request.to]: to, captchaVerification })
  storage.set('nextCodeAt', { ...waiting(), [keyOf(request.purpose, to)]: Date.now() + 60_000 })
}

/** The code in what was typed or pasted: a code pasted twice, or the whole message. */
export const sixDigits = (text: string) => text.normalize('NFKC').replace(/\D/g, '').slice(0, 6)
