import type { Stored, StoredPlan, Suggested, User } from '@domain/records'
import type { Provides } from '..'
import type { Store } from '../../store'
import type { Makings } from '../making'
import type { Subject } from './library'
import { marked } from '@domain/marked'
import { filledIn } from '@domain/personality/tests'
import { jobs } from '@domain/tables/jobs'
import { interestOf } from '../personality/report'
import { nearJobs } from '../professions/professions'
import { fits, industryEntries, jobEntries, subjectNamed } from './library'
import texts from './texts/leads.md?raw'

export interface JobLead extends Suggested { id: number }

/** What leads follow from: the three goals, and the letter of the user's strongest interest. */
interface Facts { seed: number, major: string, industry: string, job: string, interest: string }

/** The leads of one choice of goals: another choice has its own. */
interface StoredLeads extends Stored { userId: number, careerId: string, goals: string, jobLeadList: JobLead[] }

declare module '../making' {
  interface Works { jobLeads: { facts: Facts, text: JobLead[] } }
}
declare module '../../store' {
  interface Kinds { jobLeads: StoredLeads }
}
declare module '..' {
  interface Services { jobLeads: JobLeads }
}

export const provides: Provides = {
  jobLeads: ({ store, makings }) => new JobLeads(store, makings),
}

const sentences = marked(texts, '# *')[0].below('*').map(({ fields: [reason, text] }) => ({ reason, text }))

/** Why a job is worth a look beside the one that is aimed at: every reason that holds. */
function reasons(lead: string, { major, industry, job, interest }: Facts) {
  const groupOf = (name: string) => jobs.find(({ nameThree }) => nameThree === name)?.nameTwo
  const first = (name: string) => jobEntries().get(name)?.letters[0]
  return [
    industryEntries().get(industry)?.jobs.includes(lead) && '行业',
    fits(major, lead) && '专业',
    first(lead) === interest && first(job) === interest && '兴趣',
    groupOf(lead) === groupOf(job) && '同类',
  ].filter(reason => typeof reason === 'string')
}

/** Three to six other jobs, each with a reason of its own; the best founded come first. */
export function leadsFor(facts: Facts): JobLead[] {
  const { seed, major, industry, job } = facts
  const aim = subjectNamed(3, job)
  const near = aim ? nearJobs(jobs[aim.id - 1]).flat().map(({ nameThree }) => nameThree) : []
  const known = [...near, ...industryEntries().get(industry)?.jobs ?? [], ...[...jobEntries().keys()].filter(name => fits(major, name))]
  const isOther = (lead: Subject) => lead.name !== job && !lead.parents.includes('实习与管培')
  const found = [...new Set(known)]
    .flatMap(name => subjectNamed(3, name) ?? [])
    .filter(isOther)
    .map(lead => ({ ...lead, reasons: reasons(lead.name, facts) }))
    .filter(({ reasons }) => reasons.length)
    .sort((a, b) => b.reasons.length - a.reasons.length)
    .slice(0, 6)

  // Whoever reads the list hears each reason as rarely as can be.
  const told = new Map<string, number>()
  const times = (reason: string) => told.get(reason) ?? 0
  return found.map(({ id, name, reasons }) => {
    const [reason] = reasons.toSorted((a, b) => times(a) - times(b))
    told.set(reason, times(reason) + 1)
    const fitting = sentences.filter(sentence => sentence.reason === reason)
    const { text } = fitting[(seed + times(reason)) % fitting.length]
    return { id, name, reason: filledIn(text, { lead: name, job, major, industry, interest: interestOf(facts.interest).name }) }
  })
}

/** Jobs beside the one that a plan aims at. */
export class JobLeads {
  private records

  constructor(store: Store, private makings: Makings) {
    this.records = store.records('jobLeads')
    makings.offers('jobLeads', {
      name: '求职线索',
      seconds: 4,
      write: leadsFor,
      keep: (id, jobLeadList) => this.records.update(id, { jobLeadList }),
    })
  }

  private key({ key, linkMajorLinkId, linkIndustryLinkId, linkJobLinkId }: StoredPlan) {
    return { careerId: key, goals: [linkMajorLinkId, linkIndustryLinkId, linkJobLinkId].join('-') }
  }

  /** Those of the plan's present goals, once they are ready. */
  of(plan: StoredPlan) {
    const leads = this.records.first(this.key(plan))
    return leads && this.makings.state('jobLeads', leads.id) === 'ready' ? leads.jobLeadList : []
  }

  write(plan: StoredPlan, user: User, interest: string) {
    const { id } = this.records.put(this.key(plan), {}, { userId: user.id, jobLeadList: [] })
    this.makings.start('jobLeads', id, user, { seed: plan.id, major: plan.linkMajorName, industry: plan.linkIndustryName, job: plan.linkJobName, interest })
  }
}
