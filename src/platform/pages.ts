import type { Component } from 'vue'
import type { Route } from './routes'
import { computed, hasInjectionContext, inject, markRaw, onUnmounted, provide, reactive, shallowReactive, watch } from 'vue'
import { ConnectionFault, report } from './faults'
import { findRoute, firstPage, isTab } from './routes'

export type Query = Record<string, string | number | boolean | null | undefined>

type Hook = 'show' | 'hide' | 'pullDown' | 'reachBottom'

/** A page on the stack. The same address opened twice is two of them. */
export interface OpenPage {
  key: number
  route: Route
  query: Record<string, string>
  /** Missing until the page has come to the top once: pages below a reloaded one wait. */
  view?: Component
  /** Its code, or something that it asked for, did not arrive. */
  failed?: boolean
  hooks: Record<Hook, Set<() => unknown>>
  /** Asked before the page is left; `true` means it stays. */
  leaving?: () => boolean | Promise<boolean>
  /** Closes what lies over the page, the uppermost last. */
  covers: Set<() => void>
  /** Replaces the title of the route. */
  title?: string
  answer: (result: any) => void
}

let keys = 0

/** The open pages, the visible one last. */
export const stack = shallowReactive<OpenPage[]>([])
/** Tab pages stay alive while others are looked at. */
export const livingTabs = shallowReactive(new Map<string, OpenPage>())
export const top = computed(() => stack.at(-1))

export function address(path: string, query: Query = {}) {
  const fields = Object.entries(query).filter(([, value]) => value !== undefined && value !== null)
  const text = new URLSearchParams(fields.map(([key, value]) => [key, String(value)])).toString()
  return `/${path}${text && `?${text}`}`
}

export const addressOf = ({ route, query }: OpenPage) => address(route.path, query)

/** Reads "/pages/cv/home?cvId=1", "pages/cv/home" or, from a page of the same folder, "home". */
export function locate(target: string, query: Query = {}) {
  const [path, text = ''] = target.split(/\?(.*)/s)
  const folder = top.value?.route.path.replace(/[^/]+$/, '') ?? ''
  const full = /^\/|^pages\//.test(path) ? path : `/${folder}${path}`
  const { pathname } = new URL(full.replace(/^\/*/, '/'), 'http://app')
  const given = Object.entries(query).filter(([, value]) => value !== undefined && value !== null)
  return {
    route: findRoute(pathname.slice(1)),
    query: { ...Object.fromEntries(new URLSearchParams(text)), ...Object.fromEntries(given.map(([key, value]) => [key, String(value)])) },
  }
}

export function newPage(route: Route, query: Record<string, string>, answer: OpenPage['answer'] = () => {}): OpenPage {
  return reactive({
    key: ++keys,
    route: markRaw(route),
    query: markRaw(query),
    covers: markRaw(new Set()),
    hooks: markRaw({ show: new Set(), hide: new Set(), pullDown: shallowReactive(new Set()), reachBottom: new Set() }),
    answer: markRaw(answer),
  }) as OpenPage
}

/** Runs what a page does at such a moment. A failure is logged here, once for all pages. */
export function run(page: OpenPage | undefined, hook: Hook) {
  if (page)
    page.failed = false
  return Promise.all([...page?.hooks[hook] ?? []].map(async (work) => {
    try {
      await work()
    }
    catch (fault) {
      page!.failed ||= fault instanceof ConnectionFault && !fault.quiet
      report(fault)
    }
  }))
}

/** Brings the page on top to life and tells both sides of the change. */
async function settle(before: OpenPage | undefined) {
  const page = top.value
  if (!page || page === before)
    return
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
    report(fault, '页面加载失败，请检查网络后重试')
  }
}

const listeners = new Set<() => void>()
/** Told after each change of the stack and of what covers it; the address bar follows by it. */
export const onNavigation = (listener: () => void) => listeners.add(listener)
const tellOfChange = () => listeners.forEach(listener => listener())

function change(work: () => void) {
  const before = top.value
  work()
  tellOfChange()
  return settle(before)
}

let missing = (_path: string) => {}
/** What is said when a page is asked for that this app doesn't have. */
export const onMissingPage = (say: typeof missing) => missing = say

function wanted(target: string, query?: Query) {
  const found = locate(target, query)
  if (!found.route)
    missing(target)
  return found as { route: Route | undefined, query: Record<string, string> }
}

/** Opens a page on top and answers what it hands back when it closes. A tab is switched to. */
export function openPage<Result = unknown>(target: string, query?: Query): Promise<Result | undefined> {
  const { route, query: fields } = wanted(target, query)
  return new Promise((answer) => {
    if (!route)
      return answer(undefined)
    if (isTab(route.path))
      return switchTab(route.path).then(() => answer(undefined))
    void change(() => stack.push(newPage(route, fields, answer)))
  })
}

/** Puts a page in the place of the visible one. A tab stays below it. */
export async function replacePage(target: string, query?: Query) {
  const { route, query: fields } = wanted(target, query)
  if (!route)
    return
  if (isTab(route.path))
    return switchTab(route.path)
  await change(() => {
    const replaced = top.value && !isTab(top.value.route.path) ? stack.pop() : undefined
    stack.push(newPage(route, fields, replaced?.answer))
  })
}

/** Opens a page anew in its own place, as if it had only been waiting until now. */
export async function renewPage(page: OpenPage) {
  const place = stack.indexOf(page)
  if (place < 0)
    return
  const fresh = newPage(page.route, page.query, page.answer)
  if (livingTabs.get(page.route.path) === page)
    livingTabs.set(page.route.path, fresh)
  await change(() => stack.splice(place, 1, fresh))
}

/** Closes everything and begins anew with one page. */
export async function restartAt(target: string, query?: Query) {
  const { route, query: fields } = wanted(target, query)
  if (!route)
    return
  await change(() => {
    livingTabs.clear()
    const page = newPage(route, fields)
    if (isTab(route.path))
      livingTabs.set(route.path, page)
    stack.splice(0, stack.length, page)
  })
}

/** Shows a tab as it was left, and closes the pages on top. */
export async function switchTab(target: string) {
  const { route } = wanted(target)
  if (!route)
    return
  await change(() => {
    const page = livingTabs.get(route.path) ?? newPage(route, {})
    livingTabs.set(route.path, page)
    stack.splice(0, stack.length, page)
  })
}

/** Closes the visible page, or as many as said, and hands `result` to whoever opened it. */
export async function goBack(result?: unknown, pages = 1) {
  const count = Math.min(pages, stack.length - 1)
  if (count < 1)
    return restartAt(top.value?.route.home ?? firstPage)
  const closed = stack.slice(-count)
  const moved = change(() => stack.splice(-count))
  closed.forEach((page, index) => page.answer(index === 0 ? result : undefined))
  await moved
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

/** The page that a component stands on. */
export function usePage() {
  const page = ownPage() ?? top.value
  if (!page)
    throw new Error('no page is open')
  return page
}

/** The fields of the page's address. */
export const useQuery = <Fields extends string = string>() => usePage().query as Partial<Record<Fields, string>>

/** Gives the page another title than that of its route. */
export function setTitle(title: string) {
  usePage().title = title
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
export const onReachBottom = hook('reachBottom')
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
    tellOfChange()
    onCleanup(() => {
      covers.delete(close)
      tellOfChange()
    })
  }, { immediate: true })
}

/** Closes every page, as the end of the app does. */
export function resetPages() {
  stack.splice(0)
  livingTabs.clear()
  listeners.clear()
}
