/** Reads one parameter of a call. Returns a valid value, or throws. */
export type Field<T> = (sent: unknown) => T
export type Fields = Record<string, Field<any>>

type RequiredValues<F extends Fields> = {
  [K in keyof F as undefined extends ReturnType<F[K]> ? never : K]: ReturnType<F[K]>
}
type OptionalValues<F extends Fields> = {
  [K in keyof F as undefined extends ReturnType<F[K]> ? K : never]?: ReturnType<F[K]>
}
/** The values of several fields. Missing `optional` ones are left out. */
export type Values<F extends Fields> = RequiredValues<F> & OptionalValues<F>

/** Thrown for a value that the app itself never sends. */
export class Malformed extends Error {}
export const refuse = (): never => {
  throw new Malformed()
}

const isObject = (sent: unknown) => typeof sent === 'object' && sent !== null

/**
 * A text of limited length, where an emoji counts as one character. Removes broken characters, and invisible ones from
 * pasting, which would be printed as boxes. A missing text becomes ''.
 */
export const textUpTo = (longest: number): Field<string> => (sent) => {
  const text = isObject(sent) ? refuse() : String(sent ?? '').trim()
  // Counting characters takes time, so only long texts are counted.
  const limited = text.length > longest ? [...text.slice(0, 2 * longest)].slice(0, longest).join('') : text
  // Word uses \v for line breaks. Some keyboards type 䶮, which occurs in names, as a private character that fonts lack.
  return limited.replace(/\v/g, '\n').replaceAll('\uE863', '䶮').replace(/\p{Surrogate}|(?![\t\n\r])\p{Cc}/gu, '')
}
export const text = textUpTo(2000)
/** For articles and resumes: only the size of the whole request is limited. */
export const longText = textUpTo(1_000_000)

const trueValues: unknown[] = [1, '1', true, 'true']
const falseValues: unknown[] = [0, '0', false, 'false']

/** A number. Strings, as in URLs, and booleans are converted. */
export const number: Field<number> = (sent) => {
  if (trueValues.includes(sent))
    return 1
  if (falseValues.includes(sent))
    return 0
  const value = typeof sent === 'number' ? sent : typeof sent === 'string' && sent.trim() ? Number(sent) : Number.NaN
  return Number.isFinite(value) ? value : refuse()
}

/** The id of a record. Anything invalid becomes 0, which no record has. */
export const id: Field<number> = (sent) => {
  const value = ['number', 'string'].includes(typeof sent) ? Number(sent) : 0
  return Number.isSafeInteger(value) ? value : 0
}

/** A boolean as records store it: 0 or 1. */
export const flag: Field<0 | 1> = sent => trueValues.includes(sent) ? 1 : [...falseValues, '', null, undefined].includes(sent) ? 0 : refuse()
export const bool: Field<boolean> = sent => flag(sent) === 1

/** A number, or '' if nothing is chosen. */
export const numberOrEmpty: Field<number | ''> = sent => ['', null, undefined].includes(sent as any) ? '' : number(sent)

export const oneOf = <const T extends string | number>(...values: T[]): Field<T> =>
  sent => values.find(value => isObject(sent) ? false : String(value) === String(sent)) ?? refuse()

/** The field may be missing. '' also counts as missing, unless the field accepts it. */
export const optional = <T>(field: Field<T>): Field<T | undefined> => (sent) => {
  if (sent === undefined || sent === null)
    return undefined
  try {
    return field(sent)
  }
  catch (fault) {
    if (sent === '')
      return undefined
    throw fault
  }
}

/** By this key, the server recognizes a request that is sent again because its response got lost. */
export const idempotencyKey = optional(text)

/** For forms that only send the fields that were changed. */
export const changesOf = <F extends Fields>(fields: F) =>
  Object.fromEntries(Object.entries(fields).map(([name, field]) => [name, optional(field)])) as {
    [K in keyof F]: Field<ReturnType<F[K]> | undefined>
  }

/** An object with these fields. All others are dropped. */
export const object = <F extends Fields>(fields: F): Field<Values<F>> => (sent) => {
  const record
    = sent === undefined || sent === null || sent === ''
      ? {}
      : isObject(sent) && !Array.isArray(sent)
        ? (sent as Record<string, unknown>)
        : refuse()
  const read = Object.entries(fields).map(([name, field]) => [
    name,
    field(Object.hasOwn(record, name) ? record[name] : undefined),
  ])
  return Object.fromEntries(read.filter(([, value]) => value !== undefined))
}

/** A list. A single value counts as a list, and entries that should be objects but aren't are dropped. */
export function list<F extends Fields>(entry: F): Field<Values<F>[]>
export function list<T>(entry: Field<T>): Field<T[]>
export function list(entry: Fields | Field<any>): Field<any[]> {
  const toArray = (sent: unknown) => sent === undefined || sent === null ? [] : [sent].flat()
  return typeof entry === 'function'
    ? sent => toArray(sent).map(entry)
    : sent => toArray(sent).filter(item => isObject(item) && !Array.isArray(item)).map(object(entry))
}

/**
 * The requested page of a list. Clients send its number and size as `page` and `limit`, or as `pageNum` and `pageSize`.
 */
export const paging = {
  page: optional(number),
  limit: optional(number),
  pageNum: optional(number),
  pageSize: optional(number),
}

/** How the user pays for an AI task: one of `payTypes`, and the id of the prepaid uses, if the user has any. */
export const payment = { payType: optional(oneOf(0, 1, 2)), payLinkId: optional(id) }
