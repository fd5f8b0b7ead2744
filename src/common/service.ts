import type { Given, Path, Sent } from '@domain/calls'
import type { Query } from '@/platform/address'
import { setClock } from '@domain/dates'
import { largestFile, tooLarge } from '@domain/uploads'
import { computed, ref } from 'vue'
import { texts } from '@/platform/address'
import { Cancelled, ConnectionFault, Refused } from '@/platform/faults'
import { pageHere, renewPage } from '@/platform/pages'
import { top } from '@/platform/stack'
import { storage } from '@/platform/storage'
import { checkBuild } from '@/platform/upgrades'
import { host } from './config'
import { askToSignIn, isAsked, isLoggedIn } from './login'
import { sendOnce, withRetry } from './sendOnce'
import { stashAfterLoginEnded } from './userStorage'

const underway = ref(0)
/** True while the server is asked. */
export const isRequesting = computed(() => underway.value > 0)

/** Base and path joined by one "/"; a whole address stays as it is. */
export function joinUrl(base: string, path: string) {
  const whole = /^(?:[a-z][a-z\d+.-]*:)?\/\//i.test(path)
  if (!base || whole)
    return path
  return path ? `${base.replace(/\/+$/, '')}/${path.replace(/^\/+/, '')}` : base
}

/**
 * Puts fields into the places of a path that bear their names: "info/:id" becomes "info/7". Those left over travel
 * beside it.
 */
export function fillPath<Fields extends object>(path: string, fields: Fields) {
  const rest = { ...fields } as Record<string, unknown>
  const address = path.replace(/\/:(\w+)(\?)?/g, (_, name: string, optional?: string) => {
    const value = rest[name]
    delete rest[name]
    if (optional && !value)
      return ''
    // An address that was cut short, say by a chat.
    if (value === undefined || value === '') {
      const page = pageHere()
      // The sign-in may have opened just now: it lacks nothing.
      const isSignIn = page?.route.path === 'pages/user/login/login'
      throw new Refused('内容不存在或已删除', 404, page?.touched || isSignIn ? undefined : page)
    }
    return `/${encodeURIComponent(String(value))}`
  })
  return { address, rest: rest as Fields }
}

/**
 * However many calls find no login, one sign-in page opens. A page that was loading loads anew afterwards; one that
 * sent something keeps what was typed. Whoever comes back without a login isn't sent round in circles: where one had
 * `ended` while the page was loading, all that is open begins anew as guests see it.
 */
function toSignIn(loading: boolean, ended = !!storage.get('pagesOf')): never {
  const page = top.value
  if (page && !isAsked(page) && !page.route.path.startsWith('pages/user/login/')) {
    void askToSignIn(page).then((signedIn) => {
      storage.remove('backUrl')
      if (!loading || !(signedIn || ended))
        return
      if (!signedIn)
        stashAfterLoginEnded()
      void renewPage(page)
    })
  }
  throw new Cancelled('token 不存在', loading ? page : undefined)
}

/** The visible page, or what covers it. */
const uppermost = () => [...top.value?.covers ?? []].at(-1) ?? top.value

/** The fields of a call; those that take nothing, or nothing that must be sent, go without. */
export type Fields<P extends Path> = Record<never, never> extends Sent<P> ? [fields?: Sent<P>] : [fields: Sent<P>]

interface Message {
  query?: Query
  /** Nothing on the page waits for it. */
  aside?: boolean
  body?: BodyInit
  headers?: Record<string, string>
  /** Borne by what changes something: the same key, the same change. */
  key?: string
}

const json = { 'content-type': 'application/json' }

