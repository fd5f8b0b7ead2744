import type { Teller } from './phrases'
import { lists as known } from '../wording'
import { oneOf, wordsIn } from '../wordLists'
import { amountSource, startsWithAmount, written } from './amounts'
import { deedAt, isPost } from './deeds'
import { phraseAt, remembered, wordEnds } from './phrases'
import { pairsOf } from './spoken'

type Kind = 'time' | 'once' | 'every' | 'place' | 'help' | 'learning' | 'can' | 'other'
/** What stands before a deed: when, where, with what, and who did it. */
export interface Word {
  kind: Kind
  text: string
  /** Of 一天, where it means each day. */
  each?: string
  /** How it was told. */
  said?: string
}
interface Lead {
  words: Word[]
  rest: string
  /** It wasn't the user's deed, or never done. */
  isGone?: boolean
  inCharge?: boolean
}
interface Step extends Omit<Lead, 'words'> {
  word?: Word
}
type Read = (text: string, teller: Teller) => Step | undefined

const step = (rest: string, kind?: Kind, text = ''): Step => ({ rest, ...(kind && { word: { kind, text } }) })
const gone: Step = { rest: '', isGone: true }

// Words

/** Small words that stand by themselves wherever the next one is small, too: 我在, 就用, 都去. */
const isSmall = /^[我就都也还只又再][在是把用给帮跟和就都只要会去来又再还负]/

/** The longest word of a list that begins a text, and is a word there. */
function wordAt(text: string, list: Map<string, string>, teller: Teller) {
  let place = 0
  const ends = new Set(wordsIn(text).map(word => (place += word.length)))
  for (const [said, becomes] of list) {
    const rest = text.slice(said.length)
    if (text.startsWith(said) && (ends.has(said.length) || isSmall.test(text) || phraseAt(rest, teller)))
      return { said, becomes, rest }
  }
}

/** 宣传部 and 组织部 are no deeds, but 洗全部碗筷 and 拍一部短片 are. */
const isDepartment = (text: string) => /^..部(?!门)/.test(text) && wordsIn(text)[0].length > 1

const beginsDeed = (text: string, teller: Teller): boolean => {
  const { rest, isGone } = leadOf(text, teller)
  return !isGone && !!rest && !isDepartment(rest) && !!deedAt(rest, teller)
}

/** 盲人学校 doesn't end before its 学校. */
const beginsWithPlace = new RegExp(`^${oneOf([...pairsOf('@where').keys()])}`)

/** The fewest words after which a deed begins: of a place, a tool, somebody. Some are known to be longer. */
function upToDeed(text: string, teller: Teller, atLeast = 0) {
  const ends = new Set([atLeast, ...wordEnds(text)])
  for (const end of [...ends].filter(end => end && end >= atLeast && end < 15).toSorted((a, b) => a - b)) {
    const [thing, rest] = [text.slice(0, end), text.slice(end)]
    // 重写 is one verb.
    const isWhole = !/^[的里上中]/.test(rest) && !beginsWithPlace.test(rest) && !known['@prefix'].includes(thing.slice(-1))
    if (rest && isWhole && beginsDeed(rest, teller))
      return { thing, rest }
  }
}

// Who

const who = pairsOf('@who')
const people = pairsOf('@people')
const tells = pairsOf('@tells')
const away = pairsOf('@away')
/** 仓库主管 is who leads there. */
const ofPlace = /^(?:仓库|车间|门店|后厨|工地|厂里|店里)的?(?=主管|经理|主任|领导|师傅|组长)/
function personAt(text: string, teller: Teller) {
  const [place = ''] = ofPlace.exec(text) ?? []
  const open = text.slice(place.length)
  const person = wordAt(open, who, teller) ?? wordAt(open.replace(/^我/, ''), who, teller) ?? wordAt(open, people, teller)
  return person && place ? { ...person, becomes: place.replace(/里?的?$/, '') + person.becomes } : person
}

