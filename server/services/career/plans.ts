import type { CareerPlan, Draft, StoredPlan, StoredSubjectTest, SubjectKind, SubjectTest, User } from '@domain/records'
import type { Provides } from '..'
import type { Records, Store } from '../../store'
import { planSteps } from '@domain/career/steps'
import { own, Refusal } from '../../refusals'

declare module '../../store' {
  interface Kinds {
    careerPlan: StoredPlan
    subjectTest: StoredSubjectTest
  }
}

declare module '..' {
  interface Services { careers: Careers }
}

export const provides: Provides = {
  careers: ({ store }) => new Careers(store),
}

/** A plan before its first step. */
const blank = {
  status: 0,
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

/** Plans of careers, and the tests of majors, industries and jobs that belong to them. */
export class Careers {
  readonly plans: Records<StoredPlan>
  readonly tests: Records<StoredSubjectTest>

  private resumes

  constructor(store: Store) {
    this.resumes = store.records('resume')
    this.plans = store.records('careerPlan')
    this.tests = store.records('subjectTest')
  }

  /** One of the user's own, by the id that their device has made. */
  get(key: string, user: User) {
    return this.standing(own(this.plans.first({ key }), user))
  }

  /**
   * A plan as it stands by now. Where its resume was deleted before the report was unlocked, another is to be chosen;
   * all other steps stay.
   */
  standing = (plan: StoredPlan) =>
    plan.status < 2 && plan.cvId && !this.resumes.get(plan.cvId)?.delFlag
      ? this.plans.note(plan, { cvId: null, cvSc: null, status: 0 })
      : plan

  shown = ({ key, userId: _, gmtCreate: __, ...plan }: StoredPlan): CareerPlan => ({ ...plan, id: key })

  /** Begins a plan. A device that asks again, because the answer was lost, has begun one. */
  start(user: User, key: string, linkShareId = 0) {
    if (!/^[\w-]{8,64}$/.test(key))
      throw new Refusal('规划不存在，请返回后重试')
    const known = this.plans.first({ key })
    return known ? own(known, user) : this.plans.insert({ ...blank, userId: user.id, key, linkShareId })
  }

  /** Changes a plan as long as no report rests on it. With its last step the report can be unlocked. */
  change(plan: StoredPlan, changes: Partial<Draft<StoredPlan>>) {
    if (plan.status >= 2)
      throw new Refusal('报告已经解锁，规划不能再修改', 409)
    const changed = this.plans.update(plan.id, changes)
    const status = planSteps(this.shown(changed)).latest === 7 ? 1 : 0
    return status === changed.status ? changed : this.plans.update(plan.id, { status })
  }

  /** Sets what a plan aims at, by the tests that were done of it. */
  aim(plan: StoredPlan, { major, industry, job }: Record<'major' | 'industry' | 'job', StoredSubjectTest>) {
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

  /** The finished tests of a plan, of one kind or all, in the order in which they were begun. */
  finished(plan: Pick<StoredPlan, 'key'>, linkType?: SubjectKind) {
    return this.tests.find({ careerId: plan.key, testStatus: 1, ...linkType && { linkType } })
  }

  /** The tests that a plan aims at: of its major, industry and job. */
  goals({ linkMajorLinkId, linkIndustryLinkId, linkJobLinkId }: StoredPlan) {
    const [major, industry, job] = [linkMajorLinkId, linkIndustryLinkId, linkJobLinkId].map(id =>
      id ? this.tests.get(id) : undefined,
    )
    return { major, industry, job }
  }

  shownTest = ({ userId: _, questions: __, answers: ___, ...test }: StoredSubjectTest): SubjectTest => test
}
