import type { Lang, User } from '@domain/records'
import { pinyin } from 'pinyin-pro'

type Names = Pick<User, 'userEnglishName' | 'userName'>

const syllablesOf = (name: string, surname: 'head' | 'off' = 'off') =>
  pinyin(name, { toneType: 'none', surname, type: 'array' }).map(text => text.replace('ü', 'yu'))
const capital = (syllables: string[]) => syllables.join('').replace(/^./, letter => letter.toUpperCase())

/** A name as it is read out: 西湖 as Xihu. */
export const readOut = (name: string) => capital(syllablesOf(name))

const doubleSurname = /^(?:欧阳|司马|上官|诸葛|东方|皇甫|尉迟|公孙|慕容|司徒|夏侯|令狐|宇文|长孙|端木)/

/** 刘思彤 as Sitong Liu. 阿依努尔·买买提 begins with her own name, as in the West: Ayinuer Maimaiti. */
export function westernName(name: string) {
  if (/^[\u4E00-\u9FFF]+(?:[·•・][\u4E00-\u9FFF]+)+$/.test(name))
    return name.split(/[·•・]/).map(readOut).join(' ')
  if (!/^[\u4E00-\u9FFF]{2,5}$/.test(name))
    return name
  const syllables = syllablesOf(name, 'head')
  const surname = doubleSurname.test(name) ? 2 : 1
  return [syllables.slice(surname), syllables.slice(0, surname)].map(capital).join(' ')
}

const vowels = /[aeiouvü]+/
/** Whether a name is a Chinese one in Latin letters, so that nobody can tell its characters. */
export const isPinyin = (name: string) => name.toLowerCase().split(/[\s-]+/).every((word) => {
  const [first, ...between] = word.replace(/er(?![aeiouvü])/g, 'e').split(vowels)
  const last = between.pop()
  return last !== undefined && /^(?:n|ng)?$/.test(last)
    && /^(?:[zcs]h|[b-df-hj-np-tw-z])?$/.test(first)
    && between.every(letters => /^(?:n|ng)?(?:[zcs]h|[b-df-hj-np-tw-z])?$/.test(letters))
})

/** Passports and accounts often leave accents out: Nguyễn is NGUYEN there. */
const plain = (name: string) => name.toLowerCase().normalize('NFD').replace(/[\u0300-\u036F]/g, '').replace(/đ/g, 'd').replace(/ł/g, 'l')
const written = (name: string) => plain(name).split(/[\s·]+/).toSorted().join('')

/** Whether a name is one of the account's: its Chinese or English one, in either order. */
export const isNameOf = (name: string, { userName, userEnglishName }: Names) =>
  [userName, userEnglishName, westernName(userName)].some(own => !!own && written(own) === written(name))

/** The name of whom a resume is about. Friends have no English name of the account's holder. */
export function nameIn(to: Lang, name: string, user: Names) {
  const own = isNameOf(name, user) && (to ? user.userEnglishName : user.userName)
  return own || (to ? westernName(name) : name)
}
