import type { Line } from '../document/line'
import type { Fact } from './facts'
import { isActivity } from '../../../writing/spoken/phrases'
import { isChinese, looksLike, looksLikeAny } from '../words/looksLike'
import { factsIn } from './facts'

/** Whether a text has the name of an organization, a place or a job. */
export const hasKnownName = (text: string) => factsIn(text).some(({ text, field }) => field
  || looksLikeAny(text, 'company', 'school', 'club', 'department', 'role', 'city'))

/** Whether a text describes work, as "换屏换电池" or "Ran the cryostat" below a job. */
export function describesWork(text: string) {
  if (hasKnownName(text))
    return false
  return isChinese(text)
    ? isActivity(text, { groups: [] })
    : / (?!with\b|from\b)[a-z]{4}/.test(text)
}

/** Whether a text tells a story instead of naming a job: "后来当了线长", "跟着老乡在上海做家装", "自己的车". */
export const isNarrative = (text: string) => !/在.{2,20}[做当干]过\D/.test(text)
  && /^(?:后来|一直|先后|以前|到处|跟[着了]?(?![单妆])|[给帮](?!厨)|想找|在[\u4E00-\u9FFF]{2,3}[跑送摆])|^(?:会(?![计展议务员长籍所馆场])|能够?|有)|[做当干学教带升]了(?!么)|[做当干学教带跑习]过|后在|自己的/.test(text)

/** Whether a line names a job: "海底捞 2年 领班", but not "带领6名收银员，负责排班". */
export const namesJob = ({ text, isPoint }: Line) => !isPoint && !/[，,。；;]/.test(text) && factsIn(text).length > 1
  && factsIn(text).some(({ text }) => looksLike.role(text))

/** The facts in the heading of a job. Its description may follow in the same line: 永辉超市 理货员 补货、盘点. */
export function jobFacts(title: string): Fact[] {
  const pieces = title.split(/(?<=[\s，,；;])/)
  const narrative = pieces.findIndex(isNarrative)
  if (narrative >= 0) {
    const text = pieces.slice(narrative).join('').replace(/\s+/g, ' ').trim()
    return [...jobFacts(pieces.slice(0, narrative).join('')), { text, field: 'text' }]
  }
  // The kind of work isn't the employer: "实习 西安曲江宾馆前台".
  const all = factsIn(title).map((fact, index, { length }): Fact =>
    !index && length > 1 && /^(?:实习|兼职|工作)$/.test(fact.text) ? { ...fact, field: 'more' } : fact)
  // The name and phone number of a reference, such as "李经理 13900000000", aren't the job.
  const reference = all.findIndex(({ text }, index) => index > 1 && /^1\d{10}$/.test(text))
  const facts = all.map((fact, index): Fact => reference > 0 && index >= reference - 1 ? { ...fact, field: 'more' } : fact)
  const role = facts.findIndex(({ text, field }) => !field && looksLike.role(text))
  const work = facts.findIndex(({ text, field }, index) =>
    role >= 0 && index > role && !field && isChinese(text) && describesWork(text))
  const isWork = ({ field }: Fact, index: number) => work >= 0 && index >= work && !field
  const text = facts.filter(isWork).map(({ text }) => text).join('，')
  return text ? [...facts.filter((fact, index) => !isWork(fact, index)), { text, field: 'text' }] : facts
}
