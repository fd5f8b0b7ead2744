import type { Services } from '@server/services'

/** The code in the last message to a number or an address. */
export function codeTo(to: string, { outbox }: Pick<Services, 'outbox'>) {
  return /\d{6}/.exec(outbox.lastTo(to)!.text)![0]
}

/** Where the piece of the last puzzle belongs. */
export function placeInPuzzle({ captcha }: Pick<Services, 'captcha'>) {
  return String([...captcha.open.values()].at(-1)!.left)
}

/** The words that the last one in words asks for. */
export const wordsInPuzzle = ({ captcha }: Pick<Services, 'captcha'>) => [...captcha.open.values()].at(-1)!.wanted!
