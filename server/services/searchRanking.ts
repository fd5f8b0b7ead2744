import type { FoundPage } from '@domain/calls'
import type { PageQuery } from '../utils/pagination'
import { searchWords } from '@domain/searchWords'
import { paginate } from '../utils/pagination'
import { searchTerms } from './textIndex'

/** Phrases around the subject of a question. */
const questionPhrases = /^我?(?!要不)[想要]+[找进学去]?|[写改](?=简历)|了?怎么(?:准备|.$)?|怎样|如何|什么|哪[个些里家]|多少钱?|多久|有没有|可以|应该|需要|技巧|攻略|能不能|要不要|吗|[的了呢吧啊]$/g
/** The subject of a question: for 护士怎么转行, this is 护士 转行. */
export function questionSubject(question: string) {
  const subject = question.trim().replace(questionPhrases, ' ').trim()
  // 酒吧 isn't a question, although it ends with 吧.
  return subject.length > 1 ? subject : question
}

/** Replaces different names of the same service by one of them. */
export const withoutSynonyms = (text: string) => text
  .replaceAll('英语', '英文')
  .replace(/修?改((?:[中英]文)?(?:简历|求职信))/g, '$1修改')
  .replace(/[写做]简历|简历(?:优化|润色|辅导|指导)/g, '简历修改')
  .replace(/模拟面试|面试(?:模拟|辅导|指导|培训)/g, '面试')
  .replace(/无领导(?:小组)?(?:讨论|面试)?/g, '群面')
  .replace(/职业咨询|生涯规划|就业指导/g, '职业规划')
  .replace(/[春秋]招/g, '校招')
  .replace(/薪资(?:谈判|沟通)|谈(?:薪资|薪水|工资|offer)/gi, '谈薪')
  .replace(/人事|\bhr\b/gi, '人力资源')

/**
 * The share of a search's characters that a text contains, counting only pairs of neighbours: 考研 covers half of 考研失败.
 */
function coverage(text: string, search: string) {
  const isIncluded = (piece = '') => piece.length > 1 && text.includes(piece)
  const matches = searchTerms(search)
    .filter(([first]) => first.length > 1)
    .flatMap(terms => terms.map((piece, place) => isIncluded(piece) || isIncluded(terms[place - 1])))
  return matches.filter(Boolean).length / Math.max(matches.length, 1)
}

/** Search results, the best first. `ifNear` means that none matches fully, and these come close. */
export interface SearchResults<Entry> { found: Entry[], ifNear: boolean }

/**
 * The entries that match a search, the best first unless they are already `sorted`. Matches in the title count twice.
 */
export function searchEntries<Entry>(
  search: string,
  entries: Entry[],
  textsOf: (entry: Entry) => [title: string, rest: string],
  sorted = false,
): SearchResults<Entry> {
  const words = searchWords(withoutSynonyms(search))
  const subject = withoutSynonyms(questionSubject(search))
  // The beginning of a word says more than its end: what suits any 工程师 needn't suit a 暖通工程师.
  const startsSubject = (text: string) => searchWords(subject).some(word => text.includes(word.slice(0, 2)))
  const texts = entries.map((entry) => {
    const [title, rest] = textsOf(entry).map(text => withoutSynonyms(text).toLowerCase())
    return { entry, title, text: `${title} ${rest}` }
  })
  const rank = (scoreOf: (text: string) => number) => texts
    .map(({ entry, title, text }) => {
      const bonus = scoreOf(title) + Number(startsSubject(text)) / 2
      return { entry, score: scoreOf(text), bonus }
    })
    .filter(({ score, bonus }) => score >= 0.75 || score + bonus >= 1)
    .sort((a, b) => sorted ? 0 : b.score + b.bonus - a.score - a.bonus)
  const exact = rank(text => words.every(word => text.includes(word)) ? 1 : 0)
  const found = exact.length ? exact : rank(text => coverage(text, subject))
  return { found: found.map(({ entry }) => entry), ifNear: found.length > 0 && found.every(({ score }) => score < 1) }
}

export const resultPage = <T, Shown>(
  { found, ifNear }: SearchResults<T>,
  query: PageQuery,
  show: (entry: T) => Shown,
): FoundPage<Shown> => ({ ifNear, list: paginate(found, query, show) })
