import type { Component } from 'vue'
import pagePaths from 'virtual:page-paths'

/** One page: a row of the `routes.ts` in its folder below `pages/`. */
export interface Route {
  /** As "pages/cv/home", without a leading "/". */
  path: string
  page: () => Promise<{ default: Component }>
  /** The text of the title bar. Without one the page draws its own head. */
  title?: string
  /** What twins differ in. */
  props?: Record<string, unknown>
  /** Where the back control leads when nothing lies below the page. The home tab, as a rule. */
  home?: string
  /** Who gets what is chosen here when nothing lies below the page; else `home` does. */
  asker?: string
}

export interface Tab { path: string, text: string, icon: string }

/** Reached by switching to them, never opened on top of another page. */
export const tabs: Tab[] = [
  { path: 'pages/index/index', text: '首页', icon: 'i-tabler-home' },
  { path: 'pages/cv/index', text: '简历', icon: 'i-tabler-file-text' },
  { path: 'pages/recruitment/recommendPosition', text: '职位', icon: 'i-tabler-briefcase' },
  { path: 'pages/project/home', text: '项目', icon: 'i-tabler-rocket' },
  { path: 'pages/my/my', text: '我的', icon: 'i-tabler-user' },
]

export const firstPage = tabs[0].path

export const isTab = (path: string) => tabs.some(tab => tab.path === path)

const tabRows = import.meta.glob<{ default: Route[] }>('../pages/routes.ts', { eager: true })
const table = new Map<string, Route>()
pagePaths.forEach(path => table.set(path, { path, page: () => fetchPage(path) }))
Object.values(tabRows).flatMap(file => file.default).forEach(route => table.set(route.path, route))

/**
 * Whether there is such a page is known at once; its title and all else, when its row has come with the first of
 * them.
 */
export const findRoute = (path: string) => table.get(path)

/** The rows of all pages come with the first that is no tab, and so do the styles that no tab needs. */
async function fetchPage(path: string): ReturnType<Route['page']> {
  const [{ default: routes }] = await Promise.all([import('./everyRoute'), import('@/styles')])
  routes.forEach(route => Object.assign(table.get(route.path)!, route))
  return table.get(path)!.page()
}
