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
import { restartAt } from '@/platform/pages'
import { changeStack, newPage, resetPages, stack, tabPages } from '@/platform/stack'
import { resetStorage, storage } from '@/platform/storage'
import { startApp } from '@/start'
import { connectTo } from './network'
import { findControl, findField, textOf, visibleElements, waitUntilFound } from './visible'

afterEach(closeApp)

/** Shares a running import: Vite returns incomplete modules if they are imported again while they are loading. */
function importOnce(page: Route['page']): Route['page'] {
  let importing: ReturnType<typeof page> | undefined
  return () => importing ??= page().finally(() => importing = undefined)
}
// Routes of the same page must keep the same function, because the app compares them.
const pages = new Map(everyRoute.map(({ page }) => [page, importOnce(page)]))
everyRoute.forEach(route => route.page = pages.get(route.page)!)

let running: { app?: App, services: Services, closeConnection: () => Promise<void> } | undefined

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
  const server = createServer({ now: () => time ?? new Date(), address, channels })
  const { services } = server
  if (!samplePeople)
    deleteSampleResumes(services)
  const user = as && services.users.create(as)
  given?.(services, user)
  if (user)
    storage.set('token', services.sessions.start(user))

  const { close: closeConnection, ...connection } = connectTo(server)
  document.body.innerHTML = '<div id="app"></div>'
  running = { services, closeConnection }
  running.app = await startApp(() => restartAt(path))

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
    // `disconnect`, `reconnect`, `loseResponse` and `delayResponses`
    ...connection,
  }
}

async function closeApp() {
  const closing = running
  running = undefined
  const requestsEnded = closing?.closeConnection()
  closing?.app?.unmount()
  await requestsEnded
  // Lets the app handle the last responses.
  await new Promise(done => setTimeout(done))
  await closing?.services.printer.close()
  closing?.services.store.close()
  resetDialogs()
  resetPages()
  resetStorage()
}
