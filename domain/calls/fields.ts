/**
 * What a call takes, field by field. Each reads one value that was sent from outside: afterwards it is what it says, or
 * the call was refused.
 */
export type Field<T> = (sent: unknown) => T
export type Fields = Record<string, Field<any>>

type Needed<F extends Fields> = { [K in keyof F as undefined extends ReturnType<F[K]> ? never : K]: ReturnType<F[K]> }
type Extra<F extends Fields> = { [K in keyof F as undefined extends ReturnType<F[K]> ? K : never]?: ReturnType<F[K]> }
/** The values of some fields. What `optional` ones weren't sent are missing, not empty. */
export type Values<F extends Fields> = Needed<F> & Extra<F>

/** What no page sends. */
export class Malformed extends Error {}
export const refuse = (): never => {
  throw new Malformed()
}

const isObject = (sent: unknown) => typeof sent === 'object' && sent !== null

/**
 * A text that isn't endless and holds neither halves of characters nor what comes along invisibly when one pastes, and
 * is a box on paper. Nothing is an empty one. It counts as fields on the page do: an emoji is one letter.
 */
export const textUpTo = (longest: number): Field<string> => (sent) => {
  const text = isObject(sent) ? refuse() : String(sent ?? '').trim()
  // Letters are only counted where there may be too many.
  const whole = text.length > longest ? [...text.slice(0, 2 * longest)].slice(0, longest).join('') : text
  // Word ends lines within a paragraph by \v, and some keyboards write 䶮, as in names, as a sign that no font here has.
  return whole.replace(/\v/g, '\n').replaceAll('\uE863', '䶮').replace(/\p{Surrogate}|(?![\t\n\r])\p{Cc}/gu, '')
}
export const text = textUpTo(2000)
/** An article, a resume's section: as long as a request may be. */
export const longText = textUpTo(1_000_000)

const ons: unknown[] = [1, '1', true, 'true']
const offs: unknown[] = [0, '0', false, 'false']

/** Also as a text, as it stands in addresses, or a switch. */
export const number: Field<number> = (sent) => {
  if (ons.includes(sent))
    return 1
  if (offs.includes(sent))
    return 0
  const value = typeof sent === 'number' ? sent : typeof sent === 'string' && sent.trim() ? Number(sent) : Number.NaN
  return Number.isFinite(value) ? value : refuse()
}

/** What a record is found by. Nothing has the id 0: whoever names none finds none. */
export const id: Field<number> = (sent) => {
  const value = ['number', 'string'].includes(typeof sent) ? Number(sent) : 0
  return Number.isSafeInteger(value) ? value : 0
}

/** A switch, as records keep it: 0 or 1. */
export const flag: Field<0 | 1> = sent => ons.includes(sent) ? 1 : [...offs, '', null, undefined].includes(sent) ? 0 : refuse()
export const yes: Field<boolean> = sent => flag(sent) === 1

/** A place in a table, or '' where nothing is chosen. */
export const code: Field<number | ''> = sent => ['', null, undefined].includes(sent as any) ? '' : number(sent)

export const oneOf = <const T extends string | number>(...values: T[]): Field<T> =>
  sent => values.find(value => isObject(sent) ? false : String(value) === String(sent)) ?? refuse()

/** May be missing; '' is missing, too, unless it's a value of the field. */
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

/** For forms that send what was changed in them: what is missing stays as it is. */
export const changesOf = <F extends Fields>(fields: F) =>
  Object.fromEntries(Object.entries(fields).map(([name, field]) => [name, optional(field)])) as {
    [K in keyof F]: Field<ReturnType<F[K]> | undefined>
  }

/** The values of an object, and nothing else that came with it. */
export const object = <F extends Fields>(fields: F): Field<Values<F>> => (sent) => {
  const values
    = sent === undefined || sent === null || sent === ''
      ? {}
      : isObject(sent) && !Array.isArray(sent)
        ? (sent as Record<string, unknown>)
        : refuse()
  const read = Object.entries(fields).map(([name, field]) => [
    name,
    field(Object.hasOwn(values, name) ? values[name] : undefined),
  ])
  return Object.fromEntries(read.filter(([, value]) => value !== undefined))
}

/** One by one; a single one counts as a list. What should be an object and isn't is left out. */
export function list<F extends Fields>(entry: F): Field<Values<F>[]>
export function list<T>(entry: Field<T>): Field<T[]>
export function list(entry: Fields | Field<any>): Field<any[]> {
  const all = (sent: unknown) => sent === undefined || sent === null ? [] : [sent].flat()
  return typeof entry === 'function'
    ? sent => all(sent).map(entry)
    : sent => all(sent).filter(one => isObject(one) && !Array.isArray(one)).map(object(entry))
}

/** Which part of a list is wanted, however it is named. */
export const paging = {
  page: optional(number),
  limit: optional(number),
  pageNum: optional(number),
  pageSize: optional(number),
}

/** What pays for a piece of work, as `domain/making` has it. */
export const payment = { payType: optional(oneOf(0, 1, 2)), payLinkId: optional(id) }
