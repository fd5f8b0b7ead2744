import type { Teller } from './phrases'
import { withoutPrivate } from '@domain/resumes/privateRemarks'
import { listSign } from '@domain/richText'
import { jobMeant, professionOf } from '../../professions/professions'
import { reworded } from '../wording'
import { aroundQuotations } from '../wordLists'
import { isDeed, written } from './phrases'
import { asking, lists } from './spoken'

const ends = /[。！？!?\n]|\.(?=\s|$)/
const listMark = new RegExp(`(?<![\\w第周])[（(]?(\\d{1,2})[.．、)）](?!\\d)|[\\u2460-\\u2473]|^(?:${listSign}|[\\uE000-\\uF8FF])(?!\\d)`, 'gm')
const between = /[，；;]|,(?!\d)|(?<=[\u4E00-\u9FFF]) +(?=[\u4E00-\u9FFF])/
const lastSound = /(?:[啊呢嘛啦哦呀呗]|(?<![酒网茶书水氧])吧)$/
/** Small words that only carry on, and 我 where it isn't part of 我们, 我妈 or 我教的班. */
const small = new RegExp(`^(?:${[
  '[嗯呃额也又]|那个|就是说?(?![我个])|就(?![业医诊读我])|然后|接着|后来|另外|还有就是|其实|反正|平时|同时|并且?|而且|但是?|不过|所以',
  '还[要得]?(?![书款原钱价有是清])|(?:[我俺咱]|本人)(?![是们的校国院司家爸妈爷奶外老哥姐弟妹]|自己|一个人|[^是把将在用给]{1,4}的)',
].join('|')})+`)

const number = /[\d二两三四五六七八九十百千万几半]/
/** Nobody knows how much of 打算学剪视频 there will be. */
const unsure = /[想学没不]|打算|准备|有时|偶尔/

/** Each point of a list in a line of its own. Its numbers follow each other: 卖车 15、 B1、 and Vue 3.x begin none. */
export function unlisted(text: string) {
  let last = 0
  return text.replace(listMark, (said, number = last + 1) => {
    if (Number(number) !== last + 1)
      return said
    last++
    return '\n'
  })
}

/** Who begins with 我今年45岁 says nothing of their work, nor anything that stays true. */
const age = /^(?:今年|现在|已经)*(?:[2-6]\d|[二三四五六]十[一二三四五六七八九]?)多?周?岁了?$/

/** A sentence is one point, unless it lists deeds and nothing else. */
function linesOf(sentence: string, teller: Teller, place: number) {
  const parts = sentence.split(between)
    .map(part => part.trim().replace(lastSound, ''))
    .map(said => ({ said, bare: said.replace(small, '') }))
    // Later on, an age without 我 or 今年 is that of others.
    .filter(({ said, bare }, index) =>
      bare && !lists['@empty'].includes(bare) && (index || !age.test(bare) || (place && /^[\d二三四五六]/.test(said))))
  const isList = parts.every(({ bare }) => isDeed(bare, teller))
  const lines = parts.map(({ said, bare }, index) => written(isList || !index ? bare : said, teller))
  return isList ? lines : [{ text: lines.map(({ text }) => text).join('，'), asks: lines.at(-1)!.asks }]
}

export function tellerOf(job: string): Teller {
  const meant = jobMeant(job)
  const profession = meant && professionOf(meant)
  return { groups: profession ? [profession.nameOne, profession.nameTwo] : [] }
}

const tools = new Map(lists['@tools'].map(name => [name.toLowerCase(), name]))

/**
 * What somebody tells, as the points of a resume: in their words and their order. Only small words at the beginning go,
 * and known phrases stand in their written form. Whatever isn't sure stays as it was told.
 *
 * Whoever corrects it begins with a row in told.tsv; most corrections are a row or a word in deeds.tsv.
 */
export function pointsOf(told: string, job: string) {
  const teller = tellerOf(job)
  const lines = aroundQuotations(unlisted(told), (text) => {
    const lines = withoutPrivate(text).split(ends).flatMap((sentence, place) => linesOf(sentence, teller, place))
    const open = number.test(text) ? [] : lines.filter(({ text, asks }) => asks && !unsure.test(text)).slice(0, 2)
    return lines.map(line => (open.includes(line) ? asking(line.text, line.asks) : line.text)).join('\n')
  })
  const named = lines.replace(/(?<![\w.])[a-z]+(?![\w.])/g, name => tools.get(name) ?? name)
  return named.split('\n').filter(Boolean).map(reworded)
}
