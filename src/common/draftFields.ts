import type { Versions } from '@domain/versions'
import { isChangedElsewhere, withSentValues, withServerValues } from './editConflicts'

type Values = Record<string, any>

/** What a form shows, and what it knows about the record behind that. */
export interface Fields {
  form: Values
  /** The record as the server has it, as far as that is known, with guesses in its gaps. */
  stored: Values
  /** What each field was typed over. */
  versions: Versions
  /** What was typed here and changed elsewhere, until its writer has chosen. */
  disputed: Values
  /** Guesses that the record doesn't hold yet. */
  guessed: string[]
  /** Emptied on an earlier visit, while the record in which they stood hasn't come. */
  emptied: string[]
  /** Sent last without an answer: nobody knows what stands in the record. */
  unheard: string[]
}

export const copy = <T>(value: T): T => JSON.parse(JSON.stringify(value))
export const same = (one: unknown, other: unknown) => JSON.stringify(one ?? '') === JSON.stringify(other ?? '')
const pick = (values: Values, isWanted: (field: string) => boolean): Values =>
  Object.fromEntries(Object.entries(values).filter(([field]) => isWanted(field)))

/** What the record doesn't say for sure. */
const news = ({ form, stored, unheard }: Fields, others: string[] = []) =>
  pick(form, field => !same(form[field], stored[field]) || [...unheard, ...others].includes(field))
export const isChanged = (fields: Fields) => Object.keys(news(fields)).length > 0
export const toSend = (fields: Fields) => copy(news(fields, fields.guessed))
export const toKeep = (fields: Fields) => copy({ ...fields.disputed, ...news(fields, fields.emptied) })

// What happens to a form, one function for each: it takes the fields as they were, and answers them as they are then.

/** Begins with what is `known` of the record, and `kept` on the device. Some of that was `typed`. */
export function begun(known: Values, kept: Values, typed: string[], versions: Versions): Fields {
  const form = { ...copy(known), ...copy(kept) }
  const stored = { ...copy(known), ...pick(kept, field => !typed.includes(field)) }
  const emptied = typed.filter(field => field in kept && same(form[field], stored[field]))
  return { form, stored, versions, disputed: {}, guessed: [], emptied, unheard: [] }
}

/** Puts a record under what was typed. */
function under(typed: Values, record: Values, guesses: Values = {}) {
  // 0 is an answer, too.
  const guessed = Object.keys(guesses).filter(field => guesses[field] && (record[field] ?? '') === '')
  const stored = { ...copy(record), ...pick(guesses, field => guessed.includes(field)) }
  return { form: { ...copy(stored), ...typed }, stored, guessed, emptied: [], unheard: [] }
}

/** The record has come. What was typed and changed elsewhere since waits for a choice. */
export function loaded(fields: Fields, known: Values, record: Values, guesses?: Values): Fields {
  const typed = toKeep(fields)
  const disputed = pick(typed, field => isChangedElsewhere(fields.versions[field], record[field], typed[field]))
  const isClear = (field: string) => !(field in disputed)
  const versions = withServerValues(fields.versions, pick({ ...known, ...record }, isClear))
  return { ...under(pick(typed, isClear), record, guesses), versions, disputed }
}

/** The writer has said whether what was typed here stays, or what was changed elsewhere. */
export function chosen({ disputed, ...fields }: Fields, staysHere: boolean): Fields {
  const versions = withServerValues(fields.versions, pick(fields.stored, field => field in disputed))
  return { ...fields, form: { ...fields.form, ...staysHere && disputed }, versions, disputed: {} }
}

/** Begins anew with a `blank` that no record says. What was typed stays on top. */
export const renewed = (fields: Fields, blank: Values) => ({ ...fields, ...under(toKeep(fields), blank), versions: {} })

/** All of it is on its way: until there is an answer, the record may say this or what it said before. */
export function sent(fields: Fields): Fields {
  const unheard = Object.keys(news(fields)).filter(field => field in fields.versions)
  return { ...fields, versions: withSentValues(fields.versions, copy(fields.form)), unheard }
}

/** The server has accepted what was `said`, and has `added` the rest. */
export function accepted(fields: Fields, said: Values, added?: Values | void): Fields {
  const stored = { ...fields.stored, ...said, ...added }
  const versions = withServerValues(fields.versions, stored)
  return { ...fields, form: { ...fields.form, ...added }, stored, versions, guessed: [], emptied: [], unheard: [] }
}
