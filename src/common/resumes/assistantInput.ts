import type { Resume, SectionEntry } from '@domain/records'
import type { SectionKey } from '@domain/resumes/sections'
import type { WritingInfo } from './writingHelp'
import { withoutSentences } from '@domain/resumes/borrowed'
import { sections } from '@domain/resumes/sections'
import { isEmptyHtml } from '@domain/richText'
import { address } from '@/platform/address'
import { storage } from '@/platform/storage'
import { entryKey, findEntry } from './editedEntry'
import { rowOf } from './resumeCache'
import { assistantSections, newWritingInfo } from './writingHelp'

/**
 * The input for the writing assistant, taken from an entry, without content from a sample. Keeps the previous input if
 * neither the entry nor its text has changed.
 */
export function assistantInput(
  resume: Resume,
  section: SectionKey,
  item: Partial<SectionEntry>,
  text: string,
  editor = address(`pages/packageA/${section}/editDescribe`, { resumeId: resume.id }),
): WritingInfo {
  const entry = entryKey(section, item)
  const { name, role } = sections[section]
  // If a new entry's form was saved while its text was open, only the cached resume has the fields. If it isn't saved
  // yet, only the draft has them.
  const current = { ...findEntry(resume, section, entry), ...item }
  const own: Partial<SectionEntry> = { ...!current.borrowed && current, ...storage.get(`draft.${entry}`) || {} }
  const ownText = isEmptyHtml(text) ? '' : text
  const previous = storage.get('aiWritingInfo')
  const before = previous && previous.entry === entry && previous.ownText === ownText
    ? previous
    : { ...newWritingInfo, ownText, ...ownText && { aiOptimizeOriginal: ownText } }
  return {
    ...before,
    section,
    editor,
    entry,
    title: rowOf(resume, section, item.customModuleId)?.customModuleName ?? '',
    lang: resume.lang,
    jobName: (section === 'practice' && own.jobName) || before.jobName,
    projectName: own[name] || before.projectName,
    roleInProject: (section !== 'practice' && own[role!]) || before.roleInProject,
  }
}

/** The input for the entry that was edited last. It is used if the assistant wasn't opened from an entry's editor. */
export function lastAssistantInput() {
  const [resume, last] = [storage.get('resume'), storage.get('currentModuleItem')]
  if (!resume || !last || !last.section || !(last.section in assistantSections))
    return
  const { section } = last
  const item = findEntry(resume, section, entryKey(section, last))
  if (item?.id)
    return assistantInput(resume, section, item, withoutSentences(String(item[sections[section].text] ?? ''), item.borrowedText ?? ''))
}

/** Whether the entry for which the assistant has written a text still exists. */
export function canInsertText({ section, entry }: WritingInfo) {
  const resume = storage.get('resume')
  return !!resume && !!section && !!findEntry(resume, section, entry)
}
