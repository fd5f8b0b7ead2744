import { listsAndRows } from '../wordLists'
import text from './deeds.tsv?raw'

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

/** A question of the table in its parts: 每天 and 多少张. */
export function questionOf(asks = '') {
  const [, each = '', question = ''] = /^(每.{1,2}?)?((?:多少|几).+)$/.exec(asks) ?? []
  return { each, question }
}
