import { ask } from '@/platform/dialogs'
import { Refused } from '@/platform/errors'
import { openPage } from '@/platform/pages'

/**
 * Returns true if `refusal` is undefined. Otherwise shows the refusal and offers a membership: `if (!await
 * allowed(refusals.copy(user))) return`. `note` explains what the membership would allow.
 */
export async function allowed(refusal: string | undefined, note = '') {
  if (refusal && await ask([refusal, note].filter(Boolean).join('\n'), { title: '会员专享', yes: '升级会员', no: '再想想' }))
    void openPage('/pages/user/member/member')
  return !refusal
}

/** Offers a membership if the server requires one: `http.get(…).catch(offerMembership)`. */
export function offerMembership(fault: unknown) {
  if (!(fault instanceof Refused) || fault.code !== 403)
    throw fault
  void allowed(fault.message)
}
