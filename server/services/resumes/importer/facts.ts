import type { EntryFact } from './labels'
import { isFreelance } from '@domain/resumes/breaks'
import { degreeIn } from './degrees'
import { topicOf } from './headings'
import { factNamed, labelled } from './labels'
import { isChinese, looks } from './looks'

/** A piece of an entry's heading, with what its label said of it. */
export interface Fact { text: string, is?: EntryFact }

/** More than any heading holds. */
export const longestTitle = 300

/** Without the signs that part it from others, and what somebody earned: that is for an employer that asks. */
const trimmed = (text: string) => text
  .trim()
  .replace(/^[一二三四五六七八九十]、| ?\d[\d-]{2,12}元\/月$/g, '')
  .replace(/^【([^【】]+)】$|(?<=[\u4E00-\u9FFF])\.$/, '$1')
  .replace(/^[\s\p{So},，、;；:：\-–—|/]+|(?<![\s,，、;；\-–—|/])[\s,，、;；\-–—|/]+$/gu, '')

/** The text cut at the signs that don't stand in brackets: "麦田公司（互联网，300人），上海" */
export function cutAt(text: string, signs: RegExp) {
  const open = text.replace(/[（(][^（()）]*[）)]/g, note => '_'.repeat(note.length))
  const cuts = [...open.matchAll(signs)]
  return [...cuts, undefined].map((cut, index) =>
    text.slice(index && cuts[index - 1].index + cuts[index - 1][0].length, cut?.index).trimStart())
}

/** Commas part what is short; a long text with one is a sentence. */
function atCommas(text: string) {
  const pieces = cutAt(text, /[，；;]|(?<=[\u4E00-\u9FFF）)_]),/g)
  return pieces.every(piece => piece.length <= 25) ? pieces : [text]
}

/**
 * "用友股份有限公司 Java工程师" and "University of Leeds 教育学", but neither "负责 Java" nor "项目协调员 Project
 * Coordinator"
 */
function atLatin(text: string): string[] {
  const blanks = text.length <= longestTitle && isChinese(text) ? text.matchAll(/(?<=[\u4E00-\u9FFF）)]) +(?=[A-Z\d])|(?<=[A-Z]) +(?=[\u4E00-\u9FFF])/gi) : []
  const place = [...blanks].find(({ index }) => {
    const [before, after] = [text.slice(0, index), text.slice(index).trim()]
    return [looks.company, looks.school, looks.role, looks.department].some(look => look(before) && !look(after))
  })
  return place ? [text.slice(0, place.index), ...atLatin(text.slice(place.index).trim())] : [text]
}

/** "Data Analyst at Bluepeak Ltd." and "本科 in 会计学" */
function atWords(text: string) {
  const [before, word, after] = text.split(/ ?(?<=[ \u4E00-\u9FFF])(at|in)(?=[ \u4E00-\u9FFF]) ?(.+)/)
  const isParted = word === 'at'
    ? looks.role(before) || looks.company(after) || looks.school(after)
    : word && isChinese(text) && degreeIn(before) !== undefined
  return isParted ? [before, after] : [text]
}

/** "麦田公司/绘图员", but not "产品/运营实习生" */
function atSlashes(text: string) {
  const pieces = text.split(/\/(?!\d)/).filter(Boolean)
  const isParted = pieces.some(piece => looks.company(piece) || degreeIn(piece) !== undefined)
  return isParted && isChinese(text) ? pieces : [text]
}

/**
 * "南京大学（南京）" and "University of Leeds, Leeds, UK" as a name and its place, but neither "Boston, MA" nor
 * "衡澜医疗器械（苏州）".
 */
