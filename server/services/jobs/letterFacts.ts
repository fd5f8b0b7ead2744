import type { Resume, SectionItem, UserJobInfo } from '@domain/records'
import { availability } from '@domain/people/profileText'
import { isLatestBesideWork } from '@domain/resumes/besideWork'
import { isBreak, isFreelance } from '@domain/resumes/breaks'
import { privateRemarks } from '@domain/resumes/privateRemarks'
import { escapeHtml, listMark, plainLines } from '@domain/richText'
import { schools } from '@domain/tables/schools'
import { numbersIn } from '../model/unfounded'
import { jobMeant, openedShop, roleSaid } from '../professions/professions'
import { tellsOf, workWords } from '../professions/workWords'
import { endMonth, hasEnded, isWithin, latestFirst, monthOf } from '../resumes/periods'
import { major as subject } from '../resumes/translation/subjects'
import { stepsFrom } from './match'

/** What is known of a letter's sender, by the names of the gaps in the ready ones. */
export type Facts = Partial<Record<string, string>>

const month = (date = '') => {
  const [year, month] = date.split(/[-.]/).map(Number)
  return year ? `${year}年${month ? `${month}月` : ''}` : ''
}

/** An English name doesn't run into what follows it. */
const apart = (name = '') => name.replace(/[\w)]$/, '$& ')

/** Quotation marks within others are single ones. */
const quoted = (name = '') => `“${name.replaceAll('“', '‘').replaceAll('”', '’')}”`

/** Longer ones tell more than one thing. */
const longestDeed = 60

/** What forms call it. */
const label = /^(?:工作|岗位|项目|主要)(?:内容|描述|职责|业绩)[:：]\s*/

/** What somebody does, and a sentence says as it stands: 现在在家里种地. */
const deeds = /^(?:务农|服役|当兵|教书|代课|打零?工|打扫卫生|开(?!发).*[车机租滴]|[送洗卖跑种养摆打](?!场).{1,2}(?<![员师工手人长生家商理户]))的?$/
const isDeed = (jobName: string) =>
  deeds.test(jobName) || (jobName.startsWith('做') && roleSaid(jobName).endsWith('的工作'))

/** "在鞋厂工作二十二年" tells how long, not what. */
const isLength = (line: string) => /(?:工作|[干做待]|上班)[了过满有近约]*[\d.一二两三四五六七八九十几多]+(?:年|个?月)[多半]?$/.test(line)

/**
 * "企业性质：合资 | 规模：500-999人" or "证明人：王总 139…", as websites and forms write it below a job. "到岗人数：300人",
 * "接听电话：日均120通" and "跨部门：…" are what somebody did.
 */
const jobFact = /证明人|1\d\d(?:[- ]?\d{4}){2}|(?:性质|规模|行业|(?<!跨)部门|科室|床位数|汇报对象|下属(?:人数)?|技术栈?|月薪|离职原因)[:：]/

/** The one that says most: a line with a number in it, which 2026年7月 is none, and what somebody paid to others last. */
function telling(lines: string[]) {
  const counted = lines.filter(line => numbersIn(line.replace(/\d{4}年\d+月/g, '')).length)
  return counted.find(line => !/工资|房租/.test(line)) ?? counted[0] ?? lines[0]
}

const sections = {
  practice: ['companyName', 'jobName', 'jobDescription'],
  project: ['projectName', 'roleInProject', 'projectDescription'],
  research: ['researchName', 'roleInResearch', 'researchDescription'],
  schoolyard: ['activityName', 'roleInActivity', 'activityDescription'],
} as const
type Section = keyof typeof sections
type Info = Partial<Resume['info'][0]>

const linesOf = (text: unknown) => plainLines(text).split(/[\n；;。]/)

/** What somebody has done, the closest to such work first: by its title, or else by the lines that tell of it. */
function entriesFor(wanted: string[], info: Pick<Info, Section>) {
  const stepsTo = stepsFrom(wanted)
  const words = wanted
    .flatMap(name => jobMeant(name) ?? [])
    .flatMap(workWords)
  return (Object.keys(sections) as Section[])
    .flatMap(section => (info[section] ?? []).flatMap((item) => {
      const [name = '', role = '', text = ''] = sections[section].map(field => item[field] as string | undefined)
      const ofWork = linesOf(text).filter(line => tellsOf(line, words)).join('\n')
      // A 志愿者 of a museum guides there. One step away is as good as the very same.
      const whole = { section, item, name, text, steps: Math.max(stepsTo(name + role), 1) }
      return [whole, { ...whole, text: ofWork, steps: 2 }]
    }))
    .sort((a, b) => a.steps === b.steps ? 0 : a.steps - b.steps)
}

