import type { AnyCall, Method } from '@domain/calls'
import type { User } from '@domain/records'
import type { Versions } from '@domain/versions'
import type { Context } from 'hono'
import type { ReceivedFile } from './requests'
import type { Services } from './services'
import { codeRequests } from '@domain/people/codeRequests'
import { ipAddressOf, networkOf, userKey } from './caller'
import { deviceIn, keptLogin, openidIn, provenLogin, provenStudent } from './cookies'
import { FairTurns } from './fairTurns'
import { changes, receiving } from './limits'
import { Refusal } from './refusals'
import { isLarge, receive, valuesOf } from './requests'
import { WorkQueue } from './services/workQueue'
import { territoryOf } from './territory'

/** What an endpoint is told of its caller. */
export interface Guest {
  /** The signed-in caller, where there is one. */
  user?: User
  /** Uploaded files by their field. */
  files: Record<string, ReceivedFile>
  token: string
  /** The login that the device has kept where no script reads it. One call alone gets it. */
  keptLogin: string
  /** By this a student is known whose first password was right on this device just now. */
  provenStudent: string
  /** Who uses this browser, as the official account knows them: WeChat Pay asks for it. '' until they have told. */
  openid: string
  userAgent: string
  /** Whose limits count: the user, whoever has signed in on this device before, or else the network address. */
  caller: string
  /** The whole network address. */
  network: string
  /** Where that is, for what others read. */
  ipTerritory: string
  /** The address at which the caller reached this server, for links that others open. */
  site: string
}

export interface Endpoint extends Pick<AnyCall, 'read'> {
  path: string
  method: Method
  mustSignIn: boolean
  waits: boolean
  answer: (call: any) => any
}

/** Codes, and the steps by WeChat and by a student number. */
const isWayIn = (path: string) => path in codeRequests || /^(?:wx\/common|app\/sch)\//.test(path)

function userOf({ mustSignIn }: Endpoint, token: string, { sessions }: Services) {
  const user = sessions.user(token)
  if (mustSignIn && !user)
    throw new Refusal(token ? '登录已失效，请重新登录' : '请先登录', 401)
  return user
}

/** All of it is done or nothing, and once for each key, however often that is sent. */
function perform(
  { path, method, waits }: Endpoint,
  call: Guest,
  key: string | undefined,
  work: () => any,
  { idempotency, store, rateLimiter }: Services,
) {
  const { user, caller, token } = call
  if (key && user) {
    const by = { id: user.id, login: token }
    const holds = (answer: unknown) => idempotency.holding.get(path)?.(answer, call) ?? true
    return waits ? idempotency.waiting(by, key, work, holds) : idempotency.once(by, key, work, holds)
  }
  const whole = waits
    ? work
    : () => store.transaction(() => {
        const { come } = store
        const payload = work()
        // Some paths that are only asked add things all the same. Whoever has changed too much can still read.
        if (method === 'get' && store.come > come)
          rateLimiter.count({ [`addition by ${caller}`]: changes })
        return payload
      })
  return key ? idempotency.forGuest(key, whole) : whole()
}

/** How every endpoint comes to its answer: by whom it is asked, how often they may, and when it is their turn. */
export function createHandler(services: Services) {
  const { address, files, idempotency, sessions, store, rateLimiter } = services
  const large = new WorkQueue(receiving)
  const turns = new FairTurns()
  const countChanges = (caller: string, times: number) =>
    times ? rateLimiter.count({ [`change by ${caller}`]: changes }, undefined, { times }) : () => {}

  return async (endpoint: Endpoint, context: Context) => {
    const { path, method, waits, read, answer } = endpoint
    const { req } = context
    const token = req.header('token') || provenLogin(context)
    const key = req.header('idempotency-key')
    const last = key && endpoint.mustSignIn && !sessions.user(token) && idempotency.last(key)
    if (last)
      return last.answer
    const owner = userOf(endpoint, token, services) ?? sessions.lastOn(deviceIn(context))
    const caller = owner ? userKey(owner) : networkOf(context)
    const takeBack = countChanges(caller, method !== 'get' || key ? 1 : 0)

    const answered = async () => {
      const received = await receive(req, owner && files.incoming())
      /** A campus may share one address: neither signing in nor looking uses up what its guests may change. */
      let isFree = !owner
      try {
        // A long one takes the room of several.
        countChanges(caller, Math.floor(received.text.length / receiving.small))
        let adds = waits
        const payload = await turns.take(caller, () => {
          const sent: { typedOver?: Versions } = valuesOf(received.text)
          const values = read({ ...req.query(), ...received.fields, ...sent })
          const call = {
            // A body may have taken its time.
            user: userOf(endpoint, token, services),
            token,
            keptLogin: keptLogin(context),
            provenStudent: provenStudent(context),
            openid: openidIn(context),
            userAgent: req.header('user-agent') ?? '',
            caller,
            network: ipAddressOf(context),
            get ipTerritory() { return territoryOf(ipAddressOf(context)) },
            site: address.of(req.url),
            files: received.files,
            body: values,
            query: values,
            params: req.param(),
          }
          const { come } = store
          const work = () => store.over(sent, () => answer(call))
          const payload = perform(endpoint, call, key, work, services)
          adds ||= store.come > come
          return payload
        })
        isFree &&= !adds || !!payload?.token || isWayIn(path)
        return payload
      }
      finally {
        if (isFree)
          takeBack()
        await received.forget()
      }
    }
    return isLarge(req) ? large.run(caller, answered) : answered()
  }
}
