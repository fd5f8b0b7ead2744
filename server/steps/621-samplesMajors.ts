import type { Step } from '.'

/**
 * Career plans took the school and major from the resume even if they were still the template's sample text. Deletes
 * such majors unless the user has finished the test on them.
 */
export const change: Step = ({ careerPlans, resumes }) => {
  const untested = careerPlans.tests.find({ linkType: 1, testFrom: 1, testStatus: 0 })
  for (const { id, careerId, schoolName, linkName } of untested) {
    const plan = careerPlans.plans.first({ key: careerId })
    const schools = resumes.entries.find({ resumeId: plan?.cvId ?? 0, section: 'education', delFlag: 1 })
    if (schools.some(entry => entry.borrowed && entry.schoolName === schoolName && entry.specialtyName === linkName))
      careerPlans.tests.remove({ id })
  }
}
