import type { Resume, SectionEntry } from '@domain/records'
import type { SectionKey } from '@domain/resumes/sections'
import { clearedMarks } from '@domain/resumes/borrowed'
import { honorHints } from '@domain/resumes/honorHints'
import { indexByDate } from '@domain/resumes/newestFirst'
import { sectionEntries } from '@domain/resumes/sectionEntries'
import { sections } from '@domain/resumes/sections'
import { isEmptyHtml } from '@domain/richText'
import { reactive } from 'vue'
import { forgetDraft, useDraft } from '@/common/draft'
import { newId } from '@/common/sendOnce'
import { http } from '@/common/service'
import { onShow, useQuery } from '@/platform/pages'
import { keepPerTab, storage } from '@/platform/storage'
import { moveDraft } from '../draftNames'
import { cachedResume, cacheResume, editedResume, rowOf } from './resumeCache'

declare module '@/platform/storage' {
  interface Keys {
    /** Which entry was edited last. Older versions stored all its fields. */
    currentModuleItem: { section?: SectionKey, id?: number, begun?: string }
  }
}
keepPerTab('currentModuleItem')
const storeLastEdited = (section: SectionKey, { id, begun }: Partial<SectionEntry>) =>
  storage.set('currentModuleItem', { section, id, begun })

/**
 * Identifies an entry in the address of its editor and in the names of its drafts. A new entry has no id: it gets an
 * idempotency key (`begun`), and keeps that when it is saved.
 */
export const entryKey = (section: SectionKey, { begun, id }: Partial<SectionEntry>) => begun || `${section}-${id}`

/**
 * Finds an entry by its key or id. A new entry that isn't saved yet is returned with its key only, and a deleted one as
 * undefined.
 */
export function findEntry(resume: Resume, section: SectionKey, key = ''): Partial<SectionEntry> | undefined {
  const items: SectionEntry[] = sectionEntries(resume, section)
  // Sections with the form 'text' have only one entry.
  if (sections[section].form === 'text' && items.length)
    return items[0]
  const saved = items.find(item => [entryKey(section, item), String(item.id)].includes(key))
  const isUnsaved = !saved && key.startsWith(`new-${section}-${resume.id}-`)
  if (!isUnsaved)
    return saved
  // `newKey` has put the id of the custom section into the key.
  return { begun: key, customModuleId: section === 'custom' ? Number(key.split('-')[3]) : undefined }
}

/** Returns a key for a new entry. If an unsaved one has left a draft on the device, returns its key to continue it. */
function newKey(resume: Resume, section: SectionKey, customModuleId?: number) {
  const place = ['new', section, resume.id, customModuleId].filter(Boolean).join('-')
  const keysOfDrafts = storage.keys<`draft.${string}`>(`draft.${place}`)
    .filter(name => storage.get(name) && `${name}-`.startsWith(`draft.${place}-`))
    .map(name => name.slice('draft.'.length).replace(/-text$/, ''))
  const savedKeys = sectionEntries(resume, section, customModuleId).map(({ begun }) => begun)
  return keysOfDrafts.find(key => !savedKeys.includes(key)) ?? `${place}-${newId()}`
}

/**
 * The entry that a page edits, as stored on the server. The page's address contains its key as `entry`. With
 * `operation=add`, or if an older link leads to a deleted entry, it is a new one.
 */
