import { grouped } from '@domain/tables/rows'
import { lists as known } from '../wording'
import { escaped, wordsIn } from '../wordLists'
import { amountSource, isDuration, startsWithAmount } from './amounts'
import { lists, pairsOf, rows } from './spoken'

/** Something that was done, found in what somebody tells. */
export interface Deed {
  verb: string
  /** What it was done to, as it was said. */
  thing: string
  text: string
  /** How it was told. */
  said?: string
  /** What stands directly behind it: 20多张, 两年. */
  amount?: string
  /** What is worth asking about it. */
  asks?: string
  /** No more than a verb, and perhaps how much: 签了3单. It tells what came of another deed. */
  isBare?: boolean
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

/** The same ends of a text are read from each place before them where a deed could begin. */
export function remembered<Result>(read: (text: string, teller: Teller) => Result) {
  const known = new WeakMap<Teller, Map<string, Result>>()
  return (text: string, teller: Teller) => {
    const results = known.get(teller) ?? new Map<string, Result>()
    known.set(teller, results)
    if (!results.has(text))
      results.set(text, read(text, teller))
    return results.get(text)!
  }
}

// Rows

const lower = (text: string) => text.toLowerCase()
const byFirst = new Map(grouped(rows.map(row => ({ row, first: lower(row.spoken[0]) })), 'first'))

/** What a text could begin with: the longest phrase first, one of the own trade before others. */
const rowsFrom = remembered((first, { groups: own }) =>
  (byFirst.get(first) ?? [])
    .map(({ row }) => row)
    .filter(({ groups }) => !groups.length || groups.some(group => own.includes(group)))
    .toSorted((a, b) => b.spoken.length - a.spoken.length || b.groups.length - a.groups.length))
const rowsFor = (text: string, teller: Teller) => rowsFrom(lower(text.slice(0, 1)), teller)

const knownRows = (text: string, teller: Teller) =>
  rowsFor(text, teller).filter(({ spoken }) => !spoken.includes('~') && lower(text).startsWith(lower(spoken)))
/** Whether a deed begins that the table knows by its whole name. Behind a thing, 记录 and its like belong to it. */
const isKnown = remembered((text, teller) => knownRows(text, teller).length > 0)
const beginsNext = remembered((text, teller) =>
  knownRows(text, teller).some(({ spoken, becomes }) => becomes !== spoken && text[spoken.length] !== '的'))

// Where things end

export function wordEnds(text: string) {
  let place = 0
  return wordsIn(text).map(word => (place += word.length))
}

const people = new Set(['@people', '@who'].flatMap(name => [...pairsOf(name).keys()]))
const isPerson = (word: string) => people.has(word) || /^(?:[他她]们?|大家)$|人$/.test(word)
/** What comes after a thing: where it went, or the next one. */
const goesOn = /^(?:[到给去还再又也并等]|然后|以及|并且|顺便)$/
const upstairs = /^上[楼门]/
const amountLast = new RegExp(`^${amountSource}(?:$|[、还再又也并]|以[上内])`)

/** How far the words of a thing go: to an amount, or to the next deed. */
export function lengthOfThing(text: string, teller: Teller) {
  // 比规定时间快半小时
  if (/比(?![赛例较对])/.test(text) && /[快慢]/.test(text))
    return text.length
  const words = wordsIn(text)
  let place = 0
  for (const [index, word] of words.entries()) {
    const rest = text.slice(place)
    const isNext
      = amountLast.test(rest)
        || goesOn.test(word)
        || upstairs.test(rest)
        || (/^[、和跟]/.test(rest) ? isKnown(rest.slice(1), teller) : beginsNext(rest, teller))
    // 查到是扫码漏扫 tells what was found.
    if (index && isNext && !isPerson(words[index - 1]) && !/^(?:\d+|是|怎么|怎样|如何)$/.test(words[index - 1]))
      return place
    place += word.length
  }
  return place
}

/** The end of another word: 收银员, 做饭时, 理货的. */
const anotherWord = /^(?:[的时前后得不员师者率机室]|场(?![地馆所景次])|工地|[之以][前后])/
const ownWords = [
  ...['最多', '平均', '一直', '自己'],
  ...known['@stay'].filter(word => !/^[了过着地得是我]$/.test(word)),
  ...['@once', '@every', '@when'].flatMap(name => [...pairsOf(name).keys()]),
]

/** Whether what follows a phrase tells something of its own: 送外卖最多一天120单. */
const isApart = (rest: string, verb: string, teller: Teller) =>
  !rest
  || startsWithAmount.test(rest)
  || isKnown(rest, teller)
  || /^[、和跟]/.test(rest)
  || upstairs.test(rest)
  || rest.startsWith(verb)
  || goesOn.test(wordsIn(rest)[0])
  || ownWords.some(word => rest.startsWith(word))

// Whole phrases

/** What may stand between a verb and its thing: 代了两周课, 弄了个小程序. */
const between = `(?:[了过着完的]|好(?!几)|到了?)?(?:(${amountSource})的?|个|点儿?|些|一些|一下|一点)?`

/** The verb of a phrase is its first sign, or the first two. */
function spokenIn(text: string, { spoken }: Row) {
  const isLong = known['@verb'].includes(spoken.slice(0, 2))
  for (const size of spoken.length > 3 ? (isLong ? [2, 1] : [1, 2]) : [1]) {
    const [verb, thing] = [spoken.slice(0, size), spoken.slice(size)]
    const infix = thing && !lower(text).startsWith(lower(spoken)) ? between : '()'
    const match = new RegExp(`^${escaped(verb)}${infix}(${escaped(thing)})(?:[了过](?=${amountSource}))?`, 'i').exec(text)
    if (match)
      return { said: match[0], verb, thing: match[2], amount: match[1] ?? '' }
  }
}

/** Amounts of a thing that keeps its name stay before it, others and lengths of time follow. */
function counted(text: string, thing: string, amount: string) {
  if (/^一[个些款]$/.test(amount))
    return { text }
  const keeps = thing.length > 1 && text.endsWith(thing) && !isDuration(amount) && !amount.endsWith('个')
  return keeps ? { text: text.slice(0, -thing.length) + amount + thing } : { text, amount }
}

function wholePhrase(row: Row, text: string, teller: Teller): Found | undefined {
  const phrase = spokenIn(text, row)
  if (!phrase)
    return
  const { said, verb, thing, amount } = phrase
  // 做三百人的饭, and 带两个班, which are no two people
  if (said.includes('人的') || (amount.endsWith('个') && row.asks.endsWith('人') && !isPerson(thing)))
    return
  const rest = text.slice(said.length)
  // 带的孩子进了市队 tells of the children.
  if (rest && said[verb.length] === '的' && !startsWithAmount.test(rest))
    return
  const isNext = startsWithAmount.test(rest) || isKnown(rest, teller) || (!!rest && !!phraseAt(rest, teller))
  if (anotherWord.test(rest) || !(isNext || wordEnds(text).includes(said.length)))
    return
  const isWhole = row.also.includes('end') ? !rest || isNext || /^[、和跟等]/.test(rest) : isApart(rest, verb, teller)
  // What else follows may only belong to the thing: 修空调外机.
  if (!isWhole && (row.also.includes('end') || !row.becomes.endsWith(thing) || lists['@light'].includes(verb)))
    return
  const isVerb
    = lists['@deeds'].includes(wordsIn(rest)[0]) || known['@verb'].some(verb => verb.length > 1 && rest.startsWith(verb))
  const more = isWhole || isVerb ? 0 : lengthOfThing(rest, teller)
  const becomes = row.becomes.replace(/\(([^()]+)\)/, (_, whom) => (teller.namesSomebody || rest.startsWith('给') ? '' : whom))
  return {
    deed: { verb, thing, asks: row.asks, ...counted(becomes + rest.slice(0, more), thing, amount) },
    rest: rest.slice(more),
  }
}

// Phrases for any thing

const conditions: Record<string, (thing: string, words: string[], rest: string) => boolean> = {
  things: thing => !known['@person'].some(word => thing.endsWith(word)),
  whole: (_, __, rest) => !rest,
  not: (thing, words) => !words.some(word => thing.includes(word)),
  ends: (thing, words) => words.some(word => thing.endsWith(word)),
}
const notThing = new RegExp(`^(?:${amountSource}$|[\\d一二两三四五六七八九十几]+[次遍回稿版]|[的得不了到去]|[出起上下回进过][来去])|[我了]$`)

const lasting = new RegExp(`^((?:${amountSource})(?<=年|月|周|天|学期)的?)(?=[^，的了多])`)

function anyThing({ spoken, becomes, also, asks }: Row, text: string, teller: Teller): Found | undefined {
  const [begin, end] = spoken.split('~')
  const [opening = ''] = new RegExp(`^${escaped(begin)}(?:[了过着完好](?=.)|个(?=[^\\d月半]))*`).exec(text) ?? []
  // 写个案记录 and 写个人总结 are about no 案 and no 人.
  const start = wordEnds(text).includes(opening.length) ? opening : opening.replace(/个$/, '')
  // 管理 is a verb of its own.
  if (!start || (start.length === 1 && wordsIn(text)[0].length > 1))
    return
  // 种了十二年茶
  const [, long = ''] = lasting.exec(text.slice(start.length)) ?? []
  const open = text.slice(start.length + long.length)
  const ends = wordEnds(open)
  const length = end
    ? ends.find(place => open.startsWith(end, place) && ends.includes(place + end.length))
    : also.includes('whole') ? open.length : lengthOfThing(open, teller)
  if (!length)
    return
  const thing = open.slice(0, length).replace(/^一[个些款]/, '')
  const rest = open.slice(length + end.length)
  // 换液 is a word, 更换液 is none.
  const isShort = becomes !== spoken && begin.length === 1 && !end && !long && thing.replace(startsWithAmount, '').length === 1
  const isThing = !!thing && !/^(?:室|场(?![地馆所景次]))/.test(thing) && !isShort && !notThing.test(thing) && !anotherWord.test(rest)
  const isMeant = also.every((one) => {
    const [name, words = ''] = one.split(':')
    return conditions[name]?.(thing, words.split(','), rest) ?? true
  })
  return isThing && isMeant
    ? { deed: { verb: begin, thing: thing + end, text: becomes.replace('~', thing), asks, amount: long.replace(/的$/, '') }, rest }
    : undefined
}

const read = remembered((text, teller) => {
  // 搬搬东西 is 搬东西.
  const said = text[0] === text[1] && isKnown(text.slice(1), teller) ? text.slice(1) : text
  for (const row of rowsFor(said, teller)) {
    const found = (row.spoken.includes('~') ? anyThing : wholePhrase)(row, said, teller)
    if (found)
      return found
  }
})

/** The deed of the table that a text begins with, as a resume calls it. */
export function phraseAt(text: string, teller: Teller): Found | undefined {
  return read(text, teller)
}
