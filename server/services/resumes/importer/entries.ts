import type { SectionItem } from '@domain/records'
import type { SectionKey } from '@domain/resumes/sections'
import type { EntryFact } from './labels'
import type { Line } from './line'
import { sections } from '@domain/resumes/sections'
import { escapeHtml } from '@domain/richText'
import { monthOf, periodIn } from './dates'
import { factNamed, labelled } from './labels'
import { looks } from './looks'

/** The codes of resumes. Schools below a degree have such words in their names, so these must stand alone. */
const degrees: [RegExp, number][] = [
  [/博士|Ph\.?\s?D|Doctor/i, 6],
  [/硕士|研究生|\bMaster|\bM\.?(?:Sc|S|A|Eng|Phil|Ed)\b|\bMBA\b/i, 5],
  [/本科|学士|\bBachelor|\bB\.?(?:Sc|S|A|Eng|Com|Ed|Tech)\b|\bBBA\b/i, 4],
  [/大专|专科|高职(?!业)|\bAssociate/i, 3],
  [/^(?:普通)?高中(?:学历|毕业)?$|^High School(?: Diploma)?$/im, 2],
  [/^(?:中专|中技|职高|技校)(?:学历|毕业)?$/m, 1],
  [/^初中(?:学历|毕业)?$/m, 0],
]
export const degreeIn = (text: string) => degrees.find(([pattern]) => pattern.test(text))?.[1]
const degreeWords = /^(?:普通)?(?:高中|中专|中技|职高|技校|初中)(?:学历|毕业)?$|[（(]?(?:全日制|非全日制|统招|自考|成人|函授|在职)*(?:博士|硕士|本科|学士|大专|专科|高职)(?:研究生)?(?:学历|学位|毕业|在读)?[）)]?|[（(]?研究生(?:学历|在读)?[）)]?|\b(?:(?:Master|Bachelor|Doctor|Associate)(?:'?s)?(?: Degree)?(?: of (?:Science|Arts|Engineering|Philosophy|Business Administration|Commerce|Laws?|Economics|Technology|Education|Fine Arts|Applied Science))?|Ph\.?\s?D|[MB]\.?(?:Sc|Eng|Com|Ed|Phil|Tech|S|A)|MBA|BBA)\b\.?(?:\s+(?:in|degree)\b)?/gi

/** A piece of an entry's heading, with what its label said of it. */
interface Fact { text: string, is?: EntryFact }

const trimmed = (text: string) => text.trim().replace(/^[\s,，、;；:：\-–—|/]+|(?<![\s,，、;；\-–—|/])[\s,，、;；\-–—|/]+$/g, '')

/** Commas part what is short; a long text with one is a sentence. */
function atCommas(text: string) {
  const pieces = text.split(/[，；;]\s*|(?<=[\u4E00-\u9FFF）)]),\s*/)
  return pieces.every(piece => piece.length <= 25) ? pieces : [text]
}

/** "南京大学（南京）" and "University of Leeds, Leeds, UK" as a name and its place. */
function withPlace(part: string): string[] {
  if (looks.city(part))
    return [part]
  const halves = [...part.matchAll(/\s*[,，、（(]\s*/g)].map(({ 0: sign, index }) => [part.slice(0, index), part.slice(index + sign.length).replace(/[）)]$/, '')])
  return halves.find(([name, place]) => name && looks.city(place)) ?? [part]
}

/** "在麦田公司担任店长" */
function withRole(part: string): string[] {
  const [, name, role] = /^(?:就职于|任职于|供职于|在|于)?(.{3,}?)(?:工作)?(?:担任|任职|任|做|当)(.{2,12})$/.exec(part) ?? []
  return role && looks.role(role) && !looks.role(part.slice(0, -role.length)) ? [name, role] : [part]
}

function factsOf(text: string): Fact[] {
  const [label = '', value] = labelled(text) ?? []
  const is = factNamed(label)
  return is ? value ? [{ text: value, is }] : [] : withPlace(text).flatMap(withRole).map(text => ({ text }))
}

/** What stands apart in a heading. */
const factsIn = (text: string): Fact[] => text.split('\t').flatMap((cell) => {
  const [label = '', value] = labelled(cell.trim()) ?? []
  const is = factNamed(label)
  if (is === 'text' || is === 'more')
    return [{ text: is === 'text' ? value! : cell.trim(), is }]
  return cell
    .split(/\s*[|｜•·\p{Co}]\s*|\s+[-–—/]+\s+|\s{2,}|(?<=[\u4E00-\u9FFF）)])\s+(?=[\u4E00-\u9FFF（(])/u)
    .flatMap(atCommas)
    .map(trimmed)
    .filter(part => /[^-–—|/]/.test(part))
    .flatMap(factsOf)
})

/** A short text without a sentence in it: it can name something. */
function canName(text: string) {
  const facts = factsIn(text).filter(({ is }) => is !== 'text' && is !== 'more')
  return facts.length > 0 && facts.length < 8 && facts.every(({ text, is }) => text.length <= 70 && (is || !(/[。；;！!，:：]|\d%|^[a-z]/.test(text) || looks.deed(text))))
}

/** Below its first line, a heading goes on with what somebody was or studied, not with any short text. */
const canGoOn = (text: string) => canName(text) && (!/[，,]/.test(text) || factsIn(text).some(({ text, is }) => is || looks.role(text) || looks.department(text) || looks.major(text) || looks.city(text) || looks.school(text) || degreeIn(text) !== undefined))

/** How well a text fits to a field, by its look and by its place among the others. */
type Judge = (text: string, place: number) => number
const inEducation: Record<'name' | 'place' | 'role', Judge> = {
  name: (text, place) => (looks.school(text) ? 4 : 0.2) - (looks.major(text) ? 3 : 0) - place * 0.1,
  place: text => looks.college(text) ? 2.5 : -2,
  role: (text, place) => (looks.major(text) ? 3 : 1) - (looks.school(text) ? 3 : 0) - place * 0.1,
}
const elsewhere: typeof inEducation = {
  name: (text, place) => 1 + (looks.company(text) || looks.school(text) || looks.club(text) ? 3 : 0) - (looks.role(text) ? 2 : 0) - (looks.department(text) ? 1 : 0) - place * 0.1,
  place: (text, place) => 0.1 + (looks.department(text) ? 2 : 0) - (looks.role(text) ? 2 : 0) - place * 0.01,
  role: (text, place) => 0.6 + (looks.role(text) ? 3 : 0) - (looks.company(text) ? 2 : 0) - (looks.department(text) ? 1 : 0) + place * 0.05,
}

type Arrangement = Partial<Record<'name' | 'place' | 'role', string>>

/** Gives each field the text that fits it, so that they fit best together. */
function arranged(texts: string[], fields: ('name' | 'place' | 'role')[], judge: typeof inEducation): { score: number, found: Arrangement } {
  const [field, ...others] = fields
  if (!field)
    return { score: 0, found: {} }
  const without = arranged(texts, others, judge)
  return texts.reduce((best, text, place) => {
    const own = text ? judge[field](text, place) : -1
    if (own < 0)
      return best
    const rest = arranged(texts.with(place, ''), others, judge)
    return own + rest.score > best.score ? { score: own + rest.score, found: { ...rest.found, [field]: text } } : best
  }, without)
}

/** "西安交通大学材料学院" and "护理学（本科）" hold two facts each. */
function inSchool(text: string): string[] {
  const [, before, note] = /^(.+?)[（(]([^（()）]+)[）)]$/.exec(text) ?? []
  if (note && (degreeIn(note) !== undefined || /985|211|双一流|QS/.test(note)))
    return [...inSchool(before), note]
  const [, school, more] = /^(.{2,}?(?:大学|学院))(.{2,})$/.exec(text) ?? []
  return more && !/^[（(]|分校|校区|(?:中学|小学|学校)$/.test(more) && !looks.isSchool(text) ? [school, ...inSchool(more)] : [text]
}

/** What the parts of a heading are, by the kind of section. What has no place among them goes to the text below. */
function named(section: SectionKey, facts: Fact[]): { item: Partial<SectionItem>, left: string[] } {
  const { name, place, role } = sections[section]
  const fields = { name, place, role }
  const told = (fact: EntryFact) => facts.find(({ is }) => is === fact)?.text
  let free = facts.filter(({ is }) => !is).map(({ text }) => text)
  const city = told('city') ?? free.find(looks.city) ?? ''
  free = free.filter(text => text !== city)
  const item: Partial<SectionItem> = { city }
  if (section === 'education') {
    free = free.flatMap(text => degreeIn(text) ? text.split(/[，、；;]|,\s/) : text.split(/[，、]/)).flatMap(inSchool)
    const degree = degreeIn([told('degree') ?? '', ...free, told('role') ?? ''].join('\n'))
    if (degree !== undefined)
      item.educationBackground = degree
    free = free.map(text => text.replace(degreeWords, '').replace(/^[\s,.]+|[（(]\s*[）)]/g, '').trim()).filter(text => text && !/^(?:专业|学历|学位|毕业|in|of)$/.test(text))
  }
  else {
    free = free.flatMap(text => /[\u4E00-\u9FFF]/.test(text) ? [text] : text.split(/,\s+(?!(?:Inc|Ltd|LLC|Co|LLP)\b)/))
  }
  const wanted = (['name', 'place', 'role'] as const).filter(field => fields[field] && !told(field))
  const { found } = arranged(free.slice(0, 7), wanted, section === 'education' ? inEducation : elsewhere)
  for (const field of ['name', 'place', 'role'] as const) {
    if (fields[field])
      item[fields[field]] = (told(field) ?? found[field] ?? '').replace(field === 'role' ? /^担任|专业$/g : /^$/, '')
  }
  return { item, left: free.filter(text => !Object.values(found).includes(text)) }
}

/** Points as a list, everything else as paragraphs. */
export function richText(lines: Line[]) {
  return lines
    .map(({ text, isPoint, depth }) => isPoint ? `<li${depth ? ` class="ql-indent-${Math.min(depth, 8)}"` : ''}>${escapeHtml(text)}</li>` : `<p>${escapeHtml(text)}</p>`)
    .join('')
    .replace(/(?:<li\b[^<>]*>[^<>]*<\/li>)+/g, '<ul>$&</ul>')
}

export const tabbed = ({ cells }: Line) => cells.join('\t')

/**
 * The entries of a section with dates. Each begins with the line that holds its period, or with the title above that.
 */
export function entriesOf(section: SectionKey, lines: Line[]): Partial<SectionItem>[] {
  const isTitle = (one: Line) => !one.isPoint && canGoOn(tabbed(one))
  const hasPeriod = (one: Line) => {
    const rest = periodIn(tabbed(one))?.rest
    return rest !== undefined && (!rest.trim() || canName(rest))
  }
  // Where nothing but points has a period, each of them is an entry.
  const isList = !lines.some(one => !one.isPoint && hasPeriod(one))
  const isDated = (one: Line) => (isList ? !one.depth : !one.isPoint) && hasPeriod(one)
  const first = lines.findIndex(isDated)
  // Where the first period stands below a title, others do, too.
  const above = first <= 3 && lines.slice(0, first).every(isTitle) ? first : 0
  const starts = lines.flatMap((one, index) => {
    if (!isDated(one))
      return []
    const titles = lines.slice(Math.max(index - above, 0), index)
    return [index - titles.length + titles.findLastIndex(title => !isTitle(title) || isDated(title)) + 1]
  })
  if (!starts.length || starts[0] > 0)
    starts.unshift(0)

  return starts
    .map((start, index) => lines.slice(start, starts[index + 1]))
    .map(own => entryOf(section, own, own.slice(0, Math.max(own.findIndex(isDated), 0) + 1), isTitle))
    .filter(item => Object.values(item).some(Boolean))
}

/** "工作描述：" says nothing that its place doesn't. */
function withoutLabel([first, ...others]: Line[]): Line[] {
  const [label = '', value = ''] = first ? labelled(first.text) ?? [] : []
  if (factNamed(label) !== 'text')
    return first ? [first, ...others] : []
  return value ? [{ ...first, text: value }, ...others] : others
}

function entryOf(
  section: SectionKey,
  lines: Line[],
  head: Line[],
  isTitle: (one: Line) => boolean,
): Partial<SectionItem> {
  const { name, role, text } = sections[section]
  const dated = head.map(one => periodIn(tabbed(one)))
  const titles = head.map((one, index) => dated[index]?.rest ?? (isTitle(one) ? tabbed(one) : ''))
  let length = titles.findLastIndex((title, index) => title || dated[index]) + 1
  let { item, left } = named(section, titles.flatMap(factsIn))
  // What is still missing often stands on the next line, or on the next two.
  while (
    lines[length]
    && isTitle(lines[length])
    && (!item[name] || (!item[role!] && (length === head.length || looks.role(lines[length].text))))
  ) {
    titles.push(tabbed(lines[length++]))
    ;({ item, left } = named(section, titles.flatMap(factsIn)))
  }
  const more = titles.flatMap(factsIn).filter(({ is }) => is === 'text' || is === 'more').map(({ text }) => text)
  const unplaced = [left.join(' '), ...more].filter(Boolean).map(text => ({ text, cells: [text], isPoint: false }))
  return { ...item, ...dated.find(found => found)?.period, [text]: richText([...unplaced, ...withoutLabel(lines.slice(length))]) }
}

const year = /(?:19|20)\d{2}(?:\s*[年./-]\s*\d{1,2}(?!\d)(?:\s*月)?|\s*年)?/

/** Several on one line, as "大学英语六级、全国计算机二级" */
function certificatesIn(text: string) {
  const several = text.split('、')
  return several.length > 1 && !year.test(text) && several.every(one => one.length > 2 && one.length < 25) ? several : text.split(/[；;]/)
}

/** Certificates and prizes, each with the month in which it was won. */
export function certificatesOf(lines: Line[]): Partial<SectionItem>[] {
  return lines.flatMap(({ text }) => certificatesIn(text)).map((text) => {
    const when = year.exec(text)?.[0] ?? ''
    return { cert: text.replace(when, '').replace(/^\s*\d{1,2}[.、)）]|[（(]\s*[）)]/g, '').replace(/^[\s,，、:：-]+|(?<![\s,，、。-])[\s,，、。-]+$/g, ''), certDes: '', gmtGet: when && monthOf(when) }
  }).filter(({ cert }) => cert)
}
