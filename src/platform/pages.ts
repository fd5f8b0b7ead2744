import type { Query } from './address'
import type { Shared } from './device'
import type { Route } from './routes'
import type { Hook, OpenPage } from './stack'
import { hasInjectionContext, inject, onMounted, onUnmounted, provide, watch, watchEffect } from 'vue'
import { address, locate } from './address'
import { toast } from './dialogs'
import { moveFocusInto } from './focus'
import { firstPage, isTab } from './routes'
import { change, livingTabs, newPage, notifyNavigation, stack, top } from './stack'

function wanted(target: string, query?: Query) {
  const found = locate(target, query)
  if (!found.route)
    toast('没有找到这个页面')
  return found as { route: Route | undefined, query: Record<string, string> }
}

/** Whether the app has a page that the server has named. */
export const pageExists = (target: string) => !!locate(target).route

/**
 * Opens a page on top, and ends once it closes. What it hands back comes by `onAnswer`. A tab is switched to.
 *
 * Phones drop pages while another app is open: after that nobody waits here any more, and the page below begins anew.
 */
export function openPage(target: string, query?: Query): Promise<void> {
  const { route, query: fields } = wanted(target, query)
  return new Promise((closed) => {
    if (!route)
      return closed()
    if (isTab(route.path))
      return switchTab(route.path).then(closed)
    void change(() => stack.push(newPage(route, fields, closed)))
  })
}

/**
 * Puts a page in the place of the visible one, or of as many as said, and of the same page just below. A tab stays
 * below it.
 */
export async function replacePage(target: string, query?: Query, pages = 1) {
  const { route, query: fields } = wanted(target, query)
  if (!route)
    return
  if (isTab(route.path))
    return switchTab(route.path)
  await change(() => {
    const lowest = stack[0] && isTab(stack[0].route.path) ? 1 : 0
    const [replaced, ...above] = stack.splice(Math.max(stack.length - pages, lowest))
    const below = top.value
    // Nobody goes back to where they are.
    const isTwin = below && [below.query, below.opened]
      .some(query => address(below.route.path, query) === address(route.path, fields))
    const twin = isTwin ? stack.pop() : undefined
    stack.push(newPage(route, fields, twin?.closed ?? replaced?.closed))
    if (twin)
      replaced?.closed()
    above.forEach(page => page.closed())
  })
}

/** The same page, as if it had only been waiting until now. It has heard what it was told. */
function anew(page: OpenPage) {
  const next = newPage(page.route, page.query, page.closed)
  page.answers.forEach((answer, path) => next.answers.set(path, answer))
  return next
}

/** Opens a page anew in its own place. */
export async function renewPage(page: OpenPage) {
  const place = stack.indexOf(page)
  if (place >= 0 && !page.isHeld)
    await change(() => stack.splice(place, 1, anew(page)))
}

/** Opens all pages anew, each once one goes back to it. */
export const renewAll = () => change(() => {
  livingTabs.clear()
  stack.splice(0, stack.length, ...stack.map(anew))
})

/** Leaves these pages open. Whoever waits for another one hears that it has closed. */
function closeAllBut(...pages: OpenPage[]) {
  stack.splice(0, stack.length, ...pages).forEach(page => page.closed())
}

/**
 * Closes everything and begins anew with one page. Those of `below` lie under it, each as new once one goes back to it.
 */
export async function restartAt(target: string, query?: Query, below: OpenPage[] = []) {
  const { route, query: fields } = wanted(target, query)
  if (!route)
    return
  await change(() => {
    livingTabs.clear()
    closeAllBut(...isTab(route.path) ? [] : below.map(page => newPage(page.route, page.query)), newPage(route, fields))
  })
}

/** Shows a tab as it was left, and closes the pages on top. */
export async function switchTab(target: string) {
  const { route } = wanted(target)
  if (route)
    await change(() => closeAllBut(livingTabs.get(route.path) ?? newPage(route, {})))
}

/** Closes the visible page, or as many as said, and hands `result` to the page below: see `onAnswer`. */
export async function goBack(result?: unknown, pages = 1) {
  const count = Math.min(pages, stack.length - 1)
  const closed = stack.slice(-count || -1)
  const { home = firstPage, asker = home } = top.value?.route ?? {}
  const moved = count < 1 ? restartAt(result === undefined ? home : asker) : change(() => stack.splice(-count))
  if (closed[0])
    top.value!.answers.set(closed[0].route.path, [result, closed[0].query])
  if (count > 0)
    closed.forEach(page => page.closed())
  await moved
}

/**
 * Back to the page that this one belongs to, by whichever of its addresses it was opened, past those between; where it
 * isn't open it takes the place of this one. `about` is the field that tells it from others of its kind, which may be
 * open, too.
 */
