import type { Route } from './routes'

const files = import.meta.glob<{ default: Route[] }>('../pages/**/routes.ts', { eager: true })

/** The routes of all pages. They load after the first page, because they are many. */
export default Object.values(files).flatMap(file => file.default)
