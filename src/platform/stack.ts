import type { Component } from 'vue'
import type { ShareContent } from './device'
import type { Route } from './routes'
import { computed, markRaw, onScopeDispose, reactive, shallowReactive } from 'vue'
import { dialogs } from './dialogs'
import { ConnectionError, reportError } from './errors'
import { isTab } from './routes'

export type Hook = 'show' | 'hide' | 'pullDown'

/** An open page. The same address may be open several times. */
export interface OpenPage {
  key: number
  route: Route
  query: Record<string, string>
  /** The query with which the page was opened. `query` may have changed since. */
  initialQuery: Record<string, string>
  /** The component of the page. Undefined until the page is first visible: after a reload, pages below load later. */
  view?: Component
  /** Whether the component couldn't be loaded. */
  failed?: boolean
  /** What couldn't be loaded for lack of a connection: the addresses of requests, and the names of hooks. */
  failedLoads: Set<string>
  /** Why the server refused to send the page's content. */
  refusal?: string
  /** Whether some of its content is only for signed-in users. */
  needsLogin?: boolean
  /** Whether the user has tapped or typed something on the page. */
  touched: boolean
  touch: () => void
  /** Whether something on the page must not be interrupted, such as a recording. */
  preventsReload?: boolean
  hooks: Record<Hook, Set<() => unknown>>
  /** Called when the user wants to go back. Returns `true` to stay on the page. */
  beforeLeave?: () => boolean | Promise<boolean>
  /** Functions that close the open popups of the page, the topmost last. */
  popups: Set<() => void>
  /** Replaces the title of the route. */
  title?: string
  /** What is shared by the menu of the app around this one, such as WeChat. */
  shared?: Partial<ShareContent>
  /** The results of pages opened from here, by their path. Discarded when the user does something else. */
  results: Map<string, [result: any, query: Record<string, string>]>
  /** Resolves the promise of `openPage`. */
  onClosed: () => void
}

let lastKey = 0

/** The open pages, from the lowest to the visible one. */
export const stack = shallowReactive<OpenPage[]>([])
/** The tab pages opened so far, by path. They stay mounted while others are visible. */
export const tabPages = shallowReactive(new Map<string, OpenPage>())
export const visiblePage = computed(() => stack.at(-1))
/** The earlier name of `visiblePage`, for test tools outside this repository. */
export { visiblePage as top }

const listeners = new Set<() => void>()
/** Calls the listener after each change of the stack, of a page's query and of its popups. */
export function onNavigation(listener: () => void) {
  listeners.add(listener)
  onScopeDispose(() => listeners.delete(listener), true)
}
export const notifyNavigation = () => listeners.forEach(listener => listener())

/** A query whose changes appear in the address bar at once, so that they survive a reload. */
const observedQuery = (query: Record<string, string>) => new Proxy({ ...query }, {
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

export function newPage(route: Route, query: Record<string, string>, onClosed: OpenPage['onClosed'] = () => {}): OpenPage {
  const page = reactive({
    key: ++lastKey,
    route: markRaw(route),
    query: markRaw(observedQuery(query)),
    initialQuery: markRaw(query),
    failedLoads: shallowReactive(new Set()),
    popups: shallowReactive(new Set()),
    hooks: markRaw({ show: new Set(), hide: new Set(), pullDown: shallowReactive(new Set()) }),
    results: shallowReactive(new Map()),
    onClosed: markRaw(onClosed),
    touched: false,
    touch: () => {
      page.touched = true
      page.results.clear()
    },
  }) as OpenPage
  return page
}

/** Runs a page's callbacks for a hook, and reports their errors. */
export function runHooks(page: OpenPage | undefined, hook: Hook) {
  const callbacks = [...page?.hooks[hook] ?? []]
  // The hooks 'show' and 'pullDown' load the page's content again, so earlier failures don't matter any more.
  if (callbacks.length && hook !== 'hide')
    page!.failedLoads.clear()
  return Promise.all(callbacks.map(async (callback) => {
    try {
      await callback()
    }
    catch (error) {
      if (error instanceof ConnectionError && !error.quiet)
        page!.failedLoads.add(hook)
      reportError(error)
    }
  }))
}

/** If another page is visible now, runs the hooks of both pages and loads the new one. */
async function showTopPage(before: OpenPage | undefined) {
  const page = visiblePage.value
  if (!page || page === before)
    return
  // Removes the spinners of the previous page, which may still wait for a response.
  dialogs.waiting = []
  void runHooks(before, 'hide')
  if (page.view)
    return void runHooks(page, 'show')
  await fetchView(page)
}

export async function fetchView(page: OpenPage) {
  page.failed = false
  try {
    const { default: view } = await page.route.page()
    page.view = markRaw(view)
  }
  catch (error) {
    page.failed = true
    // `App.vue` shows a message in place of the page.
    console.error(error)
  }
}

/** Every change of the stack must be made within this function. */
export function changeStack(change: () => void) {
  const before = visiblePage.value
  change()
  const [lowest] = stack
  if (lowest && isTab(lowest.route.path))
    tabPages.set(lowest.route.path, lowest)
  notifyNavigation()
  return showTopPage(before)
}

/** Closes all pages, for tests. */
export function resetPages() {
  stack.splice(0).forEach(page => page.onClosed())
  tabPages.clear()
}
