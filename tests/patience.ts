import { setTimeout } from 'node:timers/promises'
import { WorkQueue } from '@server/services/workQueue'
import { configure } from '@testing-library/dom'
import { expect, vi } from 'vitest'

/** All costly work of the server, such as reading a file, stands in lines. This ends with what has begun so far. */
let work: Promise<unknown> = Promise.resolve()
const { run } = WorkQueue.prototype
WorkQueue.prototype.run = function <Done>(...given: [caller: string, work: () => Done | Promise<Done>]) {
  const done = run.apply(this, given) as Promise<Done>
  work = Promise.allSettled([work, done]).then(() => {})
  return done
}

/** Ends once the server has done its work, what followed from that included, and the code of each page has come. */
async function settled() {
  for (let before; before !== work; await vi.dynamicImportSettled())
    await (before = work)
}

/**
 * A wait ends as soon as what it waits for is there. Where nothing has come for so long, it goes on until the app has
 * finished what it is at, however busy the machine, and then for the same time once more.
 */
const timeout = 8000

async function patiently<Seen>(wait: () => Promise<Seen>): Promise<Seen> {
  for (let isIdle = false; ;) {
    try {
      return await wait()
    }
    catch (fault) {
      if (isIdle)
        throw fault
      isIdle = await Promise.race([settled().then(() => true), setTimeout(100, false)])
    }
  }
}

configure({ asyncUtilTimeout: timeout, asyncWrapper: patiently })

const { waitFor } = vi
vi.waitFor = (check, options) => patiently(() => waitFor(check, { timeout, ...options as object }))

const { poll } = expect
expect.poll = (look, options) => {
  const given = { timeout: 2 * timeout, ...options }
  const end = Date.now() + given.timeout - 100
  return poll(async () => {
    // The last looks wait for that, too.
    if (Date.now() > end)
      await settled()
    return look()
  }, given)
}