function client({ withToken }: { withToken: boolean }) {
  async function send(method: string, path: string, { query, aside, body, headers, key }: Message) {
    // Not the sign-in that it has just opened: what is missing here says nothing about that.
    const page = pageHere()
    const loading = !key && !aside
    const token = withToken ? storage.get('token') : ''
    if (withToken && !token)
      toSignIn(loading)
    const asked = new URLSearchParams(texts(query)).toString()
    const address = joinUrl(host, path) + (asked && `?${asked}`)
    async function ask() {
      const began = Date.now()
      const reply = await fetch(address, {
        method,
        body,
        headers: { ...token && { token }, ...key && { 'idempotency-key': key }, ...headers },
        // Small changes arrive although the page is closed meanwhile; browsers take no large ones.
        keepalive: typeof body === 'string' && body.length < 4000,
        // What is changed next waits for this. Files may take longer, and old browsers wait for ever.
        signal: typeof body === 'string' ? AbortSignal.timeout?.(30_000) : undefined,
      })
      // A proxy on the way may take less than the server does.
      if (reply.status === 413)
        throw new Refused('文件太大，请换一个小一些的文件')
      checkBuild(reply.headers.get('build'))
      // A phone that slept meanwhile gets an old one.
      if (Date.now() < began + 10_000)
        setClock(reply.headers.get('date'))
      if (reply.status !== 200)
        throw new ConnectionFault(`${method} ${path} answered ${reply.status}`, reply.status, reply.status === 404)
      return reply.json()
    }
    underway.value++
    try {
      // What only counts would count twice.
      const data = await (key || aside ? ask() : withRetry(ask))
      page?.missing.delete(address)
      // A login that the server no longer knows would refuse everything until the user signed out by hand.
      const code = Number(data.code ?? (data.success === false ? 1 : 0))
      if (withToken && code === 401) {
        if (storage.get('token') === token)
          storage.remove('token')
        toSignIn(loading, true)
      }
      if (code !== 0)
        throw new Refused(data.msg || '操作失败，请稍后再试', code, loading && !page?.touched ? page : undefined, data)
      return data
    }
    catch (fault) {
      if (fault instanceof Cancelled || fault instanceof Refused)
        throw fault
      const lost = fault instanceof ConnectionFault ? fault : new ConnectionFault(`${method} ${path} got no answer: ${fault}`)
      if (page && loading && !lost.quiet)
        page.missing.add(address)
      throw lost
    }
    finally {
      underway.value--
    }
  }

  const sending = new Map<string, Promise<any>>()
  /**
   * A second tap on the same button waits for the first, and ends there when that has led on: to a page, a question.
   */
  async function once(method: string, path: string, body: object, take?: (reply: any) => Promise<unknown>) {
    const { address, rest } = fillPath(path, body)
    const text = JSON.stringify(rest)
    const key = `${method} ${address} ${text}`
    const first = sending.get(key)
    if (!first) {
      const message = method === 'GET' ? { query: rest as Query } : { body: text, headers: json }
      const sent = sendOnce(`${method} ${address}`, text, async (key) => {
        const reply = await send(method, address, { ...message, key })
        await take?.(reply)
        return reply
      }).finally(() => sending.delete(key))
      sending.set(key, sent)
      return sent
    }
    const before = uppermost()
    const reply = await first
    await new Promise(led => setTimeout(led))
    if (before !== uppermost())
      throw new Cancelled(`${path} was sent and has led on`)
    return reply
  }

  /** What the path's row in `domain/calls` says. A refusal is thrown, and shown where no page catches it. */
  return {
    async get<P extends Path<'get'>>(path: P, ...[fields]: Fields<P>): Promise<Given<P>> {
      const { address, rest } = fillPath(path, fields ?? {})
      return send('GET', address, { query: rest as Query })
    },
    /** Counts a view or a tap. Nothing is lost where that fails. */
    count<P extends Path<'get'>>(path: P, ...[fields]: Fields<P>) {
      const { address, rest } = fillPath(path, fields ?? {})
      send('GET', address, { query: rest as Query, aside: true }).catch(() => {})
    },
    /** For the calls that do something although they are declared `get`, such as deletions. */
    change: <P extends Path<'get'>>(path: P, ...[fields]: Fields<P>): Promise<Given<P>> => once('GET', path, fields ?? {}),
    /** For what the server makes and counts: until it was taken along, too, the same once more is the same piece. */
    make: <P extends Path<'get'>>(path: P, fields: Sent<P>, take: (made: Given<P>) => Promise<unknown>): Promise<Given<P>> =>
      once('GET', path, fields, take),
    post: <P extends Path<'post'>>(path: P, ...[fields]: Fields<P>): Promise<Given<P>> => once('POST', path, fields ?? {}),
    /** For the calls that only ask although they are declared `post`: the page waits for them, as with `get`. */
    async load<P extends Path<'post'>>(path: P, ...[fields]: Fields<P>): Promise<Given<P>> {
      const { address, rest } = fillPath(path, fields ?? {})
      return send('POST', address, { body: JSON.stringify(rest), headers: json })
    },
    put: <P extends Path<'put'>>(path: P, ...[fields]: Fields<P>): Promise<Given<P>> => once('PUT', path, fields ?? {}),
    async upload<P extends Path<'post'>>(path: P, file: Blob, { name = 'file', fields = {} as Record<string, string> } = {}): Promise<Given<P>> {
      // Sent, it would only be cut off on its way.
      if (file.size > largestFile)
        throw new Refused(tooLarge)
      const form = new FormData()
      const { address, rest } = fillPath(path, fields)
      Object.entries(rest).forEach(([key, value]) => form.append(key, value))
      const fileName = file instanceof File ? file.name : 'picture.png'
      form.append(name, file, fileName)
      const reply = await sendOnce(address, JSON.stringify([rest, fileName, file.size]), key => send('POST', address, { body: form, key }))
      // Some servers name the file in the reply itself.
      return { fileInfo: { url: reply.url ?? reply.fileUrl, name: reply.fileName }, ...reply }
    },
  }
}

/** Asks as the signed-in user; a guest is led to sign in. */
export const http = client({ withToken: true })
/** Asks as anyone. */
export const httpNoToken = client({ withToken: false })

/** What guests may see as well has a path of its own for them. For a user it comes with their marks. */
export const forEveryone = <User extends Path, Guest extends Path>(userPath: User, guestPath: Guest) =>
  isLoggedIn() ? ([http, userPath] as const) : ([httpNoToken, guestPath] as const)

/**
 * The same question asked again and again, such as suggestions while typing: only the newest gets an answer,
 * the older ones never end.
 */
export function latest<Args extends any[], Result>(ask: (...args: Args) => Promise<Result>) {
  let asked = 0
  return (...args: Args) => new Promise<Result>((answer, fail) => {
    const mine = ++asked
    ask(...args).then(result => mine === asked && answer(result), fault => mine === asked && fail(fault))
  })
}
