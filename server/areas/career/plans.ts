/*
 * Starts career plans, lists them, and fills in what they rest on: a resume, a test of interests,
 * three goals and the owner's own reasons. Requests carry only ids for these. The endpoints look
 * the records up for the user and copy names and scores from there into the plan through
 * `careers.change` and `careers.aim`. Interest tests from the personality service pass through
 * `finishedInterest` wherever a finished one is required. The last endpoints suggest jobs once a
 * plan has both a job goal and an interest.
 */
import type { InterestTest } from '@domain/calls/career'
import type { SchoolHomework, StoredPlan, StoredTest, User } from '@domain/records'
import type { Area } from '../../api'
import type { Services } from '../../services'
import { formatDate } from '@domain/dates'
import { interests } from '@domain/personality/scoring'
import { Refusal } from '../../refusals'
import { leadsFor } from '../../services/career/leads'
import { commonMajor } from '../../services/career/library'
import { interestOf } from '../../services/personality/report'
import { scoresOf } from '../../services/personality/tests'
import { jobMeant } from '../../services/professions/professions'

/**
 * The stored result is a string of interest letters, strongest first. One that begins with "SAE"
 * gives the type "SAE", while the character name and title are those of "S" alone. The scores are
 * sorted from highest to lowest, and equal ones keep the order of `interests`.
 */
const interestTest = (test: StoredTest, { gender: userSex }: User): InterestTest => {
  const { name: characterName, title } = interestOf(test.result[0])
  const scores = scoresOf(test)
  return {
    id: test.key,
    personalityMbtiInfo: { personalityType: test.result.slice(0, 3), characterName },
    testResult: title,
    userSex,
    gmtModify: test.gmtModify,
    scores: interests.map(id => ({ name: interestOf(id).name, score: scores[id] })).sort((a, b) => b.score - a.score),
  }
}

function finishedInterest(personality: Services['personality'], key: string, user: User) {
  const test = personality.get(key, user)
  // Refuses tests with another `linkId` than 2, and those with status 0, which are not finished
  // yet.
  if (test.linkId !== 2 || !test.status)
    throw new Refusal('请先选择一份测评报告！')
  return interestTest(test, user)
}

/** Career plans: those one has, and new ones, by oneself or as homework. */
export const careerPlans: Area = ({ get, post }, { careers, careerReports, schoolHomework }) => {
  const careerHomework = (linkShareId: number) => {
    const homework = schoolHomework.get(linkShareId)
    // Homework of another kind is refused like missing homework, so its link can't start a career
    // plan.
    if (homework.linkId !== 3)
      throw new Refusal('作业链接不存在或已失效', 404)
    return homework
  }
  // Finds the plan that this user began for the homework, or returns undefined. Callers get the
  // plan as `careers.standing` returns it, and judge by that status.
  function begunFor({ id }: SchoolHomework, user: User) {
    const begun = careers.plans.first({ userId: user.id, linkShareId: id })
    return begun && careers.standing(begun)
  }

  get('app/career/getCareerInfoById', ({ user, query }) => ({
    careerUserInfo: careers.shown(careers.get(query.id, user)),
  }))
  post('app/career/getMyCareerByPage', ({ user, body }) => ({
    page: careers.plans.page({ userId: user.id }, body, {
      by: 'gmtModify',
      // The order matters: `current` works on what `standing` returned, and only the outcome is
      // shown.
      show: plan => careers.shown(careerReports.current(careers.standing(plan), user)),
    }),
  }))
  get('app/career/checkIfUnfinishedOrNoPay', ({ user }) => {
    // The search uses the stored status, but the count below uses the status after `standing`.
    // With five such plans of which two have a status other than 0, the reply is `noPayNum` 2 and
    // `noOverNum` 3.
    const open = careers.plans.find({ userId: user.id, status: [0, 1] }).map(careers.standing)
    const noPayNum = open.filter(({ status }) => status).length
    return { noOverNum: open.length - noPayNum, noPayNum }
  })

  get('app/sch/checkWithinTheRangeFromCareer', ({ user, query }) => {
    const homework = careerHomework(query.linkShareId)
    return schoolHomework.standing(homework, user, begunFor(homework, user))
  })

  // A `linkShareId` of 0 or none means a plan of one's own, and that starts a new plan each time.
  // For homework, a plan that was begun but not submitted is taken up again: its key is returned,
  // so repeated requests don't pile up plans.
  post('app/career/startNewTest', ({ user, body: { id, linkShareId } }) => {
    const homework = linkShareId ? careerHomework(linkShareId) : undefined
    if (homework)
      schoolHomework.check(homework, user)
    const begun = homework && begunFor(homework, user)
    // Status 0 is still open. Any other status counts as submitted.
    if (begun?.status)
      throw new Refusal('作业已经提交，每人提交一次', 409)
    return { id: (begun ?? careers.start(user, id, homework?.id)).key }
  })
}

