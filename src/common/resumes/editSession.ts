import type { CvBasic, Lang, ModuleRow, Resume, SectionItem, SkillEntry } from '@domain/records'
import type { Advice } from '@domain/resumes/advice'
import type { SectionKey } from '@domain/resumes/sections'
import type { CopiedText, WritingInfo, WrittenText } from './writingHelp'
import { reactive } from 'vue'
import { API_GET_CV_BASIC_INFO, API_GET_CV_INFO } from '@/common/config'
import { repeatIfStale } from '@/common/loadForEditing'
import { http } from '@/common/service'
import { message } from '@/platform/dialogs'
import { Cancelled, Refused } from '@/platform/errors'
import { reloadPage, switchTab, usePage } from '@/platform/pages'
import { keepPerTab, storage } from '@/platform/storage'

/** A section with its suggestions from the resume check. */
export interface AdvisedRow extends ModuleRow {
  checkAdviceList?: Pick<Advice, 'advice'>[]
}

declare module '@/platform/storage' {
  interface Keys {
    /** The resume that is being edited, and its language. */
    resume: Resume
    lang: Lang
    /** Personal details of the resume that was opened last. */
    cvBasicEntity: CvBasic
    /** The section that is being edited. */
    currentModule: AdvisedRow
    /** Index of the section's suggestion to show. */
    index: number
    /** The entry that is being edited, as stored on the server. A new entry has no id until it is saved. */
    currentModuleItem: Partial<SectionItem>
    /** Input and results of the writing assistant. */
    aiWritingInfo: WritingInfo
    /** A text from the writing assistant that the entry's editor has yet to insert. */
    writtenText: WrittenText
    /** Copied text in an entry's editor, which isn't saved yet. */
    othersWords: CopiedText
    /** The skill or certificate that is being edited. */
    currentSkill: SkillEntry
    /** The group to which new skills or certificates are added. */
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

/** Opens the list of resumes if the server refuses a request, for example because the resume was deleted. */
function returnToList(fault: unknown) {
  if (!(fault instanceof Refused))
    throw fault
  message(fault.message)
  void switchTab('/pages/cv/index')
}

/** Loads a resume and stores it for its editors. If it doesn't exist any more, the list of resumes opens. */
export async function loadResume(id: number | string = ''): Promise<Resume | undefined> {
  const reply = await repeatIfStale(() => http.get(API_GET_CV_INFO, { id })).catch(returnToList)
  if (!reply)
    return
  const cached = storage.get('resume')
  // Changes the same object, so that all open pages are updated.
  const resume = cached && cached.id === reply.resume.id ? Object.assign(reactive(cached), reply.resume) : reply.resume
  storage.set('resume', resume)
  storage.set('lang', resume.lang)
  return resume
}

/** Loads the personal details of a resume and stores them. If it doesn't exist any more, the list of resumes opens. */
export async function loadBasic(resumeId: number | string = ''): Promise<CvBasic | undefined> {
  const reply = await http.get(API_GET_CV_BASIC_INFO, { resumeId }).catch(returnToList)
  if (!reply)
    return
  storage.set('cvBasicEntity', reply.cvBasicEntity)
  return reply.cvBasicEntity
}

/** The last loaded version of a resume and its personal details, to show until the server responds. */
export function lastSeen(resumeId: number | string = '') {
  const [resume, basic] = [storage.get('resume'), storage.get('cvBasicEntity')]
  return {
    resume: resume && String(resume.id) === String(resumeId) ? resume : undefined,
    basic: basic && String(basic.resumeId) === String(resumeId) ? basic : undefined,
  }
}

/**
 * The resume in the page's URL, or else the one that was opened last. If it has yet to be loaded, this throws and the
 * page starts again afterwards. If there is none, the list of resumes opens.
 */
export function editedResume(): Resume {
  const page = usePage()
  const { resumeId } = page.query
  const resume = storage.get('resume')
  if (resume && (!resumeId || Number(resumeId) === resume.id))
    return resume
  void (resumeId ? loadResume(resumeId).then(loaded => loaded && reloadPage(page)) : switchTab('/pages/cv/index'))
  throw new Cancelled('no resume is open')
}

/** The row of a section. Of several custom ones, that with the given id, or else the one that is being edited. */
export function rowOf(resume: Resume, section: SectionKey, customModuleId?: number): ModuleRow | undefined {
  const rows = resume.sort.filter(row => row.resumeModule === section)
  const opened = storage.get('currentModule') || undefined
  return rows.find(row => row.id === Number(customModuleId ?? opened?.id)) ?? rows[0]
}
