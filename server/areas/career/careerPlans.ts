/*
 * Serves career plans from their start to the suggestion of further jobs. A plan is started freely
 * or as homework, then filled step by step with a resume, an interest test and three goals, and
 * these later feed the job leads. Clients send ids, and each handler loads the plan or test for
 * the signed-in user before it changes or shows it. Names, scores and results are copied from
 * those records into the plan. Plans are refreshed before they are listed, counted or matched to
 * homework.
 */
import type { InterestTest } from '@domain/calls/career'
import type { SchoolHomework, StoredPlan, StoredTest, User } from '@domain/records'
import type { Area } from '../../api'
import type { Services } from '../../services'
import { planStates } from '@domain/career/steps'
import { subjectKinds } from '@domain/career/subjects'
import { formatDate } from '@domain/dates'
import { interests } from '@domain/personality/scoring'
import { homeworkKinds, testKinds, testStates } from '@domain/personality/tests'
import { Refusal } from '../../refusals'
import { leadsFor } from '../../services/career/leads'
import { standardMajorName } from '../../services/career/library'
import { interestScoresOf } from '../../services/personality/personalityTests'
import { interestOf } from '../../services/personality/report'
import { jobMeant } from '../../services/professions/jobsMeant'

/**
 * Converts a stored interest test to the format of the calls. The first character of `result`
 * selects the name and title, the first three form the displayed type, and the scores are sorted
 * from highest to lowest.
 */
const interestTest = (test: StoredTest, { gender: userSex }: User): InterestTest => {
  const { name: characterName, title } = interestOf(test.result[0])
  const scores = interestScoresOf(test)
  return {
    id: test.key,
    personalityMbtiInfo: { personalityType: test.result.slice(0, 3), characterName },
    testResult: title,
    userSex,
    gmtModify: test.gmtModify,
    scores: interests.map(id => ({ name: interestOf(id).name, score: scores[id] })).sort((a, b) => b.score - a.score),
  }
}

/**
 * Refuses tests of another kind and tests whose status is still 0, so callers can rely on a
 * complete result.
 */
function finishedInterest(personality: Services['personalityTests'], key: string, user: User) {
  const test = personality.get(key, user)
  if (test.linkId !== testKinds.holland || !test.status)
    throw new Refusal('请先选择一份测评报告！')
  return interestTest(test, user)
}

/** The user's career plans. A new plan can be homework that the user's school has set. */
export const careerPlans: Area = ({ get, post }, { careerPlans, careerReports, schoolHomework }) => {
  // Homework of another kind gets the same 404 as a dead link, so its id can't be used to start a
  // plan.
  const careerHomework = (linkShareId: number) => {
    const homework = schoolHomework.get(linkShareId)
    if (homework.linkId !== homeworkKinds.careerPlan)
      throw new Refusal('作业链接不存在或已失效', 404)
    return homework
  }
  // The user's plan for this homework after a refresh, or undefined if it hasn't been started.
  function planFor({ id }: SchoolHomework, user: User) {
    const existing = careerPlans.plans.first({ userId: user.id, linkShareId: id })
    return existing && careerPlans.refresh(existing)
  }

  get('app/career/getCareerInfoById', ({ user, query }) => ({
    careerUserInfo: careerPlans.shown(careerPlans.get(query.id, user)),
  }))
  post('app/career/getMyCareerByPage', ({ user, body }) => ({
    page: careerPlans.plans.page({ userId: user.id }, body, {
      by: 'gmtModify',
      show: plan => careerPlans.shown(careerReports.withReport(careerPlans.refresh(plan), user)),
    }),
  }))
  get('app/career/checkIfUnfinishedOrNoPay', ({ user }) => {
    // Refreshing can change a plan, so the status is counted afterwards and not taken from the
    // query.
    const open = careerPlans.plans
      .find({ userId: user.id, status: [planStates.inProgress, planStates.done] })
      .map(careerPlans.refresh)
    // A plan with a status other than 0 counts as `noPayNum`, the rest as `noOverNum`: three plans
    // with the statuses 0, 0 and non-zero give 1 and 2.
    const noPayNum = open.filter(({ status }) => status).length
    return { noOverNum: open.length - noPayNum, noPayNum }
  })

  get('app/sch/checkWithinTheRangeFromCareer', ({ user, query }) => {
    const homework = careerHomework(query.linkShareId)
    return schoolHomework.progress(homework, user, planFor(homework, user))
  })

  post('app/career/startNewTest', ({ user, body: { id, linkShareId } }) => {
    // A `linkShareId` of 0 or none means a plan of the user's own, which skips all checks of
    // homework.
    const homework = linkShareId ? careerHomework(linkShareId) : undefined
    if (homework)
      schoolHomework.check(homework, user)
    // An unfinished plan for the homework is continued, so a repeated call returns the same key
    // instead of starting a second plan. Once it has a status, the call is refused with 409.
    const existing = homework && planFor(homework, user)
    if (existing?.status)
      throw new Refusal('作业已经提交，每人提交一次', 409)
    return { id: (existing ?? careerPlans.start(user, id, homework?.id)).key }
  })
}