export function useEditedEntry(section: SectionKey) {
  const resume = editedResume()
  const query = useQuery()
  const last = storage.get('currentModuleItem') || {}
  const isNew = query.operation === 'add' || query.from === 'moduleList'
  // Links from other apps have the id in one of the older fields. Without any, it is the entry that was edited last.
  const named = query.entry ?? query.entryId ?? query.id ?? query.currentModuleId ?? entryKey(section, last)
  // The cached resume lacks an entry that another device has added or deleted. The page loads it by its id.
  const uncached: Partial<SectionEntry> = { id: Number(query.entry?.split('-')[1]), resumeId: resume.id }
  const found = findEntry(resume, section, isNew ? undefined : named) ?? (uncached.id ? uncached : undefined)
  const customModuleId = section === 'custom'
    ? rowOf(resume, section, found?.customModuleId ?? query.customModuleId)?.id
    : undefined
  const key = found ? entryKey(section, found) : newKey(resume, section, customModuleId)

  /** New entries come last in their section. New schools come first, except while the user creates an online resume. */
  const newEntry = (): Partial<SectionEntry> => ({
    // `last.id` is set if the server has created this entry already, but the response to its first save got lost.
    id: last.begun === key ? last.id : undefined,
    resumeId: resume.id,
    customModuleId,
    sort: section === 'education' && !query.setup ? 1 : sectionEntries(resume, section, customModuleId).length + 1,
    begun: key,
    ...query.setup && { honor: honorHints, borrowedText: honorHints },
  })
  const entry = reactive(found?.id ? { ...found } : newEntry())
  // The text of this section was created on another device. A section has only one text, so the draft moves to it.
  if (found?.id && sections[section].form === 'text')
    moveDraft(`${newKey(resume, section)}-text`, `${key}-text`)

  // After a reload, the page continues with the same entry instead of adding another one.
  query.entry = key
  delete query.operation
  if (query.from === 'moduleList')
    delete query.from

  // A page that was opened from here may have changed this entry, or edited another one.
  onShow(() => {
    const current = cachedResume(resume.id).resume
    Object.assign(entry, current && findEntry(current, section, key))
    storeLastEdited(section, entry)
  })
  return { resume, entry, key }
}

/**
 * Records that the server now has these values of an entry. The cached resume gets them, too, so that other pages and a
 * reload show them, even if it can't be loaded again.
 */
export function recordSaved(section: SectionKey, entry: Partial<SectionEntry>, fields: Partial<SectionEntry>) {
  Object.assign(entry, fields)
  const last = storage.get('currentModuleItem')
  if (last && last.begun && last.begun === entry.begun)
    storeLastEdited(section, entry)
  const { resume } = cachedResume(entry.resumeId)
  if (!resume)
    return
  const list = resume.info[0][section]
  const shown = list.find(({ id }) => id === entry.id)
  if (shown) {
    Object.assign(shown, fields)
  }
  else if (fields.delFlag) {
    const added = { ...entry } as SectionEntry
    const others = sectionEntries(resume, section, added.customModuleId)
    const next = others[indexByDate(added, others) ?? added.sort - 1]
    list.splice(next ? list.indexOf(next) : list.length, 0, added)
  }
  cacheResume(resume)
}

/**
 * Saves fields of an entry. A new entry is created first, still hidden and with an idempotency key, so that a lost
 * response never leads to a duplicate.
 */
export async function saveEntry(
  section: SectionKey,
  entry: Partial<SectionEntry>,
  { typedOver, ...fields }: Partial<SectionEntry> & { typedOver?: object },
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
export function useEntryText(section: SectionKey, entry: Partial<SectionEntry>) {
  const { text } = sections[section]
  const { save, ...draft } = useDraft(`${entryKey(section, entry)}-text`, { html: String(entry[text] ?? '') }, { assumedRecord: true })
  return {
    ...draft,
    save: () => save(({ html }, { typedOver }) => saveEntry(section, entry, {
      [text]: html,
      typedOver: { [text]: typedOver?.html },
      ...(!isEmptyHtml(html) && { delFlag: 1 }),
    })),
  }
}

/** Deletes an entry and its drafts. */
export async function deleteEntry(section: SectionKey, entry: Partial<SectionEntry>) {
  await http.post(sections[section].paths.update, { id: entry.id!, delFlag: 0 })
  for (const part of ['', '-text'])
    forgetDraft(entryKey(section, entry) + part)
}
