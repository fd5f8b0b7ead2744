import type { CodePath } from '@domain/people/codeRequests'
import type { Area, GuestCall } from '../../api'
import { codeRequest, codeRequests } from '@domain/people/codeRequests'
import { mailbox, mobile } from '../../services/people/codes'

/** The one way to ask for a code, whatever it is good for. */
export const codeArea: Area = ({ post, guest }, { captcha, codes, users }) => {
  for (const path of Object.keys(codeRequests) as CodePath[]) {
    const { purpose, to, puzzle, signedIn } = codeRequest(path)

    const send = ({ user, body, caller }: GuestCall<CodePath>) => {
      const contact = {
        tel: () => mobile(body.tel),
        email: () => mailbox(body.email),
        account: () => users.contact(user!),
      }[to]()
      const isSolved = puzzle || !!body.captchaVerification
      if (isSolved)
        captcha.use(body.captchaVerification)
      codes.send(contact, purpose, caller, isSolved)
      return { success: true }
    }
    for (const ask of signedIn ? [post] : [guest.get, guest.post])
      ask(path, send)
  }
}
