import type { FoundPage } from '@domain/calls'
import type { PageQuery } from '../pagination'
import { searchWords } from '@domain/searchWords'
import { paginate } from '../pagination'
import { pieces } from './textIndex'

/** What people write around what they ask about. */
const asking = /^我?(?!要不)[想要]+[找进学去]?|[写改](?=简历)|了?怎么(?:准备|.$)?|怎样|如何|什么|哪[个些里家]|多少钱?|多久|有没有|可以|应该|需要|技巧|攻略|能不能|要不要|吗|[的了呢吧啊]$/g
/** What a question is about: 护士 转行 in 护士怎么转行. */
export function subjectOf(question: string) {
  const subject = question.trim().replace(asking, ' ').trim()
  // 酒吧 asks nothing.
  return subject.length > 1 ? subject : question
}

/** What helps with finding work, by its name, whatever else people call it. */
export const plain = (text: string) => text
  .replaceAll('英语', '英文')
  .replace(/修?改((?:[中英]文)?(?:简历|求职信))/g, '$1修改')
  .replace(/[写做]简历|简历(?:优化|润色|辅导|指导)/g, '简历修改')
  .replace(/模拟面试|面试(?:模拟|辅导|指导|培训)/g, '面试')
  .replace(/无领导(?:小组)?(?:讨论|面试)?/g, '群面')
  .replace(/职业咨询|生涯规划|就业指导/g, '职业规划')
  .replace(/[春秋]招/g, '校招')
  .replace(/薪资(?:谈判|沟通)|谈(?:薪资|薪水|工资|offer)/gi, '谈薪')
  .replace(/人事|\bhr\b/gi, '人力资源')

/** How many letters of a search stand in a text, beside the same ones, from 0 to 1: 考研 is half of 考研失败. */
function saidIn(text: string, search: string) {
  const isThere = (piece = '') => piece.length > 1 && text.includes(piece)
  const letters = pieces(search)
    .filter(([first]) => first.length > 1)
    .flatMap(run => run.map((piece, place) => isThere(piece) || isThere(run[place - 1])))
  return letters.filter(Boolean).length / Math.max(letters.length, 1)
}

/** The best first. `ifNear`: nothing says all that is asked, and these say most of it. */
export interface Answers<Entry> { found: Entry[], ifNear: boolean }

/** Those that say what a search asks for, the best first unless they are `sorted`. Their titles count twice. */
export function answering<Entry>(
  search: string,
  entries: Entry[],
  textsOf: (entry: Entry) => [title: string, rest: string],
  sorted = false,
): Answers<Entry> {
  const words = searchWords(plain(search))
  const subject = plain(subjectOf(search))
  // Of two halves the first says more: what is for any 工程师 is nothing for a 暖通工程师.
  const begins = (text: string) => searchWords(subject).some(word => text.includes(word.slice(0, 2)))
  const texts = entries.map((entry) => {
    const [title, rest] = textsOf(entry).map(text => plain(text).toLowerCase())
    return { entry, title, text: `${title} ${rest}` }
  })
  const ranked = (saying: (text: string) => number) => texts
    .map(({ entry, title, text }) => ({ entry, share: saying(text), more: saying(title) + Number(begins(text)) / 2 }))
    .filter(({ share, more }) => share >= 0.75 || share + more >= 1)
    .sort((a, b) => sorted ? 0 : b.share + b.more - a.share - a.more)
  const exact = ranked(text => words.every(word => text.includes(word)) ? 1 : 0)
  const found = exact.length ? exact : ranked(text => saidIn(text, subject))
  return { found: found.map(({ entry }) => entry), ifNear: found.length > 0 && found.every(({ share }) => share < 1) }
}

export const foundPage = <T, Shown>(
  { found, ifNear }: Answers<T>,
  asked: PageQuery,
  show: (entry: T) => Shown,
): FoundPage<Shown> => ({ ifNear, list: paginate(found, asked, show) })
