import { ask } from '@/platform/dialogs'
import { Refused } from '@/platform/faults'
import { openPage } from '@/platform/pages'

/**
 * True when nothing is refused; otherwise tells the reason and offers the store: `if (!await
 * allowed(refusals.copy(user))) return`. `note` says what exactly a membership would give.
 */
export async function allowed(refusal: string | undefined, note = '') {
  if (refusal && await ask([refusal, note].filter(Boolean).join('\n'), { title: '会员专享', yes: '升级会员', no: '再想想' }))
    void openPage('/pages/user/member/member')
  return !refusal
}

/** For a refusal that a membership would lift: `http.get(…).catch(offerMembership)` offers one, and answers nothing. */
export function offerMembership(fault: unknown) {
  if (!(fault instanceof Refused) || fault.code !== 403)
    throw fault
  void allowed(fault.message)
}
