import type { CvBasic, Resume, SectionEntry, User, UserJobInfo } from '../records'
import { addMonths, formatDate } from '../dates'
import { jobTypeCodes } from '../jobs/states'
import { isEmptyHtml } from '../richText'
import { isEmail } from '../validators'
import { isBelowMajors } from './resumeCodes'
import { ownSummary } from './strengths'

/** A field that must be filled in before employers can see the online resume. */
interface Rule<Entry> {
  field: keyof Entry & string
  /** Label of the field in its form. */
  name: string
  test: (entry: Entry) => boolean
  /** Error message in the form. */
  message: string
}

const isFilled = (value: unknown) => value !== undefined && value !== null && value !== ''

function required<Entry extends object>(
  field: keyof Entry & string,
  name: string,
  test: Rule<Entry>['test'] = entry => isFilled(entry[field]),
  message = `${name}未完善`,
): Rule<Entry> {
  return { field, name, test, message }
}

/** Old resumes have the placeholder "姓名" as their name. */
export const hasName = ({ name }: Pick<CvBasic, 'name'>) => !!name && name !== '姓名'

export const basicRules: Rule<CvBasic>[] = [
  required('name', '姓名', hasName, '请输入姓名'),
  required('headImg', '头像', undefined, '请上传证件照'),
  required('birthday', '出生年月', undefined, '请选择出生年月'),
  required('gender', '性别', ({ gender }) => !!gender, '请选择性别'),
  required('phone', '手机号', undefined, '请输入手机号'),
  required('email', '邮箱', undefined, '请输入邮箱'),
  required('email', '邮箱', ({ email }) => !email || isEmail(email), '请输入正确的邮箱'),
]

const { fullTime, internship, campus } = jobTypeCodes

/** Applies a rule only if the user looks for one of these types of jobs. */
const forTypes = (jobTypes: number[], test: Rule<UserJobInfo>['test']) => (info: UserJobInfo) => !jobTypes.includes(Number(info.jobType)) || test(info)

/** Job preferences that employers need to see. */
export const jobGoalsRules: Rule<UserJobInfo>[] = [
  required('preferenceJob', '期望职位', undefined, '期望岗位未完善'),
  required('preferenceCity', '目标城市'),
  required('minSalary', '薪资要求', forTypes([fullTime], info => !!(info.minSalary && info.maxSalary))),
  required('onceAWeek', '每周实习', forTypes([internship], info => !!info.onceAWeek)),
  required('internshipStart', '开始时间', forTypes([internship], info => !!info.internshipStart)),
]

const industryRule = required<UserJobInfo>('preferenceIndustry', '目标行业')

/** Job preferences that are required to create an online resume. Users can add all others later. */
export const firstGoalsRules = [industryRule, ...jobGoalsRules.filter(({ field }) => /^preference|Salary$/.test(field))]

/** Job preferences that are required when the user edits them later. */
export const allGoalsRules = [
  required<UserJobInfo>('jobType', '求职类型', info => !!info.jobType),
  industryRule,
  ...jobGoalsRules,
  required('jobState', '求职状态', forTypes([fullTime, campus], info => !!info.jobState)),
  required('toWorkDate', '到岗时间', forTypes([fullTime], info => !!info.toWorkDate)),
  required('internshipEnd', '结束时间', forTypes([internship], info => !!info.internshipEnd)),
]

/** Whether the user left this school over three years ago. Employers then don't expect details such as courses. */
const leftLongAgo = ({ endTime, ifNow }: SectionEntry) =>
  !ifNow && !!endTime && endTime < formatDate(addMonths(new Date(), -36)).slice(0, 7)

/** Employers don't see content that still comes from a sample, so it counts as missing. */
export const educationRules: Rule<SectionEntry>[] = [
  required('schoolName', '学校名', item => !item.borrowed && !!item.schoolName),
  required('specialtyName', '专业', item => !!item.specialtyName || isBelowMajors(item.educationBackground)),
  required('educationBackground', '学历'),
  required('startTime', '入学时间'),
  required('endTime', '毕业时间', item => !!(item.ifNow || item.endTime)),
  required('honor', '描述', item => leftLongAgo(item) || (!item.borrowedText && !isEmptyHtml(item.honor))),
]

/** The rules that an entry doesn't meet. */
export const missingIn = <Entry extends object>(entry: Entry | null | undefined, rules: Rule<Entry>[]) =>
  rules.filter(({ test }) => !test(entry ?? {} as Entry))

/** The rules that at least one of the entries doesn't meet. */
export const missingInAll = <Entry extends object>(entries: Entry[], rules: Rule<Entry>[]) =>
  rules.filter(({ test }) => entries.some(entry => !test(entry)))

/** Everything about a user that employers see. */
export interface OnlineProfile {
  basic?: CvBasic
  user?: User
  jobInfo?: UserJobInfo | null
  resume?: Pick<Resume, 'info' | 'sort'>
}

const partLabels = { basic: '基本信息', personal: '个人优势', jobGoals: '求职意向', education: '教育经历' }

/** The labels of the missing fields in each part. */
export const missingFields = ({
  basic,
  user,
  jobInfo,
  resume,
}: OnlineProfile): Record<keyof typeof partLabels, string[]> => {
  const names = (missing: { name: string }[]) => missing.map(({ name }) => name)
  return {
    basic: names(missingIn(basic, basicRules)),
    personal: [user?.personalAdvantage, resume && ownSummary(resume)].every(isEmptyHtml) ? ['个人优势'] : [],
    jobGoals: names(missingIn(jobInfo, jobGoalsRules)),
    education: names(missingInAll(resume?.info[0].education ?? [], educationRules)),
  }
}

/** A sentence that lists all missing fields; undefined if there are none. */
export function describeMissingFields(profile: OnlineProfile) {
  const missing = Object.entries(missingFields(profile)).filter(([, names]) => names.length).map(([part, names]) => {
    const title = partLabels[part as keyof typeof partLabels]
    return part === 'personal' ? title : `${title}中${names.join('、')}`
  })
  return missing.length ? `${missing.join('，')}未完善!` : undefined
}
