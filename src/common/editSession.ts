import type { Lang, ModuleRow, Resume, SectionItem, SkillEntry } from '@domain/records'
import type { SectionKey } from '@domain/sections'
import { sections } from '@domain/sections'
import { openPage } from '@/platform/pages'
import { storage } from '@/platform/storage'

/** A section's row with what the check of the resume advises on it. */
export interface AdvisedRow extends ModuleRow {
  checkAdviceList?: { advice: string }[]
}

declare module '@/platform/storage' {
  interface Keys {
    /** The resume that is being edited, and its language. */
    resume: Resume
    lang: Lang
    /** The section that was opened; `currentModuleAdvice` for a custom one that is opened from its advice. */
    currentModule: AdvisedRow
    currentModuleAdvice: AdvisedRow
    /** Which of the section's advices is shown. */
    index: number
    /** The entry that is being edited, with what was changed last, and its place in the list. */
    currentModuleItem: SectionItem
    currentModuleItemIndex: number
    /** The entry of a group of skills that is being edited, or the group that gets new ones. */
    currentSkill: SkillEntry
    currentSkillInfo: SectionItem
  }
}

/** The first page of each form of section. */
const entrance = { dated: 'editModule', text: 'editDescribe', cert: 'editCert', groups: 'editSkillOrCert' } as const

/** Opens the editors of a section of this resume. */
export function openSection(resume: Resume, row: ModuleRow) {
  const section = row.resumeModule
  const { form } = sections[section]
  storage.set('resume', resume)
  storage.set('lang', resume.lang)
  storage.set('currentModule', row)
  return openPage(`/pages/packageA/${section}/${entrance[form]}`, form === 'cert' ? { resumeId: resume.id } : {})
}

/** The row of a section. Of several custom ones it is that of the entry, or the one that was opened. */
export function rowOf(resume: Resume, section: SectionKey, customModuleId?: number): ModuleRow | undefined {
  const rows = resume.sort.filter(row => row.resumeModule === section)
  const opened = storage.get('currentModule') || undefined
  return rows.find(row => row.id === Number(customModuleId ?? opened?.id)) ?? rows[0]
}
