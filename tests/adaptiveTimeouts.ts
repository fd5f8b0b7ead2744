import { setTimeout } from 'node:timers/promises'
import { WorkQueue } from '@server/services/workQueue'
import { configure } from '@testing-library/dom'
import { expect, vi } from 'vitest'

// On a busy machine a test may have to wait for longer than usual. So when a wait times out, it continues until the app
// and the server have finished their work, and then for the same time once more.

/** Resolves when all work in the server's queues has ended, such as reading a file. */
let queuedWork: Promise<unknown> = Promise.resolve()
const { run } = WorkQueue.prototype
WorkQueue.prototype.run = function <Result>(...args: [caller: string, work: () => Result | Promise<Result>]) {
  const result = run.apply(this, args) as Promise<Result>
  queuedWork = Promise.allSettled([queuedWork, result]).then(() => {})
  return result
}

/** Waits until there is no more queued work, and all dynamic imports have loaded. */
async function untilIdle() {
  for (let before; before !== queuedWork; await vi.dynamicImportSettled())
    await (before = queuedWork)
}

const timeout = 8000

async function retryUntilIdle<Result>(wait: () => Promise<Result>): Promise<Result> {
  for (let isIdle = false; ;) {
    try {
      return await wait()
    }
    catch (error) {
      if (isIdle)
        throw error
      isIdle = await Promise.race([untilIdle().then(() => true), setTimeout(100, false)])
    }
  }
}

configure({ asyncUtilTimeout: timeout, asyncWrapper: retryUntilIdle })

const { waitFor } = vi
vi.waitFor = (check, options) => retryUntilIdle(() => waitFor(check, { timeout, ...options as object }))

const { poll } = expect
expect.poll = (getValue, options) => {
  const pollOptions = { timeout: 2 * timeout, ...options }
  const end = Date.now() + pollOptions.timeout - 100
  return poll(async () => {
    if (Date.now() > end)
      await untilIdle()
    return getValue()
  }, pollOptions)
}