function withPlace(text: string): string[] {
  // 中国地质大学（武汉）
  if (looks.isSchool(text))
    return [text]
  const halves = [...text.matchAll(/(?<!\s)\s*[,，、（(]\s*/g)]
    .map(({ 0: sign, index }) => [text.slice(0, index), text.slice(index + sign.length).replace(/[）)]$/, '')])
  const [[first = ''] = []] = halves
  const isWhole = /[）)]$/.test(text) && isChinese(text) && !looks.school(first) && !first.endsWith('公司')
  return (isWhole ? undefined : halves.find(([name, place]) => name && looks.city(place))) ?? [text]
}

/** "在成都开滴滴" and "在老家种地" */
const livingBy = /^在(.{2,5}?)(开(?:滴滴|网约车|出租车?|货车)|跑(?:外卖|滴滴|货车|运输)|送(?:外卖|快递|货)|种[地田菜]|摆摊)$/
/** "在麦田公司担任店长", but neither "呼吸内科主任医师" nor "语文骨干教师" */
const holding = /^(?:(?:[暑寒]假)?在(.{2,}?)|(.{3,}?))(?:工作)?(?:担任|任职|(?<![主责专信担])任(?!课)|[做当]|(?<!骨)干(?!部))过?(.{2,12})$/
function withRole(text: string): Fact[] {
  const [, where, living] = livingBy.exec(text) ?? []
  if (living)
    return [{ text: where, is: looks.city(where) ? 'city' : 'name' }, { text: living, is: 'role' }]
  const [, place, name = place, role] = holding.exec(text) ?? []
  const isHeld = /^在(?!家)[^、，]{3,}$/.test(text) && role?.length < 7
  if (!role || looks.role(name) || !(isHeld || looks.role(role)))
    return [{ text }]
  return isHeld ? [{ text: name, is: 'name' }, { text: role, is: 'role' }] : [{ text: name }, { text: role }]
}

/** "就读于江南大学" */
const reaching = /^(?:at |就读于|毕业于|就职于|任职于|供职于|在读于|考入|进入|于)(?=.{3})/

