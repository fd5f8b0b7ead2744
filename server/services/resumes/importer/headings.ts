import type { SectionKey } from '@domain/resumes/sections'
import type { Line } from './line'
import { sections } from '@domain/resumes/sections'
import { jobs } from '@domain/tables/jobs'
import { majors } from '@domain/tables/majors'
import { rows } from '@domain/tables/rows'
import { dateBefore, periodIn } from './dates'
import table from './headings.tsv?raw'
import { factNamed, inSimplified } from './labels'
import { isChinese, looks } from './looks'

/**
 * What a part of a document is about; `basic` tells of the person, `wish` of the work that they look for, and `none` of
 * what no resume tells: somebody's family.
 */
export type Topic = SectionKey | 'basic' | 'wish' | 'none'

export const isSection = (topic: Topic | undefined): topic is SectionKey => !!topic && !['basic', 'wish', 'none'].includes(topic)

const bare = (text: string) => inSimplified(text).toLowerCase().replace(/&/g, 'and').replace(/[^a-z\u4E00-\u9FFF]/g, '')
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
const longestFirst = [...pieces.keys()].filter(Boolean).sort((a, b) => b.length - a.length)
const anyPiece = new RegExp(`(?:${longestFirst.join('|')})s?`, 'g')

/** Majors and jobs are made of the same words: 社会工作, 职业教育. */
const otherNames = new Set([
  ...majors.flatMap(({ name, nameEn }) => [name, name.replace(/学$/, ''), nameEn]),
  ...jobs.flatMap(({ nameThree, nameThreeEn }) => [nameThree, nameThreeEn]),
].map(bare))

/** A title that is made of nothing but the words of titles. */
function composed(text: string, least: number): Topic | undefined {
  const whole = bare(text)
  const words = text.toLowerCase().replace(/&/g, ' and ').split(/[^a-z]+/).filter(Boolean)
  // Chinese has no blanks between words, and some English titles have lost theirs.
  const own = words.length > 1 ? words : whole.match(anyPiece) ?? []
  const found = own.map(word => pieces.get(word) ?? pieces.get(singular(word)))
  if (own.length < least || found.includes(undefined) || own.join('') !== whole)
    return
  return order.find((topic): topic is Topic => topic !== 'frame' && found.includes(topic))
}

/** "二、", "01 ", "Part 1" */
const numbered = /^[^\p{L}\d]*(?:(?:[一二三四五六七八九十]+|\d{1,2}|[IVX]{1,4})[\s、.．]\s*|(?:第[一二三四五六七八九]部分|part [\divx]+)\s*)?/iu

/**
 * What the text announces, if it is a heading: "二、教育背景", "工作经历 WORK EXPERIENCE", "【项目经验】". Some that could
 * also name a major or a job must look like headings.
 */
export function topicOf(text: string, looksLikeOne = false): Topic | undefined {
  const title = text.replace(numbered, '').replace(/(?<=[\u4E00-\u9FFF]{2})[（(][^（()）]*[）)]$/, '')
  const isLatin = !isChinese(title)
  // "工作描述：" and "项目职务：" stand within an entry.
  const isLabel = factNamed(title) && !titles.has(bare(title))
  const isSentence = title.replace(/\s/g, '').length > 50 || (isLatin ? /[.;]/ : /[，。；,;]/).test(title)
  if (isLabel || isSentence || /^等|\d|[:：]\s*\S/.test(title))
    return
  const known = (part: string) => titles.get(bare(part))
    ?? (looksLikeOne || !otherNames.has(bare(part)) ? composed(part, looksLikeOne ? 1 : 2) : undefined)
  if (isLatin)
    return known(title)
  const [chinese, english] = [title.replace(/[^\u4E00-\u9FFF]/g, ''), title.replace(/[^a-z& ]/gi, '').trim()]
  // A heading in both languages names the same section twice.
  const isOne = !bare(english) || titles.has(bare(title)) || !!known(english)
  return isOne ? titles.get(bare(title)) ?? known(chinese) : undefined
}

const hints: [topic: SectionKey, words: RegExp][] = [
  ['education', /教育|学历|education/i],
  ['practice', /实习|工作|兼职|勤工|务工|家教|带[教团]|\bjob|internship|experience/i],
  ['project', /项目|作品|工程|实训|project|\bwork\b|engagement/i],
  ['research', /研究|论文|research/i],
  ['schoolyard', /校|志愿|社区|社团|community|campus|volunteer|service/i],
]

/** What a title of its owner's own making may stand for, by its words and by what stands below it. */
export function guessTopic(title: string, lines: Line[]): SectionKey {
  const dated = lines.map(({ cells }) => periodIn(cells.join('\t')) ?? dateBefore(cells.join('\t'))).filter(found => !!found)
  if (lines[0]?.part !== 'entry' && !dated.length) {
    const isSkill = /技能|技术|工具|操作|基本功|能力|语言|skill|language|method|tool/i.test(title)
    return isSkill ? 'skill' : /(?:情况|业绩|成果)$/.test(title) ? 'custom' : 'personal'
  }
  if (lines.every(({ part }) => part === 'entry') && /奖|荣誉|竞赛|证书|资格|honou?r|award|certificat/i.test(title))
    return 'cert'
  const names = dated.map(({ rest }) => rest.split(/[\s，,|]+/))
  const isOf = (look: (text: string) => boolean) => names.some(texts => texts.some(look))
  const found = isOf(looks.role) ? isOf(looks.company) && 'practice' : isOf(looks.school) && 'education'
  // A 演出经历 at a theatre is work, but neither single concerts nor a 培训经历 or 比赛经历 are.
  const isWork = !/[训学修赛]经历$/.test(title) && dated.some(({ period }) => period.startTime)
  const isOther = found === 'practice' ? !isWork : title.endsWith('经历')
  return hints.find(([, words]) => words.test(title))?.[0] ?? ((!isOther && found) || 'custom')
}
