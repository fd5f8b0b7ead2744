import type { SuitableCareer } from '@domain/records'
import type { CareerSubject } from './library'
import { subjectKinds } from '@domain/career/subjects'
import { parseOutline } from '@domain/outline'
import { fillPlaceholders } from '@domain/personality/tests'
import { jobs } from '@domain/tables/jobs'
import { interestOf } from '../personality/report'
import { ownJobDataOf } from '../professions/jobData'
import { similarJobs } from '../professions/similarJobs'
import { industryEntries, isSuitableMajor, jobEntries, subjectNamed } from './library'
import texts from './texts/leads.md?raw'

/** A job that may suit the user as an alternative to their goal. */
interface JobLead extends SuitableCareer { id: number }

/** The goals of a career plan, and the letter of the user's strongest interest. */
interface Facts {
  major: string
  industry: string
  job: string
  interest: string
  /** Jobs that the user has had. */
  formerJobs?: (string | undefined)[]
}

const [leads, restricted] = parseOutline(texts, '# *')
const sentences = new Map(leads.below('*').map(({ fields: [reason, text] }) => [reason, text]))
/** Jobs that require a certificate which is only open to certain majors. */
const certifiedJobs = new Set(restricted.below('*')[0].fields[0].split('、'))

const seniorTitles = /经理(?!助理)|总监|主管|首席|高级|[组店校院厂场行]长|(?:护士|厨师|秘书)长|合伙人|(?<!班)主任|架构师/

/** For the job of a leader, the job in which they must have worked before: 厨师 for 厨师长. */
const jobBefore = (name: string) => name.endsWith('长') ? subjectNamed(subjectKinds.job, name.slice(0, -1))?.name : undefined

/** The reasons for suggesting a job, the strongest first. */
function reasons(
  { name: lead, parents }: CareerSubject,
  near: string[],
  industryJobs: string[],
  { major, job, interest }: Facts,
) {
  const first = (name: string) => jobEntries().get(name)?.letters[0]
  const isNear = near.includes(lead)
  const isInIndustry = industryJobs.includes(lead)
  if (isNear && seniorTitles.test(job) && !seniorTitles.test(lead))
    return ['起步']
  return [
    isSuitableMajor(major, lead) && '专业',
    isNear && isInIndustry && !certifiedJobs.has(job) && '行业',
    isNear && first(lead) === interest && first(job) === interest && '兴趣',
    isNear && (parents[1] === subjectNamed(subjectKinds.job, job)!.parents[1] ? '同类' : '相近'),
  ].filter(reason => typeof reason === 'string')
}

/**
 * Suggests up to six other jobs, those with most reasons first. If fewer than three of them are similar to the goal or
 * suit the major, others are added.
 */
export function leadsFor(facts: Facts): JobLead[] {
  const { major, industry, job, formerJobs = [] } = facts
  const groups = similarJobs(jobs[subjectNamed(subjectKinds.job, job)!.id - 1])
    .map(group => group.map(({ nameThree }) => nameThree))
  const [close, near] = [2, 3].map(count => groups.slice(0, count).flat())
  const industryJobs = industryEntries().get(industry)!.jobs
  const hasRightRank = (name: string) => !seniorTitles.test(name) || seniorTitles.test(job)
  const isQualified = (name: string) => {
    const earlierJob = jobBefore(name)
    return isSuitableMajor(major, name) || (earlierJob ? formerJobs.includes(earlierJob) : !certifiedJobs.has(name))
  }
  const isPossible = ({ name, parents }: CareerSubject) =>
    name !== job && !formerJobs.includes(name) && !parents.includes('实习与管培') && hasRightRank(name) && isQualified(name)
  const found = [...new Set([...near, ...industryJobs.filter(name => isSuitableMajor(major, name))])]
    .flatMap(name => subjectNamed(subjectKinds.job, name) ?? [])
    .filter(isPossible)
    .map(lead => ({ ...lead, reasons: reasons(lead, near, industryJobs, facts) }))
    .sort((a, b) => b.reasons.length - a.reasons.length)

  const leads = found.flatMap(({ id, name, reasons }) => {
    const text = sentences.get(reasons[0])
    const [first, second] = ownJobDataOf(jobs[id - 1])?.duties ?? []
    const values = {
      does: `平常${first}、${second}`,
      job,
      major,
      industry,
      interest: interestOf(facts.interest).name,
    }
    const isSimilar = close.includes(name) || isSuitableMajor(major, name)
    return text && first ? { id, name, isSimilar, reason: fillPlaceholders(text, values) } : []
  })
  const similar = leads.filter(({ isSimilar }) => isSimilar)
  const others = leads.filter(({ isSimilar }) => !isSimilar)
  return (similar.length < 3 ? [...similar, ...others].slice(0, 3) : similar.slice(0, 6))
    .map(({ id, name, reason }) => ({ id, name, reason }))
}
