import type { User } from '@domain/records'
import { maskedName } from '@domain/people/maskedName'
import { maskedPhone } from '@domain/people/maskedPhone'

/** What others may call somebody. A number that stands in place of a name isn't told. */
export const shownName = ({ userName, nickName, tel }: Pick<User, 'userName' | 'nickName' | 'tel'>) =>
  (userName || nickName || tel || 'Velto用户').replace(/1\d{10}/g, maskedPhone)

/** What a promoter may call somebody whom they have brought. */
export const friendName = ({ userName, nickName, tel }: Pick<User, 'userName' | 'nickName' | 'tel'>) =>
  maskedName(userName || nickName) || maskedPhone(tel) || 'Velto用户'

/** For the staff, who may have to call them. */
export const reachable = (user?: Pick<User, 'userName' | 'nickName' | 'tel' | 'email'>) =>
  user ? [user.userName || user.nickName, user.tel || user.email].filter(Boolean).join(' ') : '账号已注销'

/** Passports, accounts and lists often leave accents out: Nguyễn is NGUYEN there. */
const plainName = (name: string) => name.toLowerCase().normalize('NFD').replace(/[\u0300-\u036F]/g, '').replace(/đ/g, 'd').replace(/ł/g, 'l')

/** The letters of a name from each of its words on, and with these in a row by the alphabet: 20 at most. */
function readingsOf(name: string) {
  const words = plainName(name).split(/[\s\p{P}]+/u, 20)
  return [...words.map((_, first) => [...words.slice(first), ...words.slice(0, first)]), words.toSorted()]
    .map(order => order.join(''))
}

/**
 * Whether a name is the same, whoever types it: keyboards know many dots for 阿依古丽·买买提, and Omar Al-Hassan is AL
 * HASSAN OMAR in lists. 陈思雨 and 陈雨思 are two people.
 */
export const isSameName = (one: string, other: string) =>
  readingsOf(one).some(reading => readingsOf(other).includes(reading))
