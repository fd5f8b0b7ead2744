import type { Teller } from './phrases'
import { lists as known } from '../wording'
import { oneOf } from '../wordLists'
import { isPost } from './deeds'
import { phraseAt } from './phrases'
import { lists, pairsOf } from './spoken'

const anyOf = (name: string) => oneOf([...pairsOf(name).keys()])

const between = /[，；;]|,(?!\d)|(?<=[\u4E00-\u9FFF]) +(?=[\u4E00-\u9FFF])/
/** Whoever sets no comma says then and also. */
const breath = /(?=然后|接着|后来|另外|而且|但是|不过|所以|顺便|还要|还得|还会|还有|有时|晚上|周末|回来)/
const lastSounds = new RegExp(`(?:${anyOf('@end')})+$`)

/** 认真负责地完成 */
const manner = /^(?:认真负责|认真|努力|积极)地/
const andSoOn = /(?:等等?(?:相关)?(?:工作)?|什么的|之类的?)$(?<=、(?!等|什么的|之类).*)/

/** What a sentence tells, one after the other. */
export const partsOf = (sentence: string) =>
  sentence
    .split(between)
    .flatMap(part => (part.length > 24 ? part.split(breath) : part))
    .map(part => part.trim().replace(lastSounds, '').replace(manner, '').replace(andSoOn, '等').replace(/(?<!什么|啥|活)[都全][做干弄]过?$/, ''))
    .filter(Boolean)

const empty = new Set(lists['@empty'])
const modest = new RegExp(`^${anyOf('@gone')}|${anyOf('@gone')}$|${anyOf('@boast')}`)
/** 学历史的: what somebody studies stands elsewhere. */
const studies = /^[我就]?是?(?:[读学][^，]{1,8}的|[^，]{2,8}专业(?:毕业)?的?)$/
/** 快递是我弟送的 */
const byOthers = new RegExp(`[是由归]我?${anyOf('@who')}.{1,6}$`)

/** Whether a resume has a use for it: not for modesty, boasts and what others have done. */
export const isOfUse = (part: string) =>
  !empty.has(part) && ![modest, studies, byOthers].some(search => search.test(part))

/** 海报是我设计的 */
const mine = new RegExp(`^(.*[^不没])[是由归]我(?:一个人)?(${oneOf(known['@verb'])}|[管来做干弄搞写画拍剪])?的?$`)

/** Turns of speech that say the same the other way round. */
export function turned(part: string, teller: Teller) {
  const isPhrase = (text = '') => !!text && !!phraseAt(text, teller)
  const [, able] = /^(.+?)我?[也都]?会了?$/.exec(part) ?? []
  if (isPhrase(able))
    return `会${able}`
  const [, alone] = /^(.+?)[都全][是靠]?自己[来做弄干搞]?的?$/.exec(part) ?? []
  if (alone)
    return `自己${alone}`
  const [, own, verb = ''] = mine.exec(part) ?? []
  if (own) {
    const what = own.replace(/[都全也]$/, '')
    return isPhrase(what) ? what : (verb.replace('来', '') || '负责') + what
  }
  const [, post = ''] = /^(?:我|现在|目前|就)*是(?:一名|一个|个)?(.{2,8})$/.exec(part) ?? []
  if (isPost(post))
    return `担任${post}`
  const [, work] = /^(?:我|就|主要|一直)*是?[做搞干](.{1,8})的$/.exec(part) ?? []
  // 我洗车的
  const trade = part.replace(/^(?:[我就是]|一?个)+|的$/g, '')
  if (!work && part.endsWith('的') && phraseAt(trade, teller)?.rest === '')
    return trade
  return work ? `${isPost(work) ? '担任' : '从事'}${work}` : part
}
