import type { SectionKey } from '@domain/resumes/sections'
import type { Line } from '../document/line'
import { sections } from '@domain/resumes/sections'
import { jobs } from '@domain/tables/jobs'
import { majors } from '@domain/tables/majors'
import { parseTable } from '@domain/tables/rows'
import { dateBefore, periodIn } from './dates'
import table from './headings.tsv?raw'
import { factNamed, inSimplified } from './labels'
import { isChinese, looks } from './looksLike'

/**
 * What a part of a document is about: a section, the person (`basic`), the job that they want (`wish`), or what doesn't
 * belong in a resume, such as their family (`none`).
 */
export type Topic = SectionKey | 'basic' | 'wish' | 'none'

export const isSection = (topic: Topic | undefined): topic is SectionKey => !!topic && !['basic', 'wish', 'none'].includes(topic)

const lettersOf = (text: string) => inSimplified(text).toLowerCase().replace(/&/g, 'and').replace(/[^a-z\u4E00-\u9FFF]/g, '')
const singular = (word: string) => word.replace(/ies$/, 'y').replace(/(?<=[^s])s$/, '')

/** Whole titles, including the app's own. If several topics have the same title, the first one wins. */
const titles = new Map<string, Topic>()
/** The words that titles consist of, with their topics. A `frame` word goes with any topic. */
const pieces = new Map<string, Topic | 'frame'>()
const listed = parseTable<{ topic: Topic | 'frame', whole: string, pieces: string }>(table)
for (const { topic, whole, pieces: words } of listed) {
  for (const title of whole.split(' ').filter(Boolean))
    titles.has(lettersOf(title)) || topic === 'frame' || titles.set(lettersOf(title), topic)
  for (const piece of words.split(' ').map(singular))
    pieces.has(piece) || pieces.set(piece, topic)
}
for (const key of Object.keys(sections) as SectionKey[]) {
  // Skill groups are read as a single text.
  for (const title of key === 'custom' ? [] : sections[key].titles.flat())
    titles.has(lettersOf(title)) || titles.set(lettersOf(title), key === 'skillOrCert' ? 'skill' : key)
}
const order = listed.map(({ topic }) => topic)
const longestFirst = [...pieces.keys()].filter(Boolean).sort((a, b) => b.length - a.length)
const anyPiece = new RegExp(`(?:${longestFirst.join('|')})s?`, 'g')

/** Majors and jobs that could also be titles: 社会工作, 职业教育. */
const otherNames = new Set([
  ...majors.flatMap(({ name, nameEn }) => [name, name.replace(/学$/, ''), nameEn]),
  ...jobs.flatMap(({ nameThree, nameThreeEn }) => [nameThree, nameThreeEn]),
].map(lettersOf))

/** The topic of a title that consists only of known words, and of at least `least` of them. */
function topicByWords(text: string, least: number): Topic | undefined {
  const letters = lettersOf(text)
  const words = text.toLowerCase().replace(/&/g, ' and ').split(/[^a-z]+/).filter(Boolean)
  // Chinese has no spaces between words, and some English titles have lost theirs.
  const titleWords = words.length > 1 ? words : letters.match(anyPiece) ?? []
  const topics = titleWords.map(word => pieces.get(word) ?? pieces.get(singular(word)))
  if (titleWords.length < least || topics.includes(undefined) || titleWords.join('') !== letters)
    return
  return order.find((topic): topic is Topic => topic !== 'frame' && topics.includes(topic))
}

/** A number before a title: "二、", "01 ", "Part 1". */
const numbered = /^[^\p{L}\d]*(?:(?:[一二三四五六七八九十]+|\d{1,2}|[IVX]{1,4})[\s、.．]\s*|(?:第[一二三四五六七八九]部分|part [\divx]+)\s*)?/iu

/**
 * The topic of a heading, such as "二、教育背景", "工作经历 WORK EXPERIENCE" or "【项目经验】". Titles that could also be a
 * major or a job only count if they look like a heading.
 */
export function topicOf(text: string, looksLikeTitle = false): Topic | undefined {
  const title = text.replace(numbered, '').replace(/(?<=[\u4E00-\u9FFF]{2})[（(][^（()）]*[）)]$/, '')
  const isLatin = !isChinese(title)
  // "工作描述：" and "项目职务：" are labels within an entry.
  const isLabel = factNamed(title) && !titles.has(lettersOf(title))
  const isSentence = title.replace(/\s/g, '').length > 50 || (isLatin ? /[.;]/ : /[，。；,;]/).test(title)
  if (isLabel || isSentence || /^等|\d|[:：]\s*\S/.test(title))
    return
  const topicFor = (part: string) => titles.get(lettersOf(part))
    ?? (looksLikeTitle || !otherNames.has(lettersOf(part)) ? topicByWords(part, looksLikeTitle ? 1 : 2) : undefined)
  if (isLatin)
    return topicFor(title)
  const [chinese, english] = [title.replace(/[^\u4E00-\u9FFF]/g, ''), title.replace(/[^a-z& ]/gi, '').trim()]
  // In a bilingual heading, both languages name the same section.
  const isSameTopic = !lettersOf(english) || titles.has(lettersOf(title)) || !!topicFor(english)
  return isSameTopic ? titles.get(lettersOf(title)) ?? topicFor(chinese) : undefined
}

const hints: [topic: SectionKey, words: RegExp][] = [
  ['education', /教育|学历|education/i],
  ['practice', /实习|工作|兼职|勤工|务工|家教|带[教团]|\bjob|internship|experience/i],
  ['project', /项目|作品|工程|实训|project|\bwork\b|engagement/i],
  ['research', /研究|论文|research/i],
  ['schoolyard', /校|志愿|社区|社团|community|campus|volunteer|service/i],
]

/** Guesses the topic of an unknown title by its words and the lines below it. */
export function guessTopic(title: string, lines: Line[]): SectionKey {
  const dated = lines.map(({ cells }) => periodIn(cells.join('\t')) ?? dateBefore(cells.join('\t'))).filter(date => !!date)
  if (lines[0]?.part !== 'entry' && !dated.length) {
    const isSkill = /技能|技术|工具|操作|基本功|能力|语言|skill|language|method|tool/i.test(title)
    return isSkill ? 'skill' : /(?:情况|业绩|成果)$/.test(title) ? 'custom' : 'personal'
  }
  if (lines.every(({ part }) => part === 'entry') && /奖|荣誉|竞赛|证书|资格|honou?r|award|certificat/i.test(title))
    return 'cert'
  const names = dated.map(({ rest }) => rest.split(/[\s，,|]+/))
  const isOf = (look: (text: string) => boolean) => names.some(texts => texts.some(look))
  const likely = isOf(looks.role) ? isOf(looks.company) && 'practice' : isOf(looks.school) && 'education'
  // 演出经历 at a theatre is work. Single concerts, 培训经历 and 比赛经历 aren't.
  const isWork = !/[训学修赛]经历$/.test(title) && dated.some(({ period }) => period.startTime)
  const isOther = likely === 'practice' ? !isWork : title.endsWith('经历')
  return hints.find(([, words]) => words.test(title))?.[0] ?? ((!isOther && likely) || 'custom')
}
