import type { Lang, ResumeStyle, SectionEntry } from '../../records'
import type { Bilingual, SectionKey } from '../sections'
import type { Run } from './richText'
import type { Template } from './templates'
import { formatDate } from '../../dates'
import { degreeNames, degrees } from '../resumeCodes'
import { sections } from '../sections'
import { withRoleAsName } from '../sectionSummary'
import { graduationMonth } from '../studentStatus'
import { writeDate } from './filters'
import { layoutOf } from './headingLayouts'

export interface Cell {
  /** The width of the cell in percent of the line. The remaining space is distributed between the cells. */
  width: number
  align: 'left' | 'center' | 'right'
  runs: Run[]
  /** The part of the entry that this cell contains, such as "name", "role" or "dates". */
  part?: string
}

export interface PrintedLine {
  cells: Cell[]
  italic?: boolean
}

/** Placeholders that differ from those in `sections`. */
const placeholders: Partial<Record<SectionKey, Bilingual>> = {
  education: ['学校', 'Name of University'],
  schoolyard: ['校园组织/活动经历', 'Organization/Activity Name'],
}

export interface View {
  lang: Lang
  style: ResumeStyle
  template: Template
  mode: 'screen' | 'print'
}

type Text = string | undefined | null | ''

export const placeholder = (text: string, { mode }: View): Run[] => mode === 'print' ? [] : [{ text, hint: true }]
const plain = (text: Text): Run[] => text ? [{ text }] : []
const strong = (runs: Run[]) => runs.map(run => ({ ...run, strong: true }))
/** Joins parts with a space. */
const withSpaces = (...parts: Run[][]) => parts.filter(part => part.length).flatMap((part, index) => index ? [{ text: '\u2002' }, ...part] : part)

const isInFuture = (month = '') => month >= formatDate(new Date()).slice(0, 7)

/** The period of an entry, such as "2021.03-2021.09". */
export function datesOf(kind: SectionKey, item: SectionEntry, view: View): Run[] {
  const { lang, style } = view
  const write = (text: Text) => text ? writeDate(text, lang, style.dateType) : ''
  const start = write(item.startTime)
  const end = item.ifNow ? ['至今', 'Present'][lang] : write(item.endTime)

  // Start and end are two runs, so that a narrow column can break the line between them.
  if (kind === 'education' && lang === 1) {
    const graduation = write(item.endTime)
    if (graduation && start)
      return [...plain(`${start}–`), ...plain(graduation)]
    if (graduation)
      return plain(isInFuture(graduationMonth(item.endTime)) ? `Expected ${graduation}` : graduation)
    return view.mode === 'print' ? plain([start, end].filter(Boolean).join('–')) : placeholder('Graduation Time', view)
  }
  return start || end ? [...plain(start && end ? `${start}-` : start), ...plain(end)] : placeholder([kind === 'education' ? '毕业时间' : '时间', 'Time'][lang], view)
}

/** The degree and the major: "BSc, Physics" or "BSc in Physics". */
function degreeLine(item: SectionEntry, { style }: View) {
  const degree = item.educationBackgroundEn || degreeNames[item.educationBackground ?? '']?.[1]
  return [degree, item.specialtyName].filter(Boolean).join(style.eduStyleEn ? ' in ' : ', ')
}

/** Labels of a student's rank or grades, by `rankingType`. */
const rankingLabels: Record<string, Bilingual> = { 0: ['排名: ', 'Ranking: '], 1: ['绩点: ', 'GPA: '] }
/** The student's rank or grades, such as "绩点: 3.8/4.0". */
export function rankingOf({ my, total, rankingType }: SectionEntry, lang: Lang) {
  const label = rankingLabels[rankingType ?? '']?.[lang] ?? ''
  return my ? label + my + (total ? `/${total}` : '') : ''
}

