import type { Step } from '.'

/**
 * Career plans took the school and major from the resume even if they were still the template's sample text. Deletes
 * such majors unless the user has finished the test on them.
 */
export const change: Step = ({ careers, resumes }) => {
  const untested = careers.tests.find({ linkType: 1, testFrom: 1, testStatus: 0 })
  for (const { id, careerId, schoolName, linkName } of untested) {
    const plan = careers.plans.first({ key: careerId })
    const schools = resumes.items.find({ resumeId: plan?.cvId ?? 0, section: 'education', delFlag: 1 })
    if (schools.some(entry => entry.borrowed && entry.schoolName === schoolName && entry.specialtyName === linkName))
      careers.tests.remove({ id })
  }
}
