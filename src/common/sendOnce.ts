import { hashOf } from '@domain/fieldVersions'
import { message } from '@/platform/dialogs'
import { Cancelled, ConnectionError, Refused } from '@/platform/errors'
import { storage } from '@/platform/storage'

/** An id created on the device, by which the server recognises repeated requests and doesn't e.g. charge twice. */
export const newId = () => crypto.randomUUID?.() ?? `${Date.now()}-${Math.random().toString(36).slice(2)}`

interface SentRequest {
  /** A hash of the idempotency key and the content. */
  said: number
  /** The idempotency key. */
  key: string
  /** When the request was sent, in milliseconds. */
  at: number
}

declare module '@/platform/storage' {
  interface Keys {
    /** The last request of each action, if it got no response. It survives a restart of the app. */
    unanswered: Record<string, SentRequest>
  }
}

/** The server remembers idempotency keys for one day. */
const unanswered = () => Object.fromEntries(Object.entries(storage.get('unanswered') || {})
  .filter(([, { at }]) => at > Date.now() - 24 * 3_600_000))

/** Stores a request that is about to be sent, or removes it once there is a response. */
function storeUnanswered(action: string, request?: SentRequest) {
  const { [action]: _, ...others } = unanswered()
  storage.set('unanswered', request ? { ...others, [action]: request } : others)
}

/** Drops the idempotency keys, so that a change is applied again after others have overwritten it. */
export const forgetUnanswered = () => storage.remove('unanswered')

/**
 * Opposite requests, such as `addFollow` and `cancelFollow`, count as the same action, so that each replaces the
 * other's key. Otherwise, following again after cancelling would be treated as a retry of the first request.
 */
const actionOf = (address: string) =>
  address.replace(/^[A-Z]+ /, '').replace(/\/(?:add|give|cancel|cancle)(?=[A-Z])/, '/').toLowerCase()

/** Whether the last request of this action got no response. */
export const isUnanswered = (address: string) => actionOf(address) in unanswered()

/** The action that failed last. Its error message is removed when the user tries again. */
let lastFailed = ''

/** Sends a request again after a lost connection, because mobile networks often fail only for a moment. */
export async function withRetry<Result>(send: () => Promise<Result>) {
  const token = storage.get('token')
  try {
    return await send()
  }
  catch (error) {
    const hasResponse = error instanceof Cancelled || error instanceof Refused || (error as ConnectionError).status
    if (hasResponse || !navigator.onLine)
      throw error
    await new Promise(later => setTimeout(later, 300))
    // Doesn't repeat the request if another user has signed in meanwhile.
    if (token !== storage.get('token'))
      throw error
    return send()
  }
}

/**
 * Sends a change with an idempotency key. If the response gets lost and the user sends the same again, it has the same
 * key, and the server doesn't apply it twice.
 */
export async function sendOnce<Result>(
  address: string,
  content: string,
  send: (key: string) => Promise<Result>,
): Promise<Result> {
  const action = actionOf(address)
  const hash = (key: string) => hashOf(`${key} ${address} ${content}`)
  const last = unanswered()[action]
  const key = last && last.said === hash(last.key) ? last.key : newId()
  const request = { said: hash(key), key, at: Date.now() }
  if (lastFailed === action) {
    lastFailed = ''
    message('')
  }
  storeUnanswered(action, request)
  try {
    const response = await withRetry(() => send(key))
    storeUnanswered(action)
    return response
  }
  catch (error) {
    lastFailed = action
    storeUnanswered(action, error instanceof ConnectionError ? request : undefined)
    throw error
  }
}
