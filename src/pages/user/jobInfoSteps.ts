import { session } from '@/common/session'
import { goBack, replacePage, stack } from '@/platform/pages'

/** Students tell their school where others tell their cities. */
export const secondStep = (identityType = session.userJobInfo?.identityType) => Number(identityType) === 1 ? 'jobInfoStepSchool' : 'jobInfoStepCity'

/** The first step lies below the others, unless one of them was opened by itself. */
export const toFirstStep = () => stack.at(-2)?.route.path === 'pages/user/jobInfo' ? goBack() : replacePage('jobInfo', { from: 'step' })
