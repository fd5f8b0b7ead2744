import type { Stored, User } from '@domain/records'
import type { Store } from '../../store'

/** A recent text of a user, and the facts that it was written from. */
interface WrittenText extends Stored {
  userId: number
  work: string
  facts: string
  text: string
}
declare module '../../store' {
  interface Kinds { writtenText: WrittenText }
}

/** How many texts of each kind are kept for a user: about as many as a resume has entries. */
const maxTexts = 10

/**
 * Returns a cache for texts, so that the same request gets the same text without another payment. Texts that
 * aren't worth their price aren't kept, such as those that were written while no language model could be reached.
 */
export function recentTexts(store: Store) {
  const texts = store.records('writtenText')
  type Judge = (text: string) => boolean
  return async (work: string, user: User, input: object, write: () => Promise<string>, isWorth: Judge) => {
    const facts = JSON.stringify(input)
    const recent = texts.find({ userId: user.id, work })
    const known = recent.find(one => one.facts === facts)
    if (known)
      return known.text
    const text = await write()
    if (!isWorth(text))
      return text
    store.transaction(() => {
      recent.slice(0, -maxTexts + 1).forEach(({ id }) => texts.remove({ id }))
      texts.insert({ userId: user.id, work, facts, text })
    })
    return text
  }
}
