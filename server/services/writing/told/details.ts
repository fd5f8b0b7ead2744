import type { Deed, Teller } from './phrases'
import { escaped, oneOf, wordsIn } from '../wordLists'
import { amountSource, written } from './amounts'
import { isAboutPeople } from './deeds'
import { momentsOf } from './leads'
import { pairsOf } from './spoken'

const liked = new RegExp(`^(.{1,6}?)(?:十分|非常|特别)?${oneOf([...pairsOf('@like').keys()])}$`)
/** 现在自己也能贴了 */
const able = /^(现在)?(?:[我也就都]|自己|一个人)*(?:能|会|可以)(?:自己|独立|单独)?[^\d，]{1,3}了$/
/** 录到手软 tells nothing. */
const exaggerated = /^[\u4E00-\u9FFF]到(?:手软|手抽筋|飞起|想?吐|崩溃)$/
const amounts = new RegExp(amountSource, 'g')
const earns = new RegExp(`^(?:[赚挣拿]|工资)?约?${amountSource}$`)

const isSale = ({ text }: Deed) => /销售|售卖|经营|摆摊|售票/.test(text)

/** Ways to say it that no resume needs. */
const plainer: [RegExp, string][] = [
  [/^用的是?/, '使用'],
  [/^我(?=把)/, ''],
  [/(连续.{1,3}年)(?=先进|优秀|文明|模范|十佳|最佳)/, '$1获评'],
  [/^我?[做搞]的是/, '从事'],
  [/^(?:一|刚)?开始就?一个?人$/, '起初独自一人'],
  [/^写的(?=.+是)/, '撰写的'],
  [/^[一总]共/, '共'],
  [/^[拿得][到过了]{0,2}(?=[^到过了].*(?:[奖冠亚季牌]|能手|标兵|劳模|第[一二三四五六七八九十]))/, '获'],
  [/(?<=^|语)跟(.{2,4})打交道/, '与$1沟通'],
  [/(?<=^|，)跟(?=.{2,4}(?:[谈聊约]|沟通|对接|商量|确认))/, '与'],
  [/(?:了我?去?|^)[跟和与](.{1,4})(?:吵架?|理论)$/, '，与$1交涉'],
  [/赔了我们?(?=\d)/, '获赔'],
  [/^(?:大概|大约|差不多)过(?=[\d一二两三四五六七八九十几])/, '处理约'],
  [/^开的是?(?=.*[车船机]$)/, '驾驶'],
  [/没出过大事故/, '无重大事故'],
  [/^[干做待呆](?:了|过)(?=[^，]*[年月周天]多?(?:，|$))/, '共'],
  [/搞定了?(?=.)/, '解决'],
  [/弄完|搞完|搞定|弄好/g, '完成'],
  [/还是(?=从[\d一二三四五六七八九])/, ''],
  [/(从[^从]+)提到(?=[\d一二三四五六七八九十百])/, '$1提高到'],
]

/** 师傅让我每天练五十次 */
const asked = /^(?:后来|之后)?[^，]{1,5}?[还也就]?(?:[让叫派]|要求|安排)我(?!过去|回[来去])去?(?=.)/
/** 我 belongs to what follows in 我校, 我妈 and 我教的班. */
const belongs = /^(?:[的们校国院司市省县区厂店队班组系家爸妈行爱]|[^是把将在用给]{1,4}的(?!时候))/
/** And to what stands before it in 帮我 and 都点我洗. */
const isObject = /[给让对帮教找跟和比为由是被叫归要喊夸问请留了过]$|[都只就]点$/
/** 厂里就我有证: nobody else. */
const onlyMe = /^[就只]有?我(?!一个人)/

/** 我 goes where it did something. */
export function withoutSelf(text: string) {
  const [, began] = /^我的?(.+)$/.exec(text.replace(asked, '')) ?? []
  const words = wordsIn(began && !belongs.test(began) ? began.replace(/^是/, '') : text.replace(asked, ''))
  return words
    .filter((word, place) => {
      const after = words.slice(place + 1).join('')
      const before = words[place - 1] ?? ''
      if (word !== '我' || !after || isObject.test(words.slice(0, place).join('')))
        return true
      // 主播请假我自己播: without 我 it was the other one.
      return onlyMe.test(before + word + after) || belongs.test(after) || /^(?:自己|顶)/.test(after)
    })
    .join('')
}

/** What tells more of a deed: how much, how often, how it went. */
export function detailOf(text: string, teller: Teller, last?: Deed) {
  const skill = able.exec(text)
  if (skill)
    return `${skill[1] ? '现' : ''}能独立完成`
  const opinion = liked.exec(text)
  if (opinion)
    return opinion[1].endsWith('我') ? '' : `获${opinion[1].replace(/[都全也]$/, '')}好评`
  if (exaggerated.test(text))
    return ''
  const { words, rest } = momentsOf(withoutSelf(text), teller)
  const isOnce = words.some(({ each }) => each)
  const sells = !!last && isSale(last)
  // What somebody earns is no part of a resume, what they sell is.
  if (isOnce && !sells && earns.test(rest) && /[元块钱]$/.test(rest))
    return ''
  const amount = bareAmount(rest.replace(/^一个人(?![\d一二两三四五六七八九十半几])/, '独自'), isOnce || !words.length, last)
  const counted = last && isAboutPeople(last) ? '人' : last?.asks
  const plain = plainer.reduce(
    (said, [search, by]) => said.replace(search, by),
    amount.replace(amounts, one => written(one, { counted: one === amount ? counted : '', sells })),
  )
  const isSingle = /[了过]|最多/.test(rest)
  return words.map(({ text, each }) => (isSingle ? text : each ?? text)).join('') + plain
}

/** 跑客户，一周跑十几家: neither the verb nor the thing has to be said again. */
function bareAmount(text: string, isAlone: boolean, last?: Deed) {
  // 教新来的护士用呼吸机，教了六个: they weren't machines.
  if (!last || !isAlone || (!last.thing && last.text.length > 6))
    return text
  const verb = `(?:${escaped(last.verb)}|[做搞弄])[了过]?`
  const again = new RegExp(`^((?:最多|平均)?(?:一[天周月年晚])?(?:大概|大约|差不多)?)${verb}(?=${amountSource}(?:${escaped(last.thing)})?$)`)
  const thing = last.thing && new RegExp(`(?<=^.*${amountSource})${escaped(last.thing)}$`)
  const bare = text.replace(again, '$1')
  return thing ? bare.replace(thing, '') : bare
}