/** All parts that the heading of an entry can have. */
function partsOf(kind: SectionKey, item: SectionEntry, view: View) {
  const { lang, style } = view
  const section = sections[kind]
  const isDegree = kind === 'education'
  const department = isDegree && lang === 1 ? '' : section.department && item[section.department]
  const role = isDegree && lang === 1 ? degreeLine(item, view) : section.role && item[section.role]
  const degree = isDegree && lang === 0 ? degreeNames[item.educationBackground ?? '']?.[0] : ''
  /** Cells are too narrow for longer names of degrees. */
  const shortDegree = Number(item.educationBackground) <= degrees.phd ? degree : ''
  const departmentFirst = lang === 0 || kind === 'practice'
  const name = item[section.name]
    ? plain(item[section.name])
    : placeholder((placeholders[kind] ?? section.placeholder)[lang], view)
  const city = item.city && style.showCity ? [item.city, lang === 1 && item.country].filter(Boolean).join(', ') : ''

  const others = lang === 0 ? [plain(department), plain(role), plain(degree)] : [plain(role), plain(department)]
  const textParts = [name, ...others]
  return {
    name: strong(name),
    department: strong(plain(department)),
    role: strong(plain(role)),
    degree: strong(plain(shortDegree)),
    text: textParts.filter(part => part.length).flatMap((part, index) => index && style.delimiter ? [{ text: '-' }, ...strong(part)] : strong(part)),
    subtitle: withSpaces(
      ...departmentFirst ? [plain(department), plain(role)] : [plain(role), plain(department)],
      plain(shortDegree),
      plain(isDegree ? rankingOf(item, lang) : ''),
    ),
    dates: datesOf(kind, item, view),
    city: plain(city),
  }
}

type Part = keyof ReturnType<typeof partsOf>

/** Fills a line from `headingLayouts` with the parts of an entry. */
function lineOf(layout: string, parts: Record<Part, Run[]>, { style, template }: View): PrintedLine {
  const cells = layout.split(', ').map((cell) => {
    const [, part, optional, width] = /^(\w+)(\??) (\d+)/.exec(cell)!
    return { part: part as Part, optional, width: Number(width) }
  }).filter(({ part, optional }) => !(optional && !parts[part].length) && !(part === 'dates' && template.entryLayout === 'datesBeside'))
  const totalWidth = template.entryLayout === 'datesBeside' ? cells.reduce((sum, cell) => sum + cell.width, 0) / 100 : 1
  return {
    cells: cells.map(({ part, width }, index) => ({
      width: Math.round(width / totalWidth),
      align: index === 0 ? 'left' : index === cells.length - 1 ? 'right' : style.titleAlign === 1 ? 'center' : 'left',
      runs: parts[part],
      part,
    })),
  }
}

/** The heading of a dated entry, in one or two lines. */
export function headingLines(kind: SectionKey, entry: SectionEntry, view: View): PrintedLine[] {
  const { lang, style, template } = view
  const item = view.mode === 'print' ? withRoleAsName(kind, entry) : entry
  if (kind === 'custom' && !(item.customName || item.customOne || item.startTime || item.endTime))
    return []

  const datesRight = style.dateAlignType !== 0 || template.entryLayout === 'datesBeside'
  const parts = partsOf(kind, item, view)
  const language = ['zh', 'en'][lang]
  if (style.titleType !== 0) {
    const key = `${language} one ${datesRight ? 'right' : 'left'} ${style.titleAlign === 2 ? 'text' : 'columns'}`
    return [lineOf(layoutOf(key, kind)[0], datesRight ? parts : { ...parts, dates: strong(parts.dates) }, view)]
  }
  if (item.ifFold && kind === 'practice' && lang === 0 && datesRight)
    return [lineOf('subtitle 66, dates 34', { ...parts, subtitle: strong(parts.subtitle) }, view)]

  const [first, second] = layoutOf(`${language} two ${datesRight ? 'right' : 'left'}`, kind)
  const hasSecond = !datesRight || parts.subtitle.length || (parts.city.length && (kind === 'education' || item !== entry))
  return [
    lineOf(first, parts, view),
    ...hasSecond ? [{ ...lineOf(second, parts, view), ...lang === 1 && { italic: true } }] : [],
  ]
}
