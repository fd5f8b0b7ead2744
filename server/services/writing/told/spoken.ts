import text from './deeds.tsv?raw'
import { listsAndRows } from '../wordLists'

const { lists, wordsOf, lines } = listsAndRows(text)
export { lists, wordsOf }

/** Words as `a=b` are said a and written b. */
export const pairsOf = (name: string) =>
  new Map(wordsOf(name).map(word => [word.split('=')[0], word.split('=').at(-1)!]).toSorted(([a], [b]) => b.length - a.length) as [string, string][])

/** How a resume calls what people say they did. `~` in both is any thing. */
export const rows = lines.map((line) => {
  const [spoken, becomes, group, also, asks] = line.split('\t').map(cell => (cell === '-' ? '' : cell))
  return {
    spoken,
    becomes: becomes === '=' ? spoken : becomes,
    groups: group.split('、').filter(Boolean),
    also: also.split(' '),
    asks,
  }
})
