import type { Lang, User } from '@domain/records'
import { pinyin } from 'pinyin-pro'
import { isSameName } from '../../people/names'
import { looksLike } from '../importer/words/looksLike'

type Names = Pick<User, 'userEnglishName' | 'userName'>

const syllablesOf = (name: string, surname: 'head' | 'off' = 'off') =>
  pinyin(name, { toneType: 'none', surname, type: 'array' }).map(text => text.replace('ü', 'yu'))
const capitalized = (syllables: string[]) => syllables.join('').replace(/^./, letter => letter.toUpperCase())

/** A name in pinyin: 西湖 as Xihu. */
export const inPinyin = (name: string) => capitalized(syllablesOf(name))

/** Surnames of two characters, if a given name follows: 欧阳 alone is the surname 欧 with the given name 阳. */
const doubleSurname = /^(?:欧阳|司马|上官|诸葛|东方|皇甫|尉迟|公孙|慕容|司徒|夏侯|令狐|宇文|长孙|端木|申屠|南宫|呼延|司空|钟离|闻人|濮阳|淳于|鲜于|澹台|完颜|独孤|赫连|轩辕|百里|万俟)./u

/** A name in Western order: 刘思彤 as Sitong Liu. Names such as 阿依努尔·买买提 have that order already. */
export function westernName(name: string) {
  // People type many different dots in names such as 阿依古丽·买买提.
  const parts = name.split(/ ?\p{P} ?/u)
  const syllables = syllablesOf(name, 'head')
  if (!parts.every(part => /^\p{Script=Han}+$/u.test(part)) || /\p{Script=Han}/u.test(syllables.join('')))
    return name
  if (parts.length > 1)
    return parts.map(inPinyin).join(' ')
  if (syllables.length === 1)
    return capitalized(syllables)
  // Names such as 扎西多吉 and 乌云其木格 have no surname.
  if (syllables.length > 3 && !doubleSurname.test(name) && !looksLike.person(name.slice(0, 2)))
    return inPinyin(name)
  const surname = doubleSurname.test(name) ? 2 : 1
  return [syllables.slice(surname), syllables.slice(0, surname)].map(capitalized).join(' ')
}

const vowels = /[aeiouvü]+/
/** Whether a name is Chinese but written in Latin letters, so that its characters aren't known. */
export const isPinyin = (name: string) => name.toLowerCase().split(/[\s-]+/).every((word) => {
  const [first, ...between] = word.replace(/er(?![aeiouvü])/g, 'e').split(vowels)
  const last = between.pop()
  return last !== undefined && /^(?:n|ng)?$/.test(last)
    && /^(?:[zcs]h|[b-df-hj-np-tw-z])?$/.test(first)
    && between.every(letters => /^(?:n|ng)?(?:[zcs]h|[b-df-hj-np-tw-z])?$/.test(letters))
})

/** Whether a name is the user's Chinese or English name, in either order. */
export const isNameOf = (name: string, { userName, userEnglishName }: Names) =>
  [userName, userEnglishName, westernName(userName)].some(own => !!own && isSameName(own, name))

/** Translates the name on a resume. Only the user's own resumes get the English name of their account. */
export function translatePersonName(to: Lang, name: string, user: Names) {
  const accountName = isNameOf(name, user) && (to ? user.userEnglishName : user.userName)
  return accountName || (to ? westernName(name) : name)
}
