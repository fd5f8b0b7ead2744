import type { Flag, ListedCampus, OfferInfo } from '../records'
import { addDays, dottedDate, formatDate, oneDay, parseDate, parseLongDate } from '../dates'
import { campusStates } from './states'

/** The industries by which campus recruitments are filtered: `groups` of industries, or `single` ones. */
export const campusIndustries: { id: number, name: string, groups?: string[], single?: string[] }[] = [
  { id: 1, name: '金融', groups: ['金融'] },
  { id: 3, name: '专业服务', groups: ['专业服务'] },
  { id: 5, name: '房地产/建筑', groups: ['房地产与建筑'] },
  { id: 6, name: '制药/医疗', groups: ['医疗健康'] },
  { id: 7, name: '教育培训', groups: ['教育与科研'] },
  { id: 9, name: '汽车', single: ['整车制造', '新能源汽车', '汽车零部件', '汽车销售与服务', '智能驾驶'] },
  { id: 10, name: '电气/机械/制造', groups: ['汽车与机械制造'] },
  { id: 11, name: '消费品', groups: ['消费品', '农林牧渔'] },
  { id: 12, name: '服务业', groups: ['生活服务与旅游'] },
  { id: 13, name: '能源/化工/环保', groups: ['能源与环保', '化工与材料'] },
  { id: 15, name: '钢铁/冶金/新材料', single: ['钢铁', '有色金属', '采矿', '新材料'] },
  { id: 16, name: '军工', single: ['航空航天', '船舶制造'] },
  { id: 2, name: '互联网/IT/电子/通信', groups: ['互联网与软件', '电子与通信'] },
  { id: 4, name: '广告/传媒/文化/体育', groups: ['文化传媒'] },
  { id: 8, name: '交通/物流/贸易/零售', groups: ['交通与物流', '零售与贸易'] },
  { id: 14, name: '政府/非盈利机构/其他', groups: ['政府与公益'] },
]

/** Types of companies, in the order of the filter. */
export const companyTypes = [
  { type: 5, name: '央企' },
  { type: 3, name: '国企' },
  { type: 1, name: '外企' },
  { type: 6, name: '合资' },
  { type: 2, name: '民企' },
  { type: 7, name: '事业单位' },
  { type: 4, name: '政府机关' },
  { type: 8, name: '社会组织' },
  { type: 9, name: '集体所有制' },
  { type: 0, name: '其他' },
]

/** Filters by the state of a campus recruitment: values of `ifDeadline`. */
export const deadlineFilters = [{ id: 0, name: '全部' }, { id: 1, name: '即将截止' }, { id: 2, name: '网申中' }, { id: 3, name: '未开始' }]

export interface CampusFilter { ifDeadline?: number, industryId?: number | '', companyTypeId?: number | '', workCity?: string, companyId?: number }

/** The preview of a shared link to the calendar of campus recruitments. */
export function calendarShareContent(today: string, companies: string[] = []) {
  const [, month, day] = today.split('-').map(Number)
  const names = companies.length ? `${companies.join('、')}等` : ''
  return { title: `${month}月${day}日校招日历已更新，立即前往投递`, text: `${names}校园招聘正在进行中，前往查看并投递`, picture: 'share/campus.svg' }
}

/** The title of a shared link to a student's job offer. */
export const offerTitle = ({ graduationSchool, studentName, offerCompany, jobName }: OfferInfo) =>
  `恭喜${graduationSchool}学校${studentName}同学斩获${offerCompany}${jobName}offer`.replace('同学同学', '同学')

interface Period { gmtStart: string, gmtEnd: string }

/**
 * Whether a campus recruitment takes applications. 0: yes, 1: yes, but it closes within a week, 2: not yet, -1: no
 * longer.
 */
export function deadlineType({ gmtStart, gmtEnd }: Period, today: string, inAWeek: string): ListedCampus['deadlineType'] {
  if (gmtEnd && gmtEnd < today)
    return campusStates.closed
  if (gmtStart > today)
    return campusStates.upcoming
  return gmtEnd && gmtEnd <= inAWeek ? campusStates.closingSoon : campusStates.open
}

export const takesApplications = (state: ListedCampus['deadlineType']) =>
  state === campusStates.open || state === campusStates.closingSoon

/** Says when students can apply for a campus recruitment. */
export const periodText = ({ deadlineType, gmtStart, gmtEnd }: Pick<ListedCampus, 'deadlineType' | 'gmtStart' | 'gmtEnd'>) =>
  deadlineType === campusStates.closed ? '网申已结束' : [gmtStart, gmtEnd].map(date => date ? dottedDate(date) : '暂无').join('-')

/** Sample recruitments stay in the calendar for 20 days after their last day, and start again every 70 days. */
const [daysShownAfterEnd, daysBetweenRounds] = [20, 70]

/**
 * The days on which students can apply. Sample recruitments are moved to later dates, so that the calendar never
 * becomes empty.
 */
export function periodOf({ gmtStart, gmtEnd, ifSample }: Period & { ifSample: Flag }, now: Date): Period {
  if (!ifSample)
    return { gmtStart, gmtEnd }
  const last = gmtEnd ? parseLongDate(gmtEnd) : parseLongDate(gmtStart) + 30 * oneDay
  const over = Math.floor((now.getTime() - last) / oneDay) - daysShownAfterEnd
  if (over <= 0)
    return { gmtStart, gmtEnd }
  const moved = (date: string) =>
    date && formatDate(addDays(parseDate(date), Math.ceil(over / daysBetweenRounds) * daysBetweenRounds))
  return { gmtStart: moved(gmtStart), gmtEnd: moved(gmtEnd) }
}

/** How many campus applications a user can send per day without a job-seeking membership. */
export const freeCampusApplications = 3
