import { copy } from './draftFields'

/** Saves or requests that haven't ended yet, and the state of the form that the last of them sends. */
export function pendingSaves<State>() {
  const all = new Set<Promise<unknown>>()
  let last: State | undefined
  return {
    last: () => all.size ? last : undefined,
    ended: () => Promise.allSettled(all),
    add<Answer>(state: State, work: Promise<Answer>) {
      last = copy(state)
      const ending: Promise<Answer> = work.finally(() => all.delete(ending))
      all.add(ending)
      return ending
    },
  }
}
