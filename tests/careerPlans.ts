import type { SubjectKind, User } from '@domain/records'
import type { Services } from '@server/services'
import { subjectNamed } from '@server/services/career/library'

/** Takes the test about a major, industry or job for a career plan, with `right` correct answers out of ten. */
export function takeSubjectTest(
  { careerPlans, subjectTests }: Services,
  careerId: string,
  user: User,
  kind: SubjectKind,
  name: string,
  right = 7,
) {
  const { id } = subjectTests.start(careerPlans.get(careerId, user), kind, subjectNamed(kind, name)!.id)
  const test = careerPlans.tests.get(id)!
  const answers = test.questions.map((question, index) => (index < right ? question.right : (question.right % 4) + 1))
  subjectTests.finish(careerPlans.tests.update(id, { answers }), careerPlans.get(careerId, user))
  return id
}

/** Submits a test of interests with arbitrary answers. */
export function takeInterestTest({ personalityTests }: Services, user: User, key: string, cvId = 0) {
  const test = personalityTests.start(user, key, 2)
  const answered = personalityTests.records.update(test.id, {
    answers: Array.from({ length: 91 }, (_, index) => (index % 5) + 1),
  })
  personalityTests.submit(answered, user, { industryId: 0, industryName: '', jobId: 0, jobName: '', workYear: '', cvId, largeModelId: undefined })
  return key
}
