import { oneOf } from '../wordLists'
import { lists } from './spoken'

/** How many, as people say it: 大概20个人, 三千多块钱, 100块左右. */
const about = oneOf(lists['@about'].filter(word => !/左右|上下|的样子/.test(word)))
  // 比别的组快半分钟 is no guess.
  .replace('快', '(?<=^|[了有到过经共天周月年晚次，])快')
const figure = `(?:\\d[\\d.,]*${oneOf(['k', 'K', 'w', 'W', '百', '千', '万', '亿'])}?|[零一二两三四五六七八九十百千万亿几半]+)`
const number = `${figure}(?:[到至~-]${figure})?(?:[多来余几][百千万亿]*)?`
// 三百个人名 aren't 300 people.
const measure = oneOf(lists['@measure']).replace('|个人|', '|个人(?![名物口员])|')
export const amountSource = `(?:${about}(?![到了]))?${number}${measure}多?(?:左右|上下|的样子)?`

export const startsWithAmount = new RegExp(`^${amountSource}`)
const anyAmount = new RegExp(`\\d|${number}${measure}|${figure}成`)
/** One of something is a way of speaking. */
export const tellsAmount = (text: string) => anyAmount.test(text.replace(/一(?:[个些点下起直般样定家]|次性)/g, ''))

const duration = new RegExp(`^${number}(?:个半月|个?学期|个?月|个?星期|个?礼拜|周|天|年|个?小时|个钟|分钟)(?!\\d)`)
export const isDuration = (amount: string) => duration.test(amount)

const isMoney = /千|万|\d{4}/

/**
 * The same as a resume writes it. `counted` is what the deed is usually counted in: ten 个 of guests are ten 人; and what
 * is sold brings 元.
 */
export function written(amount: string, { counted = '', sells = false } = {}) {
  const plain = amount
    .replace(new RegExp(`^${about}(?=[\\d零一二两三四五六七八九十百千万几半])`), '约')
    .replace(/^约?(.+?)(?:左右|上下|的样子)/, '约$1')
    .replace(/个(?=人|小时)|号(?=人)/g, '')
    .replace(/个钟头?/g, '小时')
    .replace(/个?(?:星期|礼拜)/g, '周')
    .replace(/块钱/g, '元')
  const inPeople = counted.endsWith('人') ? plain.replace(/个(?!月|半|学期)/, '人') : plain
  return sells || (isMoney.test(inPeople) && !counted.endsWith('块')) ? inPeople.replace('块', '元') : inPeople
}
