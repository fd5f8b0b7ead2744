import type { Stored } from '@domain/records'

/** An error whose message is shown to the user. */
export class Refusal extends Error {
  constructor(message: string, readonly code = 1) {
    super(message)
  }
}

/** Throws a `Refusal` if there is a reason for one: `refuseIf(refusals.copy(user))`. */
export function refuseIf(refusal: string | undefined, code?: number) {
  if (refusal)
    throw new Refusal(refusal, code)
}

/** The message of the `Refusal` that `work` throws, if any. */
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

/** Returns the record. Throws a 404 `Refusal` if it is undefined. */
export function orNotFound<T>(record: T | undefined): T {
  if (!record)
    throw new Refusal('内容不存在或已删除', 404)
  return record
}

/**
 * Returns the record if it belongs to the user, and throws a 404 `Refusal` otherwise. Every record that a request names
 * by its id must pass this check.
 */
export function requireOwn<T extends Stored & { userId: number }>(record: T | undefined, user: { id: number }): T {
  return orNotFound(record?.userId === user.id ? record : undefined)
}

/** Removes a record of the user's. A missing one is no error: the request may be a retry whose first reply was lost. */
export function removeOwn<T extends Stored & { userId: number }>(
  record: T | undefined,
  user: { id: number },
  remove: (record: T) => void,
) {
  if (record)
    remove(requireOwn(record, user))
}

/** Refuses a request that the app itself would never send. */
export function malformed(): never {
  throw new Refusal('请求格式不正确', 400)
}
