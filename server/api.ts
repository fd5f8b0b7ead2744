import type { AnyCall, Given, InPath, Method, Path, Taken } from '@domain/calls'
import type { User } from '@domain/records'
import type { Endpoint, Guest } from './requestHandler'
import type { Services } from './services'
import { Malformed } from '@domain/calls'
import { Hono } from 'hono'
import { forgetSignIn, keepOpenid, keepSignIn, keepStudent } from './cookies'
import { Refusal } from './refusals'
import { createHandler } from './requestHandler'

interface SignedIn extends Guest { user: User }

/** What was sent, as the call declares it: the body, or of a `get` the query. What stands in the path is a text. */
interface Received<P extends Path> {
  body: Taken<P>
  query: Taken<P>
  params: InPath<P>
}
/** For a function that answers several calls: `({ user, query }: Call<'app/note/list'>) => …`. */
export type Call<P extends Path> = SignedIn & Received<P>
export type GuestCall<P extends Path> = Guest & Received<P>

type GivenBy<P> = P extends Path ? Given<P> : never
type Answer<P> = GivenBy<P> extends void ? void | undefined : GivenBy<P>

type Methods<Caller, Waits = false> = {
  [M in Method]: <P extends Path<M>>(
    path: P,
    answer: (call: Caller & Received<NoInfer<P>>) => Waits extends true ? Promise<Answer<P>> : Answer<P>,
  ) => void
}

/** `get`, `post` and `put` need a login; those of `guest` don't. */
export interface Routes extends Methods<SignedIn> {
  guest: Methods<Guest>
  /**
   * For what must wait, say for a file or a browser. Nothing is undone here: `store.transaction` holds together what
   * belongs together.
   */
  waiting: Methods<SignedIn, true> & { guest: Methods<Guest, true> }
}
export type Area = (routes: Routes, services: Services) => void

/** What each file of `domain/calls` declares. */
export const declared = new Map(
  Object.values(
    import.meta.glob<Record<string, AnyCall>>(
      ['../domain/calls/**/*.ts', '!../domain/calls/{fields,index}.ts', '!../domain/calls/**/*.test.ts'],
      { eager: true, import: 'default' },
    ),
  ).flatMap(calls => Object.entries(calls ?? {})),
)

/** What is answered where the caller was told "no". */
function refusal(fault: unknown) {
  if (fault instanceof Malformed)
    return { success: false, code: 400, msg: '请求格式不正确' }
  if (fault instanceof Refusal)
    return { success: false, code: fault.code, msg: fault.message }
  return undefined
}

export function createApi(services: Services, areas: Area[]) {
  const { address, sessions } = services
  const api = new Hono()
  const answerOf = createHandler(services)

  const taken = new Set<string>()
  function endpoint(method: Method, mustSignIn: boolean, waits: boolean) {
    return (path: string, answer: Endpoint['answer']) => {
      const route = `/${path.replace(/^\/+/, '')}`
      if (taken.has(method + route))
        throw new Error(`two endpoints at ${method} ${route}`)
      taken.add(method + route)
      const { read, codeInText } = declared.get(path)!

      api[method](route, async (context) => {
        const payload = await answerOf({ path, method, mustSignIn, waits, read, answer }, context).catch((fault) => {
          const refused = refusal(fault)
          if (!refused || !codeInText)
            throw fault
          return { ...refused, code: refused.code < 10 ? refused.code : 1 }
        })
        // Whoever follows a link to a call would find themselves in the account of whoever has sent it. Older iPhones
        // only say that they want a page.
        const isFollowed = () =>
          context.req.header('sec-fetch-mode') === 'navigate' || context.req.header('accept')?.includes('text/html')
        if (payload?.token && !isFollowed())
          keepSignIn(context, payload.token, sessions.deviceOf(payload.token), address.isSecure)
        else if (payload?.token === '')
          forgetSignIn(context)
        if (Array.isArray(payload))
          return context.json(payload)
        const { code = 0, provenStudent, openid, ...told } = payload ?? {}
        if (provenStudent)
          keepStudent(context, provenStudent, address.isSecure)
        if (openid)
          keepOpenid(context, openid, address.isSecure)
        return context.json({ success: Number(code) === 0, msg: 'success', ...told, code: codeInText ? String(code) : code })
      })
    }
  }

  const methods = (mustSignIn: boolean, waits = false) => ({
    get: endpoint('get', mustSignIn, waits),
    post: endpoint('post', mustSignIn, waits),
    put: endpoint('put', mustSignIn, waits),
  })
  const routes: Routes = {
    ...methods(true),
    guest: methods(false),
    waiting: { ...methods(true, true), guest: methods(false, true) },
  }
  for (const area of areas)
    area(routes, services)

  const unknown = new Set<string>()
  api.all('*', (context) => {
    const place = `${context.req.method} ${context.req.path}`
    if (unknown.size < 1000 && !unknown.has(place)) {
      unknown.add(place)
      console.warn(`no endpoint ${place}`)
    }
    return context.json({ success: false, code: 404, msg: '没有这项功能' }, 404)
  })

  api.onError((fault, context) => {
    const refused = refusal(fault)
    if (refused)
      return context.json(refused)
    console.error(`${context.req.method} ${context.req.path} failed:`, fault)
    return context.json({ success: false, code: 500, msg: '服务异常，请稍后再试！' }, 500)
  })

  return api
}
