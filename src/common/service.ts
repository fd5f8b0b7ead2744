import type { Query } from '@/platform/address'
import { computed, ref } from 'vue'
import { texts } from '@/platform/address'
import { message } from '@/platform/dialogs'
import { Cancelled, ConnectionFault } from '@/platform/faults'
import { renewPage } from '@/platform/pages'
import { top } from '@/platform/stack'
import { storage } from '@/platform/storage'
import { host } from './config'
import { askToSignIn, isAsking, isLoggedIn } from './login'

/** What every endpoint answers: 0 for success, otherwise a reason meant for the user, and its payload beside them. */
export interface Reply { code: number, msg: string }

const underway = ref(0)
/** True while the server is asked. */
export const working = computed(() => underway.value > 0)

/** Base and path joined by one "/"; a whole address stays as it is. */
export function join(base: string, path: string) {
  const whole = /^(?:[a-z][a-z\d+.-]*:)?\/\//i.test(path)
  if (!base || whole)
    return path
  return path ? `${base.replace(/\/+$/, '')}/${path.replace(/^\/+/, '')}` : base
}

/**
 * However many calls find no login, one sign-in page opens. A page that was loading loads anew afterwards; one that
 * sent something keeps what was typed. Whoever comes back without a login isn't sent round in circles.
 */
function toSignIn(loading: boolean): never {
  const page = top.value
  if (page && !isAsking(page) && !page.route.path.startsWith('pages/user/login/')) {
    void askToSignIn(page).then((signedIn) => {
      storage.remove('backUrl')
      if (signedIn && loading)
        void renewPage(page)
    })
  }
  throw new Cancelled('token 不存在')
}

/** The visible page, or what covers it. */
const uppermost = () => [...top.value?.covers ?? []].at(-1) ?? top.value

function client({ withToken }: { withToken: boolean }) {
  async function send<T>(method: string, path: string, params?: Query, body?: BodyInit, type?: string): Promise<Reply & T> {
    const page = top.value
    const token = withToken ? storage.get('token') : ''
    if (withToken && !token)
      toSignIn(method === 'GET')
    const query = new URLSearchParams(texts(params)).toString()
    const address = join(host, path) + (query && `?${query}`)
    underway.value++
    try {
      const reply = await fetch(address, { method, body, headers: { ...token && { token }, ...type && { 'content-type': type } } })
      if (reply.status !== 200)
        throw new ConnectionFault(`${method} ${path} answered ${reply.status}`, reply.status, reply.status === 404)
      const data = await reply.json()
      page?.missing.delete(address)
      // A login that the server no longer knows would refuse everything until the user signed out by hand.
      if (withToken && data.code === 401) {
        if (storage.get('token') === token)
          storage.remove('token')
        toSignIn(method === 'GET')
      }
      return data
    }
    catch (fault) {
      if (fault instanceof Cancelled)
        throw fault
      const lost = fault instanceof ConnectionFault ? fault : new ConnectionFault(`${method} ${path} got no answer: ${fault}`)
      if (page && method === 'GET' && !lost.quiet)
        page.missing.add(address)
      throw lost
    }
    finally {
      underway.value--
    }
  }

  const sending = new Map<string, Promise<any>>()
  /** A second tap on the same button waits for the first, and ends there when that has led on: to a page, a question. */
  async function once<T>(method: string, path: string, body: object): Promise<Reply & T> {
    const text = JSON.stringify(body)
    const key = `${method} ${path} ${text}`
    const first = sending.get(key)
    if (!first) {
      const sent = send<T>(method, path, undefined, text, 'application/json').finally(() => sending.delete(key))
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

  return {
    get: <T = Record<string, any>>(path: string, params?: Query) => send<T>('GET', path, params),
    post: <T = Record<string, any>>(path: string, body: object = {}) => once<T>('POST', path, body),
    put: <T = Record<string, any>>(path: string, body: object = {}) => once<T>('PUT', path, body),
    upload<T = { fileInfo: { url: string, name: string } }>(path: string, file: Blob, { name = 'file', fields = {} as Record<string, string> } = {}) {
      const form = new FormData()
      Object.entries(fields).forEach(([key, value]) => form.append(key, value))
      form.append(name, file, file instanceof File ? file.name : 'picture.png')
      return send<T>('POST', path, undefined, form)
    },
  }
}

/** Asks as the signed-in user; a guest is led to sign in. */
export const http = client({ withToken: true })
/** Asks as anyone. */
export const httpNoToken = client({ withToken: false })

/** What guests may see as well has a path of its own for them. For a user it comes with their marks. */
export const forEveryone = (userPath: string, guestPath: string) => isLoggedIn() ? [http, userPath] as const : [httpNoToken, guestPath] as const

/** Whether the server agreed. Its reason is shown where it didn't. */
export function accepted({ code, msg }: Reply) {
  if (Number(code) !== 0)
    message(msg || '操作失败，请稍后再试')
  return Number(code) === 0
}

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
