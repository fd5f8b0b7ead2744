import { listsAndRows } from '../wordLists'
import text from './deeds.tsv?raw'

const { lists, lines } = listsAndRows(text)
export { lists }

/**
 * How a resume calls what people say they did, a row of four columns for each phrase:
 *
 * - `spoken` as people say it: 贴发票.
 * - `written` as a resume puts it, `=` if that is the same. It fits wherever the phrase does, as in 给病人量血压.
 * - `group`: only people of these groups of jobs mean it so; `-` is everybody.
 * - `asks`: what is worth asking whoever tells no figure, 每天多少张.
 *
 * The longest phrase that fits wins, then one of the own trade. Above the rows stand lists of words (`@name`).
 */
export const rows = lines.map((line) => {
  const [spoken, becomes, group, asks] = line.split('\t').map(cell => (cell === '-' ? '' : cell))
  return { spoken, becomes: becomes === '=' ? spoken : becomes, groups: group.split('、').filter(Boolean), asks }
})

/** Leaves room for how much it was: 每天【多少张】. */
export const asking = (text: string, asks: string) =>
  `${text}，${asks.replace(/^每./, each => (text.includes(each) ? '' : each)).replace(/(?:多少|几).+/, '【$&】')}`
