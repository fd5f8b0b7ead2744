import { lazy } from '../../lazy'
import text from './improvements.tsv?raw'
import { aroundQuotations, escaped, listsAndRows, oneOf, wordsIn } from './wordLists'

/**
 * Better wording by whole phrases. One is only changed where it begins and ends with words, and where all that its
 * rule asks for holds: a missed improvement costs nothing, a damaged sentence does.
 */
interface Rule {
  search: RegExp
  /** What was caught, in order: `~` for any text, or the name of a kind of words. */
  slots: string[]
  becomes: string
  conditions: [name: string, words: string[]][]
}

const { lists, wordsOf, lines: ruleLines } = listsAndRows(text)
export { lists }

/** A verb by its three forms: pass, passing, passed. */
const verbs = lists['@forms'].map(forms => forms.split(' '))
const forms = ['do', 'ing', 'ed']

/** A comma or a dot inside a figure or an address ends nothing. */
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
    .filter(one => one && one !== '-')
    .map((one): [string, string[]] => {
      const [name, words] = one.split(/:(.*)/)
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

/** A line with the places where its words begin. */
class Line {
  readonly words: readonly string[]
  readonly starts: Set<number>

  constructor(readonly text: string) {
    this.words = wordsIn(text)
    let place = 0
    this.starts = new Set([0, ...this.words.map(word => (place += word.length))])
  }

  /** Whether what stands here makes another word of the one before: 负责人, 积极性. */
  hasTail(place: number) {
    let end = 0
    const word = this.words.find(word => (end += word.length) > place) ?? ''
    return lists['@tail'].includes(word.replace(/的$/, ''))
  }

  /** The whole words between two places. */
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

/** Whether a whole word begins here. Figures may be parts of longer ones. */
function begins(line: Line, place: number, word: string) {
  if (isLatin(word))
    return new RegExp(`^\\s*${escaped(word)}(?!\\w)`, 'i').test(line.text.slice(place))
  const end = place + word.length
  return (
    line.text.slice(place).trimStart().startsWith(word)
    && (/^[\d一二两三四五六七八九十百几]$/.test(word)
      || (line.starts.has(end) && line.text[end] !== '的' && !line.hasTail(end)))
  )
}
const includes = (text: string, word: string) =>
  isLatin(word) ? new RegExp(`(?<!\\w)${escaped(word)}(?!\\w)`, 'i').test(text) : text.includes(word)

/** A phrase in a line that a rule could change. */
interface Phrase { line: Line, start: number, end: number, caught: string[], rule: Rule }

const isDeed = (clause: string) => lists['@do'].some(word => begins(new Line(clause), 0, word))

/** What a rule can ask for. */
const conditions: Record<string, (phrase: Phrase & { before: string, rest: string }, words: string[]) => boolean> = {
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
  // A bare verb looks like any other word.
  'lone': ({ rest, rule }) =>
    !(rule.slots.includes('do') ? /(?:,|\band) [a-z]/i : /(?:,|\band) (?:\w+ )?[a-z]+ing\b/i).test(rest),
}

/** Whether all that its rule asks for holds for a phrase. */
function isMeant(phrase: Phrase) {
  const { line: { text }, start, end, rule } = phrase
  const known = { ...phrase, before: text.slice(0, start), rest: text.slice(end) }
  return rule.conditions.every(([name, words]) => conditions[name]?.(known, words) ?? true)
}

/** Whole words that can be moved; a denial (采购不是我负责的) would say the contrary elsewhere. */
function isAnyText(line: Line, start: number, caught: string) {
  const end = start + caught.length
  const words = line.between(start, end)
  return (
    !/[的了]$/.test(caught)
    && line.starts.has(end)
    && !/^[不没未]/.test(words.at(-1) ?? '')
    && !words.some(word => lists['@stay'].includes(word))
  )
}

/** What began the line doesn't any more. */
const moved = (text: string) =>
  text.replace(/^(?:The|A|An|All|Our|My|This|These|Both|Some)\b/, word => word.toLowerCase())

function filled({ becomes, slots }: Rule, caught: string[]) {
  const verb = slots.flatMap((slot, index) =>
    forms.includes(slot) ? [verbs.find(verb => verb[forms.indexOf(slot)] === caught[index].toLowerCase())!] : [],
  )
  return becomes.replace(/~|\{(\w+)\}/g, (token, name: string) =>
    forms.includes(name) ? verb.shift()![forms.indexOf(name)] : moved(caught[slots.indexOf(name ?? token)]))
}

/** The line with one phrase changed, where the rule applies. */
function applied(rule: Rule & { lang: string }, line: Line): string | undefined {
  const { text } = line
  const isLoose = rule.conditions.some(([name]) => name === 'loose')
  rule.search.lastIndex = 0
  for (let found = rule.search.exec(text); found; found = rule.search.exec(text)) {
    const [whole, ...caught] = found
    const start = found.index
    const end = start + whole.length
    rule.search.lastIndex = start + 1
    const isWhole
      = rule.lang === 'en' || (line.starts.has(start) && (isLoose || (line.starts.has(end) && !line.hasTail(end))))
    const isDenied = /(?:[不没未]|没有)$/.test(text.slice(0, start))
    // 发发传单
    const isTwice = text[start] === text[start - 1]
    if (!isWhole || isDenied || isTwice || !isMeant({ line, start, end, caught, rule }))
      continue
    let place = start
    const isFree = caught.every((part, index) => {
      place = text.indexOf(part, place)
      return rule.slots[index] !== '~' || isAnyText(line, place, part)
    })
    const by = filled(rule, caught)
    // What already stands in the new form holds the old one: 派发传单.
    const isThere = by.includes(whole) && text.startsWith(by, start - by.indexOf(whole))
    if (!isFree || isThere)
      continue
    const changed = (text.slice(0, start) + by + text.slice(end)).replace(/(\w) {2,}\b/g, '$1 ')
    return rule.lang === 'en' && !text.slice(0, start).trim()
      ? changed.trimStart().replace(/^[a-z]/, char => char.toUpperCase())
      : changed
  }
}

/** One sentence in better words, or as it was. */
export const reworded = (sentence: string) => aroundQuotations(sentence, improved)

function improved(sentence: string) {
  let text = sentence
  const lang = /[\u4E00-\u9FFF]/.test(text) ? 'zh' : 'en'
  const ofLang = rules().filter(rule => rule.lang === lang)
  for (let round = 0, before = ''; round < 5 && before !== text; round++) {
    before = text
    let line = new Line(text)
    for (const rule of ofLang) {
      for (
        let changed = applied(rule, line);
        changed !== undefined && changed !== text;
        changed = applied(rule, line)
      ) {
        text = changed
        line = new Line(text)
      }
    }
  }
  return text
}