/** 我家开超市, 我们部门负责招聘 */
const surroundings = /^(?:我们?家|家里)[里人]?是?(?:开|经营)|^我们(?:公司|部门|单位|[店组厂])(?:主要|负责|是)/
const around: Read = text => (surroundings.test(text) ? gone : undefined)

/** Somebody else: what they do isn't the user's, what they have the user do is. */
const others: Read = (text, teller) => {
  const person = wordAt(text, who, teller)
  if (!person || /^[的、]/.test(person.rest))
    return
  const { becomes: name, rest } = person
  // 老师帮我改了很多, 妈妈帮我带孩子
  if (/^(?:[也还都]|经常|一直)*(?:[帮替]我(?!打下手)|给我(?=[改写修订译查核]))/.test(rest))
    return gone
  const task = wordAt(rest, tells, teller)
  if (task)
    return task.becomes === task.said ? step(task.rest) : step(task.rest, 'time', task.becomes)
  const absence = wordAt(rest, away, teller)
  if (absence)
    return step(absence.rest.replace(/^了?(?:的时候|时|期间)?/, ''), 'time', name + absence.becomes)
  const [taught] = /^(?:手把手)?(?:教|带着?)我(?=.)/.exec(rest) ?? []
  if (taught)
    return step(rest.slice(taught.length), 'learning', `跟随${name}学习`)
  const [, helped] = /^(.+?)我(?:在旁边|在边上)?(?:打下手|搭把手|搭手|帮忙|帮着)$/.exec(rest) ?? []
  if (helped)
    return step(helped, 'learning', `协助${name}`)
  const [together] = /^[和跟与]我(?:一起|一块儿?)?/.exec(rest) ?? []
  if (together)
    return step(rest.slice(together.length), 'other', `与${name}共同`)
  // 奶奶做饭我洗碗
  const [theirs] = /^.+?我(?=.)/.exec(rest) ?? []
  if (theirs && beginsDeed(rest.slice(theirs.length), teller))
    return step(rest.slice(theirs.length))
  // 领导检查从来没扣过分 tells how it was done.
  return /^(?:说|觉得|夸|认为|不让|没让)/.test(rest) || (beginsDeed(rest, teller) && !/没有?.{1,4}过/.test(rest)) ? gone : undefined
}

const us = pairsOf('@us')
const named = /^我?[和跟与同](.{1,8}?)(?:一起|一块儿?|共同|合伙)/
const few = new RegExp(`^[和跟与]((?:${amountSource})?${oneOf([...who.keys()])}们?)`)
const ours = new RegExp(`^我们(${oneOf([...us.keys()])})?(?:(${amountSource})人?)?(?:一起|一块儿?|共同)?`)

/** Whoever did it, too: 和室友一起, 我们组四个人一起. */
const withOthers: Read = (text, teller) => {
  const [whole = '', whom = ''] = named.exec(text) ?? few.exec(text) ?? []
  const isTogether = named.test(text) || /^和|^跟(?:同[学事伴]|室友|队友|朋友|搭档)/.test(text) || startsWithAmount.test(whom)
  if (whom && isTogether && beginsDeed(text.slice(whole.length), teller))
    return step(text.slice(whole.length), 'other', `与${who.get(whom) ?? whom}共同`)
  const [we, group = '', number = ''] = ours.exec(text) ?? []
  return we && beginsDeed(text.slice(we.length), teller)
    ? step(text.slice(we.length), 'other', `与${us.get(group) ?? '团队'}${written(number, { counted: '人' })}共同`)
    : undefined
}

