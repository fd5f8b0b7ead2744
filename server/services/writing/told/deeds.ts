/*
 * Finds the deed at the start of a text and hands back what follows it, so a caller can go on
 * reading from there. Known phrases are tried first, then posts held, then people led, and last a
 * bare verb kept in the teller's own words. The first reader that returns something wins, so the
 * loosest must stay last.
 */
import type { Deed, Found, Teller } from './phrases'
import { jobsIn } from '../../professions/professions'
import { lists as known } from '../wording'
import { oneOf } from '../wordLists'
import { amountSource, isDuration, startsWithAmount } from './amounts'
import { lengthOfThing, phraseAt, wordEnds } from './phrases'
import { lists, pairsOf } from './spoken'

const person = new RegExp(`${oneOf([...pairsOf('@people').keys(), ...known['@person']])}$`)
/** Whether it is counted in people. */
export const isAboutPeople = ({ asks = '', thing }: Deed) => asks.endsWith('人') || person.test(thing)

const posts = new Set([...lists['@post'], ...known['@post']])
/**
 * 店长 and 班长 pass, while 成长 and 特长 are stopped by the character before 长. Unlike a title, this
 * needs no match in jobsIn.
 */
const leader = /^.{1,2}(?<![成特专家增延擅生])长$/
const title = /^.{1,6}(?:[员师工手人长家嫂]|医生|经理|主管|主任|总监|教练|实习生)$/
export const isPost = (name: string) =>
  posts.has(name) || leader.test(name) || (title.test(name) && jobsIn(name).length > 0)

const trades = lists['@trade']
/**
 * The name is as short as it can be and may end before 管 or 带: 当班长管仓库 gives 班长 and leaves 管仓库 to
 * be read next.
 */
const post = new RegExp(`^(?!干部|.到)[当做干搞][了过]?(?:(${amountSource})的?)?(.+?)(${amountSource})?(的?)了?(?=$|[管带])`)
/** 做了两年网格员, 做测试的 */
function postAt(text: string): Found | undefined {
  const [whole = '', before, name, after, isTrade] = post.exec(text) ?? []
  // The amount may stand on either side: 做了两年网格员 or 做网格员两年.
  const amount = before ?? after ?? ''
  // 当了四年私教
  const isHeld = isPost(name ?? '')
    || (text.startsWith('当') && (isDuration(amount) || title.test(name)) && /^[^的了妈爸家]{2,6}$/.test(name))
  if (!name || !(isTrade || isHeld || trades.includes(name)))
    return
  return {
    deed: { verb: '当', thing: name, text: `${isHeld ? '担任' : '从事'}${name}`, amount },
    rest: text.slice(whole.length),
  }
}

const team = new RegExp(`^([管带])[了过着]?(${amountSource}人?)(?=$|[、还])`)
/** 带12个人 */
function teamAt(text: string): Found | undefined {
  // 带三个班 matches the pattern too, but counts no people and is left to the next reader.
  const [whole = '', verb = '', people = ''] = team.exec(text) ?? []
  return people.endsWith('人')
    ? { deed: { verb, thing: '人', text: verb === '管' ? '管理' : '带领', amount: people }, rest: text.slice(whole.length) }
    : undefined
}

/**
 * Longest first, because asTold takes the first verb that fits and a short one would cut a longer
 * one in two.
 */
const verbs = ['从事', ...lists['@deeds'], ...known['@verb'].filter(verb => !verb.endsWith('了'))].toSorted(
  (a, b) => b.length - a.length,
)
/** No more than a verb: what follows is what it was done to. */
export const isVerb = ({ verb, thing }: Deed) => verbs.includes(verb + thing)
/** They tell what came of something else. */
const outcomes = /^(?:发现|解决|完成|签下|签订|获得|提高|提升|降低|减少|增加|学会|掌握)/

/** A deed that no row knows stays as it was told. */
function asTold(text: string, teller: Teller, shortest = 1): Found | undefined {
  const verb = verbs.find(verb => text.startsWith(verb)) ?? ''
  const open = text.slice(verb.length)
  // 混凝土 begins with no 混.
  const isWord = verb.length > 1 || wordEnds(text)[0] === 1 || /^.[了过]/.test(text)
  if (verb.length < shortest || !isWord || /^[的得不]/.test(open) || (!open && verb.length === 1))
    return
  const what = open.replace(/^[了过]/, '')
  const ends = lengthOfThing(what, teller)
  // 做超市理货 are no two deeds.
  const length = ends && verb.length === 1 && phraseAt(what.slice(ends), teller) ? what.length : ends
  const rest = what.slice(length)
  const isBare
    = startsWithAmount.test(what) || open === '了' || outcomes.test(text) || (verb.length === 1 ? /^[到了过]/ : /^到/).test(open)
  // A bare verb of one character keeps its 了 or 过, as in 修了三台; a longer verb loses it.
  const said = isBare && verb.length === 1 ? text.slice(0, text.length - rest.length) : verb + what.slice(0, length)
  return { deed: { verb, thing: '', text: said, isBare }, rest }
}

export const deedAt = (text: string, teller: Teller) =>
  phraseAt(text, teller) ?? postAt(text) ?? teamAt(text) ?? asTold(text, teller)
/** Behind another deed only clear words begin the next one, unless it follows at once. */
export function nextDeedAt(text: string, teller: Teller, isClose: boolean) {
  // A verb of one character is enough only here; otherwise it needs two.
  const isOne = isClose && text.length > 2 && wordEnds(text)[0] === 1
  return phraseAt(text, teller) ?? teamAt(text) ?? asTold(text, teller, isOne ? 1 : 2)
}
