import type { Resume } from '../records'
import { itemsOf } from './itemsOf'
import { sectionKeys, sections } from './sections'

/**
 * A resume as others may see it: sections that its owner has hidden or deleted stay theirs. Of a hidden one only its
 * place is left, under the usual title.
 */
export function shownResume<Whole extends Pick<Resume, 'info' | 'lang' | 'sort'>>(resume: Whole): Whole {
  const shown = resume.sort.filter(({ delFlag }) => delFlag === 1)
  const lists = sectionKeys.map(key => [
    key,
    shown.filter(({ resumeModule }) => resumeModule === key).flatMap(({ id }) => itemsOf(resume, key, id)),
  ])
  const sort = resume.sort
    .filter(({ delFlag }) => delFlag >= 0)
    .map(row => row.delFlag ? row : { ...row, customModuleName: sections[row.resumeModule].titles[resume.lang][0] })
  return { ...resume, sort, info: [Object.fromEntries(lists)] }
}
