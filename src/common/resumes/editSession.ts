import type { CvBasic, Lang, ModuleRow, Resume, SectionItem, SkillEntry } from '@domain/records'
import type { Advice } from '@domain/resumes/advice'
import type { SectionKey } from '@domain/resumes/sections'
import type { OthersWords, WritingInfo, WrittenText } from './writingHelp'
import { reactive } from 'vue'
import { API_GET_CV_BASIC_INFO, API_GET_CV_INFO } from '@/common/config'
import { askAgainIfStale } from '@/common/loadForEditing'
import { http } from '@/common/service'
import { message } from '@/platform/dialogs'
import { Cancelled, Refused } from '@/platform/faults'
import { renewPage, switchTab, usePage } from '@/platform/pages'
import { keepPerTab, storage } from '@/platform/storage'

/** A section's row with what the check of the resume advises on it. */
export interface AdvisedRow extends ModuleRow {
  checkAdviceList?: Pick<Advice, 'advice'>[]
}

declare module '@/platform/storage' {
  interface Keys {
    /** The resume that is being edited, and its language. */
    resume: Resume
    lang: Lang
    /** Who the resume is about that was opened last. */
    cvBasicEntity: CvBasic
    /** The section that was opened. */
    currentModule: AdvisedRow
    /** Which of the section's advices is shown. */
    index: number
    /** The entry that is being edited, as the server has it. A new one has no id before its first save. */
    currentModuleItem: Partial<SectionItem>
    /** How far the writing assistant has come; nothing when it begins anew. */
    aiWritingInfo: WritingInfo
    /** What it has written for an entry, until the entry's editor takes it. */
    writtenText: WrittenText
    /** What stands in the text of an entry, not yet saved, and isn't in its owner's words. */
    othersWords: OthersWords
    /** The entry of a group of skills that is being edited, or the group that gets new ones. */
    currentSkill: SkillEntry
    currentSkillInfo: SectionItem
  }
}

keepPerTab(
  'resume',
  'lang',
  'cvBasicEntity',
  'currentModule',
  'index',
  'currentModuleItem',
  'aiWritingInfo',
  'writtenText',
  'othersWords',
  'currentSkill',
  'currentSkillInfo',
)

function toList(fault: unknown) {
  if (!(fault instanceof Refused))
    throw fault
  message(fault.message)
  void switchTab('/pages/cv/index')
}

/** The resume as the server has it, kept for its editors. Where it is gone, the list of resumes comes instead. */
export async function loadResume(id: number | string = ''): Promise<Resume | undefined> {
  const reply = await askAgainIfStale(() => http.get(API_GET_CV_INFO, { id })).catch(toList)
  if (!reply)
    return
  const known = storage.get('resume')
  // Every page that shows it follows.
  const resume = known && known.id === reply.resume.id ? Object.assign(reactive(known), reply.resume) : reply.resume
  storage.set('resume', resume)
  storage.set('lang', resume.lang)
  return resume
}

/** Who a resume is about, kept for its pages. Where the resume is gone, the list of resumes comes instead. */
export async function loadBasic(resumeId: number | string = ''): Promise<CvBasic | undefined> {
  const reply = await http.get(API_GET_CV_BASIC_INFO, { resumeId }).catch(toList)
  if (!reply)
    return
  storage.set('cvBasicEntity', reply.cvBasicEntity)
  return reply.cvBasicEntity
}

/** What was last seen of a resume and its owner: it stands there at once, while the server is asked. */
export function lastSeen(resumeId: number | string = '') {
  const [resume, basic] = [storage.get('resume'), storage.get('cvBasicEntity')]
  return {
    resume: resume && String(resume.id) === String(resumeId) ? resume : undefined,
    basic: basic && String(basic.resumeId) === String(resumeId) ? basic : undefined,
  }
}

/**
 * The resume that the page's address names, or else the one that was opened last. Where there is none, the list of
 * resumes comes instead.
 */
export function editedResume(): Resume {
  const page = usePage()
  const { resumeId } = page.query
  const resume = storage.get('resume')
  if (resume && (!resumeId || Number(resumeId) === resume.id))
    return resume
  void (resumeId ? loadResume(resumeId).then(loaded => loaded && renewPage(page)) : switchTab('/pages/cv/index'))
  throw new Cancelled('no resume is open')
}

/** The row of a section. Of several custom ones it is that of the entry, or the one that was opened. */
export function rowOf(resume: Resume, section: SectionKey, customModuleId?: number): ModuleRow | undefined {
  const rows = resume.sort.filter(row => row.resumeModule === section)
  const opened = storage.get('currentModule') || undefined
  return rows.find(row => row.id === Number(customModuleId ?? opened?.id)) ?? rows[0]
}
