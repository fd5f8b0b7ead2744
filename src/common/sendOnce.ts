import { trace } from '@domain/versions'
import { message } from '@/platform/dialogs'
import { Cancelled, ConnectionFault, Refused } from '@/platform/faults'
import { storage } from '@/platform/storage'

/** The id of something that begins on this device, so that it is made and paid once however often it is sent. */
export const newId = () => crypto.randomUUID?.() ?? `${Date.now()}-${Math.random().toString(36).slice(2)}`

interface Sent { said: number, key: string, at: number }

declare module '@/platform/storage' {
  interface Keys {
    /** What was sent last to each place and got no answer. The app may have been closed in between. */
    unanswered: Record<string, Sent>
  }
}

/** The server knows no key for longer than a day. */
const unanswered = () => Object.fromEntries(Object.entries(storage.get('unanswered') || {})
  .filter(([, { at }]) => at > Date.now() - 24 * 3_600_000))

/** Keeps what is about to be sent, or forgets it once there is an answer. */
function note(place: string, sent?: Sent) {
  const { [place]: _, ...others } = unanswered()
  storage.set('unanswered', sent ? { ...others, [place]: sent } : others)
}

/** What is sent once more after others have changed it is no repetition: it shall hold again. */
export const forgetUnanswered = () => storage.remove('unanswered')

/** What is given and taken back has one place: given once more afterwards, it is given anew. */
const placeOf = (address: string) =>
  address.replace(/^[A-Z]+ /, '').replace(/\/(?:add|give|cancel|cancle)(?=[A-Z])/, '/').toLowerCase()

/** Whether something that was asked for there hasn't come. */
export const isUnanswered = (address: string) => placeOf(address) in unanswered()

/** The place that has said no last: the reason would still stand there beside what comes of the next try. */
let failed = ''

/** A tunnel, a lift, a change of network: what got no answer is sent a second time before the user hears of it. */
export async function withRetry<Reply>(send: () => Promise<Reply>) {
  const token = storage.get('token')
  try {
    return await send()
  }
  catch (fault) {
    const isAnswer = fault instanceof Cancelled || fault instanceof Refused || (fault as ConnectionFault).status
    if (isAnswer || !navigator.onLine)
      throw fault
    await new Promise(later => setTimeout(later, 300))
    // Whoever holds the phone by now hasn't asked for it.
    if (token !== storage.get('token'))
      throw fault
    return send()
  }
}

/**
 * Each change is sent with a key of its own. The same once more, after its answer was lost, is the same confirmation:
 * it bears the same key, and the server does nothing twice.
 */
export async function sendOnce<Reply>(
  address: string,
  text: string,
  send: (key: string) => Promise<Reply>,
): Promise<Reply> {
  const place = placeOf(address)
  const said = (key: string) => trace(`${key} ${address} ${text}`)
  const before = unanswered()[place]
  const key = before && before.said === said(before.key) ? before.key : newId()
  const sent = { said: said(key), key, at: Date.now() }
  if (failed === place) {
    failed = ''
    message('')
  }
  note(place, sent)
  try {
    const reply = await withRetry(() => send(key))
    note(place)
    return reply
  }
  catch (fault) {
    failed = place
    note(place, fault instanceof ConnectionFault ? sent : undefined)
    throw fault
  }
}
