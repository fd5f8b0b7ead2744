import type { SectionEntry } from '@domain/records'
import type { Applicant } from './applicant'
import { withinQuotes } from '@domain/excerpts'
import { isCareerBreak, isFreelance } from '@domain/resumes/careerBreaks'
import { sections } from '@domain/resumes/sections'
import { plainLines } from '@domain/richText'
import { jobsWorkedAs } from '../career/library'
import { professionOf } from '../professions/internships'
import { jobMeant } from '../professions/jobsMeant'
import { roleInSentence } from '../professions/jobTitles'
import { jobDistance } from '../professions/similarJobs'
import { endMonth, hasEnded, isInHolidays, monthOf } from '../resumes/periods'
import { categoryOf, majorsOf } from './studies'

/** A topic before it is combined with general conditions and facts. */
export interface TopicDraft {
  conditions?: Record<string, unknown>
  facts?: Record<string, string | undefined>
  text?: unknown
  /** Whether the applicant can talk about this topic to show that they meet a requirement. */
  isStory?: boolean
}

const owners = /创始人|老板|合伙人|自由|个体|法人|总经理|店主|founder|owner|freelance/i
const alone = /独立|个人|唯一|independent|solo/i
const minorRoles = /^(?:成员|组员|队员|参与者|参与人|member|participant)$|^(?:独立|个人|独自)?(?:完成|参与|制作)$/i
const leaders
  = /负责人|队长|组长|部长|主席|会长|社长|团长|班长|书记|主管|店长|领班|leader|captain|president|head of|supervisor/i
/** Organisations: 学生会, but not 运动会. */
const organisations = /(?:(?<!运动|双选|招聘|音乐|晚)[会社团队部]|中心|协会|工作室|club|union|society|team)$/i
const internships = /实习|intern/i

const hasLed = (role = '', text: unknown = '') =>
  leaders.test(role) || /(?:带领|管理|指导(?!下))\D{0,4}\d+\s*[人名位]/.test(plainLines(text))

function projectTopic(section: 'project' | 'research' | 'pioneer', item: SectionEntry, { now }: Applicant): TopicDraft {
  const { name: nameField, role: roleField = '', text: textField } = sections[section]
  const { [nameField]: name = '', [roleField]: role, [textField]: text } = item
  const isResearch = section === 'research'
  const isThesis = isResearch && /论文|毕业设计|thesis/i.test(`${name}${role}${text}`)
  return {
    isStory: true,
    conditions: {
      有项目: true,
      有研究: isResearch,
      写了论文: isThesis,
      已结束: hasEnded(item, now),
      多人完成: role && !alone.test(role),
      有分工: role && !minorRoles.test(role),
      带过人: hasLed(role, text),
    },
    facts: {
      project: name,
      scene: `“${withinQuotes(name)}”`,
      research: isResearch ? name : undefined,
      thesis: isThesis ? name.replace(/[《》]|^毕业论文：/g, '') : undefined,
    },
    text,
  }
}

export const projectTopics = (applicant: Applicant) =>
  (['project', 'research', 'pioneer'] as const).flatMap(section =>
    applicant.items(section)
      .filter(item => item[`${section}Name`])
      .map(item => projectTopic(section, item, applicant)))

/**
 * Whether the wanted job belongs to another category than this entry of the resume, and isn't similar. An entry such as
 * 炊事员兼司机 counts as two jobs.
 */
function isOtherField({ companyName, jobName: titles = '' }: SectionEntry, { target, category, info }: Applicant) {
  const wanted = jobMeant(target.jobName)!
  return category && !internships.test(target.jobName) && titles.split(/兼(?!职)|[、/]/).every((jobName: string) => {
    const had = jobsWorkedAs({ companyName, jobName }, majorsOf(info.education))
    return had.length && had.every(job => professionOf(job).nameOne !== category && jobDistance(wanted, job) > 1)
  })
}

/** Whether the applicant has worked in the wanted field since this job. */
function hasChangedField({ startTime: before }: SectionEntry, applicant: Applicant) {
  return applicant.works.some(item =>
    monthOf(item.startTime) > monthOf(before)
    && categoryOf(item.jobName) && !internships.test(item.jobName ?? '') && !isOtherField(item, applicant))
}

