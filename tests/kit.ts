import type { User } from '@domain/records'
import type { Services, Settings } from '@server/services'
import type { App } from 'vue'
import type { Route } from '@/platform/routes'
import { createServer } from '@server/app'
import { waitFor } from '@testing-library/dom'
import { afterEach } from 'vitest'
import { nextTick } from 'vue'
import { resetDialogs } from '@/platform/dialogs'
import { Cancelled } from '@/platform/errors'
import everyRoute from '@/platform/everyRoute'
import { restartAt } from '@/platform/pages'
import { changeStack, newPage, resetPages, stack, tabPages } from '@/platform/stack'
import { resetStorage, storage } from '@/platform/storage'
import { startApp } from '@/start'

afterEach(closeApp)

/** Shares a running import: Vite returns incomplete modules if they are imported again while they are loading. */
function importOnce(page: Route['page']): Route['page'] {
  let importing: ReturnType<typeof page> | undefined
  return () => importing ??= page().finally(() => importing = undefined)
}
// Routes of the same page must keep the same function, because the app compares them.
const pages = new Map(everyRoute.map(({ page }) => [page, importOnce(page)]))
everyRoute.forEach(route => route.page = pages.get(route.page)!)

let running: { app?: App, services: Services, releaseResponses: () => void } | undefined
const runningRequests = new Set<Promise<Response>>()

/** A user to sign in as. Add only fields that the test is about. */
export const student: Partial<User> = { tel: '13800000000', userName: '小红', nickName: '小红' }

interface Options {
  /** The fields of a user, who is created and signed in. Without it a guest opens the page. */
  as?: Partial<User>
  /** The server's time. */
  at?: string
  /** Puts records into the database before the page opens. */
  given?: (services: Services, user?: User) => void
  /** Keep the resumes of the sample users, for tests about them. */
  samplePeople?: boolean
  /** The public address of the server. Without it the server only accepts local requests. */
  address?: string
  /** Payment channels that take real money. */
  channels?: Settings['channels']
}

/** For example pages below the open one, and closed popups. Elements with a closing animation count as hidden. */
const isHidden = (element: Element) =>
  (element as HTMLElement).style?.display === 'none' || (element as HTMLElement).hidden || element.matches('[class*="-leave-"]')

function isVisible(element: Element | null): boolean {
  return !element || (!isHidden(element) && isVisible(element.parentElement))
}

/** The visible text of an element. */
const textOf = (element: Element) => read(element).replace(/\s+/g, ' ').trim()

function read(node: Node): string {
  if (node instanceof Element)
    return isHidden(node) ? '' : [...node.childNodes].map(read).join('')
  return node instanceof Text ? node.data : ''
}

const controls = 'button, a, label, [role=button], [role=tab], [role=radio], [role=checkbox], [role=switch], .van-cell, [data-tap]'

const visibleElements = (selector: string) => [...document.querySelectorAll(selector)].filter(isVisible)

/** Deletes the sample resumes and resets their ids, so that the first resume of a test has the id 1. */
function deleteSampleResumes({ store }: Services) {
  for (const kind of ['resume', 'resumeModule', 'resumeItem', 'skillEntry', 'cvBasic'] as const) {
    store.records(kind).remove({})
    store.run(`delete from sqlite_sequence where name = '${kind}'`)
  }
}

