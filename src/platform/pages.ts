import type { Query } from './address'
import type { ShareContent } from './device'
import type { Route } from './routes'
import type { Hook, OpenPage } from './stack'
import { hasInjectionContext, inject, onMounted, onUnmounted, provide, watch, watchEffect } from 'vue'
import { address, resolveAddress } from './address'
import { toast } from './dialogs'
import { moveFocusInto } from './focus'
import { firstPage, isTab } from './routes'
import { changeStack, newPage, notifyNavigation, stack, tabPages, visiblePage } from './stack'

function findPage(target: string, query?: Query) {
  const found = resolveAddress(target, query)
  if (!found.route)
    toast('没有找到这个页面')
  return found as { route: Route | undefined, query: Record<string, string> }
}

/** For links from the server, which may lead to pages that this version of the app lacks. */
export const pageExists = (target: string) => !!resolveAddress(target).route

/**
 * Opens a page on top of the others, or switches to a tab. Resolves once the page has closed. Use `onPageResult` for
 * the page's result: the phone may unload the app meanwhile, and this promise would be lost.
 */
export function openPage(target: string, query?: Query): Promise<void> {
  const { route, query: fields } = findPage(target, query)
  return new Promise((closed) => {
    if (!route)
      return closed()
    if (isTab(route.path))
      return switchTab(route.path).then(closed)
    void changeStack(() => stack.push(newPage(route, fields, closed)))
  })
}

/**
 * Opens a page in place of the visible one, or of the topmost `pages`. The page below is replaced too if it has the
 * same address as the new one. A tab at the bottom stays.
 */
export async function replacePage(target: string, query?: Query, pages = 1) {
  const { route, query: fields } = findPage(target, query)
  if (!route)
    return
  if (isTab(route.path))
    return switchTab(route.path)
  await changeStack(() => {
    const lowest = stack[0] && isTab(stack[0].route.path) ? 1 : 0
    const [replaced, ...above] = stack.splice(Math.max(stack.length - pages, lowest))
    const below = visiblePage.value
    // A page below with the same address is closed, too. Otherwise going back would lead to the same page again.
    const isSame = below && [below.query, below.initialQuery]
      .some(query => address(below.route.path, query) === address(route.path, fields))
    const duplicate = isSame ? stack.pop() : undefined
    stack.push(newPage(route, fields, duplicate?.onClosed ?? replaced?.onClosed))
    if (duplicate)
      replaced?.onClosed()
    above.forEach(page => page.onClosed())
  })
}

/** Creates a new instance of the page, with the results of other pages that it hasn't handled yet. */
function recreate(page: OpenPage) {
  const next = newPage(page.route, page.query, page.onClosed)
  page.results.forEach((result, path) => next.results.set(path, result))
  return next
}

/** Loads a page again, in its place on the stack. */
export async function reloadPage(page: OpenPage) {
  const index = stack.indexOf(page)
  if (index >= 0 && !page.preventsReload)
    await changeStack(() => stack.splice(index, 1, recreate(page)))
}

/** Loads all open pages again. Those below the visible one load when the user goes back to them. */
export const reloadAllPages = () => changeStack(() => {
  tabPages.clear()
  stack.splice(0, stack.length, ...stack.map(recreate))
})

/** Replaces all open pages, and resolves the promises of `openPage` that waited for them. */
function replaceStack(...pages: OpenPage[]) {
  stack.splice(0, stack.length, ...pages).forEach(page => page.onClosed())
}

/** Closes all pages and opens this one, on top of new instances of the pages `below`. */
export async function restartAt(target: string, query?: Query, below: OpenPage[] = []) {
  const { route, query: fields } = findPage(target, query)
  if (!route)
    return
  await changeStack(() => {
    tabPages.clear()
    replaceStack(...isTab(route.path) ? [] : below.map(page => newPage(page.route, page.query)), newPage(route, fields))
  })
}

/** Shows a tab in the state in which the user left it, and closes all pages on top. */
export async function switchTab(target: string) {
  const { route } = findPage(target)
  if (route)
    await changeStack(() => replaceStack(tabPages.get(route.path) ?? newPage(route, {})))
}

/** Closes the visible page, or the topmost `pages`. The page below gets `result` by `onPageResult`. */
export async function goBack(result?: unknown, pages = 1) {
  const count = Math.min(pages, stack.length - 1)
  const closed = stack.slice(-count || -1)
  const { home = firstPage, opener = home } = visiblePage.value?.route ?? {}
  const changed = count < 1 ? restartAt(result === undefined ? home : opener) : changeStack(() => stack.splice(-count))
  if (closed[0])
    visiblePage.value!.results.set(closed[0].route.path, [result, closed[0].query])
  if (count > 0)
    closed.forEach(page => page.onClosed())
  await changed
}

/**
 * Goes back to a page that is open below this one, or else replaces this one by it. Routes with the same component
 * count as the same page. `idField` names a query field that must match, too, where several such pages may be open.
 */
