import type { Stored, User } from '@domain/records'
import type { Store } from '../../store'

/** One of the last texts that a user was given, and what it was made of. */
interface WrittenText extends Stored {
  userId: number
  work: string
  facts: string
  text: string
}
declare module '../../store' {
  interface Kinds { writtenText: WrittenText }
}

/** Texts of a kind that are kept for a user: about as many as a resume has entries. */
const most = 10

/**
 * Whoever asks for the same again gets the same: nothing is written for it, and nothing paid. What wasn't worth its
 * price is forgotten: a model may have been out of reach.
 */
export function lately(store: Store) {
  const texts = store.records('writtenText')
  type Judge = (text: string) => boolean
  return async (work: string, user: User, about: object, write: () => Promise<string>, isWorth: Judge) => {
    const facts = JSON.stringify(about)
    const own = texts.find({ userId: user.id, work })
    const same = own.find(one => one.facts === facts)
    if (same)
      return same.text
    const text = await write()
    if (!isWorth(text))
      return text
    store.transaction(() => {
      own.slice(0, -most + 1).forEach(({ id }) => texts.remove({ id }))
      texts.insert({ userId: user.id, work, facts, text })
    })
    return text
  }
}
