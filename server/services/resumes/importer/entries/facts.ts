import type { LabelMeaning } from '../words/labels'
import { isFreelance } from '@domain/resumes/careerBreaks'
import { splitOutsideBrackets } from '../../../../utils/splitOutsideBrackets'
import { degreeIn } from '../words/degrees'
import { topicOf } from '../words/headings'
import { entryFieldFor, labelAndValue } from '../words/labels'
import { isChinese, looksLike, looksLikeAny } from '../words/looksLike'

/** A part of an entry's heading, such as the employer. `field` says what its label stands for, if it has one. */
export interface Fact { text: string, field?: LabelMeaning }

/** The maximum length of an entry's heading, in characters. */
export const maxHeadingLength = 300

/** Removes separators at both ends, and salaries, which only concern employers. */
const trimmed = (text: string) => text
  .trim()
  .replace(/^[一二三四五六七八九十]、| ?\d[\d-]{2,12}元\/月$/g, '')
  .replace(/^【([^【】]+)】$|(?<=[\u4E00-\u9FFF])\.$/, '$1')
  .replace(/^[\s\p{So},，、;；:：\-–—|/]+|(?<![\s,，、;；\-–—|/])[\s,，、;；\-–—|/]+$/gu, '')

/** Splits short texts at commas. A long text with a comma is a sentence. */
function splitAtCommas(text: string) {
  const pieces = splitOutsideBrackets(text, /[，；;]|(?<=[\u4E00-\u9FFF）)_]),/g)
  return pieces.every(piece => piece.length <= 25) ? pieces : [text]
}

/**
 * Splits a text between Chinese and Latin letters: "用友股份有限公司 Java工程师", "University of Leeds 教育学", but not
 * "负责 Java" or "项目协调员 Project Coordinator".
 */
function splitAtLatin(text: string): string[] {
  const canSplit = text.length <= maxHeadingLength && isChinese(text)
  const spaces = canSplit ? text.matchAll(/(?<=[\u4E00-\u9FFF）)]) +(?=[A-Z\d])|(?<=[A-Z]) +(?=[\u4E00-\u9FFF])/gi) : []
  const place = [...spaces].find(({ index }) => {
    const [before, after] = [text.slice(0, index), text.slice(index).trim()]
    return (['company', 'school', 'role', 'department'] as const).some(kind => looksLike[kind](before) && !looksLike[kind](after))
  })
  return place ? [text.slice(0, place.index), ...splitAtLatin(text.slice(place.index).trim())] : [text]
}

/** Splits a text at "at" or "in": "Data Analyst at Bluepeak Ltd.", "本科 in 会计学". */
function splitAtWords(text: string) {
  const [before, word, after] = text.split(/ ?(?<=[ \u4E00-\u9FFF])(at|in)(?=[ \u4E00-\u9FFF]) ?(.+)/)
  const isParted = word === 'at'
    ? looksLike.role(before) || looksLike.company(after) || looksLike.school(after)
    : word && isChinese(text) && degreeIn(before) !== undefined
  return isParted ? [before, after] : [text]
}

/** Splits a text at slashes: "麦田公司/绘图员", but not "产品/运营实习生". */
function splitAtSlashes(text: string) {
  const pieces = text.split(/\/(?!\d)/).filter(Boolean)
  const isParted = pieces.some(piece => looksLike.company(piece) || degreeIn(piece) !== undefined)
  return isParted && isChinese(text) ? pieces : [text]
}

/**
 * Splits a text into name and city: "南京大学（南京）", "University of Leeds, Leeds, UK", but not "Boston, MA" or
 * "衡澜医疗器械（苏州）".
 */
function splitCity(text: string): string[] {
  // The city is part of the name: 中国地质大学（武汉）.
  if (looksLike.schoolInTable(text))
    return [text]
  const halves = [...text.matchAll(/(?<!\s)\s*[,，、（(]\s*/g)]
    .map(({ 0: sign, index }) => [text.slice(0, index), text.slice(index + sign.length).replace(/[）)]$/, '')])
  const [[first = ''] = []] = halves
  const isWhole = /[）)]$/.test(text) && isChinese(text) && !looksLike.school(first) && !first.endsWith('公司')
  return (isWhole ? undefined : halves.find(([name, place]) => name && looksLike.city(place))) ?? [text]
}

