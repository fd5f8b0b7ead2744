import type { Resume, SectionItem } from '../records'
import type { SectionKey } from './sections'
import { isEmptyHtml, oneLine, plainLines, plainText } from '../richText'
import { itemsOf } from './itemsOf'
import { sectionKeys, sections } from './sections'

/**
 * What a resume has from a sample, or from somebody else's resume, is there to be written over. It becomes its owner's
 * by being touched: the facts of an entry when they are saved, its text when none of the old sentences is left.
 */
type Entry = Partial<SectionItem>

const blocks = /<(li|p)\b[^<>]*>[\s\S]*?<\/\1>/gi
export const sentences = (html: unknown) => plainLines(String(html ?? '').replace(/\s+/g, ' ')).split('\n').map(oneLine).filter(Boolean)
/** Whether a sentence stands in both texts, of skills two or all: one skill alone is said alike by many. */
export function share(one: unknown, other: unknown, section?: SectionKey) {
  const known = new Set(sentences(other))
  const shared = sentences(one).filter(sentence => known.has(sentence))
  return shared.length >= (section === 'skill' && known.size > 1 ? 2 : 1)
}

/**
 * The questions that the writing assistant leaves to the owner: 【多少人】, [how many]; or an empty place, 【XX】; or what
 * hints about a school say in brackets.
 */
const gapsIn = (text: string) =>
  (text.match(/【[^【】]*】|\[[^[\]]*\]/g) ?? []).filter(gap => /什么|多[少久大]|[谁几怎哪]|\[(?:wh|how|How many)|^【[\sxX…]*】|可不填写|可加简短/.test(gap))
export const hasGap = (text: string) => gapsIn(text).length > 0

/** A text without the lines that have yet to be finished. */
export const finishedLines = (html: unknown) => plainLines(String(html ?? '')).split('\n').filter(line => !hasGap(line)).join('\n')

export const isBorrowed = ({ borrowed, borrowedText, skillorcertInfoEntityList = [] }: Entry) =>
  !!(borrowed || borrowedText || skillorcertInfoEntityList.some(entry => entry.borrowed))

/** An entry as a resume begins with it that is made of another one. */
export function borrow(section: SectionKey, item: Entry): Entry {
  const { form, text } = sections[section]
  if (form === 'groups') {
    return {
      ...item,
      skillorcertInfoEntityList: item.skillorcertInfoEntityList?.map(entry => ({ ...entry, borrowed: 1 })),
    }
  }
  return { ...item, borrowed: form === 'text' ? 0 : 1, borrowedText: form === 'cert' || isEmptyHtml(item[text]) ? '' : item[text] }
}

/** A list of sections with all that stands in them, borrowed. */
export const borrowAll = (info: Partial<Record<SectionKey, Entry[]>>): Partial<Record<SectionKey, Entry[]>> =>
  Object.fromEntries(sectionKeys.map(key => [key, (info[key] ?? []).map(item => borrow(key, item))]))

/** What a change by its owner makes of an entry's marks. */
export function touched(section: SectionKey, before: Entry, changes: Entry): Entry {
  const { text, fields } = sections[section]
  return {
    ...before.borrowed && fields.some(field => field !== text && changes[field] !== undefined) && { borrowed: 0 },
    ...before.borrowedText && changes[text] !== undefined && !share(changes[text], before.borrowedText, section) && { borrowedText: '' },
  }
}

/** A text without the sentences that stand in another one as well. */
export function withoutSentences(html: string, others: string) {
  const known = new Set(sentences(others))
  // Not every editor wraps a single line.
  if (!/<(?:li|p)\b/i.test(html))
    return html.split(/<br\b[^<>]*>/i).filter(line => !known.has(plainText(line))).join('<br>')
  return html
    .replace(blocks, block => known.has(plainText(block)) ? '' : block)
    .replace(/<(ul|ol)\b[^<>]*>\s*<\/\1>/gi, '')
}

/** What its owner has written of an entry; nothing where that is no more than a frame. */
export function ownPart(section: SectionKey, item: Entry): Entry | undefined {
  if (!isBorrowed(item))
    return item
  const { form, text, fields } = sections[section]
  if (form === 'groups')
    return { ...item, skillorcertInfoEntityList: item.skillorcertInfoEntityList!.filter(entry => !entry.borrowed) }
  const own: Entry = { ...item, borrowed: 0, borrowedText: '' }
  if (item.borrowedText) {
    const left = withoutSentences(String(item[text]), String(item.borrowedText))
    own[text] = isEmptyHtml(left) || share(left, item.borrowedText) ? '' : left
  }
  if (item.borrowed)
    fields.filter(field => field !== text && field !== 'customModuleId').forEach(field => own[field] = '')
  return (item.borrowed || form === 'text') && (form === 'cert' || isEmptyHtml(own[text])) ? undefined : own
}

/** The resume without a word of somebody else's. */
export function ownResume<Whole extends Pick<Resume, 'info'>>(resume: Whole): Whole {
  const lists = sectionKeys.map(key => [
    key,
    (resume.info[0][key] ?? []).map(item => ownPart(key, item)).filter(Boolean),
  ])
  return { ...resume, info: [Object.fromEntries(lists)] }
}

/** An owner's own school with a sample's marks is only foreign in what is said about it. */
const nameOf = (item: Entry, section: SectionKey, module: string) =>
  sections[section].form === 'text'
    ? module
    : `${item[sections[section].name] || module}${item.borrowedText && !item.borrowed ? '的描述' : ''}`

/** The entries that a resume shows and `isMeant` picks, each with its name; a text that it gives follows the name. */
export const placesWhere = (isMeant: (item: Entry, section: SectionKey) => boolean | string) => ({ sort, info }: Pick<Resume, 'info' | 'sort'>) =>
  sort.filter(row => row.isShow).flatMap(({ resumeModule: key, id: rowId, customModuleName }) =>
    itemsOf({ info }, key, rowId).flatMap((item) => {
      const reason = isMeant(item, key)
      const name = nameOf(item, key, customModuleName) + (reason === true ? '' : reason)
      return reason ? { name, rowId, itemId: item.id } : []
    }))

/** What is not yet its owner's own. */
export const borrowedPlaces = placesWhere(isBorrowed)
export const borrowedNames = (resume: Pick<Resume, 'info' | 'sort'>) => borrowedPlaces(resume).map(({ name }) => name)
/** Where questions of the writing assistant still stand, and which. */
export const gapPlaces = placesWhere((item, section) => {
  const gaps = gapsIn(plainText(item[sections[section].text]))
  return gaps.length > 0 && `的${gaps.join('')}`
})
