import { parseTable } from './rows'
import text from './schools.tsv?raw'

export interface School { id: number, name: string, nameEn: string, province: string, city: string, level: string }

/** Universities and colleges, with old and new names. Ids are positions in this table, from 1. */
export const schools: readonly School[] = parseTable<School>(text)
  .map((school, index) => ({ ...school, id: index + 1 }))

/** Users type 中国地质大学（武汉） with other brackets, or without any. */
const withoutBrackets = (name: string) => name.replace(/[（()）]/g, '').toLowerCase()

/** Splits a name into words: 哈尔滨, 工业 and 大学. */
function wordsOf(name: string, { city, province }: School) {
  const place = [city.replace(/市$/, ''), province].find(candidate => candidate && name.startsWith(candidate)) ?? ''
  return [...place ? [place] : [], ...name.slice(place.length).match(/..?/g) ?? []]
}

/**
 * How many words of a school's name an abbreviation leaves out: 哈工大 none, 中科大 one of 中国科学技术大学. Returns undefined if the
 * abbreviation doesn't match the name.
 */
function omittedWords(abbreviation: string, words: string[]) {
  let [remaining, omitted, skipped] = [abbreviation, 0, 0]
  for (const word of words) {
    let matching = 0
    while (matching < word.length && word[matching] === remaining[matching])
      matching++
    remaining = remaining.slice(matching)
    omitted += matching ? skipped : 0
    skipped = matching ? 0 : skipped + 1
  }
  return remaining ? undefined : omitted + skipped / 2
}

/** Finds schools by a part of their name or by an abbreviation, such as 北大 or 华师. The best match comes first. */
export function findSchools(text: string) {
  const wanted = withoutBrackets(text).trim()
  if (!wanted)
    return []
  const distanceOf = (school: School) => {
    const name = withoutBrackets(school.name)
    const position = name.indexOf(wanted)
    return position === 0 ? 0 : omittedWords(wanted, wordsOf(name, school)) ?? (position > 0 ? 9 : Infinity)
  }
  const found = schools.map(school => ({ school, distance: distanceOf(school) }))
  // 东北大学 doesn't mean 东北林业大学.
  const isPrefix = found.some(({ school }) => withoutBrackets(school.name).startsWith(wanted))
  const maxDistance = isPrefix ? 1 : Infinity
  return found
    .filter(({ school, distance }) => distance < maxDistance || withoutBrackets(school.name).includes(wanted))
    .sort((a, b) => a.distance - b.distance)
    .map(({ school }) => school)
}
