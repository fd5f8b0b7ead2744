import type { CallParams, CallReply, Path } from '@domain/calls'
import type { Query } from '@/platform/address'
import { setClock } from '@domain/dates'
import { fileTooLarge, largestFile } from '@domain/uploads'
import { computed, ref } from 'vue'
import { queryToStrings } from '@/platform/address'
import { Cancelled, ConnectionError, Refused } from '@/platform/errors'
import { currentPage, reloadPage } from '@/platform/pages'
import { visiblePage } from '@/platform/stack'
import { storage } from '@/platform/storage'
import { checkBuild } from '@/platform/upgrades'
import { host } from './config'
import { askToSignIn, isLoggedIn, wasAskedToSignIn } from './login'
import { sendOnce, withRetry } from './sendOnce'
import { stashAfterLoginEnded } from './userStorage'

const runningRequests = ref(0)
export const isRequesting = computed(() => runningRequests.value > 0)

/** Joins base and path by a single "/". An absolute URL stays as it is. */
export function joinUrl(base: string, path: string) {
  const isAbsolute = /^(?:[a-z][a-z\d+.-]*:)?\/\//i.test(path)
  if (!base || isAbsolute)
    return path
  return path ? `${base.replace(/\/+$/, '')}/${path.replace(/^\/+/, '')}` : base
}

/** Replaces the parameters of a path: "info/:id" becomes "info/7". `rest` contains all other fields. */
export function fillPath<Fields extends object>(path: string, fields: Fields) {
  const rest = { ...fields } as Record<string, unknown>
  const address = path.replace(/\/:(\w+)(\?)?/g, (_, name: string, optional?: string) => {
    const value = rest[name]
    delete rest[name]
    if (optional && !value)
      return ''
    // The page was opened by an incomplete link, for example because a chat app has cut it off.
    if (value === undefined || value === '') {
      const page = currentPage()
      // If the sign-in page has just opened, the message doesn't concern it.
      const isSignIn = page?.route.path === 'pages/user/login/login'
      throw new Refused('内容不存在或已删除', 404, page?.touched || isSignIn ? undefined : page)
    }
    return `/${encodeURIComponent(String(value))}`
  })
  return { address, rest: rest as Fields }
}

/**
 * Opens the sign-in page, only once for several requests. Afterwards the current page is reloaded if it was `loading`.
 * If it was sending something, it stays as it is and keeps the user's input. If the user doesn't sign in, the page is
 * only reloaded if the login had `expired`: it then shows what guests see.
 */
function requestLogin(loading: boolean, expired = !!storage.get('pagesOf')): never {
  const page = visiblePage.value
  if (page && !wasAskedToSignIn(page) && !page.route.path.startsWith('pages/user/login/')) {
    void askToSignIn(page).then((signedIn) => {
      storage.remove('backUrl')
      if (!loading || !(signedIn || expired))
        return
      if (!signedIn)
        stashAfterLoginEnded()
      void reloadPage(page)
    })
  }
  throw new Cancelled('token 不存在', loading ? page : undefined)
}

/** The topmost popup, or else the visible page. */
const topmost = () => [...visiblePage.value?.popups ?? []].at(-1) ?? visiblePage.value

/** The `fields` parameter of a call. Optional if the call requires none. */
export type CallArguments<P extends Path>
  = Record<never, never> extends CallParams<P> ? [fields?: CallParams<P>] : [fields: CallParams<P>]

interface RequestOptions {
  query?: Query
  /** Whether the page doesn't need the response. */
  inBackground?: boolean
  body?: BodyInit
  headers?: Record<string, string>
  /** The idempotency key of a request that changes something. */
  key?: string
}

const json = { 'content-type': 'application/json' }

