import type { Step } from '.'

/** Career plans forget schools and majors that only the sample of their resume had named, unless they were tested. */
export const change: Step = ({ careers, resumes }) => {
  const untested = careers.tests.find({ linkType: 1, testFrom: 1, testStatus: 0 })
  for (const { id, careerId, schoolName, linkName } of untested) {
    const plan = careers.plans.first({ key: careerId })
    const schools = resumes.items.find({ resumeId: plan?.cvId ?? 0, section: 'education', delFlag: 1 })
    if (schools.some(one => one.borrowed && one.schoolName === schoolName && one.specialtyName === linkName))
      careers.tests.remove({ id })
  }
}
