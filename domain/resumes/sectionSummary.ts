import type { Lang, Resume, ResumeSection, SectionEntry, SkillEntry } from '../records'
import type { SectionKey } from './sections'
import { plainText } from '../richText'
import { isBorrowed } from './borrowed'
import { formatNumberDate } from './paper/filters'
import { degreeNames, levelNames } from './resumeCodes'
import { sectionEntries } from './sectionEntries'
import { sections } from './sections'

/** An entry in a few words, for lists and cards. */
export interface Summary {
  name: string
  /** The name is missing, and `name` is a placeholder. */
  unnamed: boolean
  period: string
  /** Placeholder for the end of the period, if the resume check found it missing. */
  missingEnd: string
  /** Short facts, most important first. */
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

function periodOf(section: SectionKey, item: SectionEntry, lang: Lang) {
  const start = item.startTime && formatNumberDate(item.startTime)
  const end = item.ifNow ? words.now[lang] : item.endTime && formatNumberDate(item.endTime)
  // For schools, a period with only one date isn't shown.
  if (section === 'education' && !(start && end))
    return ''
  return [start, end].filter(Boolean).join('-')
}

/** The degree of an education entry, including those that aren't printed on resumes. */
export function degreeOf(item: SectionEntry, lang: Lang): string {
  const level = lang
    ? item.educationBackgroundEn || levelNames[item.educationBackground ?? '']?.[1]
    : levelNames[item.educationBackground ?? '']?.[0]
  return level ? level + (!lang && Number(item.ifFulltime) === 1 ? '·非全日制' : '') : ''
}

function detailsOf(section: SectionKey, item: SectionEntry, lang: Lang, forReaders: boolean): string[] {
  const { department = '', role = '' } = sections[section]
  const degree = degreeNames[item.educationBackground ?? '']
  const facts = section === 'education'
    ? [forReaders ? degreeOf(item, lang) : lang ? item.educationBackgroundEn || degree?.[1] : degree?.[0], item[role]]
    : [item[department], item[role]]
  return [...lang ? facts.reverse() : facts, item.city].flatMap(fact => fact || [])
}

/** Uses the role as name if there is none: nannies and freelancers often have no company. */
export function withRoleAsName(section: SectionKey, item: SectionEntry): SectionEntry {
  const { name, role } = sections[section]
  return role && !item[name] ? { ...item, [name]: item[role], [role]: '' } : item
}

/** Summarizes an entry. With `forReaders`, it has all details and fewer placeholders than for the owner. */
export function summaryOf(section: SectionKey, entry: SectionEntry, lang: Lang, forReaders = false): Summary {
  const item = forReaders ? withRoleAsName(section, entry) : entry
  const { customName = '' } = item
  const { form, name, placeholder, text } = sections[section]
  const shown = { name: '', unnamed: false, period: '', missingEnd: '', details: [], excerpt: '' }
  if (form === 'cert') {
    const note = item.certDes && (lang ? `(${item.certDes})` : `（${item.certDes}）`)
    // Only the owner sees a placeholder for the date.
    const unknown = forReaders ? '' : words.obtained[lang]
    return { ...shown, name: [item.cert, note].filter(Boolean).join(''), period: item.gmtGet ? formatNumberDate(item.gmtGet) : unknown }
  }
  if (form === 'groups') {
    const entries: SkillEntry[] = item.skillorcertInfoEntityList ?? []
    const named = entries.map(({ name, describe }) => forReaders && describe ? lang ? `${name} (${describe})` : `${name}（${describe}）` : name)
    const filled = named.filter(Boolean)
    return forReaders
      ? { ...shown, name: customName && customName + (lang ? ': ' : '：'), excerpt: filled.join(lang ? ', ' : '，') }
      : { ...shown, name: customName, excerpt: filled.join(lang ? ', ' : '、') }
  }
  if (form === 'text')
    return { ...shown, excerpt: excerptOf(item[text], lang, 2) }
  const period = periodOf(section, item, lang)
  return {
    name: item[name] || placeholder[lang],
    unnamed: !item[name],
    period,
    missingEnd: period && item.ifAddBackground === 'endTime' && !item.endTime && !item.ifNow ? words.end[lang] : '',
    details: detailsOf(section, item, lang, forReaders),
    excerpt: excerptOf(item[text], lang),
  }
}

/** Summaries of the entries of a section, without empty groups and texts. */
export function shownEntries(resume: Resume, { resumeModule, id }: ResumeSection, forReaders = false) {
  const { form, text } = sections[resumeModule]
  return sectionEntries(resume, resumeModule, id)
    .map(item => ({
      id: item.id,
      ...summaryOf(resumeModule, item, resume.lang, forReaders),
      text: item[text],
      borrowed: !!item.borrowed,
      hasExample: isBorrowed(item),
    }))
    .filter(({ name, excerpt }) => excerpt || (name && form !== 'groups'))
}
