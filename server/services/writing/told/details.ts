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
  [/^写的(?=.+是)/, '撰写的'],
  [/^[一总]共/, '共'],
  [/^拿到?了?(?=.*奖)|^得了?(?=.*奖)/, '获'],
  [/^[干做待呆](?:了|过)(?=[^，]*[年月周天])/, '共'],
  [/搞定了?(?=.)/, '解决'],
  [/弄完|搞完|搞定|弄好/g, '完成'],
  [/(从[^从]+)提到(?=[\d一二三四五六七八九十百])/, '$1提高到'],
]

/** 我 goes where it did something: not in 我教的班, 我校 and 帮我. */
const withoutSelf = (text: string) => {
  const words = wordsIn(text.replace(/^我(?![们校国院司市省县区厂店队班组系家爸妈行爱]|.{1,4}的)/, ''))
  return words
    .filter((word, place) => {
      const [before = '', after = ''] = [words[place - 1], words.slice(place + 1).join('')]
      return word !== '我' || /[给让对帮教找跟和比为由是被叫归]$/.test(before) || /^[们校国院司市省县区厂店队班组系家爸妈]|^.{1,4}的/.test(after)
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
    return opinion[1].endsWith('我') ? '' : `获${opinion[1]}好评`
  if (exaggerated.test(text))
    return ''
  const { words, rest } = momentsOf(withoutSelf(text), teller)
  const isOnce = words.some(({ each }) => each)
  const sells = !!last && isSale(last)
  // What somebody earns is no part of a resume, what they sell is.
  if (isOnce && !sells && earns.test(rest) && /[元块钱]$/.test(rest))
    return ''
  const amount = bareAmount(rest.replace(/^一个人/, '独自'), isOnce || !words.length, last)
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
  if (!last || !isAlone)
    return text
  const verb = `(?:${escaped(last.verb)}|[做搞弄])[了过]?`
  const again = new RegExp(`^((?:最多|平均)?(?:一[天周月年晚])?)${verb}(?=${amountSource}(?:${escaped(last.thing)})?$)`)
  const thing = last.thing && new RegExp(`(?<=^.*${amountSource})${escaped(last.thing)}$`)
  const bare = text.replace(again, '$1')
  return thing ? bare.replace(thing, '') : bare
}
