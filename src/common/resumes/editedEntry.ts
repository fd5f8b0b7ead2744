import type { Resume, SectionItem } from '@domain/records'
import type { Advice } from '@domain/resumes/advice'
import type { SectionKey } from '@domain/resumes/sections'
import type { AdvisedRow } from './editSession'
import type { WritingInfo } from './writingHelp'
import { clearedMarks, withoutSentences } from '@domain/resumes/borrowed'
import { itemsOf } from '@domain/resumes/itemsOf'
import { indexByDate } from '@domain/resumes/newestFirst'
import { sections } from '@domain/resumes/sections'
import { isEmptyHtml } from '@domain/richText'
import { reactive, toRaw } from 'vue'
import { forgetDraft, useDraft } from '@/common/draft'
import { newId } from '@/common/sendOnce'
import { http } from '@/common/service'
import { openPage } from '@/platform/pages'
import { storage } from '@/platform/storage'
import { rowOf } from './editSession'
import { assistantSections, newWritingInfo } from './writingHelp'

/** The pages for each form of section: the first one, and the editor for a single entry. */
const editors = {
  dated: ['editModule', 'editDetail'],
  cert: ['editCert', 'editCertDetail'],
  groups: ['editSkillOrCert', 'editSkillOrCert'],
  text: ['editDescribe', 'editDescribe'],
} as const

export const editEntry = (entry: Partial<SectionItem>) => storage.set('currentModuleItem', { ...entry })
/** The entry that is being edited, as stored on the server. */
export const editedEntry = () => reactive(storage.get('currentModuleItem') || {})

/** Opens the editor of a section or of one of its entries, at a certain `field`. An empty section gets a new entry. */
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

/** The key of an entry's draft on the device. An entry keeps the key that it had before it was first saved. */
export const draftKeyOf = (section: SectionKey, { begun, id }: Partial<SectionItem>) => begun || `${section}-${id}`

/**
 * Starts a new entry, or continues one whose draft is still on the device. It comes last in its section, but schools
 * come first. `initialValues` can change that.
 */
export function newEntry(resume: Resume, section: SectionKey, initialValues: Partial<SectionItem> = {}) {
  const customModuleId = section === 'custom' ? rowOf(resume, section)?.id : undefined
  const items = itemsOf(resume, section, customModuleId)
  const place = ['new', section, resume.id, customModuleId].filter(Boolean).join('-')
  const waiting = storage.keys<`draft.${string}`>(`draft.${place}`)
    .filter(key => storage.get(key) && `${key}-`.startsWith(`draft.${place}-`))
    .map(key => key.slice('draft.'.length).replace(/-text$/, ''))
  // Drafts of entries that the resume already has belong to those.
  const begun = waiting.find(name => !items.some(({ begun }) => begun === name)) ?? `${place}-${newId()}`
  // If it is the last edited entry, the server may have saved it although the response got lost: keep its id.
  if (begun !== editedEntry().begun)
    editEntry({ resumeId: resume.id, customModuleId, sort: section === 'education' ? 1 : items.length + 1, begun, ...initialValues })
}

/** Deletes an entry and its drafts. */
export async function deleteEntry(section: SectionKey, entry: Partial<SectionItem>) {
  await http.post(sections[section].paths.update, { id: entry.id!, delFlag: 0 })
  for (const part of ['', '-text'])
    forgetDraft(draftKeyOf(section, entry) + part)
}

/**
 * The input for the writing assistant, taken from the entry that is being edited, without content from a sample. Keeps
 * the previous input if neither the entry nor its text has changed.
 */
export function assistantInput(
  resume: Resume,
  section: SectionKey,
  text: string,
  editor = `pages/packageA/${section}/editDescribe`,
): WritingInfo {
  const item = editedEntry()
  const entry = draftKeyOf(section, item)
  const { name, role } = sections[section]
  // The entry's form may not be saved yet.
  const own: Partial<SectionItem> = { ...!item.borrowed && item, ...storage.get(`draft.${entry}`) || {} }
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

/** The same for the last edited entry, if the assistant was opened from another page. */
export function lastAssistantInput() {
  const section = (storage.get('currentModule') || undefined)?.resumeModule
  const [resume, { id, borrowedText = '', ...item }] = [storage.get('resume'), editedEntry()]
  if (section && section in assistantSections && resume && itemsOf(resume, section).some(entry => entry.id === id))
    return assistantInput(resume, section, withoutSentences(String(item[sections[section].text] ?? ''), borrowedText))
}

/** Whether the entry that a text was written for is still being edited. */
export function isEdited({ section, entry }: WritingInfo) {
  const item = storage.get('currentModuleItem')
  return !!item && !!section && draftKeyOf(section, item) === entry && item.resumeId === (storage.get('resume') || undefined)?.id
}

/**
 * Records that the server now has these values of an entry. They are still known after a reload, and the resume on the
 * pages below is updated, too, even if it can't be loaded again.
 */
export function recordSaved(section: SectionKey, entry: Partial<SectionItem>, fields: Partial<SectionItem>) {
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
    const others = itemsOf(reactive(resume), section, added.customModuleId)
    const next = others[indexByDate(added, others) ?? added.sort - 1]
    list.splice(next ? list.indexOf(next) : list.length, 0, added)
  }
  storage.set('resume', resume)
}

/**
 * Saves fields of an entry. A new entry is created first, still hidden and with an idempotency key, so that a lost
 * response never leads to a duplicate.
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
    recordSaved(section, entry, { id: data.id })
  }
  const { borrowedText } = await http.post(update, { id: entry.id, ...fields, ...{ typedOver } })
  const own = { ...clearedMarks(section, entry, fields), ...borrowedText !== undefined && { borrowedText } }
  recordSaved(section, entry, { ...fields, ...own })
}

/** The draft of an entry's text. The editor for the text and the one for the whole entry share it. */
export function useEntryText(section: SectionKey, entry: Partial<SectionItem>) {
  const { text } = sections[section]
  const { save, ...draft } = useDraft(`${draftKeyOf(section, entry)}-text`, { html: String(entry[text] ?? '') }, { assumedRecord: true })
  return {
    ...draft,
    save: () => save(({ html }, { typedOver }) => saveEntry(section, entry, {
      [text]: html,
      typedOver: { [text]: typedOver?.html },
      ...(!isEmptyHtml(html) && { delFlag: 1 }),
    })),
  }
}
