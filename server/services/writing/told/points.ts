import type { Deed, Teller } from './phrases'
import type { Point } from './telling'
import { jobMeant, professionOf } from '../../professions/professions'
import { lists as known, reworded } from '../wording'
import { aroundQuotations, oneOf } from '../wordLists'
import { tellsAmount, written } from './amounts'
import { isAboutPeople } from './deeds'
import { pairsOf, questionOf } from './spoken'
import { Telling, textOf } from './telling'

// Questions

const canAsk = ({ lead, deeds, details }: Point) =>
  deeds.length === 1
  && !!deeds[0].asks
  && details.every(detail => /^每[^，]{1,3}$/.test(detail))
  && !lead.some(({ kind, text }) => kind === 'learning' || kind === 'can' || /^(?:有时|偶尔|自学)/.test(text))

/** Leaves room for how much it was. */
function ask(point: Point) {
  const { each, question } = questionOf(point.deeds[0].asks)
  const own = point.lead.find(({ kind }) => kind === 'every')
  const time = point.details.pop() ?? (each && (own?.text ?? each))
  if (each)
    point.lead = point.lead.filter(word => word !== own)
  point.details.push(`${time}【${question}】`)
}

// Lines

const tools = pairsOf('@tools')
const amountOf = (deed: Deed) => written(deed.amount ?? '', { counted: isAboutPeople(deed) ? '人' : deed.asks })

/** 为病人 and 协助翻身 are 协助病人翻身, 为使馆 and 为留学生 are 协助使馆为留学生. */
const joined = (lead: string, deeds: string[]) =>
  /为[^为]+$/.test(lead) && deeds.every(deed => deed.startsWith('协助'))
    ? lead.replace(/为([^为]+)$/, '协助$1') + deeds.map(deed => deed.slice(2)).join('、')
    : lead.replace(/为([^为]{1,8})(?=为)/, '协助$1') + deeds.join('、')

const lineOf = ({ lead, deeds, amount, details }: Point) =>
  [joined(textOf(lead), deeds.map(deed => deed.text + amountOf(deed))) + amount, ...details]
    .filter(Boolean)
    .join('，')
    .replace(/([，、])\1+/g, '$1')
    // Whom one goes with and where is one thing.
    .replace(/((?:陪同?|带领?|接)[^，、]{1,5})、(?=[到去])/, '$1')
    .replace(/，$/, '')
    .replace(/^(?:[也又]|就(?![业医诊读])|还(?![书款原钱车])|然后)/, '')
    .replace(/(?<![\w.])[a-z]+(?![\w.])/g, name => tools.get(name) ?? name)

/** 主要是出海采样 is what they did, 主要是老人 whom they did it for. */
const mainly = new RegExp(`^主要[就都]?是(?!${oneOf([...pairsOf('@people').keys(), ...known['@person']])}|[^，\\n]{0,4}[班人](?:，|$))`)

/** Words mean what they mean in somebody's trade. */
export function tellerOf(job: string): Teller {
  const meant = jobMeant(job)
  const profession = meant && professionOf(meant)
  return { groups: profession ? [profession.nameOne, profession.nameTwo] : [] }
}

/**
 * What somebody tells in their own words, as the points of a resume: nothing is added, and every figure stays.
 *
 * It is read in this order: `parts` cuts sentences at their commas, and leaves out what no resume needs. `leads` takes
 * from the left of a part when, where, with what and for whom it was. `deeds` finds what was done, first in the table
 * (`phrases`); what it doesn't know stays as it was told. `details` puts the rest, how much and how it went, behind its
 * deed. `telling` gathers all that in points, and has a `lastLook` at them. `reworded` polishes the lines.
 *
 * Whoever corrects it begins with a row in told.tsv: what was told, by whom, and the best lines (｜ between them). Most
 * corrections are a row or a word in deeds.tsv.
 */
export function pointsOf(told: string, job: string): string[] {
  const teller = tellerOf(job)
  const tellingOf = (text: string, torn?: string[]) => {
    const telling = new Telling(teller, torn)
    text.split(/[。！？!?\n]|\.(?=\s|$)/).forEach(sentence => telling.sentence(sentence))
    telling.end()
    return telling
  }
  // Behind a number it is who cleans, and not the cleaning.
  const named = told.replace(/(?<=[个名位])(?:保洁|收银|陪护)(?!员)/g, '$&员').replace(/了篇/g, '了一篇')
  const lines = aroundQuotations(named, (text) => {
    const first = tellingOf(text)
    const torn = first.tornIn(first.points.map(lineOf).join('\n'))
    const telling = torn.length ? tellingOf(text, torn) : first
    if (!tellsAmount(text))
      telling.points.filter(point => canAsk(point) && !telling.isAtHome(point)).slice(0, 2).forEach(ask)
    return telling.points.map(lineOf).join('\n')
  })
  return lines.replace(mainly, '').split('\n').filter(Boolean).map(reworded)
}
