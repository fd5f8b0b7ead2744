import type { Route } from './routes'

const files = import.meta.glob<{ default: Route[] }>('../pages/**/routes.ts', { eager: true })

/** The routes of all pages. As they are many, they only load with the first page that isn't a tab. */
export default Object.values(files).flatMap(file => file.default)