/** 跟着师傅学, 看师傅修, 跟着老师 */
const withMaster: Read = (text, teller) => {
  const [how] = /^(?:跟着?|看[着过]?|向)/.exec(text) ?? []
  const person = how && personAt(text.slice(how.length), teller)
  if (!person)
    return how === '跟着' && beginsDeed(text.slice(2), teller) ? step(text.slice(2), 'help', '协助') : undefined
  const { becomes: name, rest } = person
  const [learnt] = /^学[习着]?/.exec(rest) ?? []
  if (learnt)
    return step(rest.slice(learnt.length), 'learning', `跟随${name}学习`)
  if (how === '向' || !beginsDeed(rest, teller))
    return
  if (how.startsWith('看'))
    return step(rest, 'learning', `观摩${name}`)
  // 跟着师傅在工地做施工员
  if (deedAt(leadOf(rest, teller).rest, teller)?.deed.text.startsWith('担任'))
    return step(rest, 'learning', `跟随${name}`)
  // 跟客户对需求
  return people.has(person.said) ? step(rest, 'other', `与${name}`) : step(rest, 'help', '协助')
}

// When

const every = pairsOf('@every')
const moments = pairsOf('@when')
const once = pairsOf('@once')
/** 社团招新的时候, 发工资之前; but 时间 and 小时 are something else. */
const during = /^([^我]{1,12}?)(?:的时候|时候|期间|[之以][前后]|(?<![小同及准按临平有随当定即课工学计限用耗历实超加费省守延])时(?![间长段期]))/
const clock = /^(?:\d{1,2}|[一二三四五六七八九十]{1,3})点[半钟]?(?:起来|起床|起|开始)?就?/
const years = /^(?:\d{4}年|\d{2}年|[大高初研][一二三四][上下]?(?:学期|的?时候)?|(?:[小中大]学|初中|高中|[中大]专)(?:期间|的?时候?|(?=[^的老师生里毕]))|\d{1,2}月份?)/

/** 过年前, but 早上后厨 */
const beside = /^[前后](?![台厅厨面来期半勤端院堂门场排辈\d一二两三四五六七几])/

/** 一个月后 was once. */
const notEach = /^(?:[多半来就内后]|[之以][内后])/

/** Times that a list or the clock knows. */
const moment: Read = (text, teller) => {
  const daily = wordAt(text, every, teller)
  const word = daily ?? wordAt(text, moments, teller)
  const [side] = (!daily && word && beside.exec(word.rest)) || []
  if (word && side)
    return step(word.rest.slice(1), 'time', word.becomes.replace(/期间$/, '') + side)
  if (word)
    return step(word.rest, daily ? 'every' : 'time', word.becomes)
  const [hour] = clock.exec(text) ?? years.exec(text) ?? []
  if (hour)
    return step(text.slice(hour.length), 'time', hour.replace(/起[来床]/, '起').replace(/[就去]$/, '').replace(/的?时候$/, '时'))
  const often = wordAt(text, once, teller)
  return often?.rest && !notEach.test(often.rest) ? { rest: often.rest, word: { kind: 'once', text: often.said, each: often.becomes } } : undefined
}

const time: Read = (text, teller) => {
  const known = moment(text, teller)
  const [whole, what] = during.exec(text) ?? []
  if (!whole || text.length - (known?.rest.length ?? text.length) >= whole.length)
    return known
  const [end] = /期间$|[前后]$/.exec(whole) ?? ['时']
  return step(text.slice(whole.length), 'time', what.replace(/^当|了$/g, '') + end)
}

// Where, and with what

const places = pairsOf('@where')
/** 去帮忙收银 names no place. */
const isDoing = new RegExp(`^(?:.|[一帮给跟和用把学].*|${oneOf(known['@verb'])}.*)$`)

/** 学生会外联部，拉赞助 */
export const organisation = new RegExp(
  `^(?!.*(?:${oneOf(known['@verb'].filter(verb => verb.length > 1))}|先进|优秀|文明|模范|十佳|最佳|[上加值].?班|^加入|^参加|^从|[\\d的了是很没有]))`
  + '.{2,12}(?:公司|医院|学校|大学|银行|超市|[部社队组班店厂馆院所科]|(?<![都也就才不])会)$',
)

