import type { Field, Fields, Values } from './fields'
import { object } from './fields'

export * from './fields'

/**
 * All that the app asks the server for, under its path. Each file of this folder declares the calls of one subject; the
 * server finds it by its being there:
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
/** What an interface can take in. */
export type All<T> = T

export type Method = 'get' | 'post' | 'put'

/**
 * One call: how it is made, what it takes, and what it gives beside code and message. `void` only says that it is
 * done.
 */
export interface Call<M extends Method, Taken, Given> {
  /** As they were declared, and all of them as what was sent is read. */
  fields: Fields
  read: Field<Taken>
  gives: <Given>() => Call<M, Taken, Given>
  /** Says its code as a text: "0" for done, "1" or another digit for refused. */
  inText: () => Call<M, Taken, Given>
  codeInText: boolean
  /** Known to the types alone. */
  method?: M
  given?: Given
}

export type AnyCall = Call<Method, any, any>

const call
  = <M extends Method>() =>
    <F extends Fields = Record<never, never>>(fields = {} as F): Call<M, Values<F>, void> => {
      const made: AnyCall = {
        fields,
        read: object(fields),
        codeInText: false,
        gives: () => made,
        inText: () => Object.assign(made, { codeInText: true }),
      }
      return made as any
    }
export const get = call<'get'>()
export const post = call<'post'>()
export const put = call<'put'>()
/** For paths that are asked in several ways. */
export const eitherWay = call<Method>()

/** Twins: one call under several paths. */
export const each = <P extends string, C>(paths: readonly P[], call: C) =>
  Object.fromEntries(paths.map(path => [path, call])) as Record<P, C>

/** The paths of one method, or all. */
export type Path<M extends Method = Method> = {
  [P in keyof Calls]: Calls[P] extends Call<infer Known, any, any> ? (M & Known extends never ? never : P) : never
}[keyof Calls]
export type Taken<P extends Path> = Calls[P] extends Call<any, infer T, any> ? T : never
export type Given<P extends Path> = Calls[P] extends Call<any, any, infer G> ? G : never

/** The names that stand in a path: "id" in "info/:id". */
type Names<P> = P extends `${infer Before}/${infer After}` ? Names<Before> | Names<After> : P extends `:${infer Name}` ? Name : never
export type InPath<P, Value = string>
  = & { [N in Names<P> as N extends `${string}?` ? never : N]: Value }
    & { [N in Names<P> as N extends `${infer Name}?` ? Name : never]?: Value }

/** Numbers and texts may travel as each other, as they stand in addresses, and switches as booleans. */
type Loose<T> = [T] extends [0 | 1] ? T | boolean
  : T extends string | number ? string extends T ? string | number : number extends T ? number | string : T
    : T extends (infer Entry)[] ? Loose<Entry>[]
      : T extends object ? { [K in keyof T]: Loose<T[K]> | undefined }
        : T
/** What a page sends along: each field that the call takes, also where the page's own address has left it empty. */
export type Sent<P extends Path> = Loose<Taken<P>> & InPath<P, string | number | undefined>

/** One page of a list, under the names of both reply forms. */
export interface ListPage<T> {
  records: T[]
  total: number
  size: number
  current: number
  pages: number
  /** How many there are, once more: some lists read it so. */
  page: number
  list: T[]
  totalCount: number
  totalPage: number
  currPage: number
  pageSize: number
}

/** One page of what a search finds. `ifNear`: nothing answers it, and these come close. */
export interface FoundPage<T> { ifNear: boolean, list: ListPage<T> }
