import { grouped } from '@domain/tables/rows'
import { jobMeant } from '../../professions/professions'
import { amountSource, isDuration, startsWithAmount } from './amounts'
import { lists, pairsOf, rows } from './spoken'
import { lists as known } from '../wording'
import { escaped, oneOf, wordsIn } from '../wordLists'

/** Something that was done, found in what somebody tells. */
export interface Deed {
  verb: string
  /** What it was done to, as it was said. */
  thing: string
  text: string
  /** What stands directly behind it: 20多张, 两年. */
  amount: string
  /** What is worth asking about it. */
  asks: string
  /** No more than a verb, and perhaps how much: 签了3单. It tells what came of another deed. */
  isBare: boolean
}
export interface Found {
  deed: Deed
  rest: string
}
/** Who tells it: the groups of their job, and whether they have named somebody whom they do it for. */
export interface Teller {
  groups: string[]
  namesSomebody?: boolean
}

type Row = (typeof rows)[number]

const byFirst = new Map(
  grouped(
    rows.toSorted((a, b) => b.spoken.length - a.spoken.length).map(row => ({ row, first: row.spoken[0].toLowerCase() })),
    'first',
  ).map(([first, list]) => [first, list.map(({ row }) => row)]),
)

/** Where words end, seen from the beginning of a text. */
function wordEnds(text: string) {
  let place = 0
  return wordsIn(text).map(word => (place += word.length))
}

const fits = ({ groups }: Row, { groups: own }: Teller) => !groups.length || groups.some(group => own.includes(group))
const rowsFor = (text: string, teller: Teller) =>
  (byFirst.get(text[0]?.toLowerCase()) ?? [])
    .filter(row => fits(row, teller))
    .toSorted((a, b) => b.spoken.length - a.spoken.length || b.groups.length - a.groups.length)

const begins = (text: string, word: string) => text.slice(0, word.length).toLowerCase() === word.toLowerCase()

/** Whether a deed begins that the table knows by its whole name. */
const beginsDeed = (text: string, teller: Teller) =>
  rowsFor(text, teller).some(({ spoken }) => !spoken.includes('~') && begins(text, spoken))

const people = new Set(['@people', '@who'].flatMap(name => [...pairsOf(name).keys()]))
const isPerson = (word: string) => people.has(word) || /^[他她]们?$|人$/.test(word)
/** What ends a thing: how much, the next deed, or where it went. */
const goesOn = /^(?:到|给|去|还|再|然后|又|也|以及|并|并且|顺便)$/

/** How far any words go. */
function lengthOfThing(text: string, teller: Teller) {
  const words = wordsIn(text)
  let place = 0
  for (const [index, word] of words.entries()) {
    const rest = text.slice(place)
    const isNext
      = startsWithAmount.test(rest)
        || goesOn.test(word)
        || beginsDeed(rest.replace(/^[、和跟]/, ''), teller)
    if (index && isNext && !isPerson(words[index - 1]))
      return place
    place += word.length
  }
  return place
}

/** What may stand between a verb and its thing: 代了两周课, 弄了个小程序. */
const between = `(?:[了过着完好的]|到了?)?(?:(${amountSource})的?|个|点儿?|些|一些|一下|一点)?`

/** The verb of a phrase is its first sign, or the first two. */
function found(text: string, spoken: string) {
  if (begins(text, spoken))
    return { length: spoken.length, verb: spoken[0], amount: '' }
  for (const size of spoken.length > 3 ? [1, 2] : [1]) {
    const [verb, thing] = [spoken.slice(0, size), spoken.slice(size)]
    const match = thing && new RegExp(`^${escaped(verb)}${between}${escaped(thing)}`, 'i').exec(text)
    if (match)
      return { length: match[0].length, verb, amount: match[1] ?? '' }
  }
}

const never = /^(?:[的时后得不员师者]|率|机)/

/** Whether a row's phrase can end here. What else follows may only belong to the thing: 修空调外机. */
function endsWell({ spoken, becomes, also }: Row, text: string, length: number, verb: string, teller: Teller) {
  const rest = text.slice(length)
  if (!rest)
    return true
  const isNext = beginsDeed(rest, teller) || startsWithAmount.test(rest)
  if (never.test(rest) || !(isNext || wordEnds(text).includes(length)))
    return false
  if (isNext || isApart(rest, verb))
    return true
  return !also.includes('end') && becomes.endsWith(spoken.slice(verb.length)) && !lists['@light'].includes(verb)
}

const apart = new Set(['最多', '平均', '一直', ...known['@stay'].filter(word => !/^[了过着地得是我]$/.test(word)), ...['@once', '@every', '@when'].flatMap(name => [...pairsOf(name).keys()])])
/** What begins here tells something of its own: 送外卖最多一天120单. */
const isApart = (rest: string, verb: string) =>
  /^[、和跟]/.test(rest) || rest.startsWith(verb) || goesOn.test(wordsIn(rest)[0]) || [...apart].some(word => rest.startsWith(word))

const conditions: Record<string, (thing: string, words: string[], rest: string) => boolean> = {
  things: thing => !known['@person'].some(word => thing.endsWith(word)),
  whole: (_, __, rest) => !rest,
  not: (thing, words) => !words.some(word => thing.includes(word)),
  ends: (thing, words) => words.some(word => thing.endsWith(word)),
}

