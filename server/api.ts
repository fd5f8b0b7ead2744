import type { Answers, ListPage, Path } from '@domain/answers'
import type { Stored, User } from '@domain/records'
import type { Context } from 'hono'
import type { Services } from './services'
import { setImmediate } from 'node:timers/promises'
import { Hono } from 'hono'
import { bodyLimit } from 'hono/body-limit'
import { getCookie, setCookie } from 'hono/cookie'
import { addressOf, callerName } from './caller'
import { largestFile, receiving, request } from './limits'
import { listPage, pageAsked } from './listPage'
import { Line } from './services/line'

/** An answer that the user is meant to read: "no" with its reason. */
export class Refusal extends Error {
  constructor(message: string, readonly code = 1) {
    super(message)
  }
}

/** Refuses with the reason, where there is one: `check(refusals.copy(user))`. */
export function check(refusal: string | undefined, code?: number) {
  if (refusal)
    throw new Refusal(refusal, code)
}

/** What an endpoint is told. Bodies, queries and paths come from outside: take from them only what you name. */
export interface GuestCall {
  /** The signed-in caller, where there is one. */
  user?: User
  body: Record<string, any>
  query: Record<string, string>
  params: Record<string, string>
  /** Uploaded files by their field. */
  files: Record<string, File>
  token: string
  /** Whose limits count: the user, whoever has signed in on this device before, or else the network address. */
  caller: string
  /** The address at which the caller reached this server, for links that others open. */
  site: string
}

export interface Call extends GuestCall { user: User }

type Answer<P extends Path> = Answers[P] extends void ? void | undefined : Answers[P]
interface Methods<C> {
  get: <P extends Path>(path: P, answer: (call: C) => Answer<P>) => void
  post: <P extends Path>(path: P, answer: (call: C) => Answer<P>) => void
  put: <P extends Path>(path: P, answer: (call: C) => Answer<P>) => void
}
interface WaitingMethods<C> {
  get: <P extends Path>(path: P, answer: (call: C) => Promise<Answer<P>>) => void
  post: <P extends Path>(path: P, answer: (call: C) => Promise<Answer<P>>) => void
  put: <P extends Path>(path: P, answer: (call: C) => Promise<Answer<P>>) => void
}

/** `get`, `post` and `put` need a login; those of `guest` don't. */
export interface Routes extends Methods<Call> {
  guest: Methods<GuestCall>
  /** For what must wait, say for a file or a browser. Nothing is undone here: `store.transaction` holds together what belongs together. */
  waiting: WaitingMethods<Call> & { guest: WaitingMethods<GuestCall> }
}
export type Area = (routes: Routes, services: Services) => void

/** The record, if it is the caller's: everything that is read or changed by an id passes here. */
export function own<T extends Stored & { userId: number }>(record: T | undefined, user: { id: number }): T {
  if (!record || record.userId !== user.id)
    throw new Refusal('内容不存在或已删除', 404)
  return record
}

/** What was sent as a text that isn't endless and holds no halves of characters. */
export function textOf(value: unknown, longest = 2000) {
  if (typeof value === 'object' && value !== null)
    malformed()
  return String(value ?? '').trim().slice(0, longest).replace(/\p{Surrogate}/gu, '')
}

/** Fields that hold a number or a switch. All others are texts, whatever was sent: a company may be called 58. */
const coded = /^(?:if[A-Z]|(?:gender|sex|type|step|educationBackground|rankingType|jobState|identityType|jobType|followIndustry)$)/

/** What was sent as a record can keep it. */
export const plain = (field: string, value: unknown) => coded.test(field) && (Number.isFinite(value) || typeof value === 'boolean') ? value : textOf(value)

/** The fields of a partial update that may be changed, as far as they were sent. */
export function only<K extends string>(body: Record<string, any>, ...fields: K[]): Partial<Record<K, any>> {
  return Object.fromEntries(fields.filter(field => body[field] !== undefined).map(field => [field, plain(field, body[field])])) as any
}

/** The entries of a list that was sent. What is no entry is left out. */
export const listed = (sent: unknown): Record<string, any>[] => [sent].flat().filter(entry => typeof entry === 'object' && entry !== null) as any
export const idsIn = (sent: unknown) => listed(sent).map(({ id }) => Number(id))

/** One page of a list that is short or was worked out; records have `page`. `show` makes what is sent, for these entries alone. */
export function paged<T>(list: T[], asked: Record<string, any>): ListPage<T>
export function paged<T, Shown>(list: T[], asked: Record<string, any>, show: (entry: T) => Shown): ListPage<Shown>
export function paged(list: any[], asked: Record<string, any>, show = (entry: any) => entry) {
  const { size, from } = pageAsked(asked)
  return listPage(list.slice(from, from + size).map(entry => show(entry)), list.length, asked)
}

