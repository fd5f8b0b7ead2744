import type { Lang, ModuleRow, Resume, SectionItem, SkillEntry } from '../records'
import type { SectionKey } from './sections'
import { plainText } from '../richText'
import { isBorrowed } from './borrowed'
import { itemsOf } from './itemsOf'
import { formatNumberDate } from './paper/filters'
import { degreeNames, levelNames } from './resumeCodes'
import { sections } from './sections'

/** What a card shows of an entry. */
export interface Summary {
  name: string
  /** The name is missing: a hint stands in its place. */
  unnamed: boolean
  period: string
  /** The end of the period, where the check of the resume misses it. */
  missingEnd: string
  /** Short facts, the most telling first. */
  details: string[]
  excerpt: string
}

const words = {
  now: ['至今', 'Present'],
  end: ['结束日期', 'End date'],
  obtained: ['获取时间', 'Time'],
} as const

const excerptLimits = [36, 72] as const

function excerptOf(html: unknown, lang: Lang, lines = 1) {
  const text = plainText(html)
  const limit = excerptLimits[lang] * lines
  return text.length > limit ? `${text.slice(0, limit)}...` : text
}

function periodOf(section: SectionKey, item: SectionItem, lang: Lang) {
  const start = item.startTime && formatNumberDate(item.startTime)
  const end = item.ifNow ? words.now[lang] : item.endTime && formatNumberDate(item.endTime)
  // Half the time at a school says nothing.
  if (section === 'education' && !(start && end))
    return ''
  return [start, end].filter(Boolean).join('-')
}

/** The level of a school, those below a degree included. */
export function levelOf(item: SectionItem, lang: Lang): string {
  const level = lang
    ? item.educationBackgroundEn || levelNames[item.educationBackground]?.[1]
    : levelNames[item.educationBackground]?.[0]
  return level ? level + (!lang && Number(item.ifFulltime) === 1 ? '·非全日制' : '') : ''
}

function detailsOf(section: SectionKey, item: SectionItem, lang: Lang, whole: boolean): string[] {
  const { place = '', role = '' } = sections[section]
  const degree = degreeNames[item.educationBackground]
  const facts = section === 'education'
    ? [whole ? levelOf(item, lang) : lang ? item.educationBackgroundEn || degree?.[1] : degree?.[0], item[role]]
    : [item[place], item[role]]
  return [...lang ? facts.reverse() : facts, item.city].filter(Boolean)
}

/** Nannies and freelancers name no company: to readers, who aren't asked for one, their job heads the entry. */
export function headed(section: SectionKey, item: SectionItem): SectionItem {
  const { name, role } = sections[section]
  return role && !item[name] ? { ...item, [name]: item[role], [role]: '' } : item
}

/** An entry at a glance, in the language of its resume; `whole` where there is room for every level and note. */
export function summaryOf(section: SectionKey, given: SectionItem, lang: Lang, whole = false): Summary {
  const item = whole ? headed(section, given) : given
  const { form, name, placeholder, text } = sections[section]
  const shown = { name: '', unnamed: false, period: '', missingEnd: '', details: [], excerpt: '' }
  if (form === 'cert') {
    const note = item.certDes && (lang ? `(${item.certDes})` : `（${item.certDes}）`)
    // Who reads a resume isn't asked for its dates.
    const unknown = whole ? '' : words.obtained[lang]
    return { ...shown, name: [item.cert, note].filter(Boolean).join(''), period: item.gmtGet ? formatNumberDate(item.gmtGet) : unknown }
  }
  if (form === 'groups') {
    const entries: SkillEntry[] = item.skillorcertInfoEntityList ?? []
    const named = entries.map(({ name, describe }) => whole && describe ? lang ? `${name} (${describe})` : `${name}（${describe}）` : name)
    const filled = named.filter(Boolean)
    return whole
      ? { ...shown, name: item.customName && item.customName + (lang ? ': ' : '：'), excerpt: filled.join(lang ? ', ' : '，') }
      : { ...shown, name: item.customName, excerpt: filled.join(lang ? ', ' : '、') }
  }
  if (form === 'text')
    return { ...shown, excerpt: excerptOf(item[text], lang, 2) }
  const period = periodOf(section, item, lang)
  return {
    name: item[name] || placeholder[lang],
    unnamed: !item[name],
    period,
    missingEnd: period && item.ifAddBackground === 'endTime' && !item.endTime && !item.ifNow ? words.end[lang] : '',
    details: detailsOf(section, item, lang, whole),
    excerpt: excerptOf(item[text], lang),
  }
}

/** What a section shows. Groups without a skill and texts without a word are left out. */
export function shownEntries(resume: Resume, { resumeModule, id }: ModuleRow, whole = false) {
  const { form, text } = sections[resumeModule]
  return itemsOf(resume, resumeModule, id)
    .map(item => ({
      id: item.id,
      ...summaryOf(resumeModule, item, resume.lang, whole),
      text: item[text],
      borrowed: !!item.borrowed,
      hasExample: isBorrowed(item),
    }))
    .filter(({ name, excerpt }) => excerpt || (name && form !== 'groups'))
}
