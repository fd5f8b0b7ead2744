import type { Field, Fields, Values } from './fields'
import { object } from './fields'

export * from './fields'

/**
 * All API calls by path. Each file in this folder declares the calls of one subject, and the server finds it
 * automatically:
 *
 *     const notes = {
 *       'app/note/info/:id': get().gives<{ note: Note }>(),
 *       'app/note/save': post({ id, text }),
 *     }
 *     export default notes
 *     declare module '.' {
 *       interface Calls extends All<typeof notes> {}
 *     }
 */
export interface Calls {}
/** An interface can't extend `typeof notes` directly, but it can extend `All<typeof notes>`. */
export type All<T> = T

export type Method = 'get' | 'post' | 'put'

/**
 * An API call: its method, its parameters, and its reply besides `code` and `msg`. `void` means that there is nothing
 * else.
 */
export interface Call<M extends Method, Input, Reply> {
  /** The declared parameters, and a function that reads them from a request. */
  fields: Fields
  read: Field<Input>
  gives: <NewReply>() => Call<M, Input, NewReply>
  /** Makes `code` a string in the reply: "0" for success, "1" or another digit for an error. */
  inText: () => Call<M, Input, Reply>
  codeInText: boolean
  /** Only for the type checker, never set. */
  method?: M
  given?: Reply
}

export type AnyCall = Call<Method, any, any>

const call
  = <M extends Method>() =>
    <F extends Fields = Record<never, never>>(fields = {} as F): Call<M, Values<F>, void> => {
      const declared: AnyCall = {
        fields,
        read: object(fields),
        codeInText: false,
        gives: () => declared,
        inText: () => Object.assign(declared, { codeInText: true }),
      }
      return declared as any
    }
export const get = call<'get'>()
export const post = call<'post'>()
export const put = call<'put'>()
/** A call whose path accepts several HTTP methods. */
export const severalMethods = call<Method>()

/** Declares the same call under several paths. */
export const aliases = <P extends string, C>(paths: readonly P[], call: C) =>
  Object.fromEntries(paths.map(path => [path, call])) as Record<P, C>

/** The paths of all calls, or of those with a certain method. */
export type Path<M extends Method = Method> = {
  [P in keyof Calls]: Calls[P] extends Call<infer Known, any, any> ? (M & Known extends never ? never : P) : never
}[keyof Calls]
export type CallInput<P extends Path> = Calls[P] extends Call<any, infer T, any> ? T : never
export type CallReply<P extends Path> = Calls[P] extends Call<any, any, infer G> ? G : never

/** The names of path parameters: "id" in "info/:id". */
type PathNames<P> = P extends `${infer Before}/${infer After}` ? PathNames<Before> | PathNames<After> : P extends `:${infer Name}` ? Name : never
export type PathParams<P, Value = string>
  = & { [N in PathNames<P> as N extends `${string}?` ? never : N]: Value }
    & { [N in PathNames<P> as N extends `${infer Name}?` ? Name : never]?: Value }

/** What clients may send for a type: numbers as strings, strings as numbers, and booleans for flags. */
type AsSent<T> = [T] extends [0 | 1 | undefined] ? T | boolean
  : T extends string | number ? string extends T ? string | number : number extends T ? number | string : T
    : T extends (infer Entry)[] ? AsSent<Entry>[]
      : T extends object ? { [K in keyof T]: AsSent<T[K]> | undefined }
        : T
/** The parameters that a page passes to a call. They may be undefined if the page's own URL lacks them. */
export type CallParams<P extends Path> = AsSent<CallInput<P>> & PathParams<P, string | number | undefined>

/** One page of a list. Clients read the same numbers under two sets of names, so the page has both. */
export interface ListPage<T> {
  records: T[]
  total: number
  size: number
  current: number
  pages: number
  /** The number of pages again, under the name `page`, which some clients expect. */
  page: number
  list: T[]
  totalCount: number
  totalPage: number
  currPage: number
  pageSize: number
}

/** One page of search results. `ifNear`: nothing matches the whole search, and the results only come close. */
export interface FoundPage<T> { ifNear: boolean, list: ListPage<T> }