function client({ withToken }: { withToken: boolean }) {
  async function send(method: string, path: string, { query, inBackground, body, headers, key }: RequestOptions) {
    const page = currentPage()
    const loading = !key && !inBackground
    const token = withToken ? storage.get('token') : ''
    if (withToken && !token)
      requestLogin(loading)
    const search = new URLSearchParams(queryToStrings(query)).toString()
    const address = joinUrl(host, path) + (search && `?${search}`)
    async function request() {
      const sentAt = Date.now()
      const response = await fetch(address, {
        method,
        body,
        headers: { ...token && { token }, ...key && { 'idempotency-key': key }, ...headers },
        // Lets small requests finish if the app is closed meanwhile. Browsers limit their size.
        keepalive: typeof body === 'string' && body.length < 4000,
        // No timeout for files, which may take longer. Older browsers lack `AbortSignal.timeout`.
        signal: typeof body === 'string' ? AbortSignal.timeout?.(30_000) : undefined,
      })
      // A proxy between the app and the server may only accept smaller files than the server.
      if (response.status === 413)
        throw new Refused('文件太大，请换一个小一些的文件')
      checkBuild(response.headers.get('build'))
      // Doesn't set the clock by a late response, whose time is out of date: the phone may have been asleep.
      if (Date.now() < sentAt + 10_000)
        setClock(response.headers.get('date'))
      if (response.status !== 200)
        throw new ConnectionError(`${method} ${path} returned ${response.status}`, response.status, response.status === 404)
      return response.json()
    }
    runningRequests.value++
    try {
      // Background requests count views: a retry might count twice. Those with a key are retried by `sendOnce`.
      const data = await (key || inBackground ? request() : withRetry(request))
      page?.failedLoads.delete(address)
      const code = Number(data.code ?? (data.success === false ? 1 : 0))
      // The login has expired.
      if (withToken && code === 401) {
        if (storage.get('token') === token)
          storage.remove('token')
        requestLogin(loading, true)
      }
      if (code !== 0)
        throw new Refused(data.msg || '操作失败，请稍后再试', code, loading && !page?.touched ? page : undefined, data)
      return data
    }
    catch (error) {
      if (error instanceof Cancelled || error instanceof Refused)
        throw error
      const fault = error instanceof ConnectionError ? error : new ConnectionError(`${method} ${path} got no response: ${error}`)
      if (page && loading && !fault.quiet)
        page.failedLoads.add(address)
      throw fault
    }
    finally {
      runningRequests.value--
    }
  }

  const running = new Map<string, Promise<any>>()
  /**
   * Sends a change. If the same change is already being sent, for example after a double tap, returns its response. If
   * the first call has opened another page or a question by then, the second call is cancelled, so that the page or
   * question opens only once.
   */
  async function sendChange(method: string, path: string, body: object, handle?: (response: any) => Promise<unknown>) {
    const { address, rest } = fillPath(path, body)
    const content = JSON.stringify(rest)
    const id = `${method} ${address} ${content}`
    const first = running.get(id)
    if (!first) {
      const options = method === 'GET' ? { query: rest as Query } : { body: content, headers: json }
      const sending = sendOnce(`${method} ${address}`, content, async (key) => {
        const response = await send(method, address, { ...options, key })
        await handle?.(response)
        return response
      }).finally(() => running.delete(id))
      running.set(id, sending)
      return sending
    }
    const before = topmost()
    const response = await first
    await new Promise(later => setTimeout(later))
    if (before !== topmost())
      throw new Cancelled(`${path} has already been sent, and has opened another page or a question`)
    return response
  }

  /** `domain/calls` declares the fields and responses of all paths. Every method throws `Refused` on a refusal. */
  return {
    async get<P extends Path<'get'>>(path: P, ...[fields]: CallArguments<P>): Promise<CallReply<P>> {
      const { address, rest } = fillPath(path, fields ?? {})
      return send('GET', address, { query: rest as Query })
    },
    /** Counts a view or a tap on the server. Errors are ignored. */
    count<P extends Path<'get'>>(path: P, ...[fields]: CallArguments<P>) {
      const { address, rest } = fillPath(path, fields ?? {})
      send('GET', address, { query: rest as Query, inBackground: true }).catch(() => {})
    },
    /** For `get` calls that change something, such as deletions. */
    change: <P extends Path<'get'>>(path: P, ...[fields]: CallArguments<P>): Promise<CallReply<P>> =>
      sendChange('GET', path, fields ?? {}),
    /**
     * For files that the server generates, and whose number is limited. If `download` fails, the next attempt has the
     * same idempotency key, and doesn't count as another file.
     */
    generateFile: <P extends Path<'get'>>(path: P, fields: CallParams<P>, download: (reply: CallReply<P>) => Promise<unknown>): Promise<CallReply<P>> =>
      sendChange('GET', path, fields, download),
    post: <P extends Path<'post'>>(path: P, ...[fields]: CallArguments<P>): Promise<CallReply<P>> =>
      sendChange('POST', path, fields ?? {}),
    /** For `post` calls that only read data. */
    async load<P extends Path<'post'>>(path: P, ...[fields]: CallArguments<P>): Promise<CallReply<P>> {
      const { address, rest } = fillPath(path, fields ?? {})
      return send('POST', address, { body: JSON.stringify(rest), headers: json })
    },
    put: <P extends Path<'put'>>(path: P, ...[fields]: CallArguments<P>): Promise<CallReply<P>> =>
      sendChange('PUT', path, fields ?? {}),
    async upload<P extends Path<'post'>>(path: P, file: Blob, { name = 'file', fields = {} as Record<string, string> } = {}): Promise<CallReply<P>> {
      // Doesn't send files that the server would refuse for their size.
      if (file.size > largestFile)
        throw new Refused(fileTooLarge)
      const form = new FormData()
      const { address, rest } = fillPath(path, fields)
      Object.entries(rest).forEach(([key, value]) => form.append(key, value))
      const fileName = file instanceof File ? file.name : 'picture.png'
      form.append(name, file, fileName)
      const content = JSON.stringify([rest, fileName, file.size])
      const response = await sendOnce(address, content, key => send('POST', address, { body: form, key }))
      // Some calls return the file's address and name outside `fileInfo`.
      return { fileInfo: { url: response.url ?? response.fileUrl, name: response.fileName }, ...response }
    },
  }
}

/** Sends requests with the user's token. Opens the sign-in page if there is none. */
export const http = client({ withToken: true })
/** Sends requests without a token. */
export const httpNoToken = client({ withToken: false })

/**
 * Some content has two paths: one for guests, and one for users, which also says what they have liked or saved. Returns
 * the right one with its client: `const [client, path] = chooseByLogin(…)`.
 */
export const chooseByLogin = <User extends Path, Guest extends Path>(userPath: User, guestPath: Guest) =>
  isLoggedIn() ? ([http, userPath] as const) : ([httpNoToken, guestPath] as const)

/**
 * For requests that replace each other, such as suggestions while typing: only the promise of the latest call settles.
 * Those of earlier calls never do.
 */
export function latestOnly<Args extends any[], Result>(send: (...args: Args) => Promise<Result>) {
  let lastCall = 0
  return (...args: Args) => new Promise<Result>((resolve, reject) => {
    const call = ++lastCall
    send(...args).then(result => call === lastCall && resolve(result), error => call === lastCall && reject(error))
  })
}
