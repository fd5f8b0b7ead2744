import type { Stored, User } from '@domain/records'
import type { Store } from '../../store'

/** The last text of its kind that a user was given, and what it was made of. */
interface WrittenText extends Stored {
  userId: number
  work: string
  facts: string
  text: string
}
declare module '../../store' {
  interface Kinds { writtenText: WrittenText }
}

/**
 * Whoever asks for the same again gets the same: nothing is written for it, and nothing paid. What wasn't worth its
 * price is forgotten: a model may have been out of reach.
 */
export function lately(store: Store) {
  const texts = store.records('writtenText')
  type Judge = (text: string) => boolean
  return async (work: string, user: User, about: object, write: () => Promise<string>, isWorth: Judge) => {
    const facts = JSON.stringify(about)
    const last = texts.first({ userId: user.id, work })
    if (last?.facts === facts)
      return last.text
    const text = await write()
    if (!isWorth(text))
      return text
    store.transaction(() => {
      texts.remove({ userId: user.id, work })
      texts.insert({ userId: user.id, work, facts, text })
    })
    return text
  }
}
