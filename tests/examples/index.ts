import type { User } from '@domain/records'
import type { Services } from '@server/services'
import type { Query } from '@/platform/address'
import type { Keys } from '@/platform/storage'
import { withOnlineResume } from '../onlineResume'

/**
 * How to open the pages of one subject so that they have content. Each file in this folder is for one subject, and also
 * creates the records. The keys of `pages` and `storage` are beginnings of page paths. The longest match wins.
 */
export interface Examples {
  /** The query with which a page is opened. */
  pages: Record<string, Query>
  /** Data that earlier pages would have stored on the device. */
  storage?: Record<string, Partial<Keys>>
  /** Pages that redirect, and their targets. If a redirect may take a while, the page itself is also a target. */
  redirects?: Record<string, string | string[]>
  /** Pages that may be empty. */
  empty?: string[]
}

export type SubjectExamples = (services: Services, user: User) => Examples

const subjects = import.meta.glob<SubjectExamples>(['./*.ts', '!./index.ts'], { eager: true, import: 'default' })

/** Creates content for a user in every subject. Returns how the pages are opened to show it. */
export function fillWithExamples(services: Services, { id }: User) {
  const user = () => services.users.get(id)!
  withOnlineResume()(services, user())
  services.aiPoints.add(user(), 500, '活动奖励')
  services.points.add(user(), 500, '活动奖励')
  const examples = Object.values(subjects).map(subject => subject(services, user()))

  const shortestFirst = <T>(tables: Record<string, T>[]) =>
    tables.flatMap(table => Object.entries(table)).sort(([a], [b]) => a.length - b.length)
  const queries = shortestFirst(examples.map(({ pages }) => pages))
  return {
    queryOf: (path: string): Query =>
      Object.assign({}, ...queries.filter(([start]) => path.startsWith(start)).map(([, query]) => query)),
    storage: shortestFirst(examples.map(({ storage = {} }) => storage)),
    redirects: Object.assign({}, ...examples.map(({ redirects }) => redirects)) as Record<string, string | string[]>,
    empty: examples.flatMap(({ empty = [] }) => empty),
  }
}
