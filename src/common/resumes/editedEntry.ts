import type { Resume, SectionItem } from '@domain/records'
import type { Advice } from '@domain/resumes/advice'
import type { SectionKey } from '@domain/resumes/sections'
import type { AdvisedRow, EditedItem } from './editSession'
import type { WritingInfo } from './writingHelp'
import { touched } from '@domain/resumes/borrowed'
import { placeByTime } from '@domain/resumes/newestFirst'
import { sectionKeys, sections } from '@domain/resumes/sections'
import { itemsOf } from '@domain/resumes/sectionSummary'
import { reactive } from 'vue'
import { http } from '@/common/service'
import { openPage } from '@/platform/pages'
import { storage } from '@/platform/storage'
import { moveDraft } from '../draftNames'
import { rowOf } from './editSession'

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

/** The name under which the device keeps what is typed into an entry. */
export const draftOf = (section: SectionKey, { draft, id }: EditedItem) => draft ?? `${section}-${id}`

/** What is typed into an entry and into its text has a draft each. */
const parts = ['', '-text'] as const

/**
 * Begins to edit an entry. The former one may have been new, and be on the resume although the answer got lost: what
 * was typed into it since is its own, not that of the next new one.
 */
export function editEntry({ info: [lists] }: Resume, entry: EditedItem) {
  const { id, draft } = storage.get('currentModuleItem') || {}
  const section = draft && id && sectionKeys.find(key => lists[key]?.some(item => item.id === id))
  if (section) {
    for (const part of parts)
      moveDraft(draft + part, draftOf(section, { id }) + part)
  }
  storage.set('currentModuleItem', entry)
}

/** Begins a new entry of this resume. Without a date it stands last in its section, a school first. */
export function newEntry(resume: Resume, section: SectionKey) {
  const customModuleId = section === 'custom' ? rowOf(resume, section)?.id : undefined
  const draft = ['new', section, resume.id, customModuleId].filter(Boolean).join('-')
  const former = storage.get('currentModuleItem') || {}
  editEntry(resume, {
    resumeId: resume.id,
    customModuleId,
    sort: section === 'education' ? 1 : itemsOf(resume, section, customModuleId).length + 1,
    draft,
  })
  // What still waits goes on in the entry that was begun for it: that may have arrived, and only its answer got lost.
  if (former.draft === draft && parts.some(part => storage.get(`draft.${draft}${part}`)))
    storage.set('currentModuleItem', { ...storage.get('currentModuleItem') as EditedItem, id: former.id })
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

let sends = 0
const newest: Record<string, number> = {}
/** Whether no later save has said what stands there: on a slow line an older answer may come after it. */
const isNews = (place: string, send: number) => send === (newest[place] = Math.max(send, newest[place] ?? 0))

/**
 * A new one first begins on the server without showing on the resume, so that an answer lost on the way never makes two
 * of it.
 */
async function sendEntry(section: SectionKey, { typedOver, ...fields }: Fields) {
  const { add, addBlank = add!, update } = sections[section].paths
  const item = () => storage.get('currentModuleItem') || {}
  const before = item()
  const send = ++sends
  /** On a slow line another one may be edited by now. */
  const known = (changes: Partial<SectionItem>) =>
    draftOf(section, item()) === draftOf(section, before) && storage.set('currentModuleItem', { ...item(), ...changes })
  let { id } = before
  if (!id) {
    const { resumeId, customModuleId, sort } = before
    const begun = await http.post(addBlank, { resumeId, customModuleId, sort, delFlag: 0 })
    id = begun.data.id
    known({ id })
  }
  const { borrowedText } = await http.post(update, { id, ...fields, ...{ typedOver } })
  const told = { ...fields, ...touched(section, before, fields), ...borrowedText !== undefined && { borrowedText } }
  const saved = Object.fromEntries(Object.entries(told).filter(([field]) => isNews(`${id}-${field}`, send)))
  known(saved)
  showSaved(section, { ...before, id }, saved)
}

/** The pages below show what was saved, also where they can't load the resume anew. */
function showSaved(section: SectionKey, { draft: _, ...entry }: EditedItem, saved: Partial<SectionItem>) {
  const resume = storage.get('resume')
  if (!resume || resume.id !== entry.resumeId)
    return
  const list = reactive(resume).info[0][section]
  const shown = list.find(({ id }) => id === entry.id)
  if (shown) {
    Object.assign(shown, saved)
  }
  else if (saved.delFlag) {
    const added = { ...entry, ...saved } as SectionItem
    const beside = itemsOf(reactive(resume), section, added.customModuleId)
    const below = beside[placeByTime(added, beside) ?? added.sort - 1]
    list.splice(below ? list.indexOf(below) : list.length, 0, added)
  }
}