/** 母婴店 ends with its 店, and neither before a 婴 nor in 店长. */
const business = /^.{0,12}?(?:公司|[店厂馆](?!长)|铺(?![床货地砖路设垫线瓷被平上好]))里?/
/** 在老街开花店 */
const runs = /^(?:[开管看守盘帮]|经营|打理|承包|接手|负责)/

/** Where somebody worked, up to what they did there. */
function workplaceAt(text: string, teller: Teller, shortest = 2) {
  const found = upToDeed(text, teller)
  const [whole = ''] = business.exec(text) ?? []
  const atLeast = Math.max(whole.length, shortest)
  const isWhole = found && (found.thing.length >= atLeast || places.has(found.thing) || runs.test(found.rest))
  return isWhole || /^[家校]/.test(text) ? found : upToDeed(text, teller, atLeast) ?? found
}

/** 裁缝店做了12年 */
const shop = /^(?![帮给跟替做把让对]|负责|后来|现在|当时)[^一第到去在的了每我用也就还都\d]+(?:公司|[店厂馆]|[店厂馆院校]里)$/

/** 在马德里给一家公司当翻译 */
const forWhom = /(?<=.{2})[给替](?=[^给替]+(?:公司|[店厂馆社团]|机构)$)/

/** 饭店换了老板以后 */
const turning = /^[^我，]+换了[^我，]{1,6}[以之]?后/

const place: Read = (text, teller) => {
  if (turning.test(text))
    return
  const bare = wordAt(text, places, teller)
  // 仓库换货位我画了图, 超市收银员
  if (bare && !/.我/.test(bare.rest) && !isPost(bare.rest) && beginsDeed(bare.rest, teller))
    return step(bare.rest, 'place', `在${bare.said}`)
  const [at = '', to] = /^(?:[站坐守]?在|搁|([去到])(?!年)了?)/.exec(text) ?? []
  const [, work] = /^在(.{2,12}?)(?:干活?|上班|做事)$/.exec(text) ?? []
  if (work)
    return step('', 'place', `在${work}`)
  // 帮店里收钱 and 看店收钱 begin with what was done.
  const isNamed = !!at || !(/^[帮给跟和替为把让对从来]/.test(text) || phraseAt(text, teller))
  const found = isNamed ? workplaceAt(text.slice(at.length), teller) : upToDeed(text, teller)
  if (at && organisation.test(text) && !(found && (places.has(found.thing) || runs.test(found.rest))))
    return step('', 'place', `在${text.slice(at.length)}`)
  if (!at)
    return found && shop.test(found.thing) ? step(found.rest, 'place', `在${found.thing.replace(/里$/, '')}`) : undefined
  if (found && !(to && (isDoing.test(found.thing) || phraseAt(found.thing, teller))))
    return step(found.rest, 'place', (to ? '到' : '在') + found.thing.replace(forWhom, '为'))
}

const tool: Read = (text, teller) => {
  const found = text.startsWith('用') ? upToDeed(text.replace(/^用着?/, ''), teller) : undefined
  return found && step(found.rest, 'other', `用${found.thing}`)
}

const help = pairsOf('@help')
/** Whoever helps them does it for them, and not as their assistant. */
const friends = /同学|室友|朋友|邻居|亲戚|爷爷|奶奶|外[婆公]/
const anybody = /^(?:人家?|别人|大家)/

const somebody = new RegExp(`${oneOf(known['@person'])}$`)

