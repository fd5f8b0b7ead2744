import type { User } from '@domain/records'
import type { Services } from '@server/services'
import type { Query } from '@/platform/address'
import type { Keys } from '@/platform/storage'
import { online } from '../onlineResume'

/**
 * What there is of one subject, and how its pages are opened to show it. Each file here is one subject. A path holds
 * for every page that begins so; of several the longest has the last word.
 */
export interface Examples {
  /** The fields of the address. */
  pages: Record<string, Query>
  /** What earlier pages have left on the phone. */
  storage?: Record<string, Partial<Keys>>
  /** Pages that lead on by themselves, and where to; several where they take their time. */
  leadOn?: Record<string, string | string[]>
  /** Pages that rightly have nothing to show. */
  empty?: string[]
}

export type Subject = (services: Services, user: User) => Examples

const subjects = import.meta.glob<Subject>(['./*.ts', '!./index.ts'], { eager: true, import: 'default' })

/** Gives a user content in every subject, and answers where it is to be seen. */
export function fillWithExamples(services: Services, { id }: User) {
  const user = () => services.users.get(id)!
  online()(services, user())
  services.aiPoints.add(user(), 500, '活动奖励')
  services.points.add(user(), 500, '活动奖励')
  const all = Object.values(subjects).map(subject => subject(services, user()))

  const shortestFirst = <T>(tables: Record<string, T>[]) =>
    tables.flatMap(table => Object.entries(table)).sort(([a], [b]) => a.length - b.length)
  const queries = shortestFirst(all.map(({ pages }) => pages))
  return {
    queryOf: (path: string): Query =>
      Object.assign({}, ...queries.filter(([start]) => path.startsWith(start)).map(([, query]) => query)),
    storage: shortestFirst(all.map(({ storage = {} }) => storage)),
    leadOn: Object.assign({}, ...all.map(({ leadOn }) => leadOn)) as Record<string, string | string[]>,
    empty: all.flatMap(({ empty = [] }) => empty),
  }
}
