import type { Resume, SectionItem } from '@domain/records'
import type { Advice } from '@domain/resumes/advice'
import type { SectionKey } from '@domain/resumes/sections'
import type { AdvisedRow } from './editSession'
import type { WritingInfo } from './writingHelp'
import { touched, withoutSentences } from '@domain/resumes/borrowed'
import { itemsOf } from '@domain/resumes/itemsOf'
import { placeByTime } from '@domain/resumes/newestFirst'
import { sections } from '@domain/resumes/sections'
import { isEmptyHtml } from '@domain/richText'
import { reactive, toRaw } from 'vue'
import { forgetDraft, useDraft } from '@/common/draft'
import { newId } from '@/common/sendOnce'
import { http } from '@/common/service'
import { openPage } from '@/platform/pages'
import { storage } from '@/platform/storage'
import { rowOf } from './editSession'
import { helped, newWritingInfo } from './writingHelp'

/** The first page of each form of section, and the editor of one entry. */
const editors = {
  dated: ['editModule', 'editDetail'],
  cert: ['editCert', 'editCertDetail'],
  groups: ['editSkillOrCert', 'editSkillOrCert'],
  text: ['editDescribe', 'editDescribe'],
} as const

export const editEntry = (entry: Partial<SectionItem>) => storage.set('currentModuleItem', { ...entry })
/** The entry that is being edited, as far as the server has it. */
export const editedEntry = () => reactive(storage.get('currentModuleItem') || {})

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
    editEntry(item)
  else if (isNew && advised)
    newEntry(resume, section)
  return openPage(`/pages/packageA/${section}/${item && ofText ? 'editDescribe' : editors[form][isNew || item ? 1 : 0]}`, {
    from: advised ? 1 : isNew ? 'moduleList' : item ? 'home' : undefined,
    resumeId: form === 'cert' ? resume.id : undefined,
    field,
  })
}

/** The name under which the device keeps what is typed into an entry. A new one keeps that with which it began. */
export const draftOf = (section: SectionKey, { begun, id }: Partial<SectionItem>) => begun || `${section}-${id}`

/**
 * Begins a new entry of this resume, or goes on with the one that still waits on the device. Without a date it stands
 * last in its section, a school first, unless what it `beginsWith` says otherwise.
 */
export function newEntry(resume: Resume, section: SectionKey, beginsWith: Partial<SectionItem> = {}) {
  const customModuleId = section === 'custom' ? rowOf(resume, section)?.id : undefined
  const items = itemsOf(resume, section, customModuleId)
  const place = ['new', section, resume.id, customModuleId].filter(Boolean).join('-')
  const waiting = storage.keys<`draft.${string}`>(`draft.${place}`)
    .filter(key => storage.get(key) && `${key}-`.startsWith(`draft.${place}-`))
    .map(key => key.slice('draft.'.length).replace(/-text$/, ''))
  // What stands on the resume already was typed into that.
  const begun = waiting.find(name => !items.some(({ begun }) => begun === name)) ?? `${place}-${newId()}`
  // The one that was edited last may have arrived, and only its answer got lost.
  if (begun !== editedEntry().begun)
    editEntry({ resumeId: resume.id, customModuleId, sort: section === 'education' ? 1 : items.length + 1, begun, ...beginsWith })
}

/** Deletes an entry, and what was typed into it. */
export async function deleteEntry(section: SectionKey, entry: Partial<SectionItem>) {
  await http.post(sections[section].paths.update, { id: entry.id!, delFlag: 0 })
  for (const part of ['', '-text'])
    forgetDraft(draftOf(section, entry) + part)
}

/**
 * What the writing assistant begins with: the entry that is being edited, as far as it tells of its owner. Whoever has
 * only gone back goes on with what they had told it.
 */
export function helpWith(
  resume: Resume,
  section: SectionKey,
  text: string,
  editor = `pages/packageA/${section}/editDescribe`,
): WritingInfo {
  const item = editedEntry()
  const entry = draftOf(section, item)
  const { name, role } = sections[section]
  // The form that led here may still be on its way.
  const own: Partial<SectionItem> = { ...!item.borrowed && item, ...storage.get(`draft.${entry}`) || {} }
  const ownText = isEmptyHtml(text) ? '' : text
  const last = storage.get('aiWritingInfo')
  const before = last && last.entry === entry && last.ownText === ownText
    ? last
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

/** The same for the entry that was edited last, where the assistant is opened from elsewhere. */
export function helpWithLast() {
  const section = (storage.get('currentModule') || undefined)?.resumeModule
  const [resume, { id, borrowedText = '', ...item }] = [storage.get('resume'), editedEntry()]
  if (section && section in helped && resume && itemsOf(resume, section).some(one => one.id === id))
    return helpWith(resume, section, withoutSentences(String(item[sections[section].text] ?? ''), borrowedText))
}

/** Whether a text can still go to the entry that it was written for: another one may be edited by now. */
export function isEdited({ section, entry }: WritingInfo) {
  const item = storage.get('currentModuleItem')
  return !!item && !!section && draftOf(section, item) === entry && item.resumeId === (storage.get('resume') || undefined)?.id
}

/**
 * Keeps what the server has of an entry by now, also for a page that is loaded anew. The pages below show it, too, also
 * where they can't load the resume anew.
 */
export function know(section: SectionKey, entry: Partial<SectionItem>, fields: Partial<SectionItem>) {
  Object.assign(entry, fields)
  if (storage.get('currentModuleItem') === toRaw(entry))
    storage.set('currentModuleItem', toRaw(entry))
  const resume = storage.get('resume')
  if (!resume || resume.id !== entry.resumeId)
    return
  const list = reactive(resume).info[0][section]
  const shown = list.find(({ id }) => id === entry.id)
  if (shown) {
    Object.assign(shown, fields)
  }
  else if (fields.delFlag) {
    const added = { ...entry } as SectionItem
    const beside = itemsOf(reactive(resume), section, added.customModuleId)
    const below = beside[placeByTime(added, beside) ?? added.sort - 1]
    list.splice(below ? list.indexOf(below) : list.length, 0, added)
  }
  storage.set('resume', resume)
}

/**
 * Saves fields of an entry. A new one first begins on the server without showing on the resume, so that an answer lost
 * on the way never makes two of it.
 */
export async function saveEntry(
  section: SectionKey,
  entry: Partial<SectionItem>,
  { typedOver, ...fields }: Partial<SectionItem> & { typedOver?: object },
) {
  const { text, paths: { add, addBlank = add!, update } } = sections[section]
  if (!entry.id) {
    const { resumeId, customModuleId, sort, begun } = entry
    const blank = { resumeId, customModuleId, sort, begun, [text]: entry[text], delFlag: 0 as const }
    const { data } = await http.post(addBlank, blank)
    know(section, entry, { id: data.id })
  }
  const { borrowedText } = await http.post(update, { id: entry.id, ...fields, ...{ typedOver } })
  const own = { ...touched(section, entry, fields), ...borrowedText !== undefined && { borrowedText } }
  know(section, entry, { ...fields, ...own })
}

/** The text of an entry: its own editor and the one of the entry around it share the form. */
export function useEntryText(section: SectionKey, entry: Partial<SectionItem>) {
  const { text } = sections[section]
  const { save, ...draft } = useDraft(`${draftOf(section, entry)}-text`, { html: String(entry[text] ?? '') }, { seen: true })
  return {
    ...draft,
    save: () => save(({ html }, { typedOver }) => saveEntry(section, entry, {
      [text]: html,
      typedOver: { [text]: typedOver?.html },
      ...(!isEmptyHtml(html) && { delFlag: 1 }),
    })),
  }
}
