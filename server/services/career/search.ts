import type { Subject } from './library'
import { industriesMeant } from '../professions/industries'
import { searchJobs } from '../professions/professions'
import { jobEntries, subjectNamed, subjectsOf } from './library'

/** What people mean by a text: an industry by its everyday name, a major by the first job called so. */
const meant = {
  1: (text: string) => jobEntries().get(searchJobs(text, 1)[0]?.nameThree)?.majors ?? [],
  2: (text: string) => industriesMeant(text).map(({ name }) => name),
}

/** 软工 is short for 软件工程, and 电影院 begins with an industry's name. */
function isLike(text: string, name: string) {
  let at = -1
  const holdsAll = [...text].every(letter => (at = name.indexOf(letter, at + 1)) >= 0)
  return (text.length > 1 && text[0] === name[0] && holdsAll) || name.split('与').some(part => text.startsWith(part))
}

/**
 * Majors or industries called so, first those that begin with it, what people mean by it, what is in a group called so,
 * and what it may be short for. Where nothing is, a 历史系, 服装厂 or 早教中心 is found by what it is about.
 */
export function subjectsCalled(kind: 1 | 2, text: string): Subject[] {
  // No name is longer, and each 店 at the end may mean another search.
  const wanted = text.trim().toLowerCase().slice(0, 64)
  if (!wanted)
    return []
  const all = subjectsOf(kind)
  const called = all.filter(({ name }) => name.toLowerCase().includes(wanted))
  const found = new Set([
    ...called.filter(({ name }) => name.toLowerCase().startsWith(wanted)),
    ...called,
    ...meant[kind](wanted).map(name => subjectNamed(kind, name)!),
    ...all.filter(({ parents }) => parents.some(name => name.includes(wanted))),
    ...all.filter(({ name }) => isLike(wanted, name)),
  ])
  const [, subject, place] = /^(.+?)(专业|[系厂店班]|行?业|公司|中心|机构)$/.exec(wanted) ?? []
  if (found.size || !subject)
    return [...found].slice(0, 50)
  // Any shop is a 门店, which itself has no other name.
  const also = place === '店' && wanted !== '门店' ? subjectsCalled(kind, '门店') : []
  return [...new Set([...subjectsCalled(kind, subject), ...also])]
}
