import { message } from '@/platform/dialogs'
import { ConnectionFault } from '@/platform/faults'

/** The id of something that begins on this device, so that it is made and paid once however often it is sent. */
export const newId = () => crypto.randomUUID?.() ?? `${Date.now()}-${Math.random().toString(36).slice(2)}`

/** What was sent last to a place and got no answer, under its key. */
const unanswered = new Map<string, { said: string, key: string }>()
/** The place that has said no last: the reason would still stand there beside what comes of the next try. */
let failed = ''

/** A tunnel, a lift, a change of network: what got no answer is sent a second time before the user hears of it. */
async function sentAgain<Reply>(send: () => Promise<Reply>) {
  try {
    return await send()
  }
  catch (fault) {
    if (!(fault instanceof ConnectionFault) || fault.status || !navigator.onLine)
      throw fault
    await new Promise(later => setTimeout(later, 300))
    return send()
  }
}

/**
 * Each change is sent with a key of its own. The same once more, after its answer was lost, is the same confirmation:
 * it bears the same key, and the server does nothing twice.
 */
export async function sentOnce<Reply>(
  place: string,
  said: string,
  send: (key: string) => Promise<Reply>,
): Promise<Reply> {
  const before = unanswered.get(place)
  const key = before?.said === said ? before.key : newId()
  if (failed === place) {
    failed = ''
    message('')
  }
  unanswered.delete(place)
  try {
    return await sentAgain(() => send(key))
  }
  catch (fault) {
    failed = place
    if (fault instanceof ConnectionFault)
      unanswered.set(place, { said, key })
    throw fault
  }
}
