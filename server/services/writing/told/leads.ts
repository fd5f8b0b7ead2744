import type { Teller } from './deeds'
import { amountSource, written } from './amounts'
import { deedAt, knownDeedAt } from './deeds'
import { pairsOf } from './spoken'
import { oneOf, wordsIn } from '../wordLists'

/** What stands before a deed: when, where, with what, and who did it. */
type Kind = 'time' | 'once' | 'every' | 'place' | 'help' | 'learning' | 'can' | 'other'
export interface Word {
  kind: Kind
  text: string
  /** Of 一天, where it means each day. */
  each?: string
}
interface Step { rest: string, word?: Word, isGone?: boolean }

const neverDone = new RegExp(`^${oneOf([...pairsOf('@never').keys()])}`)
const fillers = pairsOf('@filler')
const every = pairsOf('@every')
const moments = pairsOf('@when')
const once = pairsOf('@once')
const who = pairsOf('@who')
const people = pairsOf('@people')
const places = pairsOf('@where')
const tells = pairsOf('@tells')
const away = pairsOf('@away')
const help = pairsOf('@help')

const firstWords = (text: string) => {
  let place = 0
  return new Set(wordsIn(text).map(word => (place += word.length)))
}

/** Small words that stand by themselves wherever the next one is small, too: 我在, 就用, 都去. */
const carries = /^[我就都也还只又再][在是把用给帮跟和就都只要会去来又再还负]/

/** The longest word of a list that begins a text, and is a word there. */
function wordAt(text: string, list: Map<string, string>, teller: Teller) {
  const ends = firstWords(text)
  for (const [said, becomes] of list) {
    const rest = text.slice(said.length)
    if (text.startsWith(said) && (ends.has(said.length) || carries.test(said + rest) || knownDeedAt(rest, teller)))
      return { said, becomes, rest }
  }
}

const personAt = (text: string, teller: Teller) => wordAt(text, who, teller) ?? wordAt(text, people, teller)

const beginsDeed = (text: string, teller: Teller): boolean => !!text && !!deedAfter(text, teller)
/** The deed that a text begins with, behind whatever stands before it. */
function deedAfter(text: string, teller: Teller) {
  const { rest, isGone } = leadOf(text, teller)
  return isGone || !rest ? undefined : deedAt(rest, teller)
}

/** The shortest words after which a deed begins: of a place, a tool, somebody. */
function upToDeed(text: string, teller: Teller, { isKnown = false } = {}) {
  for (const end of firstWords(text)) {
    const rest = text.slice(end)
    if (rest && !/^[的里上中]/.test(rest) && (isKnown ? knownDeedAt(rest, teller) : beginsDeed(rest, teller)))
      return { thing: text.slice(0, end), rest }
  }
}

const groupsOfUs: Record<string, string> = {
  组: '小组', 班: '全班同学', 宿舍: '室友', 寝室: '室友', 团队: '团队', 部门: '同事', 店: '同事', 队: '队友', 社团: '社团成员', 家: '家人',
}

/** Somebody else: what they do isn't the user's, what they have the user do is. */
function othersAt(text: string, teller: Teller): Step | undefined {
  const person = wordAt(text, who, teller)
  if (!person || /^[的、]/.test(person.rest))
    return
  const { becomes: name, rest } = person
  const told = wordAt(rest, tells, teller)
  if (told)
    return { rest: told.rest, ...(told.becomes !== told.said && { word: { kind: 'time', text: told.becomes } }) }
  const gone = wordAt(rest, away, teller)
  if (gone)
    return { rest: gone.rest.replace(/^了?(?:的时候|时|期间)?/, ''), word: { kind: 'time', text: name + gone.becomes } }
  const taught = /^(?:手把手)?(?:教|带着?)我(?=.)/.exec(rest)
  if (taught)
    return { rest: rest.slice(taught[0].length), word: { kind: 'learning', text: `跟随${name}学习` } }
  const helped = /^(.+?)我(?:在旁边|在边上)?(?:打下手|搭把手|搭手|帮忙|帮着)$/.exec(rest)
  if (helped)
    return { rest: helped[1], word: { kind: 'learning', text: `协助${name}` } }
  const together = /^(?:和|跟|与)我(?:一起|一块儿?)?/.exec(rest)
  if (together)
    return { rest: rest.slice(together[0].length), word: { kind: 'other', text: `与${name}共同` } }
  const own = /^.+?我(?=.)/.exec(rest)
  if (own && beginsDeed(rest.slice(own[0].length), teller))
    return { rest: rest.slice(own[0].length) }
  return /^(?:说|觉得|夸|认为)/.test(rest) || beginsDeed(rest, teller) ? { rest: '', isGone: true } : undefined
}

