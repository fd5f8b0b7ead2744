import type { Services } from '@server/services'

/** The verification code in the last message to a phone number or an email address. */
export function codeTo(to: string, { outbox }: Pick<Services, 'outbox'>) {
  return /\d{6}/.exec(outbox.lastTo(to)!.text)![0]
}

/** The solution of the last captcha puzzle: the position of the piece. */
export function captchaPosition({ captcha }: Pick<Services, 'captcha'>) {
  return String([...captcha.unsolved.values()].at(-1)!.left)
}

/** The solution of the last captcha in which words must be chosen. */
export const captchaWords = ({ captcha }: Pick<Services, 'captcha'>) => [...captcha.unsolved.values()].at(-1)!.wanted!
