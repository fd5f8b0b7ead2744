import type { SubjectKind } from '../records'
import { degreeNames } from '../resumes/resumeCodes'

/** Majors, industries and jobs are explored, tested and aimed at in the same way. Here stands what differs. */
export const subjects = {
  1: { word: 'major', name: '专业', step: 2, next: '/pages/career/industry' },
  2: { word: 'industry', name: '行业', step: 3, next: '/pages/career/job' },
  3: { word: 'job', name: '职位', step: 4, next: '/pages/career/goal' },
} as const satisfies Record<SubjectKind, object>

/** So many subjects of each kind can be tested in one plan. */
export const testsOfAKind = 3
export const questionsOfATest = 10

export const degrees = [{ id: 2, name: '高中' }, ...[3, 4, 5, 6].map(id => ({ id, name: degreeNames[id]![0] }))]
export const identities = [{ id: 1, name: '在校生' }, { id: 2, name: '职场人' }]