/** The steps of a career plan before its report. Clients only send ids: scores and names come from the database. */
export const careerPlanSteps: Area = (
  { post },
  { advice, careerPlans, now, personalityTests, resumes, schoolStudents, subjectTests, users },
) => {
  post('app/career/updateCareerUserInfoFromCv', ({ user, body }) => {
    const plan = careerPlans.get(body.id, user)
    // The score is brought up to date first, because the plan stores its own copy in `cvSc`.
    const resume = advice.withCurrentScore(resumes.owned(body.cvId, user))
    careerPlans.change(plan, { cvId: resume.id, cvSc: resume.ranking })
    // Without job info, `identityType` is undefined and the majors are saved all the same.
    const { identityType } = users.jobInfo(user) ?? {}
    const enrolled = schoolStudents.studiesOf(user)
    subjectTests.saveMajorsOf(resumes.withoutSamples(resume), plan, formatDate(now()), identityType, enrolled)
  })

  // The fields of a plan that describe its interest test. The result is stored as text in the form
  // `type-name·title`, so showing the plan doesn't need the test again.
  const interestIn = (key: string, user: User) => {
    const {
      id,
      personalityMbtiInfo: { personalityType, characterName },
      testResult,
    } = finishedInterest(personalityTests, key, user)
    return { personalityId: id, personalityResult: `${personalityType}-${characterName}·${testResult}` }
  }

  /** The finished test for a goal. `missing` is the error message if there is none. */
  const goalOf = (plan: StoredPlan, id: number, linkType: 1 | 2 | 3, missing: string) => {
    // Searches only the finished tests of this plan and kind, so an id from another plan or of
    // another kind is refused like an unknown one.
    const test = careerPlans.finished(plan, linkType).find(test => test.id === id)
    if (!test)
      throw new Refusal(missing)
    return test
  }

  post('app/career/updateCareerUserInfo', ({ user, body }) => {
    const plan = careerPlans.get(body.id, user)
    // Splits the body: named fields have rules of their own below, and whatever remains in `cover`
    // is written directly. A new field of this call that needs a check must therefore be named
    // here. `id` is taken out because it is the key for the lookup, not a value to store. The
    // stored reason and effort replace only missing answers; an empty string stays empty and is
    // refused below if `ifSkipSupp` is 1.
    const {
      personalityId,
      linkMajorLinkId,
      linkIndustryLinkId,
      linkJobLinkId,
      ifSkipSupp,
      suppReason = plan.suppReason,
      suppEffort = plan.suppEffort,
      id: _,
      ...cover
    } = body
    // The cover can change even after the report was written, because users choose it for each export.
    careerPlans.plans.update(plan.id, cover)
    if (personalityId)
      careerPlans.change(plan, interestIn(personalityId, user))
    // Goals are set only together. If one id is sent and another is missing, the missing one
    // becomes 0 and is looked up like any other. All three lookups come before `setGoals`, so a
    // refusal leaves the earlier goals in place.
    if (linkMajorLinkId !== undefined || linkIndustryLinkId !== undefined || linkJobLinkId !== undefined) {
      const industry = goalOf(plan, linkIndustryLinkId ?? 0, subjectKinds.industry, '请选择行业目标！')
      const job = goalOf(plan, linkJobLinkId ?? 0, subjectKinds.job, '请选择职位目标！')
      const major = goalOf(plan, linkMajorLinkId ?? 0, subjectKinds.major, '请选择专业背景依托！')
      careerPlans.setGoals(plan, { major, industry, job })
    }
    // Here 1 goes with given answers, so both texts are required. Another non-zero value stores
    // only the choice, and 0 or a missing value changes nothing.
    if (ifSkipSupp === 1 && !suppReason)
      throw new Refusal('请补充你选择当前职业目标的主要原因！')
    if (ifSkipSupp === 1 && !suppEffort)
      throw new Refusal('请补充为了实现当前职业目标你所做的简历以外的努力！')
    // Users who skip the additional questions keep the answers that they gave before.
    if (ifSkipSupp)
      careerPlans.change(plan, ifSkipSupp === 1 ? { ifSkipSupp, suppReason, suppEffort } : { ifSkipSupp })
  })
}

