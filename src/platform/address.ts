import type { OpenPage } from './stack'
import { findRoute } from './routes'
import { visiblePage } from './stack'

export type Query = Record<string, string | number | boolean | null | undefined>

/** Converts query fields to strings, and drops those that are undefined or null. */
export function queryToStrings(query: Query = {}): Record<string, string> {
  const defined = Object.entries(query).filter(([, value]) => value !== undefined && value !== null)
  return Object.fromEntries(defined.map(([key, value]) => [key, String(value)]))
}

export function address(path: string, query?: Query) {
  const text = new URLSearchParams(queryToStrings(query)).toString()
  return `/${path}${text && `?${text}`}`
}

export const addressOf = ({ route, query }: OpenPage) => address(route.path, query)

/**
 * Finds the route and the query of "/pages/cv/home?cvId=1", "pages/cv/home" or, relative to the page `base`, "home".
 * A second "?" counts as "&": some apps append their own fields to a shared link like that.
 */
export function resolveAddress(target: string, query?: Query, base = visiblePage.value) {
  const [path, text = ''] = target.split(/\?(.*)/s)
  const folder = base?.route.path.replace(/[^/]+$/, '') ?? ''
  const full = /^\/|^pages\//.test(path) ? path : `/${folder}${path}`
  const { pathname } = new URL(full.replace(/^\/*/, '/'), 'http://app')
  return {
    route: findRoute(pathname.slice(1)),
    query: { ...Object.fromEntries(new URLSearchParams(text.replaceAll('?', '&'))), ...queryToStrings(query) },
  }
}