/** Whoever did it, too: 和室友一起, 我们组四个人一起. */
function withOthers(text: string, teller: Teller): Step | undefined {
  const named = /^我?(?:和|跟|与|同)(.{1,8}?)(?:一起|一块儿?|共同|合伙)/.exec(text)
  if (named)
    return { rest: text.slice(named[0].length), word: { kind: 'other', text: `与${who.get(named[1]) ?? named[1]}共同` } }
  const us = new RegExp(`^我们(${oneOf(Object.keys(groupsOfUs))})?(?:(${amountSource})人?)?(?:一起|一块儿?|共同)?`).exec(text)
  if (us && beginsDeed(text.slice(us[0].length), teller)) {
    const number = us[2] ? written(us[2], { counted: '人' }) : ''
    return { rest: text.slice(us[0].length), word: { kind: 'other', text: `与${groupsOfUs[us[1]] ?? '团队'}${number}共同` } }
  }
}

const clock = /^(?:\d{1,2}|[一二三四五六七八九十]{1,3})点(?:半|钟)?(?:起来|起床|起|开始)?(?:就|去)?/
const years = /^(?:(?:\d{4}|[一二两三四]?[零〇]?\d{2})年|(?:大|高|初|研)[一二三四](?:上|下)?(?:学期|的?时候)?|(?:小学|初中|高中|中专|大专|大学)(?:期间|时候?|的时候)|\d{1,2}月份?)/

function timeAt(text: string, teller: Teller): Step | undefined {
  const word = wordAt(text, every, teller) ?? wordAt(text, moments, teller)
  const during = /^(.{1,12}?)(?:的时候|时候|期间|(?<![小同及准按临平有随当定即])时(?![间长段期]))(?=.)/.exec(text)
  if (during && during[0].length > (word?.said.length ?? 0) && !/我/.test(during[1]))
    return { rest: text.slice(during[0].length), word: { kind: 'time', text: `${during[1].replace(/了$/, '')}${during[0].endsWith('期间') ? '期间' : '时'}` } }
  if (word)
    return { rest: word.rest, word: { kind: every.has(word.said) ? 'every' : 'time', text: word.becomes } }
  const hour = clock.exec(text) ?? years.exec(text)
  if (hour)
    return { rest: text.slice(hour[0].length), word: { kind: 'time', text: hour[0].replace(/起来|起床/, '起').replace(/[就去]$/, '').replace(/的?时候$/, '时') } }
  const often = wordAt(text, once, teller)
  return often?.rest ? { rest: often.rest, word: { kind: 'once', text: often.said, each: often.becomes } } : undefined
}

function placeAt(text: string, teller: Teller): Step | undefined {
  const bare = wordAt(text, places, teller)
  if (bare && beginsDeed(bare.rest, teller))
    return { rest: bare.rest, word: { kind: 'place', text: bare.said } }
  if (!/^[在搁]/.test(text))
    return
  const found = upToDeed(text.slice(1), teller)
  return found && { rest: found.rest, word: { kind: 'place', text: `在${found.thing}` } }
}

