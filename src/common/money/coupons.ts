import type { Coupon } from '@domain/records'
import { couponScopes } from '@domain/money/coupons'
import { session } from '../session'

const tutors = '/pages/mentor-tutor/index'
const resumeMembership = '/pages/user/member/member'
/** The page on which a coupon can be used, by the scope of the coupon (`applianceType`). */
const pages: Record<number, string> = {
  [couponScopes.everything]: tutors,
  [couponScopes.resumeMember]: resumeMembership,
  [couponScopes.tutors]: tutors,
  [couponScopes.courses]: '/pages/project/info?projectType=course',
  [couponScopes.jobMember]: '/pages/user/member/course',
  [couponScopes.personalityTests]: '/pages/personality/info',
  [couponScopes.careerPlans]: '/pages/career/index',
}

/** The page on which a coupon can be used, if there is one. */
export function pageForCoupon({ applianceType, courseId }: Pick<Coupon, 'applianceType' | 'courseId'>) {
  if (courseId)
    return `/pages/course/webview?courseId=${courseId}`
  const page = pages[applianceType]
  // Lifetime members can't buy any more memberships.
  return page === resumeMembership && session.user?.ifLifeMember ? undefined : page
}
