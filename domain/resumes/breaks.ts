import type { Resume, SectionItem } from '../records'
import type { SectionKey } from './sections'
import { isEmptyHtml } from '../richText'
import { sections } from './sections'

/** Some write 无 where there is nothing to say. */
const isNone = (text: string) => /^暂?无。?$/.test(text.replace(/<[^<>]*>|\s/g, ''))

/** Some write down how they work where others have an employer, or 无. */
export const isFreelance = (companyName = '') =>
  isNone(companyName) || /^(?:自由(?:职业|职业者|撰稿|接单)?|自雇|个体(?:户|经营|工商户)?|自己(?:干|做|开店|接活|接单)?|独立接单|在家接单|freelance|self-employed)$/i.test(companyName.trim())

/** 照顾老人 is why somebody had no job, or the job itself. */
const isEmployer = (companyName: string) => /(?:[院园司班所校]|中心|家政|.{3}家)$/.test(companyName)

/** Some write down as a job why they had none. */
export function isBreak({ companyName = '', jobName = '' }: Partial<SectionItem>) {
  const said = jobName || companyName
  return /全职(?:妈妈|爸爸|宝妈|太太|主妇|在家)|回归家庭|育儿(?![嫂师员])|备考|待业|待安置|休养|^因病|^(?:因|由于)?身体原因|career break/i.test(said)
    || /^(?:在家)?(?:(?:家庭)?主妇|宝妈|[带看]娃|陪读(?:妈妈)?|休?产假|[养生]病|[失无]业|考[研公]|求职中?|找工作)$/.test(said)
    || (!isEmployer(companyName) && /照顾[家孩老父母]|带孩子|(?:照顾|带)小孩$|全职带娃/.test(said))
    || ((!companyName || isNone(companyName)) && (isNone(said) || said.startsWith('照顾')))
}

/** What a resume tells, without 无 and entries that say no more. */
export function withoutNone(info: Resume['info'][0]): Resume['info'][0] {
  const said: typeof info = JSON.parse(JSON.stringify(info), (_, value) => typeof value === 'string' && isNone(value) ? '' : value)
  return Object.fromEntries(Object.entries(said).map(([key, items]) => {
    const { name, role = name, text } = sections[key as SectionKey]
    const telling = [name, role, text, 'educationBackground', 'skillorcertInfoEntityList']
    return [key, items.filter((item: SectionItem) => telling.some(field => !isEmptyHtml(item[field])))]
  })) as typeof info
}
