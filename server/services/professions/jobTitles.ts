import { jobMeant, jobsMeant } from './jobsMeant'

/** Texts that describe an activity, and not a job title. */
const activity = /的$|^照顾|^想?(?:[做当炒剪跑搞卖修送烧洗]|打(?!荷)|开(?!发)|干(?![部事])|理(?!财)).*(?<![员师工手人长生家商理徒]|老板)$/
const activityVerb = /^想?(?:[做搞]|当(?![代班地铺]))(?=..)/
/** Turns an activity into a job title: 开货车 into 货运司机, and 当老师 into 老师. Other texts stay as they are. */
export function jobTitleFor(text: string) {
  const isDoing = activity.test(text)
  // 做设计 can mean several jobs.
  if (activityVerb.test(text) && (!isDoing || jobsMeant(text).length > 1))
    return text.replace(activityVerb, '').replace(/的$/, '')
  return (isDoing && jobMeant(text)?.nameThree) || text
}

const workplaces = /^(?:支教|食堂|厨房|后厨|仓库|车间|工地|财务|后勤|办公室|门店|柜台|果园|农场)$/
/** A user who has opened a restaurant is its owner, not a waiter. */
const ownBusiness = /^开.*(?:[店馆铺厂]|超市|公司|诊所|民宿|餐厅|小卖部|工作室)的?$/
/** A role in a form that can follow 做 in a resume: 食堂 becomes 食堂工作, and 卖橙子 becomes 卖橙子的工作. */
export function roleInSentence(role: string) {
  if (ownBusiness.test(role))
    return '老板'
  const title = jobTitleFor(role)
  // 做装修 doesn't mean 装修项目经理.
  const isPromotion = title.endsWith('项目经理') && !role.includes('经理')
  if (!isPromotion && (title !== role || !(workplaces.test(role) || activity.test(role))))
    return title
  return workplaces.test(role) ? `${role}工作` : `${role.replace(/^做|的$/g, '')}的工作`
}