/** What a plan rests on: resume, interests, goals, and what its owner adds. Scores and names are the server's own. */
export const careerFoundations: Area = (
  { post },
  { advice, careers, now, personality, resumes, subjectTests, users },
) => {
  post('app/career/updateCareerUserInfoFromCv', ({ user, body }) => {
    const plan = careers.get(body.id, user)
    const resume = advice.current(resumes.owned(body.cvId, user))
    // The score comes from the resume as `advice.current` returned it, not from the request.
    careers.change(plan, { cvId: resume.id, cvSc: resume.ranking })
    // A user without job information gives an undefined `identityType`, instead of an error here.
    const { identityType } = users.jobInfo(user) ?? {}
    subjectTests.noteMajorsOf(resumes.told(resume), plan, formatDate(now()), identityType)
  })

  const interestIn = (key: string, user: User) => {
    const {
      id,
      personalityMbtiInfo: { personalityType, characterName },
      testResult,
    } = finishedInterest(personality, key, user)
    // The parts are joined as type, character name and title: "SAE", "X" and "Y" become "SAE-X·Y".
    return { personalityId: id, personalityResult: `${personalityType}-${characterName}·${testResult}` }
  }

  /** A finished test of this plan, as its goal. */
  const goalOf = (plan: StoredPlan, id: number, linkType: 1 | 2 | 3, missing: string) => {
    // Looks only among finished tests of the given type, so the id of an industry test can't
    // become the job goal.
    const test = careers.finished(plan, linkType).find(test => test.id === id)
    if (!test)
      throw new Refusal(missing)
    return test
  }

  post('app/career/updateCareerUserInfo', ({ user, body }) => {
    const plan = careers.get(body.id, user)
    // Whatever isn't named here lands in `cover` and is written to the plan without further
    // checks. A new request field that needs a check must be taken out by name, as `id` is. An
    // omitted reason or effort falls back to the stored one.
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
    // The cover is printed anew each time: it may change when all else stands.
    careers.plans.update(plan.id, cover)
    if (personalityId)
      careers.change(plan, interestIn(personalityId, user))
    // Sending one goal means setting all three.
    if (linkMajorLinkId !== undefined || linkIndustryLinkId !== undefined || linkJobLinkId !== undefined) {
      // An omitted id becomes 0, which is meant to match no test, so the refusal names the missing
      // goal. All three are looked up before `aim` runs, so one missing goal leaves the others as
      // they were.
      const industry = goalOf(plan, linkIndustryLinkId ?? 0, 2, '请选择行业目标！')
      const job = goalOf(plan, linkJobLinkId ?? 0, 3, '请选择职位目标！')
      const major = goalOf(plan, linkMajorLinkId ?? 0, 1, '请选择专业背景依托！')
      careers.aim(plan, { major, industry, job })
    }
    // Stored answers count as well, because of the defaults above. An empty string that was sent
    // is not replaced by the stored answer, and is refused.
    if (ifSkipSupp === 1 && !suppReason)
      throw new Refusal('请补充你选择当前职业目标的主要原因！')
    if (ifSkipSupp === 1 && !suppEffort)
      throw new Refusal('请补充为了实现当前职业目标你所做的简历以外的努力！')
    // Whoever skips may come back to what they had answered.
    if (ifSkipSupp)
      careers.change(plan, ifSkipSupp === 1 ? { ifSkipSupp, suppReason, suppEffort } : { ifSkipSupp })
  })
}

/** The tests of interests that a plan can rest on. */
export const careerInterests: Area = ({ get, post }, { personality }) => {
  get('app/personality/getMyHollandList', ({ user }) => ({
    personalityTestList: personality.records
      .find({ userId: user.id, linkId: 2, status: [1, 2] }, { latestFirst: true })
      .map(test => interestTest(test, user)),
  }))
  get('app/personality/getMbtiTestInfoById', ({ user, query }) => ({
    personalityTest: finishedInterest(personality, query.testId, user),
  }))
  // Clears away the user's other unfinished tests of the same `linkId` before starting. The
  // request's `id` is a test's key, and the test it names is kept for `personality.start`. Inside
  // `forEach`, `id` is the numeric id of the record.
  post('app/personality/delTestRecordAndStartNewTest', ({ user, body: { id, linkId } }) => {
    // Finished ones belong to their reports, and homework to its school.
    personality.records
      .find({ userId: user.id, linkId, status: 0, linkShareId: 0 })
      .filter(({ key }) => key !== id)
      .forEach(({ id }) => personality.records.remove({ id }))
    personality.start(user, id, linkId)
  })
  post('app/personality/updateAnswerOverFromCareer', ({ user, body }) => {
    const test = personality.get(body.id, user)
    // A test that is already finished isn't submitted again, so a repeated request just returns
    // its result. The details about job and resume that `submit` takes are left blank here.
    if (!test.status) {
      personality.submit(test, user, {
        industryId: 0,
        industryName: '',
        jobId: 0,
        jobName: '',
        workYear: '',
        cvId: 0,
        largeModelId: undefined,
      })
    }
    // Reads the test anew, since the result exists only after submission.
    return { personalityTest: finishedInterest(personality, body.id, user) }
  })
}

/** What else suits the goal, for whoever has set one. */
export const careerLeads: Area = ({ get, post }, { careers, personality, resumes }) => {
  get('career/newjobthreewiki/queryCareerJobLeadListV2', ({ user, query }) => {
    const plan = careers.get(query.careerId, user)
    const { linkMajorName, linkIndustryName: industry, linkJobName: job, personalityId, cvId } = plan
    // Without a job goal or an interest there is nothing to match, so the list is empty rather
    // than refused.
    if (!job || !personalityId)
      return { jobLeadList: [] }
    const resume = resumes.records.get(cvId)
    // The resume is optional. Without one, the suggestions are made as if there were no earlier
    // jobs. Job names that `jobMeant` doesn't recognise end up as undefined in `hasBeen`.
    const work = resume ? resumes.told(resume).info[0].practice : []
    return {
      jobLeadList: leadsFor({
        major: commonMajor(linkMajorName),
        industry,
        job,
        interest: personality.get(personalityId, user).result[0],
        hasBeen: work.map(({ jobName = '' }) => jobMeant(jobName)?.nameThree),
      }),
    }
  })
  // They are worked out whenever somebody looks.
  post('career/newjobthreelead/generateLeadByCareerId', () => {})
}
