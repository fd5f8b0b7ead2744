import { dialogs } from '@/platform/dialogs'
import { ConnectionFault } from '@/platform/faults'

async function silence(): Promise<never> {
  // Whoever is asked something meanwhile has all the time.
  for (let seconds = 0; seconds < 10; seconds = dialogs.questions.length ? 0 : seconds + 1)
    await new Promise(later => setTimeout(later, 1000))
  throw new ConnectionFault('nothing has come for ten seconds')
}
/** A stalled line is a lost one after ten seconds: nobody waits longer before a dead button. */
export const withTimeout = <Answer>(answer: Promise<Answer>) => Promise.race([answer, silence()])

let saves = 0
export const noteSaved = () => saves++

/** Asks once more where something was saved meanwhile: the answer may be older than that. */
export async function askAgainIfStale<Answer>(ask: () => Promise<Answer>): Promise<Answer> {
  const before = saves
  const answer = await ask()
  return before === saves ? answer : askAgainIfStale(ask)
}

/**
 * What a save would replace must have come before: nothing is sent unread. `come` ends with that, and asks for it once
 * more where it hasn't. On a slow line the first answer counts: one that comes after it may tell what a save has
 * replaced since.
 */
export function loadForEditing<Answer>(ask: () => Promise<Answer>, show: (answer: Answer) => unknown) {
  let last: Promise<unknown> = Promise.resolve()
  let turn = 0
  /** Who waits for another answer. */
  const waiting = new Set<() => void>()
  async function once(): Promise<unknown> {
    const mine = turn
    const answer = await askAgainIfStale(ask)
    if (mine !== turn)
      return last
    turn++
    const shown = show(answer)
    last = Promise.resolve()
    waiting.forEach(hear => hear())
    waiting.clear()
    return shown
  }
  return {
    read() {
      turn++
      return last = once()
    },
    come: () => last = withTimeout(Promise.race([last.catch(once), new Promise<void>(hear => waiting.add(hear))])),
  }
}
