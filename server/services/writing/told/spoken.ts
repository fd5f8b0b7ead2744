import { listsAndRows } from '../wordLists'
import text from './deeds.tsv?raw'

const { lists, wordsOf, lines } = listsAndRows(text)
export { lists, wordsOf }

/** Words as `a=b` are said a and written b. */
export const pairsOf = (name: string) =>
  new Map(wordsOf(name).map(word => [word.split('=')[0], word.split('=').at(-1)!]).toSorted(([a], [b]) => b.length - a.length) as [string, string][])

/**
 * How a resume calls what people say they did, a row of five columns for each phrase:
 *
 * - `spoken` as people say it: 贴发票. `~` is any thing. It is also found with words between verb and thing: 贴了20张发票.
 * - `written` as a resume puts it, `=` if that is the same. What stands in () is left out where somebody was named.
 * - `group`: only people of these groups of jobs mean it so; `-` is everybody.
 * - `also`: what else must hold, with blanks between. For `~`: `things` (it is no person), `whole` (nothing follows),
 *   `not:车,到` (it has none of these in it), `ends:店` (it ends with one of these). For others: `end` (nothing else
 *   belongs to it, as in 检查).
 * - `asks`: what is worth asking whoever tells no figure, 每天多少张.
 *
 * The longest phrase that fits wins, then one of the own trade. Above the rows stand lists of words (`@name`).
 */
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
