import type { ListPage } from '@domain/calls'

/** How a caller names a part of a list. */
export interface PageQuery {
  page?: number | string
  limit?: number | string
  pageNum?: number | string
  pageSize?: number | string
}

/** Which part of a list a caller wants, however they name it: at most a hundred entries at once. */
export function pageRange({ page, limit, pageNum, pageSize }: PageQuery) {
  const size = Math.min(Math.max(Math.trunc(Number(limit ?? pageSize)) || 10, 1), 100)
  const current = Math.min(Math.max(Math.trunc(Number(page ?? pageNum)) || 1, 1), 1e9)
  return { size, current, from: (current - 1) * size }
}

export function toPage<T>(records: T[], total: number, asked: PageQuery): ListPage<T> {
  const { size, current } = pageRange(asked)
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
 * One page of a list that is short or was worked out; records have `page`. `show` makes what is sent, for these
 * entries alone.
 */
export function paginate<T>(list: T[], asked: PageQuery): ListPage<T>
export function paginate<T, Shown>(list: T[], asked: PageQuery, show: (entry: T) => Shown): ListPage<Shown>
export function paginate(list: any[], asked: PageQuery, show = (entry: any) => entry) {
  const { size, from } = pageRange(asked)
  return toPage(list.slice(from, from + size).map(entry => show(entry)), list.length, asked)
}
