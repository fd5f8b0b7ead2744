import type { AnyCall, CallInput, CallReply, Method, Path, PathParams } from '@domain/calls'
import type { User } from '@domain/records'
import type { Context } from 'hono'
import type { CallerInfo, Endpoint } from './http/requestHandler'
import type { Services } from './services'
import { Malformed } from '@domain/calls'
import { Hono } from 'hono'
import { clearSignInCookies, setOpenidCookie, setSignInCookies, setStudentCookie } from './http/cookies'
import { createHandler } from './http/requestHandler'
import { Refusal } from './refusals'

interface SignedIn extends CallerInfo { user: User }

/** The declared fields of a request. `body` and `query` hold the same values; path parameters are strings. */
interface RequestData<P extends Path> {
  body: CallInput<P>
  query: CallInput<P>
  params: PathParams<P>
}
/** For a handler of several calls: `({ user, query }: Call<'app/note/list'>) => …`. */
export type Call<P extends Path> = SignedIn & RequestData<P>
export type GuestCall<P extends Path> = CallerInfo & RequestData<P>

type DeclaredReply<P> = P extends Path ? CallReply<P> : never
type Result<P> = DeclaredReply<P> extends void ? void | undefined : DeclaredReply<P>

type Methods<Caller, IsAsync = false> = {
  [M in Method]: <P extends Path<M>>(
    path: P,
    handler: (call: Caller & RequestData<NoInfer<P>>) => IsAsync extends true ? Promise<Result<P>> : Result<P>,
  ) => void
}

/** `get`, `post` and `put` require a signed-in user; those of `guest` don't. */
export interface Routes extends Methods<SignedIn> {
  guest: Methods<CallerInfo>
  /**
   * Asynchronous endpoints, which wait for a file or a browser, say. They aren't one transaction: use
   * `store.transaction` for changes that belong together.
   */
  waiting: Methods<SignedIn, true> & { guest: Methods<CallerInfo, true> }
}
export type Area = (routes: Routes, services: Services) => void

/** All calls that the files of `domain/calls` declare, by path. */
export const declaredCalls = new Map(
  Object.values(
    import.meta.glob<Record<string, AnyCall>>(
      ['../domain/calls/**/*.ts', '!../domain/calls/{fields,index}.ts', '!../domain/calls/**/*.test.ts'],
      { eager: true, import: 'default' },
    ),
  ).flatMap(calls => Object.entries(calls ?? {})),
)

/** The reply to a refused request; undefined for unexpected errors. */
function refusalReply(fault: unknown) {
  if (fault instanceof Malformed)
    return { success: false, code: 400, msg: '请求格式不正确' }
  if (fault instanceof Refusal)
    return { success: false, code: fault.code, msg: fault.message }
  return undefined
}

export function createApi(services: Services, areas: Area[]) {
  const { address, sessions } = services
  const api = new Hono()
  const handleRequest = createHandler(services)

  /** Sets the cookies for the session token and the ids in a reply. */
  function setCookies(context: Context, { token, provenStudent, openid }: Record<string, any>) {
    // Opening a link to such a call must not sign the user in to the account of the link's author (login CSRF). Older
    // iPhones don't send `sec-fetch-mode`, but their `accept` header includes HTML.
    const isNavigation = () =>
      context.req.header('sec-fetch-mode') === 'navigate' || context.req.header('accept')?.includes('text/html')
    if (token && !isNavigation())
      setSignInCookies(context, token, sessions.deviceIdOf(token), address.isSecure)
    else if (token === '')
      clearSignInCookies(context)
    if (provenStudent)
      setStudentCookie(context, provenStudent, address.isSecure)
    if (openid)
      setOpenidCookie(context, openid, address.isSecure)
  }

  const registered = new Set<string>()
  function endpoint(method: Method, mustSignIn: boolean, isAsync: boolean) {
    return (path: string, handler: Endpoint['handler']) => {
      const route = `/${path.replace(/^\/+/, '')}`
      if (registered.has(method + route))
        throw new Error(`${method} ${route} has two endpoints`)
      registered.add(method + route)
      const { read, codeInText } = declaredCalls.get(path)!

      api[method](route, async (context) => {
        const declaredEndpoint = { path, method, mustSignIn, isAsync, read, handler }
        const payload = await handleRequest(declaredEndpoint, context).catch((fault) => {
          const refused = refusalReply(fault)
          if (!refused || !codeInText)
            throw fault
          return { ...refused, code: refused.code < 10 ? refused.code : 1 }
        })
        setCookies(context, payload ?? {})
        if (Array.isArray(payload))
          return context.json(payload)
        const { code = 0, provenStudent, openid, ...reply } = payload ?? {}
        return context.json({ success: Number(code) === 0, msg: 'success', ...reply, code: codeInText ? String(code) : code })
      })
    }
  }

  const methods = (mustSignIn: boolean, isAsync = false) => ({
    get: endpoint('get', mustSignIn, isAsync),
    post: endpoint('post', mustSignIn, isAsync),
    put: endpoint('put', mustSignIn, isAsync),
  })
  const routes: Routes = {
    ...methods(true),
    guest: methods(false),
    waiting: { ...methods(true, true), guest: methods(false, true) },
  }
  for (const area of areas)
    area(routes, services)

  const reported = new Set<string>()
  api.all('*', (context) => {
    const endpointName = `${context.req.method} ${context.req.path}`
    if (reported.size < 1000 && !reported.has(endpointName)) {
      reported.add(endpointName)
      console.warn(`no endpoint ${endpointName}`)
    }
    return context.json({ success: false, code: 404, msg: '没有这项功能' }, 404)
  })

  api.onError((fault, context) => {
    const refused = refusalReply(fault)
    if (refused)
      return context.json(refused)
    console.error(`${context.req.method} ${context.req.path} failed:`, fault)
    return context.json({ success: false, code: 500, msg: '服务异常，请稍后再试！' }, 500)
  })

  return api
}
