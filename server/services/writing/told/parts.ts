import type { Teller } from './phrases'
import { isPrivate, withoutReason } from '@domain/resumes/privateRemarks'
import { lists as known } from '../wording'
import { oneOf } from '../wordLists'
import { amountSource } from './amounts'
import { isPost } from './deeds'
import { phraseAt, wordEnds } from './phrases'
import { lists, pairsOf } from './spoken'

const anyOf = (name: string) => oneOf([...pairsOf(name).keys()])

const between = /[，；;]|,(?!\d)|(?<=[\u4E00-\u9FFF]) +(?=[\u4E00-\u9FFF])/
/** Whoever sets no comma, as many do who dictate, says then and also. */
const breath = /(?=然后|接着|后来|另外|而且|但是|不过|所以|顺便|有时|晚上|周末|回来)|(?<=.{5})(?=还[要得会有负办管做带帮给写当去]|(?<!从来?)没(?:出过|有?[迟丢漏错])|从来?没|带过|拿过|(?<![获取])得过|跑过)|(?<=会[修看做用开].{2,9})(?=会[修看做用开])/
/** 我是班长组织过春游 */
function withoutPost(part: string) {
  const [, post = ''] = /^我是(?:一[名个]|个)?(.{4,})$/.exec(part) ?? []
  const end = wordEnds(post).findLast(place => /^(?:护士|医生|老师)$/.test(post.slice(0, place)) || isPost(post.slice(0, place))) ?? 0
  const rest = post.slice(end)
  return end && rest.length > 1 && !/^[的、和兼]/.test(rest) ? [part.slice(0, -rest.length), rest] : part
}
const lastSounds = new RegExp(`(?:${anyOf('@end')})+$`)

/** 认真负责地完成 */
const manner = /^(?:认真负责|认真|努力|积极)地/
const andSoOn = /(?:等等?(?:相关)?(?:工作)?|什么的|之类的?)$(?<=、(?!等|什么的|之类).*)/

/** 老板说我修的返修最少: who says so is no news, what they say is. */
const praise = new RegExp(`^.{0,3}${anyOf('@who')}们?(?:[也都总还]|经常|一直)*(?:说|夸|表扬)我?(?:们)?(?:.{1,3}的(?=.{1,10}最))?(?=.*(?:最[少多快低高准稳小早省]|卖得最好|第[一二三1-3]|\\d|[一二两三四五六七八九十几][百千万成]))`)

/** 我妈摔了以后我就辞职回老家照顾她, 我妈生病那年我休学一年照顾她 */
const care = new RegExp(`^(${anyOf('@who')}).{1,6}(?:以后|之后|后|那年|期间|的?时候?)我?就?(?:(?:辞职|休学|请假)了?(?:[一两半\\d]+个?[年月])?|回老?家|在家)+(?:照顾|陪|护理)[他她]`)

/** 停职两年照顾母亲 */
const leave = /^我?(?:停职|辞职|离职|休学|请假)了?([\d一二两三四五六七八九十半几]+个?半?[年月])?(?:回老?家|在家)*((?:照顾|护理|陪护)(?!孩子|娃|宝宝).+)$/

/** What a sentence tells, one after the other. */
export const partsOf = (sentence: string) =>
  sentence
    .split(between)
    .flatMap(withoutPost)
    .flatMap(part => (part.length > 20 ? part.split(breath) : part))
    .map(part => part.trim().replace(care, '照顾$1').replace(leave, '$2$1'))
    .map(part => withoutReason(part).replace(praise, '').replace(lastSounds, '').replace(manner, '').replace(andSoOn, '等'))
    .filter(Boolean)

const before = new RegExp(`(?:原来|以前|原先|之前|本来|过去|一般要|通常要).*${amountSource}`)
const now = new RegExp(`^(?:现在|如今|目前|后来|.{1,5}(?:以后|之后)).*${amountSource}|^${amountSource}就`)
/** 有个中风的爷爷，我天天陪他练走路: what somebody tells of one case. */
const story = /^有一?(?:[个位名家次批份篇]|只(?!是)|回(?!来))(?!月)/
/** 有个孩子一开始不说话 */
export const somebody = /^有一?[个位名].{1,4}?(?:一开始|刚开始|开始|起初|刚来|原来|以前)/
const changed = /^(?:后来|现在|最后|.{1,6}后).*[了过]$/
const comparisons = [[before, now], [somebody, changed]]
/** 原来要一个月，我做了套预设，现在十天: what was compared stays together, as it was told. */
export function comparedIn(parts: string[]) {
  for (const [first, last] of comparisons) {
    const start = parts.findIndex(part => first.test(part))
    const end = parts.findIndex((part, place) => place > start && place < start + 4 && last.test(part))
    if (start >= 0 && end >= 0)
      return [...parts.slice(0, start), parts.slice(start, end + 1).join('，'), ...parts.slice(end + 1)]
  }
  const begins = parts.findIndex(part => story.test(part))
  return begins < 0 ? parts : [...parts.slice(0, begins), parts.slice(begins).join('，')]
}

