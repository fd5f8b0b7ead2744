import type { SectionEntry } from '../records'

/** Whether a company name only says that the user is self-employed, or 无 (none). */
export const isFreelance = (companyName = '') =>
  /^(?:自由(?:职业|职业者|撰稿|接单)?|自雇|个体(?:户|经营|工商户)?|自己(?:干|做|开店|接活|接单)?|独立接单|在家接单|暂?无|freelance|self-employed)$/i.test(companyName.trim())

/** Whether a company name is that of an employer, such as a care home. Then 照顾老人 is a job, not a career break. */
const isEmployer = (companyName: string) => /(?:[院园司班所校]|中心|家政|.{3}家)$/.test(companyName)

/** Whether an entry is a career break: some users enter the reason, such as 全职妈妈, like a job. */
export function isCareerBreak({ companyName = '', jobName = '' }: Partial<SectionEntry>) {
  const title = jobName || companyName
  return /全职(?:妈妈|爸爸|宝妈|太太|主妇|在家)|回归家庭|育儿(?![嫂师员])|备考|待业|待安置|休养|^因病|^(?:因|由于)?身体原因|career break/i.test(title)
    || /^(?:在家)?(?:(?:家庭)?主妇|宝妈|[带看]娃|陪读(?:妈妈)?|休?产假|[养生]病|[失无]业|考[研公]|求职中?|找工作)$/.test(title)
    || (!isEmployer(companyName) && /照顾[家孩老父母]|带孩子|(?:照顾|带)小孩$|全职带娃/.test(title))
    || (/^(?:暂?无)?$/.test(companyName) && /^(?:暂?无$|照顾)/.test(title))
}

/** Whether an entry contains no experience: it is a career break, or the user has entered 无 (none) as its name. */
export const hasNoExperience = (item: Partial<SectionEntry>) =>
  isCareerBreak(item)
  || [item.projectName, item.researchName, item.pioneerName, item.activityName].some(name => /^暂?无$/.test(name ?? ''))
