import type { User } from '@domain/records'
import type { Services, Settings } from '@server/services'
import type { App } from 'vue'
import type { Route } from '@/platform/routes'
import { createServer } from '@server/app'
import { waitFor } from '@testing-library/dom'
import { afterEach } from 'vitest'
import { nextTick } from 'vue'
import { resetDialogs } from '@/platform/dialogs'
import everyRoute from '@/platform/everyRoute'
import { Cancelled } from '@/platform/faults'
import { restartAt } from '@/platform/pages'
import { change, livingTabs, newPage, resetPages, stack } from '@/platform/stack'
import { resetStorage, storage } from '@/platform/storage'
import { startApp } from '@/start'

afterEach(closeApp)

/** Vite gives half a module to whoever asks for it a second time while it is on its way, be it for the test before. */
function askedOnce(page: Route['page']): Route['page'] {
  let coming: ReturnType<typeof page> | undefined
  return () => coming ??= page().finally(() => coming = undefined)
}
// The app knows by it which addresses show the same page.
const pages = new Map(everyRoute.map(({ page }) => [page, askedOnce(page)]))
everyRoute.forEach(route => route.page = pages.get(route.page)!)

let running: { app?: App, services: Services, letCome: () => void } | undefined
const underway = new Set<Promise<Response>>()

/** A user to sign in as. Name only what the test is about. */
export const student: Partial<User> = { tel: '13800000000', userName: '小红', nickName: '小红' }

interface Opened {
  /** The fields of a user, who is created and signed in. Without it a guest looks at the page. */
  as?: Partial<User>
  /** The time by the server's clock. */
  at?: string
  /** Puts records into the database before the page opens. */
  given?: (services: Services, user?: User) => void
  /** The test is about them: they keep their resumes. */
  samplePeople?: boolean
  /** Where others reach the server. Without it the app is for this machine alone. */
  address?: string
  /** What takes real money. */
  channels?: Settings['channels']
}

/** Such as the pages below the open one, and closed popups. What is sliding away can't be tapped any more. */
const isHidden = (element: Element) =>
  (element as HTMLElement).style?.display === 'none' || (element as HTMLElement).hidden || element.matches('[class*="-leave-"]')

function isVisible(element: Element | null): boolean {
  return !element || (!isHidden(element) && isVisible(element.parentElement))
}

/** Text that stands on an element, as a person reads it: without what is hidden there. */
const textOf = (element: Element) => read(element).replace(/\s+/g, ' ').trim()

function read(node: Node): string {
  if (node instanceof Element)
    return isHidden(node) ? '' : [...node.childNodes].map(read).join('')
  return node instanceof Text ? node.data : ''
}

const controls = 'button, a, label, [role=button], [role=tab], [role=radio], [role=checkbox], [role=switch], .van-cell, [data-tap]'

const all = (selector: string) => [...document.querySelectorAll(selector)].filter(isVisible)

/** Sample people have resumes, too. Whoever a test signs in shall have the first one, so that addresses can name it. */
function makeRoom({ store }: Services) {
  for (const kind of ['resume', 'resumeModule', 'resumeItem', 'skillEntry', 'cvBasic'] as const) {
    store.records(kind).remove({})
    store.run(`delete from sqlite_sequence where name = '${kind}'`)
  }
}