const empty = new Set(lists['@empty'])
const modest = new RegExp(`^${anyOf('@gone')}|${anyOf('@gone')}$|${anyOf('@boast')}`)
/** 画画一般, 二十六岁, 从小就帮忙 */
const vague = /^.{1,5}(?:一般|不怎么样)$|^(?:今年)?(?:[二三四五]十[一二三四五六七八九]?|[2-5]\d)岁$|^我?(?:从小|平时|有时候?|经常)?[就都也]?帮忙$|^我?想(?:出来|回来|重新)(?:工作|上班|做事)?$/
/** 学历史的: what somebody studies stands elsewhere. */
const studies = /^[我就]?是?(?:(?:读|学(?![校生院]))[^，]{1,8}的|(?:大专|中专|本科|大学|研究生)?学的(?:是.+|.{2,6})|(?:初中|高中|中专|大专|大学|本科)?毕业[就后]?[去进到].{1,6}了|[^，]{2,8}专业(?:毕业)?的?)$/
/** 快递是我弟送的 */
const byOthers = new RegExp(`^.{1,8}[是由归]我?${anyOf('@who')}.{1,6}$`)

/** Whether a resume has a use for it: not for private remarks, modesty, boasts and what others have done. */
export const isOfUse = (part: string) =>
  !isPrivate(part) && !empty.has(part.replace(/^我(?:就?是)?/, '')) && ![vague, modest, studies, byOthers].some(search => search.test(part))

/** 海报是我设计的 */
const mine = new RegExp(`^(.*[^不没])[是由归]我(?:一个人)?(${oneOf([...known['@verb'], ...lists['@deeds'], '管', '来', '弄', '搞', '录'])})?的?$`)

const alsoMine = new RegExp(`^([^我，]{2,8})我(?:也|都|来|自己)+(${oneOf([...known['@verb'], ...lists['@deeds']])})$`)

/** 家长群我管 is 家长群是我管, but 老板找我管 is about the 老板. */
const leftToMe = /^([^我，]{1,8})(?<![是由归让叫派要喊请点找选])(?=我(?:[管弄搞]|负责)$)/

/** 手下有六个店员, 手下二十多人 */
const below = new RegExp(`^手底?下(?:有|[管带]着?)?(?=${amountSource})`)
/** 动火票都要我签字; what a 客户 wants signed is another matter. */
const signed = /^(.*(?:[单票表书证]|合同|报告|方案|文件|计划|图纸|记录))[都也全]*[要得由归]我来?签[字批]$/

/** Turns of speech that say the same the other way round. */
export function turned(said: string, teller: Teller) {
  const part = said.replace(leftToMe, '$1是').replace(below, '管理').replace(signed, '审批$1')
  const isPhrase = (text = '') => !!text && !!phraseAt(text, teller)
  // 后来车队老板让我管调度
  const [, task] = /^(?:后来|之后)?(?:车队|公司|店里|厂里|部门|工地)的?(?:老板|经理|领导|主任)(?:[让叫派]|安排)我去?(.+)$/.exec(part) ?? []
  if (isPhrase(task))
    return task
  const [, all] = /^(.+?)(?<!什么|啥|活)[都全][做干弄]过?$/.exec(part) ?? []
  if (isPhrase(all))
    return all
  const [, able] = /^(.+?)我?[也都]?会了?$/.exec(part) ?? []
  if (isPhrase(able))
    return `会${able}`
  const [, alone] = /^(.+?)[都全][是靠]?自己[来做弄干搞]?的?$/.exec(part) ?? []
  if (alone)
    return isPhrase(alone) ? `自己${alone}` : `独自负责${alone}`
  const [, built = ''] = /^(.+)是我(?:一个人)?[弄搞做建办搭拉]起来的$/.exec(part) ?? []
  if (built)
    return `建起${built.replace(/^我们(.)的/, '$1里的')}`
  // 都是我查出来的
  const [, did] = /^[都全也]*是我(?:一个人|自己)?([^，]{1,4}?)来?的$/.exec(part) ?? []
  if (did)
    return `均由本人${did}`
  // 来料我也验
  const [, done, how = ''] = alsoMine.exec(part) ?? []
  if (done)
    return how + done
  // 师傅退休以后他的活都是我接 says more than whose it was.
  const [, own, verb = ''] = /[以之]后/.test(part) ? [] : mine.exec(part) ?? []
  const what = own?.replace(/^(?:现在|平时|一般|基本上?)/, '').replace(/(?:基本上?|几乎|大部分|主要|[都全也]{1,2})$/, '')
  if (what) {
    const isVague = /^[来弄搞做干跑管]?$/.test(verb)
    const alone = part.includes('我一个人') ? '独自' : ''
    return isVague && isPhrase(what) && !what.includes('、') ? what : alone + (isVague ? '负责' : verb) + what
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