/** A place and work without an employer: "在成都开滴滴", "在老家种地". */
const selfEmployed = /^在(.{2,5}?)(开(?:滴滴|网约车|出租车?|货车)|跑(?:外卖|滴滴|货车|运输)|送(?:外卖|快递|货)|种[地田菜]|摆摊)$/
/** An employer and a role with a verb between them: "在麦田公司担任店长", but not "呼吸内科主任医师" or "语文骨干教师". */
const employerAndRole = /^(?:(?:[暑寒]假)?在(.{2,}?)|(.{3,}?))(?:工作)?(?:担任|任职|(?<![主责专信担])任(?!课)|[做当]|(?<!骨)干(?!部))过?(.{2,12})$/
/** Splits a text with a verb into employer and role. */
function splitRole(text: string): Fact[] {
  const [, where, living] = selfEmployed.exec(text) ?? []
  if (living)
    return [{ text: where, field: looksLike.city(where) ? 'city' : 'name' }, { text: living, field: 'role' }]
  const [, place, name = place, role] = employerAndRole.exec(text) ?? []
  const isHeld = /^在(?!家)[^、，]{3,}$/.test(text) && role?.length < 7
  if (!role || looksLike.role(name) || !(isHeld || looksLike.role(role)))
    return [{ text }]
  return isHeld ? [{ text: name, field: 'name' }, { text: role, field: 'role' }] : [{ text: name }, { text: role }]
}

/** Words before the name of a school or an employer: "就读于江南大学". */
const namePrefix = /^(?:at |就读于|毕业于|就职于|任职于|供职于|在读于|考入|进入|于)(?=.{3})/