/** Opens the app with its real server, both in this process, and with a database in memory. */
export async function openApp(path: string, { as, at, given, samplePeople, address, channels }: Options = {}) {
  await closeApp()
  let time = at ? new Date(at) : undefined
  const { fetch, services } = createServer({ now: () => time ?? new Date(), address, channels })
  if (!samplePeople)
    deleteSampleResumes(services)
  const user = as && services.users.create(as)
  given?.(services, user)
  if (user)
    storage.set('token', services.sessions.start(user))

  const cookies = new Map<string, string>()
  let offline = false
  const lostResponses = { path: '', tries: 0 }
  const heldResponses = { path: '', release: [] as (() => void)[] }
  Object.defineProperty(navigator, 'onLine', { configurable: true, get: () => !offline })
  /** Requests of a closed app must not affect the next test. */
  function throwIfClosed() {
    if (running?.services !== services)
      throw new Cancelled('the app is closed')
  }
  globalThis.fetch = async (input, init) => {
    throwIfClosed()
    if (offline)
      throw new TypeError('fetch failed')
    const request = new Request(input as string, init)
    request.headers.set('cookie', [...cookies].map(pair => pair.join('=')).join('; '))
    const response = Promise.resolve(fetch(request))
    runningRequests.add(response)
    await response.finally(() => runningRequests.delete(response))
    throwIfClosed()
    if (lostResponses.tries > 0 && String(input).includes(lostResponses.path)) {
      lostResponses.tries--
      throw new TypeError('fetch failed')
    }
    if (heldResponses.path && String(input).includes(heldResponses.path)) {
      await new Promise<void>(release => heldResponses.release.push(release))
      throwIfClosed()
    }
    // Cookies are HTTP-only, so the simulated browser must store them itself.
    for (const cookie of (await response).headers.getSetCookie())
      cookies.set(...cookie.split(';')[0].split(/=(.*)/) as [string, string])
    return response
  }
  // Connects directly to the server, without a port.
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
  running = { services, releaseResponses: () => heldResponses.release.forEach(release => release()) }
  running.app = await startApp(() => restartAt(path))

  const waitUntilFound = <Found>(find: () => Found | undefined, description: string) => waitFor(() => {
    const found = find()
    if (!found)
      throw new Error(`${description} isn't visible on:\n${textOf(document.body)}`)
    return found
  })

  /**
   * Prefers a control with exactly this text or label, then any element with exactly this text, and then a control that
   * contains it. Of several elements it returns the one whose control has the shortest text.
   */
  function findControl(text: string) {
    const exact = visibleElements(controls)
      .filter(control => control.getAttribute('aria-label') === text || textOf(control) === text)
    const length = (element: Element) => textOf(element.closest(controls) ?? document.body).length
    const shortest = (elements: Element[]) => elements.reverse().sort((a, b) => length(a) - length(b))[0]
    const found = exact.at(-1)
      ?? shortest(visibleElements('body *').filter(element => textOf(element) === text))
      ?? shortest(visibleElements(controls).filter(control => textOf(control).includes(text)))
    return found as HTMLElement | undefined
  }

  function findField(label: string) {
    const fields = visibleElements('input:not([readonly]), textarea, [contenteditable=true]')
    const names = (field: Element) => ['placeholder', 'aria-label', 'name'].map(name => field.getAttribute(name))
    return fields.find(field => names(field).includes(label))
      ?? fields.find(field => textOf(field.closest('.van-field, label') ?? field).startsWith(label))
      ?? fields.find(field => field.getAttribute('placeholder')?.includes(label))
  }

  return {
    services,
    user: user!,
    /** Clicks a button, row or tab with this text. */
    async tap(text: string) {
      const control = await waitUntilFound(() => findControl(text), `"${text}" to tap`)
      // Vue ignores events from the millisecond in which their listener was added. `_vts` is its timestamp of an event.
      document.addEventListener('click', event => Object.assign(event, { _vts: Infinity }), { capture: true, once: true })
      control.click()
      await nextTick()
    },
    /** Types into the field with this label or placeholder. */
    async type(label: string, text: string) {
      const input = await waitUntilFound(() => findField(label), `a field "${label}"`) as HTMLInputElement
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
    /** Waits until the text is visible, on the page or as the value of a field. */
    async sees(text: string) {
      const isValue = () => visibleElements('input, textarea').some(field => (field as HTMLInputElement).value === text)
      await waitUntilFound(() => textOf(document.body).includes(text) || isValue(), `"${text}"`)
    },
    /** Waits until the text has disappeared from the page. Fields may still contain it. */
    async misses(text: string) {
      await waitFor(() => {
        if (textOf(document.body).includes(text))
          throw new Error(`"${text}" is still visible`)
      })
    },
    /** Selects files in the file dialog that the last tap has opened. */
    async chooses(...files: File[]) {
      const input = await waitUntilFound(() => [...document.querySelectorAll('input[type=file]')].at(-1), 'a choice of files')
      Object.defineProperty(input, 'files', { value: files })
      input.dispatchEvent(new Event('change'))
    },
    /** Waits until the visible page is this one. */
    at: (page: string) => waitFor(() => {
      const visible = visibleElements('[data-page]').at(-1)?.getAttribute('data-page')
      if (visible !== page.replace(/^\//, ''))
        throw new Error(`on ${visible} instead of ${page}`)
    }),
    /**
     * Reloads the app, as a phone does after it has unloaded it. Pages below the visible one load when they are shown.
     */
    async reload() {
      const newPages = stack.map(({ route, query }) => newPage(route, { ...query }))
      tabPages.clear()
      // An unloaded page doesn't run its hooks.
      stack.forEach(({ hooks }) => hooks.hide.clear())
      await changeStack(() => stack.splice(0, stack.length, ...newPages))
    },
    /** Sets the server's time. */
    clock: (text: string) => time = new Date(text),
    /** Makes all requests fail, as without a connection. */
    disconnect: () => void (offline = true),
    reconnect: () => void (offline = false),
    /**
     * The next request to this path reaches the server, but its response gets lost. By default also that of the retry.
     */
    loseResponse: (path: string, tries = 2) => Object.assign(lostResponses, { path, tries }),
    /**
     * Delays responses from this path. Returns an array of functions, one for each response, that deliver them. With ''
     * further responses aren't delayed any more.
     */
    delayResponses: (path: string) => Object.assign(heldResponses, { path }).release,
  }
}

async function closeApp() {
  const closing = running
  running = undefined
  closing?.app?.unmount()
  // Otherwise pending requests would keep the buttons of the next app in their loading state.
  closing?.releaseResponses()
  await Promise.allSettled(runningRequests)
  // Lets the app handle the last responses.
  await new Promise(done => setTimeout(done))
  await closing?.services.printer.close()
  closing?.services.store.close()
  resetDialogs()
  resetPages()
  resetStorage()
}