export function returnTo(target: string, query?: Query, idField?: string) {
  const { route, query: fields } = resolveAddress(target, query)
  const isTarget = ({ route: { page, props }, query }: OpenPage) =>
    page === route?.page && props === route.props && (!idField || query[idField] === fields[idField])
  const index = stack.slice(0, -1).findLastIndex(isTarget)
  return index < 0 ? replacePage(target, query) : goBack(undefined, stack.length - 1 - index)
}

/**
 * What the back button does: closes a popup if one is open, asks the page whether it may be left (see `onBack`), and
 * goes back. Returns whether the page was left.
 */
export async function closeAndBack(pages = 1) {
  const page = visiblePage.value
  const closePopup = [...page?.popups ?? []].at(-1)
  if (closePopup) {
    closePopup()
    return false
  }
  if (page?.beforeLeave && await page.beforeLeave())
    return false
  if (page === visiblePage.value)
    await goBack(undefined, pages)
  return true
}

const pageKey = Symbol('page')
export const providePage = (page: OpenPage) => provide(pageKey, page)

const injectPage = () => hasInjectionContext() ? inject<OpenPage | undefined>(pageKey, undefined) : undefined

/** The page of the calling component, or else the visible one. In `chat.html` there is none. */
export const currentPage = () => injectPage() ?? visiblePage.value

/** The page of the calling component. */
export function usePage() {
  const page = currentPage()
  if (!page)
    throw new Error('no page is open')
  return page
}

/**
 * Navigation that is safe after an `await`: it does nothing if the user has left the calling component's page
 * meanwhile. `isHere` tells whether that page is still visible.
 */
export function useNavigation() {
  const page = usePage()
  const isHere = () => page === visiblePage.value
  return {
    isHere,
    goBack: async (result?: unknown, pages?: number) => (isHere() ? goBack(result, pages) : undefined),
    replacePage: async (target: string, query?: Query, pages?: number) =>
      (isHere() ? replacePage(target, query, pages) : undefined),
    returnTo: async (target: string, query?: Query, idField?: string) =>
      (isHere() ? returnTo(target, query, idField) : undefined),
    openPage: async (target: string, query?: Query) => (isHere() ? openPage(target, query) : undefined),
    switchTab: async (target: string) => (isHere() ? switchTab(target) : undefined),
  }
}

/**
 * Handles the result that a page opened from here passes to `goBack`, along with that page's query. This also works if
 * this page was reloaded in between.
 *
 *     onPageResult('/pages/personality/chooseJob', (job: PickedJob) => form.value.jobName = job.name)
 *     const chooseJob = () => openPage('/pages/personality/chooseJob')
 */
export function onPageResult<Result>(
  target: string,
  handle: (result: Result, query: Record<string, string>) => unknown,
) {
  const page = usePage()
  const { path = '' } = resolveAddress(target, {}, page).route ?? {}
  onMounted(() => watch(() => page.results.get(path), (result) => {
    if (result && result[0] !== undefined && page.results.delete(path))
      void handle(...result)
  }, { immediate: true }))
}

/** The query of the page's address. Changes to it appear in the address bar. */
export const useQuery = <Fields extends string = string>() => usePage().query as Partial<Record<Fields, string>>

/** Removes fields from the page's address that must only take effect once, and not again after a reload. */
export function forgetQuery(...fields: string[]) {
  const { query } = usePage()
  fields.forEach(field => delete query[field])
}

/** Replaces the title of the page's route. */
export function setTitle(title: string) {
  usePage().title = title
}

/**
 * Sets what is shared by the menu of the app around this one, such as WeChat. Without a `url` it links to this page.
 */
export function useShareContent(shared: () => Partial<ShareContent> | undefined) {
  const page = usePage()
  watchEffect((onCleanup) => {
    page.shared = shared()
    onCleanup(() => page.shared = undefined)
  })
}

function hook(name: Hook) {
  return (callback: () => unknown) => {
    const hooks = usePage().hooks[name]
    hooks.add(callback)
    onUnmounted(() => hooks.delete(callback))
  }
}

/** Runs each time the page becomes visible, the first time included. */
export const onShow = hook('show')
export const onHide = hook('hide')
/** Runs when the user pulls the page down to refresh it. The spinner stays until the callback has finished. */
export const onPullDown = hook('pullDown')
/** Runs when the page is closed for good. */
export const onUnload = onUnmounted

/** Calls `beforeLeave` when the user wants to go back. It returns `true` to stay on the page. */
export function onBack(beforeLeave: () => boolean | Promise<boolean>) {
  const page = usePage()
  page.beforeLeave = beforeLeave
  onUnmounted(() => page.beforeLeave = undefined)
}

/** While a popup is open, going back calls `close` and doesn't leave the page. */
export function closeOnBack(isOpen: () => boolean, close: () => void) {
  const page = injectPage()
  watch(isOpen, (open, _, onCleanup) => {
    const popups = (page ?? visiblePage.value)?.popups
    if (!open || !popups)
      return
    popups.add(close)
    notifyNavigation()
    const restoreFocus = moveFocusInto()
    onCleanup(() => {
      popups.delete(close)
      notifyNavigation()
      restoreFocus()
    })
  }, { immediate: true })
}
