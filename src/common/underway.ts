import { copy } from './draftFields'

/** What of a form hasn't ended yet, and the state that the last of it is about. */
export function underway<State>() {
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
