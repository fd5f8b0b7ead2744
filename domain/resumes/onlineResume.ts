import type { CvBasic, SectionItem, User, UserJobInfo } from '../records'
import { isEmptyHtml } from '../richText'

/** A field without which an employer isn't shown the online resume. */
interface Rule<Entry> {
  field: keyof Entry & string
  name: string
  test: (entry: Entry) => boolean
  /** What the form that holds the field says. */
  message: string
}

const isFilled = (value: unknown) => value !== undefined && value !== null && value !== ''

function needs<Entry extends object>(field: keyof Entry & string, name: string, test: Rule<Entry>['test'] = entry => isFilled(entry[field]), message = `${name}未完善`): Rule<Entry> {
  return { field, name, test, message }
}

export const basicRules: Rule<CvBasic>[] = [
  needs('name', '姓名', ({ name }) => !!name && name !== '姓名', '请输入姓名'),
  needs('headImg', '头像', undefined, '请上传证件照'),
  needs('birthday', '出生年月', undefined, '请选择出生年月'),
  needs('gender', '性别', ({ gender }) => !!gender, '请选择性别'),
  needs('phone', '手机号', undefined, '请输入手机号'),
  needs('email', '邮箱', undefined, '请输入邮箱'),
]

export const personalRules: Rule<User>[] = [
  needs('personalAdvantage', '个人优势', user => !isEmptyHtml(user.personalAdvantage), '请完善个人优势'),
]

/** A rule that only one type of job asks for: 1 full time, 2 internship. */
const forType = (wanted: number, test: Rule<UserJobInfo>['test']) => (info: UserJobInfo) => Number(info.jobType) !== wanted || test(info)

export const jobGoalsRules: Rule<UserJobInfo>[] = [
  needs('jobType', '求职类型', info => !!info.jobType),
  needs('preferenceIndustry', '目标行业'),
  needs('preferenceJob', '期望岗位'),
  needs('preferenceCity', '目标城市'),
  needs('minSalary', '薪资要求', forType(1, info => !!(info.minSalary && info.maxSalary))),
  needs('onceAWeek', '每周实习天数', forType(2, info => !!info.onceAWeek)),
  needs('internshipStart', '实习开始时间', forType(2, info => !!info.internshipStart)),
]

/** What is still a sample's isn't there for an employer. */
export const educationRules: Rule<SectionItem>[] = [
  needs('schoolName', '学校名', item => !item.borrowed && !!item.schoolName),
  needs('specialtyName', '专业'),
  needs('educationBackground', '学历'),
  needs('startTime', '入学时间'),
  needs('endTime', '毕业时间', item => !!(item.ifNow || item.endTime)),
  needs('honor', '描述', item => !item.borrowedText && !isEmptyHtml(item.honor)),
]

/** The first rule that an entry doesn't meet: `firstMissing(basic, basicRules)?.message`. */
export const firstMissing = <Entry extends object>(entry: Entry | null | undefined, rules: Rule<Entry>[]) =>
  rules.find(({ test }) => !test(entry ?? {} as Entry))

/** The same for several entries, of which the first that lacks something decides. */
export const firstMissingIn = <Entry extends object>(entries: Entry[], rules: Rule<Entry>[]) =>
  entries.map(entry => firstMissing(entry, rules)).find(Boolean)

/** All that employers are shown. Personal advantage and intention belong to the account. */
export interface OnlineProfile {
  basic?: CvBasic
  user?: User
  jobInfo?: UserJobInfo | null
  education: SectionItem[]
}

/** What each part still lacks, in the order in which the user is told. */
export function missingParts({ basic, user, jobInfo, education }: OnlineProfile) {
  const unknown = firstMissing(basic, basicRules)
  const unschooled = firstMissingIn(education, educationRules)
  return {
    basic: unknown && `基本信息中${unknown.name}未完善!`,
    personal: firstMissing(user, personalRules) && '个人优势未完善!',
    jobGoals: firstMissing(jobInfo, jobGoalsRules) && '求职意向未完善!',
    education: unschooled && `教育经历中${unschooled.name}未完善!`,
  }
}
