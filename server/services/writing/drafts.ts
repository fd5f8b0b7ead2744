import drafts from './drafts.md?raw'
import { escaped } from './wordLists'

/** A sentence, and the facts or keywords that it needs. 【】 holds what only the user can fill in. */
export interface Pattern {
  needs: string[]
  sentence: string
}
export interface Group {
  name: string
  categories: string[]
  words: string[]
  patterns: Pattern[]
}

const listed = (text = '') => text.split(',').filter(Boolean)

/** The parts of drafts.md: "=" begins a kind of entry, "#" a trade with its job categories and keywords. */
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
        categories: listed(categories),
        words: listed(words),
        patterns: lines.map((line) => {
          const [needs, sentence] = line.slice(2).split(' | ')
          return { needs: listed(needs), sentence }
        }),
      }
    }),
)

/** Sentences that fit every trade. */
export const common = trades.find(({ name }) => name === '通用')!

export const isEnglish = ({ name }: Group) => /^[a-z]/.test(name)
/** Whether a text has a word, and not only its letters: "guide" has no "UI". */
export const hasWord = (text: string, word: string) => new RegExp(`(?<![a-z])${escaped(word)}`, 'i').test(text)

/** Compares words without their case and plural. */
const isSameWord = (one: string, other: string) =>
  one.toLowerCase().replace(/s$/, '') === other.toLowerCase().replace(/s$/, '')

/** The keywords for a word: alone, or with the verb of its sentence on either side, as in 写用例 and 海报设计. */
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
