import { session } from '@/common/session'
import { returnTo } from '@/platform/pages'

/** Students tell their school where others tell their cities. */
export const secondStep = (identityType = session.userJobInfo?.identityType) => Number(identityType) === 1 ? 'jobInfoStepSchool' : 'jobInfoStepCity'

/** The first step lies below the others, unless one of them was opened by itself. */
export const toFirstStep = () => returnTo('jobInfo', { from: 'step' })
