import type { CareerPlan, Draft, StoredPlan, StoredSubjectTest, SubjectKind, SubjectTest, User } from '@domain/records'
import type { Provides } from '..'
import type { Records, Store } from '../../store'
import { planStates, planSteps } from '@domain/career/steps'
import { Refusal, requireOwn } from '../../refusals'

declare module '../../store' {
  interface Kinds {
    careerPlan: StoredPlan
    subjectTest: StoredSubjectTest
  }
}

declare module '..' {
  interface Services { careerPlans: CareerPlans }
}

export const provides: Provides = {
  careerPlans: ({ store }) => new CareerPlans(store),
}

const newPlan = {
  status: planStates.inProgress,
  cvId: null,
  cvSc: null,
  personalityId: null,
  personalityResult: '',
  ifMajorExplore: 0,
  ifIndustryExplore: 0,
  ifJobExplore: 0,
  linkMajorLinkId: null,
  linkMajorId: null,
  linkMajorName: '',
  linkMajorSc: null,
  linkIndustryLinkId: null,
  linkIndustryId: null,
  linkIndustryName: '',
  linkIndustrySc: null,
  linkJobLinkId: null,
  linkJobId: null,
  linkJobName: '',
  linkJobSc: null,
  ifSkipSupp: 0,
  suppReason: '',
  suppEffort: '',
  userName: '',
  schoolName: '',
  eduBackground: '',
  gradeName: '',
} satisfies Partial<StoredPlan>

/** Career plans, and their tests of majors, industries and jobs. */
export class CareerPlans {
  readonly plans: Records<StoredPlan>
  readonly tests: Records<StoredSubjectTest>

  private resumes

  constructor(store: Store) {
    this.resumes = store.records('resume')
    this.plans = store.records('careerPlan')
    this.tests = store.records('subjectTest')
  }

  /** One of the user's plans, by the id that the client generated. */
  get(key: string, user: User) {
    return this.refresh(requireOwn(this.plans.first({ key }), user))
  }

  /**
   * Updates a plan whose resume was deleted before the report was unlocked: the user must choose another resume. All
   * other steps stay done.
   */
  refresh = (plan: StoredPlan) =>
    plan.status < planStates.unlocked && plan.cvId && !this.resumes.get(plan.cvId)?.delFlag
      ? this.plans.updateQuietly(plan, { cvId: null, cvSc: null, status: planStates.inProgress })
      : plan

  shown = ({ key, userId: _, gmtCreate: __, ...plan }: StoredPlan): CareerPlan => ({ ...plan, id: key })

  /** Creates a plan, or returns the existing one if the client retries. */
  start(user: User, key: string, linkShareId = 0) {
    if (!/^[\w-]{8,64}$/.test(key))
      throw new Refusal('规划不存在，请返回后重试')
    const existing = this.plans.first({ key })
    return existing ? requireOwn(existing, user) : this.plans.insert({ ...newPlan, userId: user.id, key, linkShareId })
  }

  /** Changes a plan, unless its report is unlocked already, and updates its status. */
  change(plan: StoredPlan, changes: Partial<Draft<StoredPlan>>) {
    if (plan.status >= planStates.unlocked)
      throw new Refusal('报告已经解锁，规划不能再修改', 409)
    const changed = this.plans.update(plan.id, changes)
    const status = planSteps(this.shown(changed)).lastOpen === 7 ? planStates.done : planStates.inProgress
    return status === changed.status ? changed : this.plans.update(plan.id, { status })
  }

  /** Sets the major, industry and job that are the goals of a plan. The user has finished a test of each. */
  setGoals(plan: StoredPlan, { major, industry, job }: Record<'major' | 'industry' | 'job', StoredSubjectTest>) {
    return this.change(plan, {
      linkMajorLinkId: major.id,
      linkMajorId: major.linkId,
      linkMajorName: major.linkName,
      linkMajorSc: major.answerScore,
      schoolName: major.schoolName,
      eduBackground: major.educationBackground,
      linkIndustryLinkId: industry.id,
      linkIndustryId: industry.linkId,
      linkIndustryName: industry.linkName,
      linkIndustrySc: industry.answerScore,
      linkJobLinkId: job.id,
      linkJobId: job.linkId,
      linkJobName: job.linkName,
      linkJobSc: job.answerScore,
    })
  }

  /** The finished tests of a plan, in the order in which they were started. */
  finished(plan: Pick<StoredPlan, 'key'>, linkType?: SubjectKind) {
    return this.tests.find({ careerId: plan.key, testStatus: 1, ...linkType && { linkType } })
  }

  /** The tests that belong to the plan's goals. */
  goals({ linkMajorLinkId, linkIndustryLinkId, linkJobLinkId }: StoredPlan) {
    const [major, industry, job] = [linkMajorLinkId, linkIndustryLinkId, linkJobLinkId].map(id =>
      id ? this.tests.get(id) : undefined,
    )
    return { major, industry, job }
  }

  shownTest = ({ userId: _, questions: __, answers: ___, ...test }: StoredSubjectTest): SubjectTest => test
}
