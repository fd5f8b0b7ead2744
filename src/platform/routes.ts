import type { Component } from 'vue'
import pagePaths from 'virtual:page-paths'

/** A page. Each folder below `pages/` lists its own in `routes.ts`. */
export interface Route {
  /** The path without a leading "/", such as "pages/cv/home". */
  path: string
  page: () => Promise<{ default: Component }>
  /** The text of the title bar. Without one the page has a header of its own. */
  title?: string
  /** Distinguishes routes that share a component. */
  props?: Record<string, unknown>
  /** Where the back button leads when no page lies below this one. By default the home tab. */
  home?: string
  /**
   * The page that usually opens this one. It gets the result (see `onPageResult`) when no page lies below, for example
   * because it was opened by a link. By default `home`.
   */
  opener?: string
}

export interface Tab { path: string, text: string, icon: string }

/** The pages of the tab bar. They are never opened on top of another page. */
export const tabs: Tab[] = [
  { path: 'pages/index/index', text: '首页', icon: 'i-tabler-home' },
  { path: 'pages/cv/index', text: '简历', icon: 'i-tabler-file-text' },
  { path: 'pages/recruitment/recommendPosition', text: '职位', icon: 'i-tabler-briefcase' },
  { path: 'pages/project/home', text: '项目', icon: 'i-tabler-rocket' },
  { path: 'pages/my/my', text: '我的', icon: 'i-tabler-user' },
]

export const firstPage = tabs[0].path

export const isTab = (path: string) => tabs.some(tab => tab.path === path)

const tabRoutes = import.meta.glob<{ default: Route[] }>('../pages/routes.ts', { eager: true })
const routesByPath = new Map<string, Route>()
pagePaths.forEach(path => routesByPath.set(path, { path, page: () => fetchPage(path) }))
Object.values(tabRoutes).flatMap(file => file.default).forEach(route => routesByPath.set(route.path, route))

/**
 * Finds the route of a path. Until the first page that isn't a tab has loaded, the routes of such pages have no title
 * and no other properties.
 */
export const findRoute = (path: string) => routesByPath.get(path)

/** The first page that isn't a tab also loads the properties of all routes, and the styles that tabs don't need. */
async function fetchPage(path: string): ReturnType<Route['page']> {
  const [{ default: routes }] = await Promise.all([import('./everyRoute'), import('@/styles')])
  routes.forEach(route => Object.assign(routesByPath.get(route.path)!, route))
  return routesByPath.get(path)!.page()
}