/** One line of an entry: "晚市一小时出菜60份". One with a number says most. */
function deedIn(text: unknown) {
  const lines = linesOf(text)
    // Many type a space where a comma belongs.
    .map(line => line.replace(listMark, '').replace(label, '').trim().replace(/(?<=\p{Script=Han})\s+(?=\p{Script=Han})/gu, '，'))
    // Half an English sentence says something else in a Chinese one.
    .filter(line => line.length > 5 && line.length <= longestDeed && /\p{Script=Han}/u.test(line))
  // What went wrong is told when somebody asks, and an illness is their own business.
  const isTrouble = (line: string) =>
    /亏|倒闭|关[了到]|裁[员撤]|因.{1,9}[离辞]职|投诉(?!为零|0|零)/.test(line) || privateRemarks(line).length > 0
  return telling(lines.filter(line => !isLength(line) && !jobFact.test(line) && !isTrouble(line)))
}

/** Nannies often name no employer, and freelancers have none. */
const worksAlone = (companyName: string) => !companyName || isFreelance(companyName)

/** Whoever is still there may have told no end. */
const whenOf = (item?: SectionItem) => item?.endTime || item?.startTime
const latestSchool = (education: SectionItem[] = []) =>
  education.filter(({ schoolName }) => schoolName).toSorted(latestFirst).at(0)

/** "在珠江小馆做厨师"; who has no employer just is one. */
function doing({ companyName, jobName }: SectionItem, over = '') {
  if (companyName && /^(?:联合)?创始人$/.test(jobName))
    return `创办${over}${companyName}`
  // A shop of one's own is where one is.
  const isOwner = openedShop.test(jobName)
  const place = isOwner || worksAlone(companyName) ? '' : `在${companyName}`
  return isOwner || isDeed(jobName)
    ? `${over && '以前'}${place}${jobName.replace(/的$/, '')}`
    : `${place}做${over}${roleSaid(jobName)}`
}

/** Many leave a job and 至今 behind it: those who say 已离职 are there no more, but may work for themselves. */
function ofWork(job: SectionItem, now: number, hasLeft: boolean) {
  if (hasEnded(job, now) || (hasLeft && !worksAlone(job.companyName)))
    return doing(job, '过')
  const hasTitle = roleSaid(job.jobName) === job.jobName && !isDeed(job.jobName) && !worksAlone(job.companyName)
  return hasTitle ? `现在是${job.companyName}的${job.jobName}` : `现在${doing(job)}`
}

/** Some write 无 where there is nothing to say. */
const isNone = (text = '') => /^(?:暂?无)?$/.test(text)

const jobsIn = (practice: SectionItem[] = []) => practice.filter(job => !isNone(job.jobName) && !isBreak(job))

/**
 * What a letter for such work can say of its sender, by the names of the gaps in the ready ones. What no table has in
 * English stands in the English resume, which may be older and know only an earlier school.
 */
