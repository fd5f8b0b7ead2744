import type { ListPage } from '@domain/calls'

/** How a caller names a part of a list. */
export interface Asked {
  page?: number | string
  limit?: number | string
  pageNum?: number | string
  pageSize?: number | string
}

/** Which part of a list a caller wants, however they name it: at most a hundred entries at once. */
export function pageAsked({ page, limit, pageNum, pageSize }: Asked) {
  const size = Math.min(Math.max(Math.trunc(Number(limit ?? pageSize)) || 10, 1), 100)
  const current = Math.min(Math.max(Math.trunc(Number(page ?? pageNum)) || 1, 1), 1e9)
  return { size, current, from: (current - 1) * size }
}

export function listPage<T>(records: T[], total: number, asked: Asked): ListPage<T> {
  const { size, current } = pageAsked(asked)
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
export function paged<T>(list: T[], asked: Asked): ListPage<T>
export function paged<T, Shown>(list: T[], asked: Asked, show: (entry: T) => Shown): ListPage<Shown>
export function paged(list: any[], asked: Asked, show = (entry: any) => entry) {
  const { size, from } = pageAsked(asked)
  return listPage(list.slice(from, from + size).map(entry => show(entry)), list.length, asked)
}