export const tooLarge = `文件不能超过${largestFile / 1024 / 1024}MB`

/** Where requests with files wait before they are read. */
const files = new Line(receiving)
const isLarge = ({ req }: Context) => Number(req.header('content-length') ?? 0) > request.text || !!req.header('transfer-encoding')

export function createApi(services: Services, areas: Area[]) {
  const api = new Hono()
  const taken = new Set<string>()

  // One after the other, in turns: whoever sends a thousand requests at once has them all answered, after everybody else's.
  const door = new Line({ atOnce: 1, each: Infinity })
  api.use(async (context, next) => {
    await door.run(addressOf(context), () => setImmediate())
    await next()
  })

  api.use(bodyLimit({
    maxSize: largestFile + request.text,
    onError: () => {
      throw new Refusal(tooLarge, 413)
    },
  }))

  function endpoint(method: 'get' | 'post' | 'put', mustSignIn: boolean, waits: boolean) {
    return (path: string, answer: (call: any) => any) => {
      const address = `/${path.replace(/^\/+/, '')}`
      if (taken.has(method + address))
        throw new Error(`two endpoints at ${method} ${address}`)
      taken.add(method + address)

      api[method](address, async (context) => {
        const token = context.req.header('token') ?? ''
        const user = services.sessions.user(token)
        if (mustSignIn && !user)
          throw new Refusal(token ? '登录已失效，请重新登录' : '请先登录', 401)
        const owner = user ?? services.sessions.lastOn(getCookie(context, 'device'))
        const caller = owner ? callerName(owner) : addressOf(context)
        const answered = async () => {
          const call = { user, token, caller, site: new URL(context.req.url).origin, query: context.req.query(), params: context.req.param(), ...await sent(context) }
          return waits ? answer(call) : services.store.transaction(() => answer(call))
        }
        const payload = await (isLarge(context) ? files.run(caller, answered) : answered())
        if (payload?.token)
          setCookie(context, 'device', services.sessions.deviceOf(payload.token), { path: '/', httpOnly: true, sameSite: 'Lax', maxAge: 400 * 24 * 3600 })
        return context.json({ code: 0, msg: 'success', ...payload })
      })
    }
  }

  const methods = (mustSignIn: boolean, waits = false) => ({
    get: endpoint('get', mustSignIn, waits),
    post: endpoint('post', mustSignIn, waits),
    put: endpoint('put', mustSignIn, waits),
  })
  const routes: Routes = { ...methods(true), guest: methods(false), waiting: { ...methods(true, true), guest: methods(false, true) } }
  for (const area of areas)
    area(routes, services)

  const unknown = new Set<string>()
  api.all('*', (context) => {
    const place = `${context.req.method} ${context.req.path}`
    if (unknown.size < 1000 && !unknown.has(place)) {
      unknown.add(place)
      console.warn(`no endpoint ${place}`)
    }
    return context.json({ code: 404, msg: '该功能暂未开放' }, 404)
  })

  api.onError((fault, context) => {
    if (fault instanceof Refusal)
      return context.json({ code: fault.code, msg: fault.message })
    console.error(`${context.req.method} ${context.req.path} failed:`, fault)
    return context.json({ code: 500, msg: '服务器出错了，请稍后再试' }, 500)
  })

  return api
}

/** Body and files of a request. */
async function sent({ req }: Context): Promise<Pick<GuestCall, 'body' | 'files'>> {
  if (req.method === 'GET')
    return { body: {}, files: {} }
  if (req.header('content-type')?.startsWith('multipart/form-data')) {
    const fields = Object.entries(await req.parseBody().catch(malformed))
    return {
      body: Object.fromEntries(fields.filter(([, value]) => typeof value === 'string')),
      files: Object.fromEntries(fields.filter(([, value]) => value instanceof File)) as Record<string, File>,
    }
  }
  const text = await req.text()
  if (text.length > request.text)
    throw new Refusal('内容过长，请精简后再试', 413)
  const body = text ? parsed(text) : {}
  if (typeof body !== 'object' || body === null)
    malformed()
  checkShape(body)
  return { body, files: {} }
}

/** No page sends lists without an end, nor boxes in boxes in boxes. */
function checkShape(body: object) {
  let inside = [body]
  for (let deep = 0; inside.length; deep++) {
    const values = inside.flatMap(one => Object.values(one))
    if (deep > request.deep || values.length > request.entries)
      malformed()
    inside = values.filter(value => typeof value === 'object' && value !== null)
  }
}

function parsed(text: string) {
  try {
    return JSON.parse(text)
  }
  catch {
    return malformed()
  }
}

function malformed(): never {
  throw new Refusal('请求格式不正确', 400)
}
