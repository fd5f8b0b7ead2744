import { lazy } from '../../utils/lazy'
import text from './improvements.tsv?raw'
import { aroundQuotations, escaped, listsAndRows, oneOf, wordsIn } from './wordLists'

/**
 * A rule for better wording. It only changes whole words, and only if all of its conditions hold: a missed improvement
 * costs nothing, a damaged sentence does.
 */
interface Rule {
  search: RegExp
  /** What `search` captures, in order: `~` for any text, or a name in `kinds`. */
  slots: string[]
  becomes: string
  conditions: [name: string, words: string[]][]
}

const { lists, wordsOf, lines: ruleLines } = listsAndRows(text)
export { lists }

/** The three forms of each verb: pass, passing, passed. */
const verbs = lists['@forms'].map(forms => forms.split(' '))
const forms = ['do', 'ing', 'ed']

/** Punctuation that ends a clause. Commas and dots within numbers and addresses don't. */
const stops = /[，。；！？：;!?…]|[,.]\B/
const stop = `(?:${stops.source})`
const atStop = new RegExp(`^${stop}`)
const number = '(?:\\d[\\d.,]*|[一二两三四五六七八九十百千万几半]+)多?'
const kinds: Record<string, string> = {
  '~': `(?:(?!${stop}).)+?`,
  'v': `${oneOf(lists['@act'])}(?:和${oneOf(lists['@act'])})*`,
  'c': `${oneOf(lists['@care'])}(?:和${oneOf(lists['@care'])})*`,
  'n': `${number}${oneOf(lists['@measure'])}`,
  'k': `${number}${oneOf(lists['@piece'])}(?:(?!${stop}).)*`,
  ...Object.fromEntries(forms.map((name, form) => [name, oneOf(verbs.map(verb => verb[form]))])),
}

