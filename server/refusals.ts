import type { Stored } from '@domain/records'

/** An answer that the user is meant to read: "no" with its reason. */
export class Refusal extends Error {
  constructor(message: string, readonly code = 1) {
    super(message)
  }
}

/** Refuses with the reason, where there is one: `check(refusals.copy(user))`. */
export function check(refusal: string | undefined, code?: number) {
  if (refusal)
    throw new Refusal(refusal, code)
}

/** The record, if it is the caller's: everything that is read or changed by an id passes here. */
export function own<T extends Stored & { userId: number }>(record: T | undefined, user: { id: number }): T {
  if (!record || record.userId !== user.id)
    throw new Refusal('内容不存在或已删除', 404)
  return record
}

/** No page sends this. */
export function malformed(): never {
  throw new Refusal('请求格式不正确', 400)
}
