import type { CvBasic, Lang, ModuleRow, Resume, SectionItem, SkillEntry } from '@domain/records'
import type { Advice } from '@domain/resumes/advice'
import type { SectionKey } from '@domain/resumes/sections'
import type { OthersWords, WritingInfo, WrittenText } from './writingHelp'
import { touched } from '@domain/resumes/borrowed'
import { sectionKeys, sections } from '@domain/resumes/sections'
import { itemsOf } from '@domain/resumes/sectionSummary'
import { reactive } from 'vue'
import { API_GET_CV_BASIC_INFO, API_GET_CV_INFO } from '@/common/config'
import { http } from '@/common/service'
import { message } from '@/platform/dialogs'
import { Cancelled, Refused } from '@/platform/faults'
import { openPage, switchTab } from '@/platform/pages'
import { keepTabsApart, storage } from '@/platform/storage'
import { moveDraft } from '../draftNames'

/** A section's row with what the check of the resume advises on it. */
interface AdvisedRow extends ModuleRow {
  checkAdviceList?: Pick<Advice, 'advice'>[]
}

type EditedItem = Partial<SectionItem> & {
  /** The name of what was typed into a new entry. */
  draft?: string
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
    currentModuleItem: EditedItem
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

keepTabsApart(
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

/** The first page of each form of section, and the editor of one entry. */
const editors = {
  dated: ['editModule', 'editDetail'],
  cert: ['editCert', 'editCertDetail'],
  groups: ['editSkillOrCert', 'editSkillOrCert'],
  text: ['editDescribe', 'editDescribe'],
} as const

/**
 * Opens a section of this resume to be edited, or one of its entries, at a `field`. An empty one begins with its
 * first entry.
 */
export function openSection(resume: Resume, row: AdvisedRow, { itemId, ofText = false, field }: Pick<Advice, 'itemId' | 'ofText'> & { field?: string } = {}) {
  const section = row.resumeModule
  const { form } = sections[section]
  const items = itemsOf(resume, section, row.id)
  const isNew = !items.length
  const advised = !!row.checkAdviceList
  storage.set('resume', resume)
  storage.set('lang', resume.lang)
  storage.set('currentModule', row)
  const item = items.find(({ id }) => id === itemId)
  if (item)
    editEntry(resume, item)
  else if (isNew && advised)
    newEntry(resume, section)
  return openPage(`/pages/packageA/${section}/${item && ofText ? 'editDescribe' : editors[form][isNew || item ? 1 : 0]}`, {
    from: advised ? 1 : isNew ? 'moduleList' : item ? 'home' : undefined,
    resumeId: form === 'cert' ? resume.id : undefined,
    field,
  })
}

function toList(fault: unknown) {
  if (!(fault instanceof Refused))
    throw fault
  message(fault.message)
  void switchTab('/pages/cv/index')
}

/** The resume as the server has it, kept for its editors. Where it is gone, the list of resumes comes instead. */
export async function loadResume(id: number | string = ''): Promise<Resume | undefined> {
  const reply = await http.get(API_GET_CV_INFO, { id }).catch(toList)
  if (!reply)
    return
  storage.set('resume', reply.resume)
  storage.set('lang', reply.resume.lang)
  return reply.resume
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

/** The resume that was opened last. Where there is none, the list of resumes comes instead. */
export function editedResume(): Resume {
  const resume = storage.get('resume')
  if (resume)
    return resume
  void switchTab('/pages/cv/index')
  throw new Cancelled('no resume is open')
}

/** The row of a section. Of several custom ones it is that of the entry, or the one that was opened. */
export function rowOf(resume: Resume, section: SectionKey, customModuleId?: number): ModuleRow | undefined {
  const rows = resume.sort.filter(row => row.resumeModule === section)
  const opened = storage.get('currentModule') || undefined
  return rows.find(row => row.id === Number(customModuleId ?? opened?.id)) ?? rows[0]
}

/** The name under which the device keeps what is typed into an entry. */
export const draftOf = (section: SectionKey, { draft, id }: EditedItem) => draft ?? `${section}-${id}`

/**
 * Begins to edit an entry. The former one may have been new, and be on the resume although the answer got lost: what
 * was typed into it since is its own, not that of the next new one.
 */
export function editEntry({ info: [lists] }: Resume, entry: EditedItem) {
  const { id, draft } = storage.get('currentModuleItem') || {}
  const section = draft && id && sectionKeys.find(key => lists[key]?.some(item => item.id === id))
  if (section) {
    for (const part of ['', '-text'])
      moveDraft(draft + part, draftOf(section, { id }) + part)
  }
  storage.set('currentModuleItem', entry)
}

/** Begins a new entry of this resume: last in its section, a school first. */
export function newEntry(resume: Resume, section: SectionKey) {
  const customModuleId = section === 'custom' ? rowOf(resume, section)?.id : undefined
  editEntry(resume, {
    resumeId: resume.id,
    customModuleId,
    sort: section === 'education' ? 1 : itemsOf(resume, section, customModuleId).length + 1,
    draft: ['new', section, resume.id, customModuleId].filter(Boolean).join('-'),
  })
}

/** Whether a text can still go to the entry that it was written for: another one may be edited by now. */
export function isEdited({ section, entry }: WritingInfo) {
  const item = storage.get('currentModuleItem')
  return !!item && !!section && draftOf(section, item) === entry && item.resumeId === (storage.get('resume') || undefined)?.id
}

type Fields = Partial<SectionItem> & { typedOver?: object }

let saving: Promise<unknown> = Promise.resolve()
/** The entry that is being edited, with what is still on its way to the server. */
export async function savedEntry(): Promise<EditedItem> {
  await saving.catch(() => {})
  return storage.get('currentModuleItem') || {}
}

/** Saves fields of the entry that is being edited. */
export const saveEntry = (section: SectionKey, fields: Fields) => saving = sendEntry(section, fields)

/**
 * A new one first begins on the server without showing on the resume, so that an answer lost on the way never makes two
 * of it.
 */
async function sendEntry(section: SectionKey, { typedOver, ...fields }: Fields) {
  const { add, addBlank = add!, update } = sections[section].paths
  const item = () => storage.get('currentModuleItem') || {}
  const entry = draftOf(section, item())
  /** On a slow line another one may be edited by now. */
  const known = (changes: Partial<SectionItem>) =>
    draftOf(section, item()) === entry && storage.set('currentModuleItem', { ...item(), ...changes })
  const before = item()
  let { id } = before
  if (!id) {
    const { resumeId, customModuleId, sort } = before
    const begun = await http.post(addBlank, { resumeId, customModuleId, sort, delFlag: 0 })
    id = begun.data.id
    known({ id })
  }
  const { borrowedText } = await http.post(update, { id, ...fields, ...{ typedOver } })
  const saved = { ...fields, ...touched(section, before, fields), ...borrowedText !== undefined && { borrowedText } }
  known(saved)
  // The pages below show it, also where they can't load the resume anew.
  const resume = storage.get('resume')
  if (!resume || resume.id !== before.resumeId)
    return
  const list = reactive(resume).info[0][section]
  const shown = list.find(one => one.id === id)
  if (shown)
    Object.assign(shown, saved)
  else if (fields.delFlag)
    list.splice(section === 'education' ? 0 : list.length, 0, { ...before, id, ...saved } as SectionItem)
}
