import { listsAndRows } from '../wordLists'
import text from './phrases.tsv?raw'

const { lists, lines } = listsAndRows(text)
export { lists }

/**
 * Phrases in which people describe their work, and how a resume puts them. Each phrase is a row of four columns:
 *
 * - `spoken`: as people say it, such as 贴发票.
 * - `written`: as a resume puts it, or `=` if that is the same. It must fit wherever the phrase does: 给病人量血压.
 * - `group`: the job groups in which the phrase means this, or `-` for all.
 * - `asks`: a question for users who have given no number, such as 每天多少张.
 *
 * The longest phrase that fits wins, then one of the user's own trade. Above the rows are lists of words (`@name`).
 */
export const rows = lines.map((line) => {
  const [spoken, becomes, group, asks] = line.split('\t').map(cell => (cell === '-' ? '' : cell))
  return { spoken, becomes: becomes === '=' ? spoken : becomes, groups: group.split('、').filter(Boolean), asks }
})

/** Adds a question with a gap to fill in: 每天【多少张】. */
export const withQuestion = (text: string, asks: string) =>
  `${text}，${asks.replace(/^每./, each => (text.includes(each) ? '' : each)).replace(/(?:多少|几).+/, '【$&】')}`
