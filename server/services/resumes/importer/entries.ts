import type { SectionItem } from '@domain/records'
import type { SectionKey } from '@domain/resumes/sections'
import type { Line } from './line'
import { sections } from '@domain/resumes/sections'
import { escapeHtml } from '@domain/richText'
import { cityTable } from '@domain/tables/cities'
import { majors } from '@domain/tables/majors'
import { monthOf, periodIn } from './dates'

const cities = new Set(cityTable.flatMap(({ cityName, pinyin }) => [cityName, `${cityName}市`, pinyin]))
const majorNames = new Set(majors.flatMap(({ name, nameEn }) => [name, nameEn]))

export const looks = {
  city: (text: string) => cities.has(text) || /^[A-Z][a-z]+(?: [A-Z][a-z]+)?, (?:[A-Z]{2,3}|[A-Z][a-z]+)$/.test(text),
  school: (text: string) => /大学|学院|学校|中学|高中$|\b(?:University|College|Institute of|Academy|High School)\b/i.test(text),
  college: (text: string) => /(?:学院|系|书院)$|^(?:School|Department|Faculty|College) of\b/i.test(text),
  company: (text: string) => /公司|集团|银行|事务所|研究院|研究所|医院|出版社|报社|日报|有限|科技|\b(?:Inc|Ltd|LLC|Co|Corp|Group|Bank)\b/i.test(text),
  department: (text: string) => /(?:[部组处科]|部门|中心|团队|事业群|事业部|\bteam|\bdepartment|\bdivision)$/i.test(text),
  role: (text: string) => /(?:经理|工程师|实习生?|助理|专员|分析师|顾问|总监|主管|运营|编辑|老师|教师|会计|审计员?|出纳|设计师?|开发|测试|销售|客服|文员|部长|会长|主席|社长|队长|组长|班长|团支书|负责人|人员|成员|志愿者|干事|委员|队员|助教|作者|创始人|讲师|翻译|记者|律师|护士|店长|员)$/.test(text)
    || /\b(?:intern|engineer|analyst|manager|assistant|consultant|director|developer|designer|lead|leader|president|member|volunteer|officer|representative|associate|tutor|editor|founder|coordinator|specialist|researcher|secretary|captain)\b/i.test(text),
}

