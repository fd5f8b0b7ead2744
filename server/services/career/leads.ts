import type { Suggested } from '@domain/records'
import type { Subject } from './library'
import { marked } from '@domain/marked'
import { filledIn } from '@domain/personality/tests'
import { jobs } from '@domain/tables/jobs'
import { interestOf } from '../personality/report'
import { nearJobs, ownWorkOf } from '../professions/professions'
import { fits, industryEntries, jobEntries, subjectNamed } from './library'
import texts from './texts/leads.md?raw'

interface JobLead extends Suggested { id: number }

/** What leads follow from: the three goals, and the letter of the user's strongest interest. */
interface Facts {
  major: string
  industry: string
  job: string
  interest: string
  /** Jobs that the user knows from inside. */
  hasBeen?: (string | undefined)[]
}

const [leads, closed] = marked(texts, '# *')
const sentences = new Map(leads.below('*').map(({ fields: [reason, text] }) => [reason, text]))
/** Jobs with a certificate for which only certain majors may sit. */
const certified = new Set(closed.below('*')[0].fields[0].split('、'))

const ranks = /经理(?!助理)|总监|主管|首席|高级|[组店校院厂场行]长|(?:护士|厨师|秘书)长|合伙人|(?<!班)主任|架构师/

/** What those do whom a job leads, where it is a job of its own: 厨师 for 厨师长. Nobody leads what they never did. */
const craftOf = (name: string) => name.endsWith('长') ? subjectNamed(3, name.slice(0, -1))?.name : undefined

/** Why a job is worth a look beside the one that is aimed at: every reason that holds, the strongest first. */
function reasons({ name: lead, parents }: Subject, near: string[], hired: string[], { major, job, interest }: Facts) {
  const first = (name: string) => jobEntries().get(name)?.letters[0]
  const isNear = near.includes(lead)
  const isHired = hired.includes(lead)
  if (isNear && ranks.test(job) && !ranks.test(lead))
    return ['起步']
  return [
    fits(major, lead) && '专业',
    isNear && isHired && !certified.has(job) && '行业',
    isNear && first(lead) === interest && first(job) === interest && '兴趣',
    isNear && (parents[1] === subjectNamed(3, job)!.parents[1] ? '同类' : '相近'),
  ].filter(reason => typeof reason === 'string')
}

/**
 * Up to six other jobs, the best founded first. Each says why, and what one does there. Where few are close, further
 * ones join them.
 */
export function leadsFor(facts: Facts): JobLead[] {
  const { major, industry, job, hasBeen = [] } = facts
  const rings = nearJobs(jobs[subjectNamed(3, job)!.id - 1]).map(ring => ring.map(({ nameThree }) => nameThree))
  const [close, near] = [2, 3].map(width => rings.slice(0, width).flat())
  const hired = industryEntries().get(industry)!.jobs
  const isOfRank = (name: string) => !ranks.test(name) || ranks.test(job)
  const isLearned = (name: string) => {
    const craft = craftOf(name)
    return fits(major, name) || (craft ? hasBeen.includes(craft) : !certified.has(name))
  }
  const isOpen = ({ name, parents }: Subject) =>
    name !== job && !hasBeen.includes(name) && !parents.includes('实习与管培') && isOfRank(name) && isLearned(name)
  const found = [...new Set([...near, ...hired.filter(name => fits(major, name))])]
    .flatMap(name => subjectNamed(3, name) ?? [])
    .filter(isOpen)
    .map(lead => ({ ...lead, reasons: reasons(lead, near, hired, facts) }))
    .sort((a, b) => b.reasons.length - a.reasons.length)

  const leads = found.flatMap(({ id, name, reasons }) => {
    const text = sentences.get(reasons[0])
    const [first, second] = ownWorkOf(jobs[id - 1])?.duties ?? []
    const values = {
      does: `平常${first}、${second}`,
      job,
      major,
      industry,
      interest: interestOf(facts.interest).name,
    }
    const isSure = close.includes(name) || fits(major, name)
    return text && first ? { id, name, isSure, reason: filledIn(text, values) } : []
  })
  const sure = leads.filter(({ isSure }) => isSure)
  return (sure.length < 3 ? [...sure, ...leads.filter(({ isSure }) => !isSure)].slice(0, 3) : sure.slice(0, 6))
    .map(({ id, name, reason }) => ({ id, name, reason }))
}