/** For whom, with what and with whose help. */
function meansAt(text: string, teller: Teller): Step | undefined {
  const next = text.slice(1)
  if (text.startsWith('用')) {
    const tool = upToDeed(next.replace(/^着/, ''), teller)
    return tool && { rest: tool.rest, word: { kind: 'other', text: `用${tool.thing}` } }
  }
  const helping = wordAt(text, help, teller)
  if (helping && !personAt(helping.rest, teller))
    return { rest: helping.rest, word: { kind: 'help', text: '协助' } }
  const whom = /^(?:帮助?|协助|替|给|为)(?:着|忙)?/.exec(text)
  if (whom) {
    const open = text.slice(whom[0].length)
    const person = personAt(open, teller)
    if (/^(?:人家?|别人|大家)/.test(open))
      return { rest: open.replace(/^(?:人家?|别人|大家)/, '') }
    if (person && /^帮|^协/.test(text))
      return { rest: person.rest, word: { kind: 'help', text: `${people.has(person.said) ? '为' : '协助'}${person.becomes}` } }
    const other = upToDeed(open, teller)
    return other && { rest: other.rest, word: { kind: 'other', text: `为${other.thing}` } }
  }
}

/** How well it was done alone. */
function skillAt(text: string, teller: Teller): Step | undefined {
  const master = /^(跟着?|看着?|向)/.exec(text)
  const person = master && personAt(text.slice(master[0].length), teller)
  if (person && /^(?:学|学习|学着)/.test(person.rest))
    return { rest: person.rest.replace(/^(?:学习|学着|学)/, ''), word: { kind: 'learning', text: `跟随${person.becomes}学习` } }
  if (person && text.startsWith('看') && beginsDeed(person.rest, teller))
    return { rest: person.rest, word: { kind: 'learning', text: `观摩${person.becomes}` } }
  if (person && text.startsWith('跟') && beginsDeed(person.rest, teller))
    return { rest: person.rest, word: { kind: 'help', text: '协助' } }
  if (text.startsWith('跟着') && beginsDeed(text.slice(2), teller))
    return { rest: text.slice(2), word: { kind: 'help', text: '协助' } }
  for (const [said, kind, becomes] of [
    ['自己一个人', 'other', '独自'], ['一个人', 'other', '独自'], ['独自', 'other', '独自'], ['自己', 'other', '独立'],
    ['学着', 'learning', '学习'], ['学会了', 'can', '会'], ['学会', 'can', '会'], ['学', 'learning', '学习'], ['会', 'can', '会'],
  ] as const) {
    if (text.startsWith(said) && beginsDeed(text.slice(said.length), teller))
      return { rest: text.slice(said.length), word: { kind, text: becomes } }
  }
}

/** 我 is nothing to a resume, 我妈 is somebody. */
function fillerAt(text: string, teller: Teller) {
  const filler = wordAt(text, fillers, teller)
  return filler && filler.said.length >= (wordAt(text, who, teller)?.said.length ?? 0) ? filler : undefined
}

/** Reads a part from its left up to its deed. */
export function leadOf(text: string, teller: Teller): { words: Word[], rest: string, isGone?: boolean, inCharge?: boolean } {
  const words: Word[] = []
  let inCharge = false
  let rest = text
  while (rest && !knownDeedAt(rest, teller)) {
    if (neverDone.test(rest.replace(/^(?:我|自己|本人)+/, '')))
      return { words, rest, isGone: true }
    const filler = fillerAt(rest, teller)
    const step: Step | undefined
      = (filler && { rest: filler.becomes === filler.said ? filler.rest : filler.becomes + filler.rest })
        ?? withOthers(rest, teller) ?? othersAt(rest, teller) ?? timeAt(rest, teller) ?? placeAt(rest, teller)
        ?? meansAt(rest, teller) ?? skillAt(rest, teller)
    if (!step)
      break
    if (step.isGone)
      return { words, rest, isGone: true }
    inCharge ||= /^(?:负责|主管)$/.test(filler?.said ?? '')
    if (step.word)
      words.push(step.word)
    rest = step.rest
  }
  return { words, rest, inCharge }
}

/** Words that only carry on, at the beginning of what tells more. */
const carryingOn = /^(?:然后|接着|后来|反正|其实|还有|另外|而且|但是|不过|所以|并且|就是|嗯|呃|额)+/

/** The times at the beginning of a text that tells more of a deed. */
export function momentsOf(text: string, teller: Teller) {
  const words: Word[] = []
  let rest = text.replace(carryingOn, '')
  for (let step = timeAt(rest, teller); step?.word; step = timeAt(rest, teller)) {
    words.push(step.word)
    rest = step.rest
  }
  return { words, rest }
}
