import { dialogs } from '@/platform/dialogs'
import { ConnectionError } from '@/platform/errors'

/**
 * Throws after ten seconds. An open question restarts the timer, because the user may take any time to answer.
 */
async function timeout(): Promise<never> {
  for (let seconds = 0; seconds < 10; seconds = dialogs.questions.length ? 0 : seconds + 1)
    await new Promise(later => setTimeout(later, 1000))
  throw new ConnectionError('no response for ten seconds')
}
/** Treats a request without a response after ten seconds as a lost connection, so that no button blocks for longer. */
export const withTimeout = <Result>(promise: Promise<Result>) => Promise.race([promise, timeout()])

let saveCount = 0
/** Tells `repeatIfStale` that something was saved. Call this after each save. */
export const noteSaved = () => saveCount++

/** Repeats a request if something was saved meanwhile, because its response may lack these changes. */
export async function repeatIfStale<Result>(request: () => Promise<Result>): Promise<Result> {
  const before = saveCount
  const result = await request()
  return before === saveCount ? result : repeatIfStale(request)
}

/**
 * Loads a record for editing. Nothing may be saved before the record has loaded, or the save could overwrite values
 * that the user has never seen. `whenLoaded` waits for the record, and requests it again if that has failed. If several
 * requests are running, only the first response is used: later ones may lack what was saved after it.
 */
export function loadForEditing<Result>(request: () => Promise<Result>, show: (result: Result) => unknown) {
  let lastRequest: Promise<unknown> = Promise.resolve()
  /** Changes with each `read` and with each response, so that older requests are ignored. */
  let version = 0
  /** Resolve the promises of `whenLoaded` as soon as any request succeeds. */
  const waiting = new Set<() => void>()
  async function load(): Promise<unknown> {
    const ownVersion = version
    const result = await repeatIfStale(request)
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
      return lastRequest = load()
    },
    whenLoaded: () => lastRequest = withTimeout(
      Promise.race([lastRequest.catch(load), new Promise<void>(resolve => waiting.add(resolve))]),
    ),
  }
}
