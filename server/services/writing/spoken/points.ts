import type { Author } from './phrases'
import { withoutPrivate } from '@domain/resumes/privateRemarks'
import { listSign } from '@domain/richText'
import { professionOf } from '../../professions/internships'
import { jobMeant } from '../../professions/jobsMeant'
import { reworded } from '../wording/reworded'
import { aroundQuotations } from '../wordLists'
import { isActivity, writtenForm } from './phrases'
import { lists, withQuestion } from './table'

const sentenceEnd = /[。！？!?\n]|\.(?=\s|$)/
/** The sign or number before a list item: "1.", "（2）", "•". */
const listMark = new RegExp(`(?<![\\w第周])[（(]?(\\d{1,2})[.．、)）](?!\\d)|[\\u2460-\\u2473]|^(?:${listSign}|[\\uE000-\\uF8FF])(?!\\d)`, 'gm')
/** Commas and semicolons, and a space between Chinese characters, which many people type instead. */
const clauseEnd = /[，；;]|,(?!\d)|(?<=[\u4E00-\u9FFF]) +(?=[\u4E00-\u9FFF])/
/** A particle at the end, which only belongs in speech: 挺忙的呢. */
const finalParticle = /(?:[啊呢嘛啦哦呀呗]|(?<![酒网茶书水氧])吧)$/
/** Filler words at the beginning, and 我 unless it is part of 我们, 我妈 or 我教的班. */
const fillers = new RegExp(`^(?:${[
  '[嗯呃额也又]|那个|就是说?(?![我个])|就(?![业医诊读我])|然后|接着|后来|另外|还有就是|其实|反正|平时|同时|并且?|而且|但是?|不过|所以',
  '还[要得]?(?![书款原钱价有是清])|(?:[我俺咱]|本人)(?![是们的校国院司家爸妈爷奶外老哥姐弟妹]|自己|一个人|[^是把将在用给]{1,4}的)',
].join('|')})+`)

const number = /[\d二两三四五六七八九十百千万几半]/
/**
 * Signs that an activity is only planned, denied or occasional, as in 打算学剪视频. The draft doesn't ask the user for a
 * number there.
 */
const uncertainActivity = /[想学没不]|打算|准备|有时|偶尔/

/**
 * Puts each list item on a line of its own. The items' numbers must be in order, so that 卖车 15、 or Vue 3.x begin no
 * item.
 */
export function splitPoints(text: string) {
  let last = 0
  return text.replace(listMark, (match, number = last + 1) => {
    if (Number(number) !== last + 1)
      return match
    last++
    return '\n'
  })
}

/** The user's own age, as in 我今年45岁, says nothing about their work. */
const ownAge = /^(?:今年|现在|已经)*(?:[2-6]\d|[二三四五六]十[一二三四五六七八九]?)多?周?岁了?$/

/** The lines for a sentence: one for each activity that it lists, as in 端盘子，洗碗, or else a single one. */
function linesOf(sentence: string, author: Author, place: number) {
  const parts = sentence.split(clauseEnd)
    .map(part => part.trim().replace(finalParticle, ''))
    .map(original => ({ original, cleaned: original.replace(fillers, '') }))
    // After the first sentence, an age without 我 or 今年 is the age of other people.
    .filter(({ original, cleaned }, index) =>
      cleaned && !lists['@empty'].includes(cleaned) && (index || !ownAge.test(cleaned) || (place && /^[\d二三四五六]/.test(original))))
  const isList = parts.every(({ cleaned }) => isActivity(cleaned, author))
  const lines = parts.map(({ original, cleaned }, index) => writtenForm(isList || !index ? cleaned : original, author))
  return isList ? lines : [{ text: lines.map(({ text }) => text).join('，'), asks: lines.at(-1)!.asks }]
}

export function authorWithJob(job: string): Author {
  const knownJob = jobMeant(job)
  const profession = knownJob && professionOf(knownJob)
  return { groups: profession ? [profession.nameOne, profession.nameTwo] : [] }
}

const tools = new Map(lists['@tools'].map(name => [name.toLowerCase(), name]))

/**
 * Turns what a user says about their work into lines of a resume, in their own words and order. Filler words are
 * removed, and known phrases get their written form. Whatever isn't certain stays as it is.
 *
 * To correct the result, first add a row to examples.tsv, which contains the test cases. Most corrections are a row or
 * a word in phrases.tsv.
 */
export function pointsOf(spoken: string, job: string) {
  const author = authorWithJob(job)
  const lines = aroundQuotations(splitPoints(spoken), (text) => {
    const lines = withoutPrivate(text).split(sentenceEnd).flatMap((sentence, place) => linesOf(sentence, author, place))
    const unclear = number.test(text)
      ? []
      : lines.filter(({ text, asks }) => asks && !uncertainActivity.test(text)).slice(0, 2)
    return lines.map(line => (unclear.includes(line) ? withQuestion(line.text, line.asks) : line.text)).join('\n')
  })
  const withToolNames = lines.replace(/(?<![\w.])[a-z]+(?![\w.])/g, name => tools.get(name) ?? name)
  return withToolNames.split('\n').filter(Boolean).map(reworded)
}