/** 帮忙, 帮老板, 给客人 */
const helping: Read = (text, teller) => {
  const bare = wordAt(text, help, teller)
  if (bare && !personAt(bare.rest, teller))
    return step(bare.rest, 'help', '协助')
  const [whole] = /^(?:帮助?|协助|[替给为])[着忙]?/.exec(text) ?? []
  if (!whole)
    return
  const open = text.slice(whole.length)
  if (anybody.test(open))
    return step(open.replace(anybody, ''))
  const person = personAt(open, teller)
  if (person && (/^[帮协]/.test(text) || beginsDeed(person.rest, teller))) {
    const isFor = !/^[帮协]/.test(text) || people.has(person.said) || friends.test(person.said)
    return step(person.rest, 'help', (isFor ? '为' : '协助') + person.becomes)
  }
  const whom = workplaceAt(open, teller, 1)
  // 给盲人学校当老师, but 给中国孩子当翻译
  const isPlace = whom && ((places.has(whom.thing) && !/[^们]{2}[店厂馆]$/.test(whom.thing)) || (whom.rest.startsWith('当') && !somebody.test(whom.thing)))
  return whom && (isPlace ? step(whom.rest, 'place', `在${whom.thing}`) : step(whom.rest, 'other', `为${whom.thing}`))
}

const ways = (['can', 'learning', 'other'] as const).map(kind => [kind, pairsOf(`@${kind}`)] as const)
/** How far it was done alone. */
const way: Read = (text, teller) => {
  for (const [kind, words] of ways) {
    // 自己谈单子自己画
    const isTwice = text.lastIndexOf('自己') > 0
    const said = [...words.keys()].find(word =>
      text.startsWith(word) && !isTwice && beginsDeed(text.slice(word.length), teller))
    if (said)
      return step(text.slice(said.length), kind, words.get(said))
  }
}

// All of it

const fillers = pairsOf('@filler')
const filler: Read = (text, teller) => {
  const word = wordAt(text, fillers, teller)
  // 我 is nothing to a resume, 我妈 is somebody.
  if (!word || /^的|^负责人/.test(word.rest) || word.said.length < (wordAt(text, who, teller)?.said.length ?? 0))
    return
  const { said, becomes, rest } = word
  return { ...step(becomes === said ? rest : becomes + rest), inCharge: said === '负责' || said === '主管' }
}

const steps = [around, place, filler, withOthers, others, time, tool, helping, withMaster, way]
/** Whoever says 没做过 can also say 从来没有做过. 想了个新菜 was done. */
const neverDone = new RegExp(
  `^(?:我|自己|本人)*(?!想[了出到])(?:${oneOf([...pairsOf('@never').keys()]).replace(/([:|])没有?/g, '$1(?:从来?|还|也)?没有?')}`
  + '|[并也都]?没有?(?:怎么)?(?:负责|参与|参加|[做管学用当干])(?![错坏丢]))',
)

/** 原来要办晚会 was a plan, 原来要跑三天 is what it was like. */
const took = new RegExp(`^(?:原来|原本|本来)要.{0,8}?${amountSource}`)

const read = remembered((text, teller): Lead => {
  const words: Word[] = []
  let inCharge = false
  let rest = text
  while (rest && !phraseAt(rest, teller)) {
    let next: Step | undefined
    steps.find(read => (next = read(rest, teller)))
    if (next?.isGone || (!next?.word && neverDone.test(rest) && !took.test(rest)))
      return { words, rest, isGone: true }
    if (!next)
      break
    inCharge ||= !!next.inCharge
    if (next.word)
      words.push({ ...next.word, said: rest.endsWith(next.rest) ? rest.slice(0, rest.length - next.rest.length) : '' })
    rest = next.rest
  }
  return { words, rest, inCharge }
})
/** Reads a text from its left up to its deed. */
export function leadOf(text: string, teller: Teller) {
  return read(text, teller)
}

/** Words that only carry on, at the beginning of what tells more. */
const carryingOn = /^(?:然后|接着|反正|其实|还有|另外|而且|但是|不过|所以|并且|就是|[嗯呃额])+/

/** The times at the beginning of a text that tells more of a deed. */
export function momentsOf(text: string, teller: Teller) {
  const words: Word[] = []
  let rest = text.replace(carryingOn, '')
  for (let next = moment(rest, teller); next?.word; next = moment(rest, teller)) {
    words.push(next.word)
    rest = next.rest
  }
  return { words, rest }
}
