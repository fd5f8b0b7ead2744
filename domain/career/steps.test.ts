import type { CareerPlan } from '../records'
import { expect, it } from 'vitest'
import { planSteps } from './steps'

const done = {
  cvId: 1,
  personalityId: 'a',
  ifMajorExplore: 1,
  ifIndustryExplore: 1,
  ifJobExplore: 1,
  linkMajorLinkId: 1,
  linkIndustryLinkId: 2,
  linkJobLinkId: 3,
  ifSkipSupp: -1,
  status: 0,
}

it.each([
  [{ cvId: null }, -1, 0, 'cv'],
  [{ personalityId: null, ifMajorExplore: 0 }, 0, 1, 'interest'],
  [{ ifMajorExplore: 0 }, 1, 2, 'major'],
  [{ linkJobLinkId: null }, 4, 5, 'goal'],
  [{ ifSkipSupp: 0 }, 5, 6, 'supplement'],
  [{ status: 1 }, 6, 7, 'reportLock'],
  [{ status: 2 }, 7, 8, 'report'],
])('a plan with %o continues with the first step that isn\'t done', (changes, lastDone, lastOpen, page) => {
  expect(planSteps({ ...done, ...changes } as CareerPlan)).toEqual({ lastDone, lastOpen, page: `/pages/career/${page}` })
})