export function letterFacts(
  { education = [], practice = [], project = [], research = [], schoolyard = [] }: Info,
  wishes: UserJobInfo | undefined,
  today: string,
  wanted: string[] = [],
  english: Info = {},
): Facts {
  const now = monthOf(today)
  const school = latestSchool(education)
  const major = school?.specialtyName?.replace(/专业$|^暂?无$/, '')
  const jobs = jobsIn(practice).toSorted(latestFirst)
  const isFullTime = !!school && !isLatestBesideWork(school, practice, wishes?.identityType, today)
  // Whoever is still there may have told no end, but began after school.
  const isAtSchool = (job: SectionItem) =>
    isFullTime && isWithin(job, school, now) && !(hasEnded(school, now) && monthOf(job.startTime) > endMonth(school))
  // A waiter who becomes 见习店长 is one now.
  const work = jobs.find(job => !/实习|兼职/.test(job.jobName) && !isAtSchool(job))

  const ofSchool = (school: SectionItem) => {
    const studies = major && `${major}专业`
    return hasEnded(school, now) ? `毕业于${apart(school.schoolName)}${studies}` : `在${school.schoolName}读${studies || '书'}`
  }

  const placeOf = ({ section, name, item }: ReturnType<typeof entriesFor>[0]) => {
    if (section === 'practice')
      return `${doing(item)}时，`
    // Papers and what pupils tell often stand there without any.
    if (isNone(name))
      return ''
    if (section !== 'schoolyard')
      return `在${quoted(name)}里，`
    const isTitle = (text = '') => /[者员长]$/.test(text)
    return isTitle(name) ? `做${name}时，` : `在${name}${isTitle(item.roleInActivity) ? `做${item.roleInActivity}时` : ''}，`
  }
  const deeds = entriesFor(wanted, { practice: jobs, project, research, schoolyard }).filter(({ text }) => deedIn(text))
  // Jobs stand latest first. What a student has done best may stand anywhere among its like.
  const told = deeds.find(({ section, steps, text }) =>
    !work && section === deeds[0].section && steps === deeds[0].steps && numbersIn(deedIn(text)).length) ?? deeds.at(0)
  const deed = deedIn(told?.text)
  const { onceAWeek, internshipStart, internshipEnd } = wishes ?? {}
  const translated = latestSchool(english.education)
  const inEnglish = (field: 'schoolName' | 'specialtyName') =>
    whenOf(translated) === whenOf(school) && !/\p{Script=Han}/u.test(translated?.[field]) ? translated?.[field] : undefined
  return {
    学校: apart(school?.schoolName),
    专业: major,
    毕业时间: month(school?.endTime),
    已毕业: school && hasEnded(school, now) ? '是' : '',
    // Who has gone back to school looks for work as a graduate.
    有工作经验: work && !(isFullTime && !hasEnded(school, now) && hasEnded(work, now)) ? '是' : '',
    一句话介绍自己: work ? ofWork(work, now, availability({}, wishes).startsWith('已离职')) : school && ofSchool(school),
    做过的一件事: told && `${placeOf(told)}${deed}`,
    /** The same, where the letter has just named that job. */
    在那里做过的一件事: told && told.item === work ? deed : undefined,
    每周几天: onceAWeek ? `${onceAWeek}天` : '',
    // What was planned for an earlier internship is over, and asked for again.
    从几月到几月: internshipStart && (monthOf(internshipEnd) > now ? `${month(internshipStart)}到${month(internshipEnd)}` : '【从几月到几月】'),
    University: schools.find(({ name }) => name === school?.schoolName)?.nameEn || inEnglish('schoolName'),
    Major: (major && subject(major, 1)) || inEnglish('specialtyName'),
  }
}

/** "Manage two games" is what somebody does now, and can't follow "One thing I have done". */
const isDone = (line: string) => /^(?:\w+ed|Built|Ran|Won|Wrote|Grew|Cut|Made|Set|Taught|Drew|Held|Kept|Sold|Found|Gave|Took|Brought) /.test(line)

/** What an English letter can say of its sender, by the names of its own gaps: an English resume tells it already. */
export function englishFacts(info: Info, wanted: string[]) {
  const told = entriesFor(wanted, info).flatMap(({ text, steps }) => plainLines(text)
    .split('\n')
    .map(line => line.replace(listMark, '').trim().replace(/\.$/, ''))
    .filter(line => line.length > 15 && line.length <= 160 && isDone(line) && !/\p{Script=Han}/u.test(line))
    .map(line => ({ line, steps })))
  const nearest = told.filter(({ steps }) => steps === told[0].steps).map(({ line }) => line)
  return { 'one thing you did, and how it turned out': telling(nearest) }
}

/** A ready letter with what is known in the place of its gaps. */
export function filledIn(content: string, facts: Facts) {
  // Where the letter has just named that job, the deed doesn't name it again.
  const deed = (content.includes('【一句话介绍自己】') && facts.在那里做过的一件事) || facts.做过的一件事
  const known: Facts = { ...facts, 做过的一件事: deed }
  return content
    // Not every school has majors, not everybody is still there, has an address, or must give notice.
    .replaceAll('【专业】专业', facts.学校 && !facts.专业 ? '' : '【专业】专业')
    .replaceAll('的学生【姓名】', facts.已毕业 ? '毕业的【姓名】' : '的学生【姓名】')
    .replace(/，邮箱：【邮箱】| or at 【Email】/, facts.邮箱 ? '$&' : '')
    .replace('到岗时间可以商量', facts.可以立即到岗 ? '可以立即到岗' : '$&')
    .replace(/My starting date is open to discussion|I am available from 【date】/, facts.可以立即到岗 ? 'I can start immediately' : '$&')
    .replace(/【([^【】]+)】/g, (gap, name) => known[name] ? escapeHtml(known[name]) : gap)
}
