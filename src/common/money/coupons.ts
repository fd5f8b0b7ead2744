import type { Coupon } from '@domain/records'
import { session } from '../session'

const tutors = '/pages/mentor-tutor/index'
const resumeMembership = '/pages/user/member/member'
/** Where the coupons of each scope are spent. */
const places = [
  tutors,
  resumeMembership,
  tutors,
  '/pages/project/info?projectType=course',
  '/pages/user/member/course',
  '/pages/personality/info',
  '/pages/career/index',
]

export function placeOf({ applianceType, courseId }: Pick<Coupon, 'applianceType' | 'courseId'>) {
  if (courseId)
    return `/pages/course/webview?courseId=${courseId}`
  const place = places[applianceType]
  // Lifetime members have no membership left to buy.
  return place === resumeMembership && session.user?.ifLifeMember ? undefined : place
}
