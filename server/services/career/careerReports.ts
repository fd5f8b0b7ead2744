import type { Stored, StoredPlan, User } from '@domain/records'
import type { Provides, Services } from '..'
import type { ReportFacts } from './report/facts'
import type { WrittenReport } from './report/writer'
import { planStates } from '@domain/career/steps'
import { degreeOptions } from '@domain/career/subjects'
import { formatDate } from '@domain/dates'
import { Refusal } from '../../refusals'
import { interestScoresOf } from '../personality/personalityTests'
import { reportFactsOf } from './report/facts'
import { writeReport } from './report/writer'

/** `written` is null until the report is first opened. */
interface StoredReport extends Stored { userId: number, careerId: string, written: WrittenReport | null }

declare module '../aiTasks' {
  interface AiTaskTypes { careerReport: { facts: ReportFacts, text: WrittenReport } }
}
declare module '../../store' {
  interface Kinds { careerReport: StoredReport }
}
declare module '..' {
  interface Services { careerReports: CareerReports }
}

export const provides: Provides = {
  careerReports: services => new CareerReports(services),
}

/** The reports of career plans. They are written once, and don't change when the resume does. */
export class CareerReports {
  private records

  constructor(private services: Pick<Services, 'advice' | 'careerPlans' | 'personalityTests' | 'resumes' | 'store' | 'users'>) {
    this.records = services.store.records('careerReport')
  }

  /** Fills the empty fields of the cover with data from the resume. */
  nameCover({ careerId, written }: StoredReport) {
    const plan = this.services.careerPlans.plans.first({ key: careerId })
    if (!plan || !written)
      return
    const { userName, schoolName, degree } = written.content.owner
    this.services.careerPlans.plans.update(plan.id, {
      userName: plan.userName || userName,
      schoolName: plan.schoolName || schoolName,
      eduBackground: plan.eduBackground || (degreeOptions.find(({ name }) => name === degree)?.id ?? ''),
    })
  }

  /** Throws if the plan is unfinished, or its report unlocked already. */
  checkLocked(plan: StoredPlan) {
    if (plan.status >= planStates.unlocked)
      throw new Refusal('报告已经解锁，可以直接查看', 409)
    if (plan.status < planStates.done)
      throw new Refusal('请先完成前面的步骤，再解锁报告', 409)
  }

  unlock({ id, key, userId }: StoredPlan) {
    this.records.insert({ userId, careerId: key, written: null })
    this.services.careerPlans.plans.update(id, { status: planStates.unlocked })
  }

  /** Locks a report after a refund. */
  lock({ id, key }: StoredPlan) {
    this.records.remove({ careerId: key })
    this.services.careerPlans.plans.update(id, { status: planStates.done })
  }

  /** Writes the report if it is unlocked and hasn't been written yet, and returns the updated plan. */
  withReport(plan: StoredPlan, user: User): StoredPlan {
    if (plan.status !== planStates.unlocked)
      return plan
    const { id } = this.records.first({ careerId: plan.key })!
    this.nameCover(this.records.update(id, { written: writeReport(this.facts(plan, user)) }))
    return this.services.careerPlans.plans.updateQuietly(plan, { status: planStates.written })
  }

  /** The written report of a plan, for its owner. */
  read(key: string, user: User) {
    const plan = this.withReport(this.services.careerPlans.get(key, user), user)
    const { written } = this.records.first({ careerId: key }) ?? {}
    if (plan.status !== planStates.written || !written)
      throw new Refusal('请先解锁报告', 403)
    return { plan, report: written }
  }

  private facts(plan: StoredPlan, user: User) {
    const resume = this.services.resumes.records.get(plan.cvId!)!
    // The score of the resume may have changed since the user chose it.
    const { fraction } = this.services.advice.check(resume)
    return reportFactsOf({
      plan: this.services.careerPlans.plans.updateQuietly(plan, { cvSc: 100 - fraction }),
      resume: this.services.resumes.withoutSamples(resume),
      basic: this.services.resumes.basic(resume.id),
      interests: interestScoresOf(this.services.personalityTests.get(plan.personalityId!, user)),
      goals: this.services.careerPlans.goals(plan),
      identityType: this.services.users.jobInfo(user)?.identityType,
      today: formatDate(this.services.store.now()),
    })
  }
}
