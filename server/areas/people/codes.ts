/*
 * Registers a handler for each path in `codeRequests`, whose entry decides the purpose of the
 * code, the source of the contact and whether a session is needed. A request first settles the
 * contact, then the captcha, then calls `codes.send`. The reply waits for the delivery, so that
 * the client learns at once if it failed.
 */
import type { CodePath } from '@domain/people/codeRequests'
import type { Area, GuestCall } from '../../api'
import { codeNotDelivered, codeRequest, codeRequests } from '@domain/people/codeRequests'
import { Refusal } from '../../refusals'
import { validMailbox, validMobile } from '../../services/people/codes'

/** All calls that send a verification code. */
export const codeArea: Area = ({ waiting }, { captcha, codes, postman, store, users }) => {
  for (const path of Object.keys(codeRequests) as CodePath[]) {
    const { purpose, to, puzzle, signedIn } = codeRequest(path)

    const send = async ({ user, body, caller }: GuestCall<CodePath>) => {
      const contact = {
        tel: () => validMobile(body.tel),
        email: () => validMailbox(body.email),
        account: () => users.contact(user!),
      }[to]()
      const isSolved = puzzle || !!body.captchaVerification
      if (isSolved)
        captcha.use(body.captchaVerification)
      // The transaction ends before the delivery is awaited, so a slow delivery doesn't hold it
      // open.
      const message = await postman.sendNow(store.transaction(() => codes.send(contact, purpose, caller, isSolved)))
      const { journey = 'sent', reason } = message ?? {}
      if (journey !== 'sent')
        throw new Refusal(journey === 'returned' ? reason! : '验证码可能没有发出，没收到的话请稍后再试', codeNotDelivered)
      return { success: true }
    }
    for (const ask of signedIn ? [waiting.post] : [waiting.guest.get, waiting.guest.post])
      ask(path, send)
  }
}
