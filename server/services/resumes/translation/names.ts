import type { Lang, User } from '@domain/records'
import { pinyin } from 'pinyin-pro'
import { isSameName } from '../../people/names'
import { looks } from '../importer/looks'

type Names = Pick<User, 'userEnglishName' | 'userName'>

const syllablesOf = (name: string, surname: 'head' | 'off' = 'off') =>
  pinyin(name, { toneType: 'none', surname, type: 'array' }).map(text => text.replace('ü', 'yu'))
const capital = (syllables: string[]) => syllables.join('').replace(/^./, letter => letter.toUpperCase())

/** A name as it is read out: 西湖 as Xihu. */
export const readOut = (name: string) => capital(syllablesOf(name))

/** 欧阳 alone is somebody called 欧. */
const doubleSurname = /^(?:欧阳|司马|上官|诸葛|东方|皇甫|尉迟|公孙|慕容|司徒|夏侯|令狐|宇文|长孙|端木|申屠|南宫|呼延|司空|钟离|闻人|濮阳|淳于|鲜于|澹台|完颜|独孤|赫连|轩辕|百里|万俟)./u

/** 刘思彤 as Sitong Liu. 阿依努尔·买买提 begins with her own name, as in the West: Ayinuer Maimaiti. */
export function westernName(name: string) {
  // Keyboards know many dots for 阿依古丽·买买提.
  const parts = name.split(/ ?\p{P} ?/u)
  const syllables = syllablesOf(name, 'head')
  if (!parts.every(part => /^\p{Script=Han}+$/u.test(part)) || /\p{Script=Han}/u.test(syllables.join('')))
    return name
  if (parts.length > 1)
    return parts.map(readOut).join(' ')
  if (syllables.length === 1)
    return capital(syllables)
  // 扎西多吉 and 乌云其木格 have no surname.
  if (syllables.length > 3 && !doubleSurname.test(name) && !looks.person(name.slice(0, 2)))
    return readOut(name)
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

/** Whether a name is one of the account's: its Chinese or English one, in either order. */
export const isNameOf = (name: string, { userName, userEnglishName }: Names) =>
  [userName, userEnglishName, westernName(userName)].some(own => !!own && isSameName(own, name))

/** The name of whom a resume is about. Friends have no English name of the account's holder. */
export function nameIn(to: Lang, name: string, user: Names) {
  const own = isNameOf(name, user) && (to ? user.userEnglishName : user.userName)
  return own || (to ? westernName(name) : name)
}