function ruleOf(line: string): Rule & { lang: string } {
  const [lang, , phrase, becomes, when = ''] = line.split('\t')
  const slots: string[] = []
  const pattern = phrase
    .split(/(~|\{\w+\})/)
    .filter(Boolean)
    .map((part) => {
      const slot = part.replace(/[{}]/g, '')
      if (part !== slot || part === '~')
        return slots.push(slot) && `(${kinds[slot]})`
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
  const ends = conditions.some(([name]) => name === 'end') ? `(?=${stop}|$)` : ''
  return {
    lang,
    search:
      lang === 'en' ? new RegExp(`(?<![\\w-])${pattern}(?![\\w-])${ends}`, 'gi') : new RegExp(pattern + ends, 'g'),
    slots,
    becomes: becomes === '-' ? '' : becomes,
    conditions,
  }
}
const rules = lazy(() => ruleLines.map(ruleOf))

/** A line with its words and the positions where they begin. */
class Line {
  readonly words: readonly string[]
  readonly starts: Set<number>

  constructor(readonly text: string) {
    this.words = wordsIn(text)
    let place = 0
    this.starts = new Set([0, ...this.words.map(word => (place += word.length))])
  }

  /** Whether a suffix follows that makes another word of the one before: 负责人, 积极性. */
  hasSuffix(place: number) {
    let end = 0
    const word = this.words.find(word => (end += word.length) > place) ?? ''
    return lists['@tail'].includes(word.replace(/的$/, ''))
  }

  /** The whole words between two positions. */
  between(start: number, end: number) {
    let place = 0
    return this.words.filter((word) => {
      place += word.length
      return place > start && place <= end
    })
  }

  isStop(place: number) {
    return atStop.test(this.text.slice(place))
  }

  clauseStart(place: number) {
    let start = place
    while (start > 0 && !this.isStop(start - 1)) start--
    return start
  }

  clause(place: number) {
    let end = place
    while (end < this.text.length && !this.isStop(end)) end++
    return this.text.slice(this.clauseStart(place), end)
  }
}

const isLatin = (word: string) => /^[a-z]/i.test(word)

/** Whether this word begins here. It must be a whole word, unless it is a number. */
function begins(line: Line, place: number, word: string) {
  if (isLatin(word))
    return new RegExp(`^\\s*${escaped(word)}(?!\\w)`, 'i').test(line.text.slice(place))
  const end = place + word.length
  return (
    line.text.slice(place).trimStart().startsWith(word)
    && (/^[\d一二两三四五六七八九十百几]$/.test(word)
      || (line.starts.has(end) && line.text[end] !== '的' && !line.hasSuffix(end)))
  )
}
const includes = (text: string, word: string) =>
  isLatin(word) ? new RegExp(`(?<!\\w)${escaped(word)}(?!\\w)`, 'i').test(text) : text.includes(word)

/** A place where the pattern of a rule matches a line. */
interface Match { line: Line, start: number, end: number, caught: string[], rule: Rule }

const isDeed = (clause: string) => lists['@do'].some(word => begins(new Line(clause), 0, word))

/** The conditions that a rule can have, by their names in the table. */
const conditions: Record<string, (match: Match & { before: string, rest: string }, words: string[]) => boolean> = {
  'line': ({ before }) => !before.trim(),
  'clause': ({ line, start }) => line.clauseStart(start) === start,
  'open': ({ line, end, rest }) => /^[^、]/.test(rest.trimStart()) && !line.isStop(end) && !rest.startsWith('的'),
  'closed': ({ line, end, rest }) =>
    !rest
    || line.isStop(end)
    || /^[、\d一二两三四五六七八九十]/.test(rest)
    || lists['@next'].some(word => begins(line, end, word)),
  'before': ({ line, end }, words) => words.some(word => begins(line, end, word)),
  'not-before': ({ rest }, words) => !words.some(word => rest.trimStart().toLowerCase().startsWith(word)),
  'after': ({ line, start, before }, words) =>
    words.some(word => before.endsWith(word) && (/^[\d百千万]$/.test(word) || line.starts.has(start - word.length))),
  'not-after': ({ before }, words) => !words.some(word => before.trimEnd().toLowerCase().endsWith(word)),
  'has': ({ line, start }, words) => words.some(word => includes(line.clause(start), word)),
  'ends': ({ line, start }, words) => words.some(word => line.clause(start).endsWith(word)),
  'not-has': ({ line }, words) => !words.some(word => includes(line.text, word)),
  'own': ({ line, start, before }) =>
    line.clauseStart(start) === start && before.split(stops).filter(Boolean).every(isDeed),
  'long': ({ line, start }) => (line.between(0, start).at(-1) ?? '').length > 1,
  'things': ({ caught, rule }) => !lists['@person'].some(word => caught[rule.slots.indexOf('~')].endsWith(word)),
  // A verb without -ing looks like any other word, so that every word after a comma or "and" counts.
  'lone': ({ rest, rule }) =>
    !(rule.slots.includes('do') ? /(?:,|\band) [a-z]/i : /(?:,|\band) (?:\w+ )?[a-z]+ing\b/i).test(rest),
}

/** Whether all conditions of a rule hold. */
function meetsConditions(match: Match) {
  const { line: { text }, start, end, rule } = match
  const details = { ...match, before: text.slice(0, start), rest: text.slice(end) }
  return rule.conditions.every(([name, words]) => conditions[name]?.(details, words) ?? true)
}

/** Whether a captured text can be moved: whole words, and no negation such as 采购不是我负责的, which would be lost. */
function isMovable(line: Line, start: number, caught: string) {
  const end = start + caught.length
  const words = line.between(start, end)
  return (
    !/[的了]$/.test(caught)
    && line.starts.has(end)
    && !/^[不没未]/.test(words.at(-1) ?? '')
    && !words.some(word => lists['@stay'].includes(word))
  )
}

/** Removes the capital of a word that no longer begins the line. */
const lowercased = (text: string) =>
  text.replace(/^(?:The|A|An|All|Our|My|This|These|Both|Some)\b/, word => word.toLowerCase())

function fillIn({ becomes, slots }: Rule, caught: string[]) {
  const verb = slots.flatMap((slot, index) =>
    forms.includes(slot) ? [verbs.find(verb => verb[forms.indexOf(slot)] === caught[index].toLowerCase())!] : [],
  )
  return becomes.replace(/~|\{(\w+)\}/g, (token, name: string) =>
    forms.includes(name) ? verb.shift()![forms.indexOf(name)] : lowercased(caught[slots.indexOf(name ?? token)]))
}

/** Applies a rule to the first place that it fits, if any. */
function applyRule(rule: Rule & { lang: string }, line: Line): string | undefined {
  const { text } = line
  const isLoose = rule.conditions.some(([name]) => name === 'loose')
  rule.search.lastIndex = 0
  for (let match = rule.search.exec(text); match; match = rule.search.exec(text)) {
    const [matched, ...caught] = match
    const start = match.index
    const end = start + matched.length
    rule.search.lastIndex = start + 1
    const isWhole
      = rule.lang === 'en' || (line.starts.has(start) && (isLoose || (line.starts.has(end) && !line.hasSuffix(end))))
    const isDenied = /(?:[不没未]|没有)$/.test(text.slice(0, start))
    // A repeated character, as in 发发传单.
    const isRepeated = text[start] === text[start - 1]
    if (!isWhole || isDenied || isRepeated || !meetsConditions({ line, start, end, caught, rule }))
      continue
    let place = start
    const canMove = caught.every((part, index) => {
      place = text.indexOf(part, place)
      return rule.slots[index] !== '~' || isMovable(line, place, part)
    })
    const replacement = fillIn(rule, caught)
    // The new wording may contain the old one: 派发传单 must not be changed again.
    const isDone = replacement.includes(matched) && text.startsWith(replacement, start - replacement.indexOf(matched))
    if (!canMove || isDone)
      continue
    const changed = (text.slice(0, start) + replacement + text.slice(end)).replace(/(\w) {2,}\b/g, '$1 ')
    return rule.lang === 'en' && !text.slice(0, start).trim()
      ? changed.trimStart().replace(/^[a-z]/, char => char.toUpperCase())
      : changed
  }
}

/** Improves the wording of a sentence. */
export const reworded = (sentence: string) => aroundQuotations(sentence, improved)

function improved(sentence: string) {
  let text = sentence
  const lang = /[\u4E00-\u9FFF]/.test(text) ? 'zh' : 'en'
  const langRules = rules().filter(rule => rule.lang === lang)
  for (let round = 0, before = ''; round < 5 && before !== text; round++) {
    before = text
    let line = new Line(text)
    for (const rule of langRules) {
      for (
        let changed = applyRule(rule, line);
        changed !== undefined && changed !== text;
        changed = applyRule(rule, line)
      ) {
        text = changed
        line = new Line(text)
      }
    }
  }
  return text
}