export function returnTo(target: string, query?: Query, about?: string) {
  const { route, query: fields } = locate(target, query)
  const isWanted = ({ route: { page, props }, query }: OpenPage) =>
    page === route?.page && props === route.props && (!about || query[about] === fields[about])
  const below = stack.slice(0, -1).findLastIndex(isWanted)
  return below < 0 ? replacePage(target, query) : goBack(undefined, stack.length - 1 - below)
}

/** What the back control does: the page may first ask, a page alone leads to its area's entry. */
export async function closeAndBack(pages = 1) {
  const page = top.value
  const uncover = [...page?.covers ?? []].at(-1)
  if (uncover) {
    uncover()
    return false
  }
  if (page?.leaving && await page.leaving())
    return false
  if (page === top.value)
    await goBack(undefined, pages)
  return true
}

const here = Symbol('page')
export const providePage = (page: OpenPage) => provide(here, page)

const ownPage = () => hasInjectionContext() ? inject<OpenPage | undefined>(here, undefined) : undefined

/** The page that a component stands on, if it stands on any: the support's chat has none. */
export const pageHere = () => ownPage() ?? top.value

/** The page that a component stands on. */
export function usePage() {
  const page = pageHere()
  if (!page)
    throw new Error('no page is open')
  return page
}

/**
 * The ways on from the page that this is called on. They are meant for what comes after a wait: whoever has gone
 * elsewhere by then stays there. `isHere` says whether they have stayed, for whatever else depends on that.
 */
export function useNavigation() {
  const page = usePage()
  const isHere = () => page === top.value
  return {
    isHere,
    goBack: async (result?: unknown, pages?: number) => (isHere() ? goBack(result, pages) : undefined),
    replacePage: async (target: string, query?: Query, pages?: number) =>
      (isHere() ? replacePage(target, query, pages) : undefined),
    returnTo: async (target: string, query?: Query, about?: string) =>
      (isHere() ? returnTo(target, query, about) : undefined),
    openPage: async (target: string, query?: Query) => (isHere() ? openPage(target, query) : undefined),
    switchTab: async (target: string) => (isHere() ? switchTab(target) : undefined),
  }
}

/**
 * Takes what a page opened from here hands back, with the fields of its address. It arrives in the same way when this
 * page was loaded anew meanwhile.
 *
 *     onAnswer('chooseJob', (job: PickedJob) => form.value.jobName = job.name)
 *     const chooseJob = () => openPage('chooseJob')
 */
export function onAnswer<Result>(target: string, take: (result: Result, query: Record<string, string>) => unknown) {
  const page = usePage()
  const { path = '' } = locate(target, {}, page).route ?? {}
  onMounted(() => watch(() => page.answers.get(path), (answer) => {
    if (answer && answer[0] !== undefined && page.answers.delete(path))
      void take(...answer)
  }, { immediate: true }))
}

/** The fields of the page's address. */
export const useQuery = <Fields extends string = string>() => usePage().query as Partial<Record<Fields, string>>

/**
 * Takes fields out of the page's address that say how it begins: loaded anew it goes on with what has come of them, and
 * opened with them once more it begins anew.
 */
export function forgetQuery(...fields: string[]) {
  const { query } = usePage()
  fields.forEach(field => delete query[field])
}

/** Gives the page another title than that of its route. */
export function setTitle(title: string) {
  usePage().title = title
}

/** What friends get of this page by the menu of an app that shows it. Without a `url` it leads to the page itself. */
export function useShared(shared: () => Partial<Shared> | undefined) {
  const page = usePage()
  watchEffect((onCleanup) => {
    page.shared = shared()
    onCleanup(() => page.shared = undefined)
  })
}

function hook(name: Hook) {
  return (work: () => unknown) => {
    const hooks = usePage().hooks[name]
    hooks.add(work)
    onUnmounted(() => hooks.delete(work))
  }
}

/** Each time the page becomes visible, the first time included. */
export const onShow = hook('show')
export const onHide = hook('hide')
/** The list is pulled down to renew it; the sign of waiting stays until `work` has ended. */
export const onPullDown = hook('pullDown')
/** The page is closed for good. */
export const onUnload = onUnmounted

/** Asked when the user goes back, by whatever key. Answer `true` to stay. */
export function onBack(leaving: () => boolean | Promise<boolean>) {
  const page = usePage()
  page.leaving = leaving
  onUnmounted(() => page.leaving = undefined)
}

/** While something covers the page, going back closes that and not the page. */
export function onBackClose(covered: () => boolean, close: () => void) {
  const page = ownPage()
  watch(covered, (open, _, onCleanup) => {
    const covers = (page ?? top.value)?.covers
    if (!open || !covers)
      return
    covers.add(close)
    notifyNavigation()
    const giveFocusBack = moveFocusInto()
    onCleanup(() => {
      covers.delete(close)
      notifyNavigation()
      giveFocusBack()
    })
  }, { immediate: true })
}
