import type { Resume, SectionEntry } from '../records'
import type { SectionKey } from './sections'
import { isEmptyHtml, oneLine, plainLines, plainText } from '../richText'
import { sectionEntries } from './sectionEntries'
import { sectionKeys, sections } from './sections'

/**
 * Entries that were copied from a sample or from another user's resume are marked as borrowed until the user has
 * replaced their content. `borrowed` is cleared when a field of the entry is saved, `borrowedText` when the text
 * contains none of the original sentences any more.
 */
type Entry = Partial<SectionEntry>

const blocks = /<(li|p)\b[^<>]*>[\s\S]*?<\/\1>/gi
export const sentences = (html: unknown) => plainLines(String(html ?? '').replace(/\s+/g, ' ')).split('\n').map(oneLine).filter(Boolean)
/**
 * Whether a text contains a sentence of another text. Descriptions of skills must have two sentences in common, as many
 * users describe a single skill in the same words. If the other text has only one sentence, one is enough.
 */
export function haveCommonSentence(text: unknown, otherText: unknown, section?: SectionKey) {
  const otherSentences = new Set(sentences(otherText))
  const shared = sentences(text).filter(sentence => otherSentences.has(sentence))
  return shared.length >= (section === 'skill' && otherSentences.size > 1 ? 2 : 1)
}

/**
 * Finds placeholders that the user has to replace: questions from the writing assistant such as 【多少人】 or [how many],
 * blanks such as 【XX】, and the hints in `honorHints`.
 */
const placeholdersIn = (text: string) =>
  (text.match(/【[^【】]*】|\[[^[\]]*\]/g) ?? []).filter(placeholder => /什么|多[少久大]|[谁几怎哪]|\[(?:wh|how|How many)|^【[\sxX…]*】|可不填写|可加简短/.test(placeholder))
export const hasPlaceholder = (text: string) => placeholdersIn(text).length > 0

/** The lines of a text that contain no placeholders. */
export const finishedLines = (html: unknown) => plainLines(String(html ?? '')).split('\n').filter(line => !hasPlaceholder(line)).join('\n')

export const isBorrowed = ({ borrowed, borrowedText, skillorcertInfoEntityList = [] }: Entry) =>
  !!(borrowed || borrowedText || skillorcertInfoEntityList.some(entry => entry.borrowed))

/** Marks a copied entry as borrowed. */
export function markBorrowed(section: SectionKey, item: Entry): Entry {
  const { form, text } = sections[section]
  if (form === 'groups') {
    return {
      ...item,
      skillorcertInfoEntityList: item.skillorcertInfoEntityList?.map(entry => ({ ...entry, borrowed: 1 })),
    }
  }
  return { ...item, borrowed: form === 'text' ? 0 : 1, borrowedText: form === 'cert' || isEmptyHtml(item[text]) ? '' : item[text] }
}

/** Marks the entries of all sections as borrowed. */
export const markAllBorrowed = (info: Partial<Record<SectionKey, Entry[]>>): Partial<Record<SectionKey, Entry[]>> =>
  Object.fromEntries(sectionKeys.map(key => [key, (info[key] ?? []).map(item => markBorrowed(key, item))]))

/** The `borrowed` marks that a change by the user clears. */
export function clearedMarks(section: SectionKey, before: Entry, changes: Entry): Entry {
  const { text, fields } = sections[section]
  return {
    ...before.borrowed && fields.some(field => field !== text && changes[field] !== undefined) && { borrowed: 0 },
    ...before.borrowedText && changes[text] !== undefined && !haveCommonSentence(changes[text], before.borrowedText, section) && { borrowedText: '' },
  }
}

/** Removes the sentences that also occur in another text. */
export function withoutSentences(html: string, others: string) {
  const removed = new Set(sentences(others))
  // Some editors don't wrap a single line in a tag.
  if (!/<(?:li|p)\b/i.test(html))
    return html.split(/<br\b[^<>]*>/i).filter(line => !removed.has(plainText(line))).join('<br>')
  return html
    .replace(blocks, block => removed.has(plainText(block)) ? '' : block)
    .replace(/<(ul|ol)\b[^<>]*>\s*<\/\1>/gi, '')
}

/** An entry without borrowed content. Undefined if nothing significant is left. */
export function withoutBorrowedContent(section: SectionKey, item: Entry): Entry | undefined {
  if (!isBorrowed(item))
    return item
  const { form, text, fields } = sections[section]
  if (form === 'groups')
    return { ...item, skillorcertInfoEntityList: item.skillorcertInfoEntityList!.filter(entry => !entry.borrowed) }
  const own: Entry = { ...item, borrowed: 0, borrowedText: '' }
  if (item.borrowedText) {
    const remaining = withoutSentences(String(item[text]), String(item.borrowedText))
    own[text] = isEmptyHtml(remaining) || haveCommonSentence(remaining, item.borrowedText) ? '' : remaining
  }
  if (item.borrowed) {
    const facts = fields.filter(field => field !== text && field !== 'customModuleId')
    Object.assign(own, Object.fromEntries(facts.map(field => [field, ''])))
  }
  return (item.borrowed || form === 'text') && (form === 'cert' || isEmptyHtml(own[text])) ? undefined : own
}

/** The resume without any borrowed content. */
export function withoutBorrowed<T extends Pick<Resume, 'info'>>(resume: T): T {
  const info = sectionKeys.map(key => [
    key,
    (resume.info[0][key] ?? []).map(item => withoutBorrowedContent(key, item)).filter(Boolean),
  ])
  return { ...resume, info: [Object.fromEntries(info)] }
}

/** Name of an entry for messages, such as "甲公司", or "甲公司的描述" if only its text is borrowed. */
const nameOf = (item: Entry, section: SectionKey, module: string) =>
  sections[section].form === 'text'
    ? module
    : `${item[sections[section].name] || module}${item.borrowedText && !item.borrowed ? '的描述' : ''}`

/**
 * Creates a function that finds the visible entries for which `matches` is true, with their names. `matches` can also
 * return a text to append to the name.
 */
export const findEntries = (matches: (item: Entry, section: SectionKey) => boolean | string) => ({ sort, info }: Pick<Resume, 'info' | 'sort'>) =>
  sort.filter(row => row.isShow).flatMap(({ resumeModule: key, id: rowId, customModuleName }) =>
    sectionEntries({ info }, key, rowId).flatMap((item) => {
      const match = matches(item, key)
      const name = nameOf(item, key, customModuleName) + (match === true ? '' : match)
      return match ? { name, rowId, itemId: item.id } : []
    }))

/** Finds the entries that still have borrowed content. */
export const borrowedEntries = findEntries(isBorrowed)
export const borrowedNames = (resume: Pick<Resume, 'info' | 'sort'>) => borrowedEntries(resume).map(({ name }) => name)
/** Finds the entries whose text still contains placeholders. */
export const entriesWithPlaceholders = findEntries((item, section) => {
  const placeholders = placeholdersIn(plainText(item[sections[section].text]))
  return placeholders.length > 0 && `的${placeholders.join('')}`
})