function factsOf(text: string): Fact[] {
  const [label = '', value] = labelled(text) ?? []
  const is = factNamed(label)
  if (is)
    return value ? [{ text: is === 'more' ? text : value, is }] : []
  // "硕士：传播学"
  if (value && !/[（(]/.test(label) && degreeIn(label) !== undefined)
    return [{ text: label }, { text: value }]
  // "毕业设计：校园拼单系统"
  if (value && topicOf(label) === 'project')
    return [{ text, is: 'name' }]
  const place = text.replace(/^在(?=.{3})/, '')
  const name = (looks.company(place) ? place : text).replace(reaching, '').replace(/^在(.{2,})(?:上班|打工|工作|干活)$|^在(?=.{2,}服役$)|(.[校学院中])(?:学习|读书|就读)$/, '$1$2')
  return withPlace(name).flatMap(withRole)
}

const apart = /(?<!\s)\s*[|｜•·\p{Co}]\s*|(?<!\s)\s+[-–—/]+\s+|\s{2,}|(?<=[\u4E00-\u9FFF）)”》」])\s+(?=[\u4E00-\u9FFF（(])/u

/** What stands apart in a heading. */
export const factsIn = (text: string): Fact[] => text.trim().split('\t').flatMap((cell, place) => {
  const [label = '', value = ''] = labelled(cell.trim()) ?? []
  const is = factNamed(label)
  if (is === 'text' || is === 'more')
    return [{ text: is === 'text' ? value : cell.trim(), is }]
  // "药剂学 导师：何仲贵 教授" and "自然地理学，博士，导师：陶澍"
  const note = [...cell.matchAll(/(?<=[\s，])([\u4E00-\u9FFF]{2,6})[:：]/g)].find(([, label]) => !factNamed(label))?.index
  if (note || (place && /^[\u4E00-\u9FFF]{2,6}$/.test(label) && !is && value))
    return [...note ? factsIn(cell.slice(0, note)) : [], { text: cell.slice(note ?? 0).trim(), is: 'more' }]
  return cell
    .split(apart)
    .flatMap(atCommas)
    .flatMap(atSlashes)
    .flatMap(atWords)
    .flatMap(atLatin)
    .map(trimmed)
    .filter(part => /[\p{L}\p{N}]/u.test(part))
    .flatMap(factsOf)
})

/** How well somebody studied goes to the text. */
export const isNote = (text: string) => /排名|GPA|绩点|均分|前 ?\d+ ?%|^\d(?:\.\d+)?\/\d/i.test(text) && text.length < 25

/** "硕士（导师：李明）" is none. */
export const isSentence = (text: string) => (text.includes('. ') ? [text] : text.split(', ')).some(part => part.length > 70) || looks.deed(text)
  || /[。；;！!，]|^\d{4}年(?:\d|开始|起)|[:：](?!\d)|\d%|^[a-z]|\s(?!(?:ltd|inc|co)\.)[a-z]{2,}\.$/.test(text.replace(/[（(][^（()）]*[）)]$/, ''))

/** A short text without a sentence in it: it can name something. */
function canName(text: string) {
  if (text.length > longestTitle)
    return false
  const all = factsIn(text).filter(({ is }) => is !== 'text' && is !== 'more')
  // "会计学 | 本科 | GPA 3.6/4.0"
  const facts = all.filter((_, index) => !all.slice(0, index + 1).some(({ text }) => isNote(text)))
  return facts.length > 0 && facts.length < 8
    && facts.every(({ text, is }) => is ? text.length <= 70 : !isSentence(text))
}

const isClear = ({ text, is }: Fact) => is || degreeIn(text) !== undefined
  || [looks.role, looks.department, looks.major, looks.city, looks.school].some(look => look(text))

/** Below its first line, a heading goes on with what somebody was or studied, not with any short text. */
export const canGoOn = (text: string) => canName(text) && (!/[，,](?! (?:Inc|Ltd|LLC)\b)/.test(text) || factsIn(text).some(isClear))

/** "花垣县支教，教语文两周" names one thing and tells more of it. */
function withRemark(text: string) {
  const [first, ...others] = cutAt(text, /，/g)
  const tellsMore = others.some(other => other.length > 7 || /\d/.test(other)) && !others.flatMap(factsIn).some(isClear)
  const isRemark = tellsMore && !text.trim().includes('\t') && !looks.school(first)
  return isRemark ? { title: first, more: others.join('，') } : { title: text, more: '' }
}

/** What a text names, and the sentence that goes on behind it: "在麦田公司担任店长，带8个人。" */
export function nameAndMore(text: string): { title: string, more: string } | undefined {
  if (!factsIn(text.slice(0, longestTitle)).length || canName(text))
    return withRemark(text)
  // "永辉超市 理货员 负责补货，每月盘点"
  const blanks = text.slice(0, longestTitle).matchAll(/(?<!\s)\s+(?=(\S+))/g)
  const { index = 0 } = [...blanks].find(([, word]) => looks.deed(word)) ?? {}
  const before = text.slice(0, index)
  if (canName(before) && factsIn(before).some(isClear))
    return { title: before, more: text.slice(index).trim() }
  const pieces = text.split(/(?<=[，。；;])/)
  const other = pieces.findIndex((written, index) => {
    const piece = written.replace(/[，。；;]$/, '')
    return !canName(piece) || (index > 0 && !factsIn(piece).some(isClear))
  })
  const length = other < 0 ? pieces.length : other
  const title = pieces.slice(0, length).join('').replace(/[，。；;]$/, '')
  const facts = factsIn(title)
  const isNamed = facts.some(({ text }) =>
    [looks.company, looks.school, isFreelance].some(look => look(text)) || degreeIn(text) !== undefined)
  || (facts.length > 1 && facts.some(({ text }) => looks.role(text)))
  return isNamed ? { title, more: pieces.slice(length).join('') } : undefined
}
