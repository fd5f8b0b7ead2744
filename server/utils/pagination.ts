import type { ListPage } from '@domain/calls'

/** Query parameters of paged lists. Clients use either pair of names. */
export interface PageQuery {
  page?: number | string
  limit?: number | string
  pageNum?: number | string
  pageSize?: number | string
}

/** The requested page, its size (100 at most) and its offset. */
export function pageRange({ page, limit, pageNum, pageSize }: PageQuery) {
  const size = Math.min(Math.max(Math.trunc(Number(limit ?? pageSize)) || 10, 1), 100)
  const current = Math.min(Math.max(Math.trunc(Number(page ?? pageNum)) || 1, 1), 1e9)
  return { size, current, from: (current - 1) * size }
}

export function toPage<T>(records: T[], total: number, query: PageQuery): ListPage<T> {
  const { size, current } = pageRange(query)
  const pages = Math.ceil(total / size)
  return {
    records,
    total,
    size,
    current,
    pages,
    page: pages,
    list: records,
    totalCount: total,
    totalPage: pages,
    currPage: current,
    pageSize: size,
  }
}

/**
 * One page of an array. For stored records, `Records.page` reads only what it needs. `show` converts the entries of
 * this page.
 */
export function paginate<T>(list: T[], query: PageQuery): ListPage<T>
export function paginate<T, Shown>(list: T[], query: PageQuery, show: (entry: T) => Shown): ListPage<Shown>
export function paginate(list: any[], query: PageQuery, show = (entry: any) => entry) {
  const { size, from } = pageRange(query)
  return toPage(list.slice(from, from + size).map(entry => show(entry)), list.length, query)
}
