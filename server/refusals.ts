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

/** The reason for which something is refused, if it is. */
export function refusalOf(work: () => unknown) {
  try {
    work()
    return undefined
  }
  catch (fault) {
    if (fault instanceof Refusal)
      return fault.message
    throw fault
  }
}

/** The record, if there is one. */
export function found<T>(record: T | undefined): T {
  if (!record)
    throw new Refusal('内容不存在或已删除', 404)
  return record
}

/** The record, if it is the caller's: everything that is read or changed by an id passes here. */
export function own<T extends Stored & { userId: number }>(record: T | undefined, user: { id: number }): T {
  return found(record?.userId === user.id ? record : undefined)
}

/** Takes away what is the caller's. What is gone already may go again: the answer was lost on its way. */
export function removeOwn<T extends Stored & { userId: number }>(
  record: T | undefined,
  user: { id: number },
  remove: (record: T) => void,
) {
  if (record)
    remove(own(record, user))
}

/** No page sends this. */
export function malformed(): never {
  throw new Refusal('请求格式不正确', 400)
}
