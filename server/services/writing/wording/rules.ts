import { lazy } from '../../../utils/lazy'
import { anyOfPattern, escaped, listsAndRows } from '../wordLists'
import { clauseEndSource } from './line'
import table from './rules.tsv?raw'

/**
 * A rule for better wording. It only changes whole words, and only if all of its conditions hold: a missed improvement
 * costs nothing, a damaged sentence does.
 *
 * In rules.tsv, each rule is a row:
 *
 * - `lang`: `zh` or `en`
 * - `group`: what is wrong with the phrase, such as `long`. It only helps to find the row.
 * - `phrase`: what people write. `~` stands for any text within the clause, and a word in {} for one of `slotPatterns`.
 * - `becomes`: the better wording with the same slots, or `-` for nothing.
 * - `when`: conditions from `conditions.ts`, separated by spaces.
 *
 * So the row "对~进行了{action} → {action}~" turns 对机床进行了保养 into 保养机床. Above the rules are lists of words (`@name`). A new
 * rule needs a test case in examples.tsv.
 */
export interface Rule {
  lang: string
  search: RegExp
  /** What `search` captures, in order: `~` for any text, or a name in `slotPatterns`. */
  slots: string[]
  becomes: string
  conditions: [name: string, words: string[]][]
}

const { lists, wordsOf, lines } = listsAndRows(table)
export { lists }

/** The three forms of each English verb: pass, passing, passed. */
export const verbs = lists['@forms'].map(forms => forms.split(' '))
/** The names of the verb forms in rules. */
export const verbForms = ['do', 'ing', 'ed']

/** Any text that doesn't go beyond its clause. */
const withinClause = `(?:(?!${clauseEndSource}).)`
const number = '(?:\\d[\\d.,]*|[一二两三四五六七八九十百千万几半]+)多?'
const slotPatterns: Record<string, string> = {
  '~': `${withinClause}+?`,
  // 保养, 检查和维修
  'action': `${anyOfPattern(lists['@act'])}(?:和${anyOfPattern(lists['@act'])})*`,
  // What is done for people: 护理, 培训
  'care': `${anyOfPattern(lists['@care'])}(?:和${anyOfPattern(lists['@care'])})*`,
  // 30多个, 两台
  'amount': `${number}${anyOfPattern(lists['@measure'])}`,
  // 三个小程序: a number of things that somebody has made
  'pieces': `${number}${anyOfPattern(lists['@piece'])}${withinClause}*`,
  ...Object.fromEntries(verbForms.map((name, form) => [name, anyOfPattern(verbs.map(verb => verb[form]))])),
}

function ruleOf(row: string): Rule {
  const [lang, , phrase, becomes, when = ''] = row.split('\t')
  const slots: string[] = []
  const pattern = phrase
    .split(/(~|\{\w+\})/)
    .filter(Boolean)
    .map((part) => {
      const slot = part.replace(/[{}]/g, '')
      if (part !== slot || part === '~')
        return slots.push(slot) && `(${slotPatterns[slot]})`
      return escaped(part)
    })
    .join('')
  const conditions = when
    .split(' ')
    .filter(condition => condition && condition !== '-')
    .map((condition): [string, string[]] => {
      const [name, words] = condition.split(/:(.*)/)
      return [name, words ? wordsOf(words) : []]
    })
  const ending = conditions.some(([name]) => name === 'clause-end') ? `(?=${clauseEndSource}|$)` : ''
  return {
    lang,
    search: lang === 'en'
      ? new RegExp(`(?<![\\w-])${pattern}(?![\\w-])${ending}`, 'gi')
      : new RegExp(pattern + ending, 'g'),
    slots,
    becomes: becomes === '-' ? '' : becomes,
    conditions,
  }
}

export const rules = lazy(() => lines.map(ruleOf))