/** The codes of resumes. Schools below a degree have such words in their names, so these must stand alone. */
const degrees: [RegExp, number][] = [
  [/博士|Ph\.?\s?D|Doctor/i, 6],
  [/硕士|研究生|\bMaster|\bM\.?(?:Sc|S|A|Eng|Phil)\b|\bMBA\b/i, 5],
  [/本科|学士|\bBachelor|\bB\.?(?:Sc|S|A|Eng|Com|Ed)\b|\bBBA\b/i, 4],
  [/大专|专科|高职|\bAssociate/i, 3],
  [/^高中(?:学历)?$/m, 2],
  [/^(?:中专|中技|职高|技校)(?:学历)?$/m, 1],
]
export const degreeIn = (text: string) => degrees.find(([pattern]) => pattern.test(text))?.[1]
const degreeWords = /^(?:高中|中专|中技|职高|技校)(?:学历)?$|[（(]?(?:全日制)?(?:统招)?(?:博士|硕士|本科|学士|大专|专科|高职)(?:研究生)?(?:学历|学位)?[）)]?|[（(]?研究生[）)]?|\b(?:(?:Master|Bachelor|Doctor|Associate)(?:'s)?(?: Degree)?(?: of (?:Science|Arts|Engineering|Philosophy|Business Administration|Commerce|Laws?|Economics))?|Ph\.?D|[MB]\.?(?:Sc|Eng|Com|Ed|Phil)|MBA|BBA)\b(?:\s+in\b)?/gi

/** "公司名称：" before a company says nothing more. */
const fieldName = /^(?:起止|工作|学习|就读|毕业|任职|担任|所在|项目)?(?:时间|年月|日期|单位|公司|职务|职位|岗位|部门|学校|院校|专业|学历|角色|名称)(?:名称)?\s*[:：]\s*/

const partsOf = (text: string) => text
  .split(/\t|\s*[|｜•·]\s*|\s+[-–—/]\s+|\s{2,}|(?<=[\u4E00-\u9FFF）)])\s+(?=[\u4E00-\u9FFF（(])/)
  .map(part => part.trim().replace(fieldName, '').replace(/^[\s,，、]+|(?<![\s,，、])[\s,，、]+$/g, ''))
  .filter(part => /[^-–—|/]/.test(part))
  .flatMap(withPlace)

/** "南京大学（南京）" and "University of Leeds, Leeds, UK" as a name and its place. */
function withPlace(part: string): string[] {
  const halves = [...part.matchAll(/\s*[,，、（(]\s*/g)].map(({ 0: sign, index }) => [part.slice(0, index), part.slice(index + sign.length).replace(/[）)]$/, '')])
  return halves.find(([name, place]) => name && looks.city(place)) ?? [part]
}

/** A short text without a sentence in it: it can name something. A school stands in one with what was studied there. */
const canName = (section: SectionKey, text: string) => text.length <= 60
  && partsOf(text).every(part => section === 'education' && (looks.school(part) || degreeIn(part)) ? !/[。！!:：]/.test(part) : !/[。；;！!]|[，:：]\s*\S|\d%/.test(part))

/** What the parts of a heading are, by the kind of section. What has no place among them goes to the text below. */
function named(section: SectionKey, parts: string[]): { item: Partial<SectionItem>, left: string[] } {
  const { name, place, role } = sections[section]
  let left = section === 'education' ? parts.flatMap(part => part.split(degreeIn(part) ? /[，、；;]|,\s/ : /[，、]/)) : parts.flatMap(part => looks.city(part) ? [part] : part.split(/,\s+(?!(?:Inc|Ltd|LLC|Co)\b)/))
  const take = (look: (text: string) => boolean) => {
    const found = left.find(look)
    left = left.filter(part => part !== found)
    return found ?? ''
  }
  const item: Partial<SectionItem> = { city: take(looks.city) }
  if (section === 'education') {
    const degree = degreeIn(parts.join('\n'))
    item.schoolName = take(part => looks.school(part) && !looks.college(part)) || take(part => looks.school(part))
    item.collegeName = take(looks.college)
    left = left.map(part => part.replace(degreeWords, '').replace(/^[\s,.]+/, '').trim()).filter(part => part && !/^(?:专业|学历|学位|in)$/.test(part))
    item.specialtyName = (take(part => majorNames.has(part)) || left.shift() || '').replace(/专业$/, '')
    return { item: { ...item, ...degree && { educationBackground: degree } }, left }
  }
  item[name] = take(looks.company) || take(part => !looks.role(part) && !looks.department(part)) || left.shift() || ''
  item[role!] = (take(looks.role) || take(part => !place || !looks.department(part))).replace(/^担任/, '')
  if (place)
    item[place] = take(looks.department) || left.shift() || ''
  return { item, left }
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
  const isTitle = (one: Line) => !one.isPoint && canName(section, tabbed(one))
  const hasPeriod = (one: Line) => canName(section, periodIn(tabbed(one))?.rest ?? '。')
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
  let { item, left } = named(section, titles.flatMap(partsOf))
  // What is still missing often stands on the next line, or on the next two.
  while (
    lines[length]
    && isTitle(lines[length])
    && (!item[name] || (!item[role!] && (length === head.length || looks.role(lines[length].text))))
  ) {
    titles.push(tabbed(lines[length++]))
    ;({ item, left } = named(section, titles.flatMap(partsOf)))
  }
  const unplaced = left.length ? [{ text: left.join(' '), cells: left, isPoint: false }] : []
  return { ...item, ...dated.find(found => found)?.period, [text]: richText([...unplaced, ...lines.slice(length)]) }
}

/** Certificates and prizes, each with the month in which it was won. */
export function certificatesOf(lines: Line[]): Partial<SectionItem>[] {
  return lines.flatMap(({ text }) => text.split(/[；;]/)).map((text) => {
    const when = /(?:19|20)\d{2}(?:\s*[年./-]\s*\d{1,2}(?!\d)(?:\s*月)?|\s*年)?/.exec(text)?.[0] ?? ''
    return { cert: text.replace(when, '').replace(/^\s*\d{1,2}[.、)）]|[（(]\s*[）)]/g, '').replace(/^[\s,，、:：-]+|(?<![\s,，、。-])[\s,，、。-]+$/g, ''), certDes: '', gmtGet: when && monthOf(when) }
  }).filter(({ cert }) => cert)
}
