import type { SectionKey } from '@domain/resumes/sections'
import type { Line } from './line'
import { sections } from '@domain/resumes/sections'
import { jobs } from '@domain/tables/jobs'
import { majors } from '@domain/tables/majors'
import { rows } from '@domain/tables/rows'
import { periodIn } from './dates'
import table from './headings.tsv?raw'

/** What a part of a document is about; `basic` tells of the person, `wish` of the work that they look for. */
export type Topic = SectionKey | 'basic' | 'wish'

export const isSection = (topic: Topic | undefined): topic is SectionKey => !!topic && topic !== 'basic' && topic !== 'wish'

const bare = (text: string) => text.toLowerCase().replace(/&/g, 'and').replace(/[^a-z\u4E00-\u9FFF]/g, '')
const singular = (word: string) => word.replace(/ies$/, 'y').replace(/(?<=[^s])s$/, '')

/** Whole titles, the app's own among them. The first topic that has one wins. */
const titles = new Map<string, Topic>()
/** Of what titles are made, and which topic each piece stands for. `frame` goes with any. */
const pieces = new Map<string, Topic | 'frame'>()
const listed = rows<{ topic: Topic | 'frame', whole: string, pieces: string }>(table)
for (const { topic, whole, pieces: own } of listed) {
  for (const title of whole.split(' ').filter(Boolean))
    titles.has(bare(title)) || topic === 'frame' || titles.set(bare(title), topic)
  for (const piece of own.split(' ').map(singular))
    pieces.has(piece) || pieces.set(piece, topic)
}
for (const key of Object.keys(sections) as SectionKey[]) {
  // Groups of skills are read as one text.
  for (const title of key === 'custom' ? [] : sections[key].titles.flat())
    titles.has(bare(title)) || titles.set(bare(title), key === 'skillOrCert' ? 'skill' : key)
}
const order = listed.map(({ topic }) => topic)
const chinesePieces = new RegExp([...pieces.keys()].filter(piece => /[\u4E00-\u9FFF]/.test(piece)).sort((a, b) => b.length - a.length).join('|'), 'g')

/** Majors and jobs are made of the same words: 社会工作, 职业教育. */
const otherNames = new Set([...majors.flatMap(({ name, nameEn }) => [name, name.replace(/学$/, ''), nameEn]), ...jobs.flatMap(({ nameThree, nameThreeEn }) => [nameThree, nameThreeEn])].map(bare))

/** A title that is made of nothing but the words of titles. */
function composed(text: string): Topic | undefined {
  const isChinese = /[\u4E00-\u9FFF]/.test(text)
  const own = isChinese ? text.match(chinesePieces) ?? [] : text.toLowerCase().replace(/&/g, ' and ').split(/[^a-z]+/).filter(Boolean).map(singular)
  const isWhole = isChinese ? own.join('').length === text.length : own.every(word => pieces.has(word))
  if (!isWhole || own.length < 2 || otherNames.has(bare(text)))
    return
  const topics = new Set(own.map(piece => pieces.get(piece)))
  return order.find((topic): topic is Topic => topic !== 'frame' && topics.has(topic))
}

/** What the text announces, if it is a heading: "二、教育背景", "工作经历 WORK EXPERIENCE", "【项目经验】". */
export function topicOf(text: string): Topic | undefined {
  const title = text.replace(/^[^\p{L}\d]*(?:(?:[一二三四五六七八九十]+|\d{1,2}|[IVX]{1,4})[\s、.．]\s*|(?:第[一二三四五六七八九]部分|part [\divx]+)\s*)?/iu, '')
  const isLatin = !/[\u4E00-\u9FFF]/.test(title)
  if (title.replace(/\s/g, '').length > 50 || /\d|[:：]\s*\S/.test(title) || (isLatin ? /[.;]/ : /[，。；,;]/).test(title))
    return
  const known = (part: string) => titles.get(bare(part)) ?? composed(part)
  if (isLatin)
    return known(title)
  const [chinese, english] = [title.replace(/[^\u4E00-\u9FFF]/g, ''), title.replace(/[^a-z& ]/gi, '').trim()]
  // A heading in both languages names the same section twice.
  return !bare(english) || titles.has(bare(title)) || known(english) ? titles.get(bare(title)) ?? known(chinese) : undefined
}

const hints: [topic: Topic, words: RegExp][] = [
  ['education', /教育|学历|education/i],
  ['practice', /实习|工作|兼职|勤工|\bjob|internship|experience/i],
  ['project', /项目|作品|工程|实训|project|\bwork\b|engagement/i],
  ['research', /研究|论文|research/i],
  ['schoolyard', /校|志愿|社区|社团|community|campus|volunteer|service/i],
]

/** What a title of its owner's own making may stand for, by its words and by what stands below it. */
export function guessTopic(title: string, lines: Line[]): Topic {
  if (lines[0]?.part !== 'entry' && !lines.some(one => periodIn(one.cells.join('\t'))))
    return /技能|技术|工具|操作|基本功|能力|语言|skill|language|method|tool/i.test(title) ? 'skill' : 'personal'
  if (lines.every(({ part }) => part === 'entry') && /奖|荣誉|竞赛|证书|资格|honou?r|award|certificat/i.test(title))
    return 'cert'
  return hints.find(([, words]) => words.test(title))?.[0] ?? 'custom'
}
