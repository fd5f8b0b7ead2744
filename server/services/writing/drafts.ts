import drafts from './drafts.md?raw'
import { escaped } from './wordLists'

/**
 * A sentence for a draft: 为【几位】病人换药. The user replaces the questions in 【】. `needs` has the facts or keywords for which
 * the sentence is used, or `-` if it needs none.
 */
export interface Pattern {
  needs: string[]
  sentence: string
}
/** The sentences for a kind of entry, such as 实习, or for a trade, such as 护理. */
export interface Group {
  name: string
  categories: string[]
  words: string[]
  patterns: Pattern[]
}

const splitList = (text = '') => text.split(',').filter(Boolean)

/**
 * Reads drafts.md. It has a group of lines for each kind of entry and for each trade:
 *
 *     = 工作
 *     + name,role | 在{name}任{role}，管【哪一块】
 *     # 护理 | 护理与康复 | 护士,护理,病房
 *     输液,打针=注射 | 在【什么科室】做{word}，每天【几人次】
 *
 * A line with "=" has the name of a kind of entry, and below it are the facts that each sentence needs. A line with
 * "#" has the name of a trade, its categories of jobs, and words by which its jobs are recognized. Below it are the
 * keywords for each sentence. For the keyword 打针, the sentence gets the word 注射.
 */
export const [entries, trades] = ['=', '#'].map(mark =>
  drafts
    .trim()
    .split(/^(?=[=#] )/m)
    .filter(part => part.startsWith(mark))
    .map((part): Group => {
      const [head, ...lines] = part.trim().split('\n')
      const [name, categories, words] = head.slice(2).split(' | ')
      return {
        name,
        categories: splitList(categories),
        words: splitList(words),
        patterns: lines.map((line) => {
          const [needs, sentence] = line.slice(2).split(' | ')
          return { needs: splitList(needs), sentence }
        }),
      }
    }),
)

/** The group of sentences that fit every trade. */
export const generalTrade = trades.find(({ name }) => name === '通用')!

/** Groups with an English name have English sentences. */
export const isEnglish = ({ name }: Group) => /^[a-z]/.test(name)
/** Whether a text has a word, and not only its letters: "guide" has no "UI". */
export const hasWord = (text: string, word: string) => new RegExp(`(?<![a-z])${escaped(word)}`, 'i').test(text)

/** Compares words without their case and plural. */
const isSameWord = (one: string, other: string) =>
  one.toLowerCase().replace(/s$/, '') === other.toLowerCase().replace(/s$/, '')

/** What users may type for a word: only itself, or the verb of its sentence before or after it, as in 写用例 and 海报设计. */
function keywordsFor(word: string, sentence: string) {
  const [verb = ''] = /[\u4E00-\u9FFF]{1,2}(?=\{word\})/.exec(sentence) ?? []
  return [word, ...[verb, verb.slice(-1)].flatMap(verb => [verb + word, word + verb])]
}

/** Finds the sentence of a trade that is about this keyword, and the word to fill in. */
export function patternFor(keyword: string, { patterns }: Group) {
  for (const { needs, sentence } of patterns) {
    for (const need of needs) {
      const [typed, word = typed] = need.split('=')
      if (keywordsFor(typed, sentence).some(form => isSameWord(form, keyword)))
        return { sentence, word }
    }
  }
}