/** Opens the real app on the real server, both in this process and with a database in memory. */
export async function openApp(path: string, { as, at, given, samplePeople, address, channels }: Opened = {}) {
  await closeApp()
  let time = at ? new Date(at) : undefined
  const { fetch, services } = createServer({ now: () => time ?? new Date(), address, channels })
  if (!samplePeople)
    makeRoom(services)
  const user = as && services.users.create(as)
  given?.(services, user)
  if (user)
    storage.set('token', services.sessions.start(user))

  const cookies = new Map<string, string>()
  let offline = false
  const unheard = { path: '', tries: 0 }
  const held = { path: '', answers: [] as (() => void)[] }
  Object.defineProperty(navigator, 'onLine', { configurable: true, get: () => !offline })
  const gone = () => running?.services !== services
  /** A page that is gone asks and hears nothing any more. */
  function never(): never {
    throw new Cancelled('the app is closed')
  }
  globalThis.fetch = async (input, init) => {
    if (gone())
      return never()
    if (offline)
      throw new TypeError('fetch failed')
    const request = new Request(input as string, init)
    request.headers.set('cookie', [...cookies].map(pair => pair.join('=')).join('; '))
    const answer = Promise.resolve(fetch(request))
    underway.add(answer)
    await answer.finally(() => underway.delete(answer))
    if (gone())
      return never()
    if (unheard.tries > 0 && String(input).includes(unheard.path)) {
      unheard.tries--
      throw new TypeError('fetch failed')
    }
    if (held.path && String(input).includes(held.path)) {
      await new Promise<void>(come => held.answers.push(come))
      if (gone())
        return never()
    }
    // What no script reads, and the browser sends by itself.
    for (const cookie of (await answer).headers.getSetCookie())
      cookies.set(...cookie.split(';')[0].split(/=(.*)/) as [string, string])
    return answer
  }
  // The server's end of a socket, without a port between.
  globalThis.WebSocket = class {
    onopen?: () => void
    onmessage?: (event: { data: string }) => void
    private stop?: () => void
    constructor() {
      queueMicrotask(() => this.onopen?.())
    }

    send = (token: string) => this.stop = services.live.listen(token, data => this.onmessage?.({ data }))
    close = () => this.stop?.()
  } as any
  document.body.innerHTML = '<div id="app"></div>'
  running = { services, letCome: () => held.answers.forEach(come => come()) }
  running.app = await startApp(() => restartAt(path))

  const find = <Found>(look: () => Found | undefined, what: string) => waitFor(() => {
    const found = look()
    if (!found)
      throw new Error(`${what} is not to be seen on:\n${textOf(document.body)}`)
    return found
  })

  /** What bears exactly this name, wherever it stands, goes before what only holds the text; of several the barest. */
  function control(text: string) {
    const named = all(controls).filter(one => one.getAttribute('aria-label') === text || textOf(one) === text)
    const length = (one: Element) => textOf(one.closest(controls) ?? document.body).length
    const barest = (found: Element[]) => found.reverse().sort((a, b) => length(a) - length(b))[0]
    return (named.at(-1) ?? barest(all('body *').filter(one => textOf(one) === text))
      ?? barest(all(controls).filter(one => textOf(one).includes(text)))) as HTMLElement | undefined
  }

  function field(label: string) {
    const fields = all('input:not([readonly]), textarea, [contenteditable=true]')
    return fields.find(one => [one.getAttribute('placeholder'), one.getAttribute('aria-label'), one.getAttribute('name')].includes(label))
      ?? fields.find(one => textOf(one.closest('.van-field, label') ?? one).startsWith(label))
      ?? fields.find(one => one.getAttribute('placeholder')?.includes(label))
  }

  return {
    services,
    user: user!,
    /** Taps what bears this text: a button, a row, a tab. */
    async tap(text: string) {
      const shown = await find(() => control(text), `"${text}" to tap`)
      // Vue doesn't hear a tap in the very millisecond in which something was drawn. No person is that quick.
      document.addEventListener('click', tap => Object.assign(tap, { _vts: Infinity }), { capture: true, once: true })
      shown.click()
      await nextTick()
    },
    /** Types into the field with this label or hint. */
    async type(label: string, text: string) {
      const input = await find(() => field(label), `a field "${label}"`) as HTMLInputElement
      input.focus()
      if (input.isContentEditable)
        input.innerHTML = text
      else
        input.value = text
      input.dispatchEvent(new Event('input', { bubbles: true }))
      input.dispatchEvent(new Event('change', { bubbles: true }))
      input.blur()
      await nextTick()
    },
    /** Waits until the text stands on the screen, in a field included. */
    async sees(text: string) {
      await find(() => textOf(document.body).includes(text) || all('input, textarea').some(one => (one as HTMLInputElement).value === text), `"${text}"`)
    },
    /** Waits until the text is gone; a field may still hold it. */
    async misses(text: string) {
      await waitFor(() => {
        if (textOf(document.body).includes(text))
          throw new Error(`"${text}" still stands there`)
      })
    },
    /** Hands files to the field that the last tap opened. */
    async chooses(...files: File[]) {
      const input = await find(() => [...document.querySelectorAll('input[type=file]')].at(-1), 'a choice of files')
      Object.defineProperty(input, 'files', { value: files })
      input.dispatchEvent(new Event('change'))
    },
    /** Waits until the visible page is this one. */
    at: (page: string) => waitFor(() => {
      const shown = all('[data-page]').at(-1)?.getAttribute('data-page')
      if (shown !== page.replace(/^\//, ''))
        throw new Error(`on ${shown} instead of ${page}`)
    }),
    /** A phone has dropped the app meanwhile, and loads it anew: pages below begin again once one goes back to them. */
    async reload() {
      const anew = stack.map(({ route, query }) => newPage(route, { ...query }))
      livingTabs.clear()
      // What is dropped does nothing more.
      stack.forEach(({ hooks }) => hooks.hide.clear())
      await change(() => stack.splice(0, stack.length, ...anew))
    },
    /** Moves the server's clock. */
    clock: (text: string) => time = new Date(text),
    /** Takes the connection away, or gives it back. */
    lose: (gone = true) => offline = gone,
    /** The next call to this path arrives, and its answer is lost on the way: with 1 only the first of both tries. */
    loseAnswer: (path: string, tries = 2) => Object.assign(unheard, { path, tries }),
    /** Answers from this path wait on the line until they are called; with '' the next ones come at once again. */
    holdAnswers: (path: string) => Object.assign(held, { path }).answers,
  }
}

async function closeApp() {
  const closing = running
  running = undefined
  closing?.app?.unmount()
  // Whatever is still on the line would keep the buttons of the next app busy.
  closing?.letCome()
  await Promise.allSettled(underway)
  // What a late answer leads to belongs to this app, too.
  await new Promise(done => setTimeout(done))
  await closing?.services.printer.close()
  closing?.services.store.close()
  resetDialogs()
  resetPages()
  resetStorage()
}
