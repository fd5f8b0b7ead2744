import type { Resume, SectionItem, UserJobInfo } from '@domain/records'
import { isBreak, isFreelance } from '@domain/resumes/breaks'
import { plainLines } from '@domain/richText'
import { majors } from '@domain/tables/majors'
import { schools } from '@domain/tables/schools'
import { numbersIn } from '../model/unfounded'
import { openedShop, roleSaid } from '../professions/professions'
import { hasEnded, isWithin, monthOf } from '../questions/periods'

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

/** The numbers and marks of a list that was typed by hand. */
const listMark = /^(?:[（(]?\d{1,2}[.．、)）](?!\d)|[\u2460-\u2473•·*-])\s*/

/** What somebody does, and a sentence says as it stands: 现在在家里种地. */
const deeds = /^(?:务农|服役|当兵|教书|代课|打零?工|打扫卫生|开(?!发).*[车机租滴]|[送洗卖跑种养摆打](?!场).{1,2}(?<![员师工手人长生家商理户]))的?$/
const isDeed = (jobName: string) =>
  deeds.test(jobName) || (jobName.startsWith('做') && roleSaid(jobName).endsWith('的工作'))

/** "在鞋厂工作二十二年" tells how long, not what. */
const isLength = (line: string) => /(?:工作|[干做待]|上班)[了过满有近约]*[\d.一二两三四五六七八九十几多]+(?:年|个?月)[多半]?$/.test(line)

/** The one that says most: a line with a number in it. */
const telling = (lines: string[]) => lines.find(line => numbersIn(line).length) ?? lines[0]

type Told = [place: string, text: unknown, job?: SectionItem]

/** One line of an entry: "晚市一小时出菜60份". One with a number says most. */
function deedIn(text: unknown) {
  const lines = plainLines(text)
    .split(/[\n；;。]/)
    // Many type a space where a comma belongs.
    .map(line => line.trim().replace(listMark, '').replace(/(?<=\p{Script=Han})\s+(?=\p{Script=Han})/gu, '，'))
    // Half an English sentence says something else in a Chinese one.
    .filter(line => line.length > 5 && line.length <= longestDeed && /\p{Script=Han}/u.test(line))
  // What went wrong is told when somebody asks.
  return telling(lines.filter(line => !isLength(line) && !/亏|倒闭|关[了到]|裁员|投诉(?!为零|0|零)/.test(line)))
}

/** Nannies often name no employer, and freelancers have none. */
const worksAlone = (companyName: string) => !companyName || isFreelance(companyName)

/** What a letter can say of its sender, by the names of the gaps in the ready ones. */
export function letterFacts(
  { education = [], practice = [], project = [], research = [], schoolyard = [] }: Partial<Resume['info'][0]>,
  wishes: UserJobInfo | undefined,
  today: string,
): Record<string, string | undefined> {
  const now = monthOf(today)
  const end = ({ endTime, ifNow }: SectionItem) => ifNow ? Infinity : monthOf(endTime)
  const latestFirst = (a: SectionItem, b: SectionItem) => end(a) === end(b) ? 0 : end(b) - end(a)
  const [school] = education.filter(({ schoolName }) => schoolName).toSorted(latestFirst)
  const major = school?.specialtyName?.replace(/专业$/, '')
  const jobs = practice.filter(job => job.jobName && job.jobName !== '无' && !isBreak(job)).toSorted(latestFirst)
  const work = jobs.find(job => !/实习|兼职/.test(job.jobName) && !(school && isWithin(job, school, now)))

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
  function ofWork(job: SectionItem) {
    if (hasEnded(job, now))
      return doing(job, '过')
    const hasTitle = roleSaid(job.jobName) === job.jobName && !isDeed(job.jobName) && !worksAlone(job.companyName)
    return hasTitle ? `现在是${job.companyName}的${job.jobName}` : `现在${doing(job)}`
  }
  const ofSchool = ({ schoolName, ...period }: SectionItem) => {
    const studies = major && `${major}专业`
    return hasEnded(period, now) ? `毕业于${apart(schoolName)}${studies}` : `在${schoolName}读${studies || '书'}`
  }

  const told = [
    ...jobs.map((job): Told => [`${doing(job)}时`, job.jobDescription, job]),
    ...project.map(({ projectName, projectDescription }): Told => [`在${quoted(projectName)}里`, projectDescription]),
    ...research.map(({ researchName, researchDescription }): Told => [`在${quoted(researchName)}里`, researchDescription]),
    ...schoolyard.map(({ activityName, activityDescription }): Told =>
      [/[者员长]$/.test(activityName) ? `做${activityName}时` : `在${activityName}`, activityDescription]),
  ]
  const [place, text, job] = told.find(([, text]) => deedIn(text)) ?? []
  const deed = deedIn(text)
  const { onceAWeek, internshipStart, internshipEnd } = wishes ?? {}
  return {
    学校: apart(school?.schoolName),
    专业: major,
    毕业时间: month(school?.endTime),
    已毕业: school && hasEnded(school, now) ? '是' : '',
    // Who has gone back to school looks for work as a graduate.
    有工作经验: work && !(school && !hasEnded(school, now) && hasEnded(work, now)) ? '是' : '',
    一句话介绍自己: work ? ofWork(work) : school && ofSchool(school),
    做过的一件事: deed && `${place}，${deed}`,
    /** The same, where the letter has just named that job. */
    在那里做过的一件事: job && job === work ? deed : undefined,
    每周几天: onceAWeek ? `${onceAWeek}天` : '',
    // What was planned for an earlier internship is over.
    从几月到几月: internshipStart && monthOf(internshipEnd) > now ? `${month(internshipStart)}到${month(internshipEnd)}` : '',
    University: schools.find(({ name }) => name === school?.schoolName)?.nameEn,
    Major: majors.find(({ name }) => name === major)?.nameEn,
  }
}

/** "Manage two games" is what somebody does now, and can't follow "One thing I have done". */
const isDone = (line: string) => /^(?:\w+ed|Built|Ran|Won|Wrote|Grew|Cut|Made|Set|Taught|Drew|Held|Kept|Sold|Found|Gave|Took|Brought) /.test(line)

/** The same for English letters, by their own gaps: what an English resume tells already. */
export function englishFacts({ practice = [], project = [], research = [], schoolyard = [] }: Partial<Resume['info'][0]>) {
  const lines = [...practice, ...project, ...research, ...schoolyard].flatMap(item =>
    plainLines(item.jobDescription ?? item.projectDescription ?? item.researchDescription ?? item.activityDescription)
      .split('\n')
      .map(line => line.trim().replace(listMark, '').replace(/\.$/, ''))
      .filter(line => line.length > 15 && line.length <= 160 && isDone(line) && !/\p{Script=Han}/u.test(line)))
  return { 'one thing you did, and how it turned out': telling(lines) }
}
