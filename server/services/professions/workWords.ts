import type { Job } from '@domain/tables/jobs'
import { rows } from '@domain/tables/rows'
import { once } from '../../once'
import { escaped } from '../writing/wordLists'
import wordTable from './workWords.tsv?raw'

const words = once(() => new Map(rows<{ jobs: string, words: string }>(wordTable)
  .flatMap(({ jobs, words }) => jobs.split('、').map((name): [string, string[]] => [name, words.split(',')]))))

/** Words by which a text tells of such work: those of the job, or else of its group. */
export const workWords = ({ nameOne, nameTwo, nameThree }: Job) =>
  [nameThree, nameTwo, nameOne].map(name => words().get(name)).find(Boolean)!

/** "Go" isn't in "Google", nor "Java" in "JavaScript"; but "SQL" is in "MySQL". */
const pattern = (word: string) => /^[a-z]+$/i.test(word)
  ? word.length < 4 && !['SQL', 'CAD'].includes(word) ? `(?<![a-z])${word}(?![a-z])` : word === 'Java' ? 'Java(?!Script)' : word
  : escaped(word).replace('…', '.{0,8}')
const matchers = new Map<string, RegExp>()
/** "上…课" has room for what stands between. */
function matcher(word: string) {
  const known = matchers.get(word) ?? new RegExp(pattern(word), 'i')
  matchers.set(word, known)
  return known
}
const denial = /没有?学过|没用过|没接触|不会|不熟|不懂|零基础/
/** Nobody has learned to handle complaints by having none. */
const noComplaints = /(?:零|无|没有?)(?:(?!处理|解决)[^，。；,;！!]){0,6}投诉过?/g
/** Whether a text tells of one of the words, and doesn't deny it. */
export const tellsOf = (text: string, words: string[]) =>
  text.replace(noComplaints, '').split(/[，。；,;！!]/).some(part => !denial.test(part) && words.some(word => matcher(word).test(part)))
