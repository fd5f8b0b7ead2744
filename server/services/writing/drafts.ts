import drafts from './drafts.md?raw'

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
export const holds = (text: string, word: string) => text.toLowerCase().includes(word.toLowerCase())

/** The rows of a kind of work that a keyword points to, the clearest first, and the word that each knows it by. */
export const rowsFor = (keyword: string, { patterns }: Group) =>
  patterns
    .flatMap(({ needs, sentence }) =>
      needs.map((need) => {
        const [said, called] = need.split('=')
        return { sentence, said, called }
      }),
    )
    .filter(({ said }) => (said === 'A-Z' ? /^[\w+#. ]+$/.test(keyword) : holds(keyword, said)))
    .sort((a, b) => Number(a.said === 'A-Z') - Number(b.said === 'A-Z') || b.said.length - a.said.length)
