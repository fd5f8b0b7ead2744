import type { CareerSubject } from './library'
import { industriesMeant } from '../professions/industries'
import { searchJobs } from '../professions/searchJobs'
import { jobEntries, subjectNamed, subjectsOf } from './library'

/** Finds majors (1) by the name of a job that they suit, and industries (2) by their everyday names. */
const searchByMeaning = {
  1: (text: string) => jobEntries().get(searchJobs(text, 1)[0]?.nameThree)?.majors ?? [],
  2: (text: string) => industriesMeant(text).map(({ name }) => name),
}

/** Whether a text is short for a name, as 软工 for 软件工程, or begins with it, as 电影院 with 电影. */
function isLike(text: string, name: string) {
  let at = -1
  const hasAllLetters = [...text].every(letter => (at = name.indexOf(letter, at + 1)) >= 0)
  return (text.length > 1 && text[0] === name[0] && hasAllLetters) || name.split('与').some(part => text.startsWith(part))
}

/**
 * Searches for majors or industries: by the beginning of their name, any part of it, its meaning, the name of their
 * category, and abbreviations. Without a result, it searches again without endings as in 历史系, 服装厂 or 早教中心.
 */
export function searchSubjects(kind: 1 | 2, text: string): CareerSubject[] {
  // No major or industry has a longer name. The limit also keeps down the number of searches for a text with many
  // endings, such as 店店店.
  const wanted = text.trim().toLowerCase().slice(0, 64)
  if (!wanted)
    return []
  const subjects = subjectsOf(kind)
  const named = subjects.filter(({ name }) => name.toLowerCase().includes(wanted))
  const found = new Set([
    ...named.filter(({ name }) => name.toLowerCase().startsWith(wanted)),
    ...named,
    ...searchByMeaning[kind](wanted).map(name => subjectNamed(kind, name)!),
    ...subjects.filter(({ parents }) => parents.some(name => name.includes(wanted))),
    ...subjects.filter(({ name }) => isLike(wanted, name)),
  ])
  const [, subject, place] = /^(.+?)(专业|[系厂店班]|行?业|公司|中心|机构)$/.exec(wanted) ?? []
  if (found.size || !subject)
    return [...found].slice(0, 50)
  // A search for any kind of shop (…店) also returns the results for 门店.
  const also = place === '店' && wanted !== '门店' ? searchSubjects(kind, '门店') : []
  return [...new Set([...searchSubjects(kind, subject), ...also])]
}
