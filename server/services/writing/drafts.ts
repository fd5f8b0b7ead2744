import drafts from './drafts.md?raw'
import { escaped } from './wordLists'

/** A sentence, and what has to be known or said for it. Only the user knows what stands in 【】. */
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

/** "=" begins a kind of entry, "#" a kind of work: its categories of jobs, and words by which it shows. */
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

/** What fits any work. */
export const common = trades.find(({ name }) => name === '通用')!

export const isEnglish = ({ name }: Group) => /^[a-z]/.test(name)
/** Whether a text has the word, and not only its signs: a guide is no UI. */
export const holds = (text: string, word: string) => new RegExp(`(?<![a-z])${escaped(word)}`, 'i').test(text)

/** Posters are asked about as a poster is. */
const isSame = (one: string, other: string) =>
  one.toLowerCase().replace(/s$/, '') === other.toLowerCase().replace(/s$/, '')

/** The verb before a word in its sentence may stand on either side of it in a keyword: 写用例, 海报设计. */
function keywordsFor(word: string, sentence: string) {
  const [verb = ''] = /[\u4E00-\u9FFF]{1,2}(?=\{word\})/.exec(sentence) ?? []
  return [word, ...[verb, verb.slice(-1)].flatMap(verb => [verb + word, word + verb])]
}

/** The sentence of a kind of work that is about just this keyword, and what stands in it: others say something else. */
export function rowFor(keyword: string, { patterns }: Group) {
  for (const { needs, sentence } of patterns) {
    for (const need of needs) {
      const [typed, word = typed] = need.split('=')
      if (keywordsFor(typed, sentence).some(form => isSame(form, keyword)))
        return { sentence, word }
    }
  }
}
