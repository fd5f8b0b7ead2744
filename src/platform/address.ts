import type { OpenPage } from './stack'
import { findRoute } from './routes'
import { top } from './stack'

export type Query = Record<string, string | number | boolean | null | undefined>

/** The fields as they travel in an address. Those without a value stay out of it. */
export function texts(query: Query = {}): Record<string, string> {
  const given = Object.entries(query).filter(([, value]) => value !== undefined && value !== null)
  return Object.fromEntries(given.map(([key, value]) => [key, String(value)]))
}

export function address(path: string, query?: Query) {
  const text = new URLSearchParams(texts(query)).toString()
  return `/${path}${text && `?${text}`}`
}

export const addressOf = ({ route, query }: OpenPage) => address(route.path, query)

/**
 * Reads "/pages/cv/home?cvId=1", "pages/cv/home" or, from a page of the same folder, "home". Whoever passes a link on
 * may have added a second "?" with fields of their own.
 */
export function locate(target: string, query?: Query, from = top.value) {
  const [path, text = ''] = target.split(/\?(.*)/s)
  const folder = from?.route.path.replace(/[^/]+$/, '') ?? ''
  const full = /^\/|^pages\//.test(path) ? path : `/${folder}${path}`
  const { pathname } = new URL(full.replace(/^\/*/, '/'), 'http://app')
  return {
    route: findRoute(pathname.slice(1)),
    query: { ...Object.fromEntries(new URLSearchParams(text.replaceAll('?', '&'))), ...texts(query) },
  }
}
