import { identityTypes } from '@domain/people/identityTypes'
import { session } from '@/common/session'
import { returnTo } from '@/platform/pages'

/** The second step asks students for their school, and everybody else for cities. */
export const secondStep = (identityType = session.userJobInfo?.identityType) =>
  Number(identityType) === identityTypes.student ? '/pages/user/jobInfoStepSchool' : '/pages/user/jobInfoStepCity'

/** Returns to the first step, which is below the others in the page stack, or opens it. */
export const returnToFirstStep = () => returnTo('/pages/user/jobInfo', { from: 'step' })
