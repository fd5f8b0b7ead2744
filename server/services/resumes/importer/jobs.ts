import type { Fact } from './facts'
import type { Line } from './line'
import { isDeed } from '../../writing/told/phrases'
import { factsIn } from './facts'
import { isChinese, looks } from './looks'

/** Whether a text names somebody, a place or a job. */
export const namesAny = (text: string) => factsIn(text).some(({ text, is }) => is
  || [looks.company, looks.school, looks.club, looks.department, looks.role, looks.city].some(look => look(text)))

/** "换屏换电池" and "Ran the cryostat" below somebody's job are what they did, and name nothing. */
export function tellsWork(text: string) {
  if (namesAny(text))
    return false
  return isChinese(text)
    ? isDeed(text, { groups: [] })
    : / (?!with\b|from\b)[a-z]{4}/.test(text)
}

/** "后来当了线长", "跟着老乡在上海做家装" and "自己的车" tell how it went, and name nothing. */
export const tellsHow = (text: string) => !/在.{2,20}[做当干]过\D/.test(text)
  && /^(?:后来|一直|先后|以前|到处|跟[着了]?(?![单妆])|[给帮](?!厨)|想找|在[\u4E00-\u9FFF]{2,3}[跑送摆])|^(?:会(?![计展议务员长籍所馆场])|能够?|有)|[做当干学教带升]了(?!么)|[做当干学教带跑习]过|后在|自己的/.test(text)

/** "海底捞 2年 领班", but not "带领6名收银员，负责排班" */
export const namesJob = ({ text, isPoint }: Line) => !isPoint && !/[，,。；;]/.test(text) && factsIn(text).length > 1
  && factsIn(text).some(({ text }) => looks.role(text))

/** What names a job. Behind that, the line may go on with the work: 永辉超市 理货员 补货、盘点. */
export function jobFacts(title: string): Fact[] {
  const pieces = title.split(/(?<=[\s，,；;])/)
  const how = pieces.findIndex(tellsHow)
  if (how >= 0) {
    const text = pieces.slice(how).join('').replace(/\s+/g, ' ').trim()
    return [...jobFacts(pieces.slice(0, how).join('')), { text, is: 'text' }]
  }
  // "实习 西安曲江宾馆前台"
  const all = factsIn(title).map((fact, index, { length }): Fact =>
    !index && length > 1 && /^(?:实习|兼职|工作)$/.test(fact.text) ? { ...fact, is: 'more' } : fact)
  // "李经理 13900000000" can tell more of the work, and is no job.
  const witness = all.findIndex(({ text }, index) => index > 1 && /^1\d{10}$/.test(text))
  const facts = all.map((fact, index): Fact => witness > 0 && index >= witness - 1 ? { ...fact, is: 'more' } : fact)
  const role = facts.findIndex(({ text, is }) => !is && looks.role(text))
  const work = facts.findIndex(({ text, is }, index) =>
    role >= 0 && index > role && !is && isChinese(text) && tellsWork(text))
  const isWork = ({ is }: Fact, index: number) => work >= 0 && index >= work && !is
  const text = facts.filter(isWork).map(({ text }) => text).join('，')
  return text ? [...facts.filter((fact, index) => !isWork(fact, index)), { text, is: 'text' }] : facts
}
