import type { Rule } from './rules'
import { escaped } from '../wordLists'
import { clauseEnds, LineOfWords } from './line'
import { lists } from './rules'

/** A place where the phrase of a rule occurs in a line. */
export interface Match {
  line: LineOfWords
  start: number
  end: number
  /** The text that each slot of the rule stands for in this line. */
  caught: string[]
  rule: Rule
}

const isLatin = (word: string) => /^[a-z]/i.test(word)

/** Whether this word begins here. It must be a whole word, unless it is a number. */
function begins(line: LineOfWords, place: number, word: string) {
  if (isLatin(word))
    return new RegExp(`^\\s*${escaped(word)}(?!\\w)`, 'i').test(line.text.slice(place))
  const end = place + word.length
  return line.text.slice(place).trimStart().startsWith(word)
    && (/^[\d一二两三四五六七八九十百几]$/.test(word)
      || (line.starts.has(end) && line.text[end] !== '的' && !hasSuffix(line, end)))
}

/** Whether a suffix follows that makes another word of the one before: 负责人, 积极性. */
export function hasSuffix(line: LineOfWords, place: number) {
  return lists['@tail'].includes(line.wordAt(place).replace(/的$/, ''))
}

const includes = (text: string, word: string) =>
  isLatin(word) ? new RegExp(`(?<!\\w)${escaped(word)}(?!\\w)`, 'i').test(text) : text.includes(word)

/** Whether a clause begins with something that the user does: 每天…, 整理…. */
const isDeed = (clause: string) => lists['@do'].some(word => begins(new LineOfWords(clause), 0, word))

type Condition = (match: Match & { before: string, rest: string }, words: string[]) => boolean

/**
 * The conditions that a rule can have, by their names in the table. `before` and `rest` are the texts around the
 * phrase, and `words` follow the name: "before:班,班组". Two more are part of the search: `clause-end`, and
 * `within-word`, which allows the phrase to end within a word.
 */
const conditions: Record<string, Condition> = {
  /** The line begins with the phrase. */
  'line-start': ({ before }) => !before.trim(),
  /** The clause begins with the phrase. */
  'clause-start': ({ line, start }) => line.clauseStart(start) === start,
  /** The phrase has an object: 完成了 in 完成了报表. */
  'goes-on': ({ line, end, rest }) => /^[^、]/.test(rest.trimStart()) && !line.isClauseEnd(end) && !rest.startsWith('的'),
  /** Nothing follows that could belong to the last word of the phrase: 修水管 in 修水管和电路, not in 修水管工具. */
  'phrase-end': ({ line, end, rest }) =>
    !rest
    || line.isClauseEnd(end)
    || /^[、\d一二两三四五六七八九十]/.test(rest)
    || lists['@next'].some(word => begins(line, end, word)),
  /** One of the words follows the phrase. */
  'before': ({ line, end }, words) => words.some(word => begins(line, end, word)),
  'not-before': ({ rest }, words) => !words.some(word => rest.trimStart().toLowerCase().startsWith(word)),
  /** One of the words precedes the phrase. */
  'after': ({ line, start, before }, words) =>
    words.some(word => before.endsWith(word) && (/^[\d百千万]$/.test(word) || line.starts.has(start - word.length))),
  'not-after': ({ before }, words) => !words.some(word => before.trimEnd().toLowerCase().endsWith(word)),
  /** The clause has one of the words. */
  'clause-has': ({ line, start }, words) => words.some(word => includes(line.clause(start), word)),
  'clause-ends': ({ line, start }, words) => words.some(word => line.clause(start).endsWith(word)),
  /** The whole line has none of the words. */
  'line-lacks': ({ line }, words) => !words.some(word => includes(line.text, word)),
  /** The clause begins with the phrase, and all clauses before it tell what the user did. */
  'after-own-deeds': ({ line, start, before }) =>
    line.clauseStart(start) === start && before.split(clauseEnds).filter(Boolean).every(isDeed),
  /** The word before the phrase has several characters: 的时候 in 实习的时候, not in 忙的时候. */
  'after-long-word': ({ line, start }) => (line.between(0, start).at(-1) ?? '').length > 1,
  /** `~` isn't people: 对机床进行了检查 becomes 检查机床, but a 病人 isn't checked like a machine. */
  'not-people': ({ caught, rule }) => !lists['@person'].some(word => caught[rule.slots.indexOf('~')].endsWith(word)),
  /**
   * No second English verb follows. In "was responsible for packing and sorting", both would have to change. A verb
   * without -ing looks like any other word, so that every word after a comma or "and" counts as one.
   */
  'single-verb': ({ rest, rule }) =>
    !(rule.slots.includes('do') ? /(?:,|\band) [a-z]/i : /(?:,|\band) (?:\w+ )?[a-z]+ing\b/i).test(rest),
}

/** Whether all conditions of a rule hold. */
export function meetsConditions(match: Match) {
  const { line: { text }, start, end, rule } = match
  const details = { ...match, before: text.slice(0, start), rest: text.slice(end) }
  return rule.conditions.every(([name, words]) => conditions[name]?.(details, words) ?? true)
}
