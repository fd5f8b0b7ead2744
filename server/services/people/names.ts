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
export const plainName = (name: string) => name.toLowerCase().normalize('NFD').replace(/[\u0300-\u036F]/g, '').replace(/đ/g, 'd').replace(/ł/g, 'l')

/**
 * By these a name is the same whoever types it: keyboards know many dots for 阿依古丽·买买提, and Omar Al-Hassan is
 * AL-HASSAN OMAR in lists.
 */
export const lettersOf = (name: string) => [...plainName(name).replace(/[\s\p{P}]/gu, '')].toSorted().join('')
