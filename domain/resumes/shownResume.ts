import type { Resume } from '../records'
import { sectionEntries } from './sectionEntries'
import { sectionKeys, sections, sectionStates } from './sections'

/**
 * Removes the content of hidden and deleted sections, for everybody but the owner. Hidden sections stay in the list,
 * with their default title.
 */
export function shownResume<T extends Pick<Resume, 'info' | 'lang' | 'sort'>>(resume: T): T {
  const shown = resume.sort.filter(({ delFlag }) => delFlag === sectionStates.shown)
  const lists = sectionKeys.map(key => [
    key,
    shown.filter(({ resumeModule }) => resumeModule === key).flatMap(({ id }) => sectionEntries(resume, key, id)),
  ])
  const sort = resume.sort
    .filter(({ delFlag }) => delFlag >= sectionStates.hidden)
    .map(row => row.delFlag ? row : { ...row, customModuleName: sections[row.resumeModule].titles[resume.lang][0] })
  return { ...resume, sort, info: [Object.fromEntries(lists)] }
}
