/*
 * Builds career plans at different stages for one user and pairs each career page with the plan
 * that suits it. One plan gets all three subject tests, a major, a resume and a personality
 * result; another is only started; two more are made from sample people. The steps run in order,
 * because later ones use the ids that earlier ones return.
 */
import type { SubjectExamples } from '.'
import { findSample } from '@domain/resumes/samples'
import { subjectNamed } from '@server/services/career/library'
import { createPlanFor, people } from '../careerPeople'
import { takeInterestTest, takeSubjectTest } from '../careerPlans'

export default ((services, user) => {
  const { careerPlans, resumes } = services
  const careerId = `plan-whole-${user.id}`
  const personalityId = takeInterestTest(services, user, `interests-${user.id}`)
  careerPlans.start(user, careerId)
  // Fetches the plan again at each use, since the steps in between may have changed it.
  const plan = () => careerPlans.get(careerId, user)
  const testId = takeSubjectTest(services, careerId, user, 1, '护理学', 8)
  // Building this object also takes the industry and job tests, so it has to come before the
  // change that stores their ids in the plan.
  const goals = {
    linkMajorLinkId: testId,
    linkMajorName: '护理学',
    linkIndustryLinkId: takeSubjectTest(services, careerId, user, 2, '医院与诊所'),
    linkIndustryName: '医院与诊所',
    linkJobLinkId: takeSubjectTest(services, careerId, user, 3, '护士'),
    linkJobName: '护士',
  }
  const major = { schoolName: '临江医学院', linkName: '助产学', educationBackground: 4, identity: 1 as const, graduationDate: '2028-07' }
  const { id } = services.subjectTests.addMajor(plan(), major)
  // The same 82 goes into the resume's ranking and the plan's score. Keep them equal.
  careerPlans.change(plan(), {
    ...goals,
    cvId: resumes.create(user, findSample(785)!, { resumeName: '护士-简历', ranking: 82 }).id,
    cvSc: 82,
    personalityId,
    personalityResult: 'S',
  })

  /** A plan without any completed step, for pages that a completed step would skip. */
  const begun = `plan-begun-${user.id}`
  careerPlans.start(user, begun)

  const locked = createPlanFor(services, user, people.historian, `plan-locked-${user.id}`).key
  const written = createPlanFor(services, user, people.nursingStudent, `plan-written-${user.id}`)
  services.careerReports.unlock(written)
  // Reads the plan again by its key, because `written` was returned before the unlocking.
  services.careerReports.withReport(careerPlans.get(written.key, user), user)

  // The queries of all matching beginnings are merged, shortest first. `pages/career/cvComplete`
  // also matches `pages/career/cv` and would open the begun plan without its own entry. The empty
  // `testId` of the test pages replaces the one from `pages/career/`.
  return {
    pages: {
      'pages/career/': { careerId, testId },
      'pages/career/cv': { careerId: begun },
      'pages/career/cvComplete': { careerId },
      'pages/career/interest': { careerId: begun },
      'pages/career/interestComplete': { careerId },
      'pages/career/reportLock': { careerId: locked },
      'pages/career/settlement': { careerId: locked },
      'pages/career/report': { careerId: written.key },
      'pages/career/export': { careerId: written.key },
      'pages/career/majorEdit': { operate: 'edit', id, careerId },
      'pages/career/majorTest': { careerId: begun, testId: '', majorId: subjectNamed(1, '护理学')!.id },
      'pages/career/industryTest': { careerId: begun, testId: '', industryId: subjectNamed(2, '银行')!.id },
      'pages/career/jobTest': { careerId: begun, testId: '', jobId: subjectNamed(3, '护士')!.id },
      ...Object.fromEntries(['career', 'wiki'].flatMap(area => [
        [`pages/${area}/majorInfo`, { majorId: subjectNamed(1, '护理学')!.id }],
        [`pages/${area}/industryInfo`, { industryId: subjectNamed(2, '银行')!.id }],
        [`pages/${area}/jobInfo`, { jobId: subjectNamed(3, '护士')!.id }],
      ])),
    },
  }
}) satisfies SubjectExamples
