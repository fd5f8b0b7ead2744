import type { User } from '@domain/records'
import { maskedName } from '@domain/people/maskedName'
import { maskedPhone } from '@domain/people/maskedPhone'

/** The name that others see. A phone number instead of a name is masked. */
export const shownName = ({ userName, nickName, tel }: Pick<User, 'userName' | 'nickName' | 'tel'>) =>
  (userName || nickName || tel || 'Velto用户').replace(/1\d{10}/g, maskedPhone)

/** The name that promoters see of users whom they have referred. */
export const friendName = ({ userName, nickName, tel }: Pick<User, 'userName' | 'nickName' | 'tel'>) =>
  maskedName(userName || nickName) || maskedPhone(tel) || 'Velto用户'

/** Without accents, as in passports and lists: Nguyễn becomes nguyen. */
const plainName = (name: string) => name.toLowerCase().normalize('NFD').replace(/[\u0300-\u036F]/g, '').replace(/đ/g, 'd').replace(/ł/g, 'l')

/** Spellings to compare: the words joined, starting with each of them in turn, and in alphabetical order. */
function spellingsOf(name: string) {
  const words = plainName(name).split(/[\s\p{P}]+/u, 20)
  return [...words.map((_, first) => [...words.slice(first), ...words.slice(0, first)]), words.toSorted()]
    .map(order => order.join(''))
}

/**
 * Whether two names are the same, regardless of punctuation and the order of words: 阿依古丽·买买提 can be typed with
 * different dots, and Omar Al-Hassan is AL HASSAN OMAR in lists. But 陈思雨 and 陈雨思 are different people.
 */
export const isSameName = (one: string, other: string) =>
  spellingsOf(one).some(spelling => spellingsOf(other).includes(spelling))
