import type { SectionItem } from '../records'

/** Some write down how they work where others have an employer, or 无. */
export const isFreelance = (companyName = '') =>
  /^(?:自由(?:职业|职业者|撰稿|接单)?|自雇|个体(?:户|经营|工商户)?|自己(?:干|做|开店|接活|接单)?|独立接单|在家接单|暂?无|freelance|self-employed)$/i.test(companyName.trim())

/** 照顾老人 is why somebody had no job, or the job itself. */
const isEmployer = (companyName: string) => /(?:[院园司班所校]|中心|家政|.{3}家)$/.test(companyName)

/** Some write down as a job why they had none. */
export function isBreak({ companyName = '', jobName = '' }: Partial<SectionItem>) {
  const said = jobName || companyName
  return /全职(?:妈妈|爸爸|宝妈|太太|主妇|在家)|回归家庭|育儿(?![嫂师员])|备考|待业|待安置|休养|^因病|^(?:因|由于)?身体原因|career break/i.test(said)
    || /^(?:在家)?(?:(?:家庭)?主妇|宝妈|[带看]娃|陪读(?:妈妈)?|休?产假|[养生]病|[失无]业|考[研公]|求职中?|找工作)$/.test(said)
    || (!isEmployer(companyName) && /照顾[家孩老父母]|带孩子|(?:照顾|带)小孩$|全职带娃/.test(said))
    || (/^(?:暂?无)?$/.test(companyName) && /^(?:暂?无$|照顾)/.test(said))
}

/** An entry of any section that tells of nothing somebody has done: some write 无 where they are asked for a project. */
export const isEmpty = (item: Partial<SectionItem>) =>
  isBreak(item) || ['project', 'research', 'pioneer', 'activity'].some(what => /^暂?无$/.test(item[`${what}Name`] ?? ''))
