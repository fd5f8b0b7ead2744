import { deepCopy } from './draftFields'

/** Keeps track of saves or requests that are still running. */
export function pendingSaves<State>() {
  const pending = new Set<Promise<unknown>>()
  let lastState: State | undefined
  return {
    /** The state of the form that the latest save sends. Undefined if no save is running. */
    lastState: () => pending.size ? lastState : undefined,
    allEnded: () => Promise.allSettled(pending),
    add<Result>(state: State, work: Promise<Result>) {
      lastState = deepCopy(state)
      const ending: Promise<Result> = work.finally(() => pending.delete(ending))
      pending.add(ending)
      return ending
    },
  }
}
