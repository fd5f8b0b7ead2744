import type { Component } from 'vue'
import type { Shared } from './device'
import type { Route } from './routes'
import { computed, markRaw, onScopeDispose, reactive, shallowReactive } from 'vue'
import { dialogs } from './dialogs'
import { ConnectionFault, reportError } from './faults'
import { isTab } from './routes'

export type Hook = 'show' | 'hide' | 'pullDown'

/** A page on the stack. The same address opened twice is two of them. */
export interface OpenPage {
  key: number
  route: Route
  query: Record<string, string>
  /** The fields with which it was opened, whatever has become of them. */
  opened: Record<string, string>
  /** Missing until the page has come to the top once: pages below a reloaded one wait. */
  view?: Component
  /** Its code did not arrive. */
  failed?: boolean
  /** What it asked for and did not get, by address, and the moments at which that went wrong. */
  missing: Set<string>
  /** Why the server didn't give what the page is about. */
  refusal?: string
  /** Something that it asked for is shown to members alone. */
  needsLogin?: boolean
  /** The user has begun to do something here. */
  touched: boolean
  touch: () => void
  /** What runs here can't begin anew, such as a recording: nothing reloads the page, or offers to. */
  isHeld?: boolean
  hooks: Record<Hook, Set<() => unknown>>
  /** Asked before the page is left; `true` means it stays. */
  leaving?: () => boolean | Promise<boolean>
  /** Closes what lies over the page, the uppermost last. */
  covers: Set<() => void>
  /** Replaces the title of the route. */
  title?: string
  /** What friends get of it by the menu of an app that shows it. */
  shared?: Partial<Shared>
  /** What pages opened from here have handed back, if anything, by their path, until the user goes on. */
  answers: Map<string, [result: any, query: Record<string, string>]>
  /** Tells whoever opened it that it has closed. */
  closed: () => void
}

let keys = 0

/** The open pages, the visible one last. */
export const stack = shallowReactive<OpenPage[]>([])
/** Tab pages stay alive while others are looked at. */
export const livingTabs = shallowReactive(new Map<string, OpenPage>())
export const top = computed(() => stack.at(-1))

const listeners = new Set<() => void>()
/** Told after each change of the stack, of its addresses and of what covers it; the address bar follows by it. */
export function onNavigation(listener: () => void) {
  listeners.add(listener)
  onScopeDispose(() => listeners.delete(listener), true)
}
export const notifyNavigation = () => listeners.forEach(listener => listener())

/** What a page changes in the fields of its address stands there at once: loaded anew, it goes on with that. */
const kept = (query: Record<string, string>) => new Proxy({ ...query }, {
  set(fields, name, value) {
    Reflect.set(fields, name, value)
    notifyNavigation()
    return true
  },
  deleteProperty(fields, name) {
    Reflect.deleteProperty(fields, name)
    notifyNavigation()
    return true
  },
})

export function newPage(route: Route, query: Record<string, string>, closed: OpenPage['closed'] = () => {}): OpenPage {
  const page = reactive({
    key: ++keys,
    route: markRaw(route),
    query: markRaw(kept(query)),
    opened: markRaw(query),
    missing: shallowReactive(new Set()),
    covers: shallowReactive(new Set()),
    hooks: markRaw({ show: new Set(), hide: new Set(), pullDown: shallowReactive(new Set()) }),
    answers: shallowReactive(new Map()),
    closed: markRaw(closed),
    touched: false,
    touch: () => {
      page.touched = true
      page.answers.clear()
    },
  }) as OpenPage
  return page
}

/** Runs what a page does at such a moment. A failure is logged here, once for all pages. */
export function run(page: OpenPage | undefined, hook: Hook) {
  const works = [...page?.hooks[hook] ?? []]
  // Whoever comes back or pulls the page down asks for everything anew.
  if (works.length && hook !== 'hide')
    page!.missing.clear()
  return Promise.all(works.map(async (work) => {
    try {
      await work()
    }
    catch (fault) {
      if (fault instanceof ConnectionFault && !fault.quiet)
        page!.missing.add(hook)
      reportError(fault)
    }
  }))
}

/** Brings the page on top to life and tells both sides of the change. */
async function settle(before: OpenPage | undefined) {
  const page = top.value
  if (!page || page === before)
    return
  // What covered the last page while something ran there, for ever on a line that hangs, doesn't cover this one.
  dialogs.waiting = []
  void run(before, 'hide')
  if (page.view)
    return void run(page, 'show')
  await fetchView(page)
}

export async function fetchView(page: OpenPage) {
  page.failed = false
  try {
    const { default: view } = await page.route.page()
    page.view = markRaw(view)
  }
  catch (fault) {
    page.failed = true
    // The page itself says so, and offers to try again.
    console.error(fault)
  }
}

/** Every change of the stack goes through here. */
export function change(work: () => void) {
  const before = top.value
  work()
  const [lowest] = stack
  if (lowest && isTab(lowest.route.path))
    livingTabs.set(lowest.route.path, lowest)
  notifyNavigation()
  return settle(before)
}

/** Closes every page, as the end of the app does. */
export function resetPages() {
  stack.splice(0).forEach(page => page.closed())
  livingTabs.clear()
}
