import type { ListPage } from '@domain/answers'

/** Which part of a list a caller wants, however they name it: at most a hundred entries at once. */
export function pageAsked({ page, limit, pageNum, pageSize }: Record<string, any>) {
  const size = Math.min(Math.max(Number.parseInt(limit ?? pageSize) || 10, 1), 100)
  const current = Math.max(Number.parseInt(page ?? pageNum) || 1, 1)
  return { size, current, from: (current - 1) * size }
}

export function listPage<T>(records: T[], total: number, asked: Record<string, any>): ListPage<T> {
  const { size, current } = pageAsked(asked)
  const pages = Math.ceil(total / size)
  return { records, total, size, current, pages, list: records, totalCount: total, totalPage: pages, currPage: current, pageSize: size }
}
