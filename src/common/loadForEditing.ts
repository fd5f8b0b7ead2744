import { dialogs } from '@/platform/dialogs'
import { ConnectionError } from '@/platform/errors'

/** Throws after ten seconds. An open question restarts them, because the user may take any time to answer. */
async function timeout(): Promise<never> {
  for (let seconds = 0; seconds < 10; seconds = dialogs.questions.length ? 0 : seconds + 1)
    await new Promise(later => setTimeout(later, 1000))
  throw new ConnectionError('nothing has come for ten seconds')
}
/** Treats a request without a response after ten seconds as a lost connection, so that no button blocks for longer. */
export const withTimeout = <Result>(promise: Promise<Result>) => Promise.race([promise, timeout()])

let saveCount = 0
export const noteSaved = () => saveCount++

/** Repeats a request if something was saved meanwhile, because its response may be older than that. */
export async function askAgainIfStale<Result>(ask: () => Promise<Result>): Promise<Result> {
  const before = saveCount
  const result = await ask()
  return before === saveCount ? result : askAgainIfStale(ask)
}

/**
 * Loads a record for editing. Nothing may be saved before the record is there, or the save could overwrite values that
 * the user has never seen: `whenLoaded` waits for it, and requests it again if that has failed. If several requests are
 * running, only the first response is shown, because later ones may be older than the save that follows.
 */
export function loadForEditing<Result>(ask: () => Promise<Result>, show: (result: Result) => unknown) {
  let lastRequest: Promise<unknown> = Promise.resolve()
  /** Changes with each `read` and with each response, so that older requests are ignored. */
  let version = 0
  /** Resolve the promises of `whenLoaded` as soon as any request succeeds. */
  const waiting = new Set<() => void>()
  async function request(): Promise<unknown> {
    const ownVersion = version
    const result = await askAgainIfStale(ask)
    if (ownVersion !== version)
      return lastRequest
    version++
    const shown = show(result)
    lastRequest = Promise.resolve()
    waiting.forEach(resolve => resolve())
    waiting.clear()
    return shown
  }
  return {
    read() {
      version++
      return lastRequest = request()
    },
    whenLoaded: () => lastRequest = withTimeout(
      Promise.race([lastRequest.catch(request), new Promise<void>(resolve => waiting.add(resolve))]),
    ),
  }
}
