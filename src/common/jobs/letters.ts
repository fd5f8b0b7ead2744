import type { JobEmail } from '@domain/records'
import { refusals } from '@domain/money/memberships'
import { allowed } from '../money/memberGate'
import { http } from '../service'
import { loadSession } from '../session'

/** Whether a letter in this language may stand beside the others; without a membership there is one in each. */
export async function mayWriteIn(lang: number, isThis = (_one: JobEmail) => false) {
  const [{ user }, { list }] = await Promise.all([loadSession(), http.get('app/email/jobemailinfo/getMyJobEmailList')])
  return allowed(refusals.jobEmail(user!, list.filter(one => one.lang === lang && !isThis(one)).length))
}
