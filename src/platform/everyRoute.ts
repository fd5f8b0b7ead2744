import type { Route } from './routes'

const files = import.meta.glob<{ default: Route[] }>('../pages/**/routes.ts', { eager: true })

/** The rows of all pages. They are many: the app fetches them once its first page is there. */
export default Object.values(files).flatMap(file => file.default)