/** A phrase with a `~` for any thing. */
function withThing(row: Row, text: string, teller: Teller): Found | undefined {
  const [begin, end] = row.spoken.split('~')
  const start = new RegExp(`^${escaped(begin)}(?:[了过着完好](?=.)|个(?=[^\\d月半]))*`).exec(text)
  if (!start)
    return
  const open = text.slice(start[0].length)
  const ends = wordEnds(open)
  const length = end
    ? ends.find(place => open.startsWith(end, place) && (place + end.length === open.length || ends.includes(place + end.length)))
    : row.also.includes('whole') ? open.length : lengthOfThing(open, teller)
  const thing = open.slice(0, length)
  const rest = open.slice(thing.length + end.length)
  const isThing = !!length && !new RegExp(`^${amountSource}$`).test(thing) && !/^[的得不了到]|[我了]$/.test(thing)
  if (!isThing || never.test(rest))
    return
  if (!row.also.every(one => conditions[one.split(':')[0]]?.(thing, one.split(':')[1]?.split(',') ?? [], rest) ?? true))
    return
  return {
    deed: { verb: begin, thing: thing + end, text: row.becomes.replace('~', thing), amount: '', asks: row.asks, isBare: false },
    rest,
  }
}

/** Amounts of a thing that keeps its name stay before it, others and lengths of time follow. */
function placed(text: string, amount: string, thing: string) {
  if (!amount)
    return { text, amount }
  return isDuration(amount) || amount.endsWith('个') || thing.length < 2 || !text.endsWith(thing)
    ? { text, amount }
    : { text: text.slice(0, -thing.length) + amount + thing, amount: '' }
}

function byTable(text: string, teller: Teller): Found | undefined {
  for (const row of rowsFor(text, teller)) {
    const { spoken, becomes, asks } = row
    if (spoken.includes('~')) {
      const any = withThing(row, text, teller)
      if (any)
        return any
      continue
    }
    const phrase = found(text, spoken)
    if (!phrase || !endsWell(row, text, phrase.length, phrase.verb, teller))
      continue
    const named = becomes.replace(/\((.+?)\)/, (_, whom) => (teller.namesSomebody ? '' : whom))
    const rest = text.slice(phrase.length)
    const isWhole
      = !rest
        || startsWithAmount.test(rest)
        || beginsDeed(rest, teller)
        || isApart(rest, phrase.verb)
        || known['@verb'].some(verb => verb.length > 1 && rest.startsWith(verb))
    const more = isWhole ? 0 : lengthOfThing(rest, teller)
    return {
      deed: {
        verb: phrase.verb,
        thing: spoken.slice(phrase.verb.length),
        ...placed(named + rest.slice(0, more), phrase.amount, spoken.slice(phrase.verb.length)),
        asks,
        isBare: false,
      },
      rest: rest.slice(more),
    }
  }
}

const person = new RegExp(`${oneOf([...pairsOf('@people').keys(), ...known['@person']])}$`)
/** Whether it is counted in people. */
export const isAboutPeople = ({ asks, thing }: Deed) => asks.endsWith('人') || person.test(thing)

const posts = new Set([...lists['@post'], ...known['@post']])
export const isPost = (name: string) => posts.has(name) || (/[员师工手人长生家]$/.test(name) && !!jobMeant(name))

/** 做了两年网格员 */
function asPost(text: string): Found | undefined {
  const [, amount = '', post, more = ''] = new RegExp(`^[当做干][了过]?(?:(${amountSource})的?)?(.+?)(${amountSource})?$`).exec(text) ?? []
  return post && isPost(post)
    ? { deed: { verb: '当', thing: post, text: `担任${post}`, amount: amount || more, asks: '', isBare: false }, rest: '' }
    : undefined
}

const verbs = ['从事'].concat(lists['@deeds'], known['@verb']).toSorted((a, b) => b.length - a.length)
/** What these tell came of something else. */
const outcomes = /^(?:发现|解决|完成|签下|签订|获得|提高|提升|降低|减少|增加|学会|掌握)/

/** A deed that no row knows stays as it was told. */
function asTold(text: string, teller: Teller): Found | undefined {
  const verb = verbs.find(verb => text.startsWith(verb))
  const ends = wordEnds(text)
  if (!verb || !(ends.includes(verb.length) || ends[0] > 1) || /^[的得不]/.test(text.slice(verb.length)))
    return
  const open = text.slice(verb.length)
  const [done] = /^[了过]?/.exec(open)!
  const length = done.length + lengthOfThing(open.slice(done.length), teller)
  const isBare = startsWithAmount.test(open.slice(done.length)) || open.startsWith('到') || outcomes.test(text)
  const said = isBare ? text.slice(0, verb.length + length) : verb + open.slice(done.length, length)
  return { deed: { verb, thing: '', text: said, amount: '', asks: '', isBare }, rest: open.slice(length) }
}

export const knownDeedAt = byTable
export const deedAt = (text: string, teller: Teller) => byTable(text, teller) ?? asPost(text) ?? asTold(text, teller)
/** Behind another deed only clear words begin the next one. */
export const nextDeedAt = (text: string, teller: Teller) =>
  byTable(text, teller) ?? (verbs.some(verb => verb.length > 1 && text.startsWith(verb)) ? asTold(text, teller) : undefined)
