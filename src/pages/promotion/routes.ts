/*
 * Lists the activity and membership pages. Two paths open the same membership page, and
 * `receiveMember` gets no fixed props, unlike the ambassadors' gift route.
 */
import type { Route } from '@/platform/routes'

const myMembership = () => import('./myMembership.vue')

export default [
  { path: 'pages/school-tutor/myMember', page: myMembership, title: '我的会员' },
  { path: 'pages/activity/center', page: () => import('./activities.vue'), title: '活动中心' },
  { path: 'pages/activity/receiveMember', page: () => import('@/components/promotion/MemberGift.vue'), title: '领取会员' },
  { path: 'pages/activity/myMember', page: myMembership, title: '我的会员' },
] satisfies Route[]
