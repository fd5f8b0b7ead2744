import { rows } from './rows'
import text from './schools.tsv?raw'

export interface School { id: number, name: string, nameEn: string, province: string, city: string, level: string }

/** Institutions of higher education, old names beside new ones. Ids count from 1 in this order. */
export const schools: readonly School[] = rows<School>(text).map((school, index) => ({ ...school, id: index + 1 }))

/** Few type the wide brackets of 中国地质大学（武汉）. */
const plain = (name: string) => name.replace(/[（()）]/g, '').toLowerCase()

/** 哈尔滨工业大学 is made of 哈尔滨, 工业 and 大学. */
function wordsOf(name: string, { city, province }: School) {
  const place = [city.replace(/市$/, ''), province].find(one => one && name.startsWith(one)) ?? ''
  return [...place ? [place] : [], ...name.slice(place.length).match(/..?/g) ?? []]
}

/** How many words a short form leaves out: 哈工大 none, 中科大 one of 中国科学技术大学. Nothing where it is none. */
function leftOut(short: string, words: string[]) {
  let [rest, missing, left] = [short, 0, 0]
  for (const word of words) {
    let shared = 0
    while (shared < word.length && word[shared] === rest[shared])
      shared++
    rest = rest.slice(shared)
    missing += shared ? left : 0
    left = shared ? 0 : left + 1
  }
  return rest ? undefined : missing + left / 2
}

/** Schools by a part of their name, or by the beginnings of its words: 北大, 华师. What fits best comes first. */
export function findSchools(text: string) {
  const wanted = plain(text).trim()
  if (!wanted)
    return []
  const fit = (school: School) => {
    const name = plain(school.name)
    const at = name.indexOf(wanted)
    return at === 0 ? 0 : leftOut(wanted, wordsOf(name, school)) ?? (at > 0 ? 9 : Infinity)
  }
  const found = schools.map(school => ({ school, fit: fit(school) }))
  // Whoever has typed 东北大学 doesn't mean 东北林业大学.
  const isNamed = found.some(({ school }) => plain(school.name).startsWith(wanted))
  return found
    .filter(({ school, fit }) => fit < (isNamed ? 1 : Infinity) || plain(school.name).includes(wanted))
    .sort((a, b) => a.fit - b.fit)
    .map(({ school }) => school)
}
