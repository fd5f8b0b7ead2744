import type { SectionEntry } from '@domain/records'
import type { SectionKey } from '@domain/resumes/sections'
import type { Line } from '../document/line'
import { sections } from '@domain/resumes/sections'
import { dateOf, isLoneDate, periodIn } from '../words/dates'
import { degreeIn } from '../words/degrees'
import { isChinese, looksLike } from '../words/looksLike'
import { linesToHtml } from './html'

/** The city and country in a text: "Boston, MA, USA". */
function placeIn(text: string): Partial<SectionEntry> {
  const [, city, country] = !isChinese(text) ? /^(.+), ([^,]+)$/.exec(text) ?? [] : []
  return city ? { city, country } : { city: text }
}

/** A grade or a rank: "绩点: 3.7/4.0". */
const ranking = /^(排名|绩点|Ranking|GPA): ?([^/]+)(?:\/(.+))?$/i

function schoolOf(name: string, cells: string[]): Partial<SectionEntry> {
  const item: Partial<SectionEntry> = { schoolName: name }
  const left = cells.filter((cell) => {
    const [, label, my, total = ''] = ranking.exec(cell) ?? []
    if (label)
      Object.assign(item, { my: my.trim(), total: total.trim(), rankingType: /排名|Ranking/i.test(label) ? 0 : 1 })
    return !label
  })
  if (!isChinese(left.join(''))) {
    // A degree with its subject: "BSc, Physics", "BSc in Physics".
    const [, degree, major] = /^(.+?)(?:, | in )(.+)$/.exec(left[0] ?? '') ?? ['', '', left[0] ?? '']
    return {
      ...item,
      specialtyName: major,
      educationBackgroundEn: degree,
      ...(degreeIn(degree) && { educationBackground: degreeIn(degree) }),
    }
  }
  const degree = left.find(cell => /^(?:大专|本科|硕士|博士)$/.test(cell))
  const [first = '', second] = left.filter(cell => cell !== degree)
  return {
    ...item,
    ...(second || looksLike.college(first)
      ? { collegeName: first, specialtyName: second ?? '' }
      : { specialtyName: first }),
    ...(degree && { educationBackground: degreeIn(degree) }),
  }
}

/** Reads an entry whose heading is marked. Its facts are in the same order as in this app's templates. */
function entryOf(section: SectionKey, lines: Line[]): Partial<SectionEntry> {
  const { name, department, role, text } = sections[section]
  const body = lines.findIndex(({ markedAs }) => !markedAs)
  const heads = lines.slice(0, body < 0 ? undefined : body)
  const description = { [text]: linesToHtml(lines.slice(heads.length)) }
  let cells = heads.flatMap(line => line.cells)
  const when = cells.findLast(isLoneDate)
  cells = cells.filter(cell => cell !== when)
  // Recognises the city in a heading. The first cell is always the name, even if it looks like a city.
  const isPlace = (cell: string) => looksLike.city(cell) || /^[A-Z][\w .'-]+, [A-Z][\w .]+$/.test(cell)
  const isFull = section !== 'education' && cells.length > (department ? 3 : 2)
  const city = heads.length > 1 ? cells.slice(2).findLast(isPlace) ?? (isFull ? cells.at(-1) : undefined) : undefined
  const [title = '', ...rest] = cells.filter(cell => cell !== city)
  const common = { ...description, ...when && periodIn(when)!.period, ...city && placeIn(city) }
  if (section === 'education')
    return { ...common, ...schoolOf(title, rest) }
  const [second = '', third] = rest
  const placeFirst = section === 'practice' || isChinese(second + third)
  const isFirst = third ? placeFirst : looksLike.department(second) && !looksLike.role(second)
  const [departmentText, roleText] = department && isFirst ? [second, third ?? ''] : [third ?? '', second]
  return { ...common, [name]: title, [role!]: department ? roleText : rest.join(' '), ...department && { [department]: departmentText } }
}

function certificateOf({ cells }: Line): Partial<SectionEntry> {
  const when = cells.findLast(cell => /^(?:[A-Z][a-z]+\.? )?(?:19|20)\d{2}[年.]?(?:\d{1,2}月?)?$/.test(cell))
  const [cert = '', ...more] = cells.filter(cell => cell !== when)
  return { cert, certDes: more.join(' ').replace(/^[（(](.*)[）)]$/, '$1'), gmtGet: when ? dateOf(when) : '' }
}

/**
 * Reads the entries of a section from a document that marks their headings, as the files of this app do. Returns
 * undefined for any other document.
 */
export function readMarkedEntries(section: SectionKey, lines: Line[]): Partial<SectionEntry>[] | undefined {
  if (lines[0]?.markedAs !== 'entry')
    return
  if (section === 'cert')
    return lines.map(certificateOf)
  const starts = lines.flatMap(({ markedAs }, index) => markedAs === 'entry' ? [index] : [])
  return starts.map((start, index) => entryOf(section, lines.slice(start, starts[index + 1])))
}