/** The months between a job and the next entry. If the end of the job is only a year, that means December. */
function gapAfter(item: SectionEntry, { dated, now }: Applicant) {
  const end = monthOf(item.endTime?.replace(/^\d{4}$/, '$&-12'))
  const isCovered = dated.some(other =>
    other !== item && monthOf(other.startTime) <= end && (other.ifNow || endMonth(other) > end))
  const next = Math.min(...dated.map(({ startTime }) => monthOf(startTime)).filter(time => time >= end))
  const isOver = next <= now
  const gap = hasEnded(item, now) && !isCovered ? (isOver ? next - end - 1 : now - end) : 0
  return { gap, isOver, isLongAgo: isOver && now - next > 36 }
}

/** Formats a number of months as "8 个月" or "9 年". */
function timeText(months: number, inEnglish: boolean) {
  const years = Math.floor(months / 12)
  return years > 1 ? `${years} ${inEnglish ? 'years' : '年'}` : `${months} ${inEnglish ? 'months' : '个月'}`
}

/**
 * The topics of a job: the job itself, a very short stay, and the gap after the job. The last two are left out if there
 * was none.
 */
function topicsOfJob(item: SectionEntry, applicant: Applicant): TopicDraft[] {
  const { target: { companyName: employer, inEnglish }, now, info, works, isAtSchool } = applicant
  const { companyName = '', jobName: job = '', jobDescription: text } = item
  const isOwn = isFreelance(companyName)
  const company = !isOwn ? companyName : inEnglish ? 'your own business' : '自由职业期间'
  // A later entry for the same company means that the applicant was promoted and hasn't left the company.
  const hasStayed = works.some(other =>
    other.companyName === companyName && (other.ifNow || monthOf(other.endTime) > monthOf(item.endTime)))
  const hasLeft = hasEnded(item, now) && !hasStayed
  const isInternship = internships.test(job) || isAtSchool(item)
  const facts = { company, job: roleInSentence(job), scene: company }
  // Owners have no boss, and can't resign.
  const isEmployed = !owners.test(facts.job) && !isOwn && !/^(?:自[家己]|我家|家里)/.test(company)
  const conditions = {
    有工作: true,
    有上级: isEmployed,
    已离开: hasLeft && isEmployed,
    是实习: isInternship,
    正式工作: !isInternship,
    辞职: hasLeft && !isInternship && isEmployed,
    目标方向不同: isOtherField(item, applicant) && !hasChangedField(item, applicant),
    不是原公司: employer && !isOwn && !company.includes(employer) && !employer.includes(company),
    带过人: hasLed(job, text),
  }
  const topics: TopicDraft[] = [{ isStory: true, conditions, facts, text }]
  if (isOwn)
    return topics

  const months = monthOf(item.endTime) - monthOf(item.startTime)
  if (hasLeft && item.startTime && [1, 2].includes(months) && !isInHolidays(item)) {
    topics.push({
      conditions: { ...conditions, 短期: true, 只有一个月: months === 1 },
      facts: { ...facts, months: String(months) },
      text,
    })
  }
  const { gap, isOver, isLongAgo } = gapAfter(item, applicant)
  // A gap that ended more than three years ago only matters if it took a year.
  if (gap >= (isLongAgo ? 12 : 3)) {
    topics.push({
      conditions: { ...conditions, 时间空档: true, 没说原因: !info.practice?.some(isCareerBreak), 多年空档: !isOver && gap >= 24 },
      facts: { ...facts, gap: timeText(gap, inEnglish) },
    })
  }
  return topics
}

/** Jobs that ended ten years ago aren't asked about if the applicant has since worked in the wanted field. */
const isOutdated = (item: SectionEntry, applicant: Applicant) =>
  hasEnded(item, applicant.now - 120) && hasChangedField(item, applicant)

export const jobTopics = (applicant: Applicant) =>
  applicant.works.filter(item => !isOutdated(item, applicant)).flatMap(item => topicsOfJob(item, applicant))

export const clubTopics = ({ items, now, isAtSchool }: Applicant) =>
  items('schoolyard').filter(({ activityName }) => activityName).map((item): TopicDraft => {
    const { activityName: club = '', roleInActivity: clubRole, activityDescription: text } = item
    return {
      isStory: true,
      conditions: {
        活动角色: clubRole,
        是组织: organisations.test(club),
        带过人: hasLed(clubRole, text),
        在校期间: isAtSchool(item) && !isInHolidays(item),
        已离开: hasEnded(item, now),
      },
      facts: { club, clubRole, scene: club },
      text,
    }
  })
