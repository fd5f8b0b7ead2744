import type { AnyCall, Method } from '@domain/calls'
import type { FieldVersions } from '@domain/fieldVersions'
import type { User } from '@domain/records'
import type { Context } from 'hono'
import type { Services } from '../services'
import type { ReceivedFile, RequestBody } from './requests'
import { codeRequests } from '@domain/people/codeRequests'
import { changeRate, largeRequestLimits } from '../limits'
import { Refusal } from '../refusals'
import { WorkQueue } from '../services/workQueue'
import { ipAddressOf, networkOf, userKey } from './caller'
import { deviceCookie, loginCookie, openidCookie, provenCookie, studentCookie } from './cookies'
import { FairScheduler } from './fairScheduler'
import { regionOfIp } from './ipLocation'
import { isLarge, parseBody, receive } from './requests'

/** What an endpoint knows about its caller. */
export interface CallerInfo {
  /** Undefined for guests. */
  user?: User
  /** Uploaded files by form field. */
  files: Record<string, ReceivedFile>
  token: string
  /** The session token in the device's HTTP-only cookie, which browsers send to one call only. */
  cookieToken: string
  /** Identifies a student whose initial password was correct on this device within the last ten minutes. */
  provenStudent: string
  /** The user's openid at the official account, which WeChat Pay needs; '' if unknown. */
  openid: string
  userAgent: string
  /** The key that rate limits count by: the user, the last user of this device, or the network address. */
  caller: string
  ipAddress: string
  /** The province or country of the IP address, shown beside posts. */
  ipTerritory: string
  /** The base URL at which the caller reached this server, for links to share. */
  site: string
}

export interface Endpoint extends Pick<AnyCall, 'read'> {
  path: string
  method: Method
  mustSignIn: boolean
  isAsync: boolean
  handler: (call: any) => any
}

/** Calls that are steps of signing in: verification codes, WeChat and student numbers. */
const isSignInStep = (path: string) => path in codeRequests || /^(?:wx\/common|app\/sch)\//.test(path)

function userOf({ mustSignIn }: Endpoint, token: string, { sessions }: Services) {
  const user = sessions.user(token)
  if (mustSignIn && !user)
    throw new Refusal(token ? '登录已失效，请重新登录' : '请先登录', 401)
  return user
}

function guestOf(
  context: Context,
  token: string,
  caller: string,
  { files }: RequestBody,
  services: Services,
): CallerInfo {
  return {
    token,
    cookieToken: loginCookie(context),
    provenStudent: studentCookie(context),
    openid: openidCookie(context),
    userAgent: context.req.header('user-agent') ?? '',
    caller,
    ipAddress: ipAddressOf(context),
    get ipTerritory() { return regionOfIp(ipAddressOf(context)) },
    site: services.address.baseUrlFor(context.req.url),
    files,
  }
}

/** Runs an endpoint once per idempotency key, and in one transaction unless it is asynchronous. */
function runOnce(
  { path, method, isAsync }: Endpoint,
  call: CallerInfo,
  key: string | undefined,
  work: () => any,
  { idempotency, store, rateLimiter }: Services,
) {
  const { user, caller, token } = call
  if (key && user) {
    const account = { id: user.id, login: token }
    const isStillValid = (answer: unknown) => idempotency.validityChecks.get(path)?.(answer, call) ?? true
    return isAsync
      ? idempotency.runAsync(account, key, work, isStillValid)
      : idempotency.run(account, key, work, isStillValid)
  }
  const inTransaction = isAsync
    ? work
    : () => store.transaction(() => {
        const { insertCount } = store
        const payload = work()
        // Some GET calls insert records, which counts as a change. Beyond the limit, GET calls that only read still
        // work.
        if (method === 'get' && store.insertCount > insertCount)
          rateLimiter.count({ [`addition by ${caller}`]: changeRate })
        return payload
      })
  return key ? idempotency.runForGuest(key, inTransaction) : inTransaction()
}

/** Identifies the sender of a request, and whether it is a repetition. */
interface Sender { token: string, caller: string, key: string | undefined }

/**
 * Runs an endpoint with the values that the client has sent. `hasInserted` says whether it has inserted records. For an
 * asynchronous endpoint that isn't known yet, so it is assumed.
 */
function runEndpoint(
  endpoint: Endpoint,
  context: Context,
  received: RequestBody,
  { token, caller, key }: Sender,
  services: Services,
) {
  const { store } = services
  const sentValues: { typedOver?: FieldVersions } = parseBody(received.text)
  const values = endpoint.read({ ...context.req.query(), ...received.fields, ...sentValues })
  const call = Object.assign(guestOf(context, token, caller, received, services), {
    // The session may have ended while the body was received.
    user: userOf(endpoint, token, services),
    body: values,
    query: values,
    params: context.req.param(),
  })
  const { insertCount } = store
  const work = () => store.withVersions(sentValues, () => endpoint.handler(call))
  const payload = runOnce(endpoint, call, key, work, services)
  return { payload, hasInserted: endpoint.isAsync || store.insertCount > insertCount }
}

/** Handles each request to an endpoint: identifies the caller, applies rate limits and schedules the work. */
export function createHandler(services: Services) {
  const { files, idempotency, sessions, rateLimiter } = services
  const largeRequests = new WorkQueue(largeRequestLimits)
  const scheduler = new FairScheduler()
  /** Counts changes towards the caller's rate limit. Returns a function that undoes it. */
  const countChanges = (caller: string, times: number) =>
    times ? rateLimiter.count({ [`change by ${caller}`]: changeRate }, undefined, { times }) : () => {}

  return async (endpoint: Endpoint, context: Context) => {
    const { path, method, mustSignIn } = endpoint
    const { req } = context
    const token = req.header('token') || provenCookie(context)
    const key = req.header('idempotency-key')
    const repeated = key && mustSignIn && !sessions.user(token) && idempotency.replyAfterSignOut(key)
    if (repeated)
      return repeated.answer
    const owner = userOf(endpoint, token, services) ?? sessions.lastUserOn(deviceCookie(context))
    const caller = owner ? userKey(owner) : networkOf(context)
    const undoCount = countChanges(caller, method !== 'get' || key ? 1 : 0)

    const respond = async () => {
      const received = await receive(req, owner && files.incoming())
      // Many guests can share one address, so only their requests that add records count, and sign-ins never count.
      let isCounted = !!owner
      try {
        // A large request counts as several changes.
        countChanges(caller, Math.floor(received.text.length / largeRequestLimits.minSize))
        const started = await scheduler.run(caller, () =>
          runEndpoint(endpoint, context, received, { token, caller, key }, services))
        const payload = await started.payload
        isCounted ||= started.hasInserted && !payload?.token && !isSignInStep(path)
        return payload
      }
      finally {
        if (!isCounted)
          undoCount()
        await received.deleteFiles()
      }
    }
    return isLarge(req) ? largeRequests.run(caller, respond) : respond()
  }
}