/** The facts in a piece of a heading, once the heading is split at all separators. */
function factsOf(text: string): Fact[] {
  const [label = '', value] = labelAndValue(text) ?? []
  const field = entryFieldFor(label)
  if (field)
    return value ? [{ text: field === 'more' ? text : value, field }] : []
  // The label is a degree: "硕士：传播学".
  if (value && !/[（(]/.test(label) && degreeIn(label) !== undefined)
    return [{ text: label }, { text: value }]
  // The label is a kind of project: "毕业设计：校园拼单系统".
  if (value && topicOf(label) === 'project')
    return [{ text, field: 'name' }]
  const place = text.replace(/^在(?=.{3})/, '')
  const name = (looksLike.company(place) ? place : text)
    .replace(namePrefix, '')
    .replace(/^在(.{2,})(?:上班|打工|工作|干活)$|^在(?=.{2,}服役$)|(.[校学院中])(?:学习|读书|就读)$/, '$1$2')
  return splitCity(name).flatMap(splitRole)
}

/** What separates the facts in a heading: bars, dots, icons, dashes between spaces, and wide spaces. */
const separators = /(?<!\s)\s*[|｜•·\p{Co}]\s*|(?<!\s)\s+[-–—/]+\s+|\s{2,}|(?<=[\u4E00-\u9FFF）)”》」])\s+(?=[\u4E00-\u9FFF（(])/u

/** The facts in the heading of an entry: 麦田公司, 财务部 and 会计 in "麦田公司 | 财务部 | 会计". */
export const factsIn = (text: string): Fact[] => text.trim().split('\t').flatMap((cell, place) => {
  const [label = '', value = ''] = labelAndValue(cell.trim()) ?? []
  const field = entryFieldFor(label)
  if (field === 'text' || field === 'more')
    return [{ text: field === 'text' ? value : cell.trim(), field }]
  // A label without a field begins a remark: "药剂学 导师：何仲贵 教授", "自然地理学，博士，导师：陶澍".
  const note = [...cell.matchAll(/(?<=[\s，])([\u4E00-\u9FFF]{2,6})[:：]/g)].find(([, label]) => !entryFieldFor(label))?.index
  if (note || (place && /^[\u4E00-\u9FFF]{2,6}$/.test(label) && !field && value))
    return [...note ? factsIn(cell.slice(0, note)) : [], { text: cell.slice(note ?? 0).trim(), field: 'more' }]
  return cell
    .split(separators)
    .flatMap(splitAtCommas)
    .flatMap(splitAtSlashes)
    .flatMap(splitAtWords)
    .flatMap(splitAtLatin)
    .map(trimmed)
    .filter(part => /[\p{L}\p{N}]/u.test(part))
    .flatMap(factsOf)
})

/** Whether a text is a grade or a rank, which belongs in the description. */
export const isGrade = (text: string) => /排名|GPA|绩点|均分|前 ?\d+ ?%|^\d(?:\.\d+)?\/\d/i.test(text) && text.length < 25

/** Whether a text is a sentence. Brackets at the end don't count, as in "硕士（导师：李明）". */
export const isSentence = (text: string) => (text.includes('. ') ? [text] : text.split(', ')).some(part => part.length > 70) || looksLike.activity(text)
  || /[。；;！!，]|^\d{4}年(?:\d|开始|起)|[:：](?!\d)|\d%|^[a-z]|\s(?!(?:ltd|inc|co)\.)[a-z]{2,}\.$/.test(text.replace(/[（(][^（()）]*[）)]$/, ''))

/** Whether a text can be the name of an entry: it is short, and has no sentence in it. */
function canName(text: string) {
  if (text.length > maxHeadingLength)
    return false
  const all = factsIn(text).filter(({ field }) => field !== 'text' && field !== 'more')
  // The facts end at a grade: "会计学 | 本科 | GPA 3.6/4.0".
  const facts = all.filter((_, index) => !all.slice(0, index + 1).some(({ text }) => isGrade(text)))
  return facts.length > 0 && facts.length < 8
    && facts.every(({ text, field }) => field ? text.length <= 70 : !isSentence(text))
}

/** Whether a fact surely belongs in a heading: it has a label, or looks like a role, a school or a place. */
const isRecognized = ({ text, field }: Fact) => field || degreeIn(text) !== undefined
  || looksLikeAny(text, 'role', 'department', 'major', 'city', 'school')

/** Whether a heading can continue with this text: with a role or a subject, but not with any short text. */
export const canContinueHeading = (text: string) => canName(text) && (!/[，,](?! (?:Inc|Ltd|LLC)\b)/.test(text) || factsIn(text).some(isRecognized))

/** Separates a name from the remark after it: "花垣县支教，教语文两周". */
function splitRemark(text: string) {
  const [first, ...others] = splitOutsideBrackets(text, /，/g)
  const tellsMore = others.some(other => other.length > 7 || /\d/.test(other)) && !others.flatMap(factsIn).some(isRecognized)
  const isRemark = tellsMore && !text.trim().includes('\t') && !looksLike.school(first)
  return isRemark ? { title: first, more: others.join('，') } : { title: text, more: '' }
}

/** Splits a text into the name of an entry and the sentence after it: "在麦田公司担任店长，带8个人。" */
export function splitHeading(text: string): { title: string, more: string } | undefined {
  if (!factsIn(text.slice(0, maxHeadingLength)).length || canName(text))
    return splitRemark(text)
  // The work may follow without a comma: "永辉超市 理货员 负责补货，每月盘点".
  const blanks = text.slice(0, maxHeadingLength).matchAll(/(?<!\s)\s+(?=(\S+))/g)
  const { index = 0 } = [...blanks].find(([, word]) => looksLike.activity(word)) ?? {}
  const before = text.slice(0, index)
  if (canName(before) && factsIn(before).some(isRecognized))
    return { title: before, more: text.slice(index).trim() }
  const pieces = text.split(/(?<=[，。；;])/)
  const other = pieces.findIndex((sentence, index) => {
    const piece = sentence.replace(/[，。；;]$/, '')
    return !canName(piece) || (index > 0 && !factsIn(piece).some(isRecognized))
  })
  const length = other < 0 ? pieces.length : other
  const title = pieces.slice(0, length).join('').replace(/[，。；;]$/, '')
  const facts = factsIn(title)
  const isNamed = facts.some(({ text }) =>
    looksLikeAny(text, 'company', 'school') || isFreelance(text) || degreeIn(text) !== undefined)
  || (facts.length > 1 && facts.some(({ text }) => looksLike.role(text)))
  return isNamed ? { title, more: pieces.slice(length).join('') } : undefined
}
