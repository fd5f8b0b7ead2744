import type { SectionKey } from '@domain/resumes/sections'
import { sections } from '@domain/resumes/sections'
import { jobs } from '@domain/tables/jobs'
import { majors } from '@domain/tables/majors'
import { parseTable } from '@domain/tables/rows'
import table from './headings.tsv?raw'
import { entryFieldFor, inSimplified } from './labels'
import { isChinese } from './looksLike'

/**
 * What a part of a document is about: a section, the person (`basic`), the job that they want (`wish`), or what doesn't
 * belong in a resume, such as their family (`none`).
 */
export type PartTopic = SectionKey | 'basic' | 'wish' | 'none'

export const isSection = (topic: PartTopic | undefined): topic is SectionKey => !!topic && !['basic', 'wish', 'none'].includes(topic)

const lettersOf = (text: string) => inSimplified(text).toLowerCase().replace(/&/g, 'and').replace(/[^a-z\u4E00-\u9FFF]/g, '')
const singular = (word: string) => word.replace(/ies$/, 'y').replace(/(?<=[^s])s$/, '')

/**
 * The headings that the importer knows. To add a heading, write it into headings.tsv:
 *
 * - `titles`: whole headings, without spaces, such as 自荐信 or researchinterests.
 * - `words`: words that headings consist of. 项目 and 经历 are enough for 项目经历.
 *
 * Words in the row `any` fit every topic, such as 经历. If several rows fit a heading, the first one wins.
 */
const rows = parseTable<{ topic: PartTopic | 'any', titles: string, words: string }>(table)
const topicByTitle = new Map<string, PartTopic>()
const topicByWord = new Map<string, PartTopic | 'any'>()
for (const { topic, titles, words } of rows) {
  for (const title of titles.split(' ').filter(Boolean))
    topicByTitle.has(lettersOf(title)) || topic === 'any' || topicByTitle.set(lettersOf(title), topic)
  for (const word of words.split(' ').map(singular))
    topicByWord.has(word) || topicByWord.set(word, topic)
}
// The titles that the app itself gives to sections.
for (const key of Object.keys(sections) as SectionKey[]) {
  // Skill groups are read as a single text.
  for (const title of key === 'custom' ? [] : sections[key].titles.flat())
    topicByTitle.has(lettersOf(title)) || topicByTitle.set(lettersOf(title), key === 'skillOrCert' ? 'skill' : key)
}
const topicsInOrder = rows.map(({ topic }) => topic)
const longestFirst = [...topicByWord.keys()].filter(Boolean).sort((a, b) => b.length - a.length)
const anyWord = new RegExp(`(?:${longestFirst.join('|')})s?`, 'g')

/** Majors and jobs that could also be titles: 社会工作, 职业教育. */
const otherNames = new Set([
  ...majors.flatMap(({ name, nameEn }) => [name, name.replace(/学$/, ''), nameEn]),
  ...jobs.flatMap(({ nameThree, nameThreeEn }) => [nameThree, nameThreeEn]),
].map(lettersOf))

/** The topic of a heading that consists only of known words, and of at least `minWords` of them. */
function topicByWords(text: string, minWords: number): PartTopic | undefined {
  const letters = lettersOf(text)
  const words = text.toLowerCase().replace(/&/g, ' and ').split(/[^a-z]+/).filter(Boolean)
  // Chinese has no spaces between words, and some English titles have lost theirs.
  const titleWords = words.length > 1 ? words : letters.match(anyWord) ?? []
  const topics = titleWords.map(word => topicByWord.get(word) ?? topicByWord.get(singular(word)))
  if (titleWords.length < minWords || topics.includes(undefined) || titleWords.join('') !== letters)
    return
  return topicsInOrder.find((topic): topic is PartTopic => topic !== 'any' && topics.includes(topic))
}

/** A number before a heading: "二、", "01 ", "Part 1". */
const headingNumber = /^[^\p{L}\d]*(?:(?:[一二三四五六七八九十]+|\d{1,2}|[IVX]{1,4})[\s、.．]\s*|(?:第[一二三四五六七八九]部分|part [\divx]+)\s*)?/iu

/**
 * The topic of a heading, such as "二、教育背景", "工作经历 WORK EXPERIENCE" or "【项目经验】", or undefined if the text isn't a
 * known one. `looksLikeTitle` says that the text is formatted like a heading. Then a single known word is enough, even
 * if it could also be a major or a job, such as 社会工作.
 */
export function topicOf(text: string, looksLikeTitle = false): PartTopic | undefined {
  const title = text.replace(headingNumber, '').replace(/(?<=[\u4E00-\u9FFF]{2})[（(][^（()）]*[）)]$/, '')
  const isLatin = !isChinese(title)
  // "工作描述：" and "项目职务：" are labels within an entry.
  const isLabel = entryFieldFor(title) && !topicByTitle.has(lettersOf(title))
  const isSentence = title.replace(/\s/g, '').length > 50 || (isLatin ? /[.;]/ : /[，。；,;]/).test(title)
  if (isLabel || isSentence || /^等|\d|[:：]\s*\S/.test(title))
    return
  const topicFor = (part: string) => topicByTitle.get(lettersOf(part))
    ?? (looksLikeTitle || !otherNames.has(lettersOf(part)) ? topicByWords(part, looksLikeTitle ? 1 : 2) : undefined)
  if (isLatin)
    return topicFor(title)
  const [chinese, english] = [title.replace(/[^\u4E00-\u9FFF]/g, ''), title.replace(/[^a-z& ]/gi, '').trim()]
  // In a bilingual heading, both languages name the same section.
  const isSameTopic = !lettersOf(english) || topicByTitle.has(lettersOf(title)) || !!topicFor(english)
  return isSameTopic ? topicByTitle.get(lettersOf(title)) ?? topicFor(chinese) : undefined
}
