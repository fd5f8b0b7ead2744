import type { Resume, ResumeSection } from '@domain/records'
import type { Advice } from '@domain/resumes/advice'
import { sectionEntries } from '@domain/resumes/sectionEntries'
import { sections } from '@domain/resumes/sections'
import { openPage } from '@/platform/pages'
import { entryKey } from './editedEntry'
import { cacheResume } from './resumeCache'

/** For each kind of section, its first page and the editor for a single entry. */
const pages = {
  dated: ['editModule', 'editDetail'],
  cert: ['editCert', 'editCertDetail'],
  groups: ['editSkillOrCert', 'editSkillOrCert'],
  text: ['editDescribe', 'editDescribe'],
} as const

interface Target extends Partial<Pick<Advice, 'itemId' | 'ofText' | 'advice'>> {
  /** The field to which the editor scrolls. */
  field?: string
}

/**
 * Opens a section, or one of its entries if `itemId` is given. An empty section gets a new entry. If the user follows
 * a suggestion, `advice` is its text.
 */
export function openSection(resume: Resume, row: ResumeSection, { itemId, ofText, field, advice }: Target = {}) {
  const section = row.resumeModule
  const items = sectionEntries(resume, section, row.id)
  const item = items.find(({ id }) => id === itemId)
  const isNew = !items.length
  const [first, editor] = pages[sections[section].form]
  const page = item && ofText ? 'editDescribe' : item || isNew ? editor : first
  cacheResume(resume)
  return openPage(`/pages/packageA/${section}/${page}`, {
    from: advice ? 1 : item && 'home',
    operation: isNew ? 'add' : undefined,
    resumeId: resume.id,
    customModuleId: section === 'custom' ? row.id : undefined,
    entry: item && entryKey(section, item),
    field,
  })
}