/** The interest tests that can be used in a plan. */
export const careerInterests: Area = ({ get, post }, { personalityTests }) => {
  // Unfinished tests are left out, as they have no result that `interestTest` could convert.
  get('app/personality/getMyHollandList', ({ user }) => ({
    personalityTestList: personalityTests.records
      .find(
        { userId: user.id, linkId: testKinds.holland, status: [testStates.submitted, testStates.unlocked] },
        { latestFirst: true },
      )
      .map(test => interestTest(test, user)),
  }))
  get('app/personality/getMbtiTestInfoById', ({ user, query }) => ({
    personalityTest: finishedInterest(personalityTests, query.testId, user),
  }))
  // Clears abandoned attempts of the same kind before the start. The test whose key was sent is
  // kept, so that it can be continued.
  post('app/personality/delTestRecordAndStartNewTest', ({ user, body: { id, linkId } }) => {
    // Only deletes unfinished tests that aren't homework (`linkShareId: 0`).
    personalityTests.records
      .find({ userId: user.id, linkId, status: testStates.unfinished, linkShareId: 0 })
      .filter(({ key }) => key !== id)
      .forEach(({ id }) => personalityTests.records.remove({ id }))
    personalityTests.start(user, id, linkId)
  })
  post('app/personality/updateAnswerOverFromCareer', ({ user, body }) => {
    const test = personalityTests.get(body.id, user)
    // A test that is already submitted isn't submitted again, so a repeated call just returns its
    // result. The job fields stay empty, as a plan asks for goals separately.
    if (!test.status) {
      personalityTests.submit(test, user, {
        industryId: 0,
        industryName: '',
        jobId: 0,
        jobName: '',
        workYear: '',
        cvId: 0,
        largeModelId: undefined,
      })
    }
    // Reads the test anew, because `test` was loaded before the submission.
    return { personalityTest: finishedInterest(personalityTests, body.id, user) }
  })
}

/** Other jobs that suit the goals of a plan. */
export const careerLeads: Area = ({ get, post }, { careerPlans, personalityTests, resumes }) => {
  get('career/newjobthreewiki/queryCareerJobLeadListV2', ({ user, query }) => {
    const plan = careerPlans.get(query.careerId, user)
    const { linkMajorName, linkIndustryName: industry, linkJobName: job, personalityId, cvId } = plan
    // Leads need both a job goal and an interest test; until the plan has them, the list is empty
    // and not an error.
    if (!job || !personalityId)
      return { jobLeadList: [] }
    // The resume is optional: without one, `formerJobs` is empty and the leads rest on the goals
    // and the interest alone.
    const resume = resumes.records.get(cvId)
    const work = resume ? resumes.withoutSamples(resume).info[0].practice : []
    return {
      jobLeadList: leadsFor({
        major: standardMajorName(linkMajorName),
        industry,
        job,
        interest: personalityTests.get(personalityId, user).result[0],
        formerJobs: work.map(({ jobName = '' }) => jobMeant(jobName)?.nameThree),
      }),
    }
  })
  // Does nothing: the suitable jobs are computed whenever the app reads them.
  post('career/newjobthreelead/generateLeadByCareerId', () => {})
}
