import type { SubjectKind } from '../records'
import { degreeNames } from '../resumes/resumeCodes'

/** Values of `kind` and `linkType` in majors, industries and jobs. */
export const subjectKinds = { major: 1, industry: 2, job: 3 } as const

/** How the pages and tests about majors, industries and jobs differ. */
export const subjects = {
  1: { word: 'major', name: '专业', step: 2, next: '/pages/career/industry' },
  2: { word: 'industry', name: '行业', step: 3, next: '/pages/career/job' },
  3: { word: 'job', name: '职位', step: 4, next: '/pages/career/goal' },
} as const satisfies Record<SubjectKind, object>

/** How many majors, industries or jobs can be tested in a plan. */
export const maxTestsPerKind = 3
export const questionsPerTest = 10

export const degreeOptions = [{ id: 2, name: '高中' }, ...[3, 4, 5, 6].map(id => ({ id, name: degreeNames[id]![0] }))]
export const identities = [{ id: 1, name: '在校生' }, { id: 2, name: '职场人' }]
