/*
 * Lists the activity pages with their paths and titles. Each component is imported only when its
 * `page` function is called. `landing` and `form` serve two routes each, which differ in the
 * `about` prop.
 */
import type { Route } from '@/platform/routes'

const landing = () => import('./offer.vue')
const form = () => import('./offerApply.vue')
const home = 'pages/activity/center'

/**
 * `satisfies` checks each entry against `Route` but keeps the narrower literal types.
 */
export default [
  { path: 'pages/activity/center', page: () => import('./center.vue'), title: '活动中心' },
  { path: 'pages/activity/offer', page: landing, title: '职业问题诊断', home, props: { about: 'offer' } },
  { path: 'pages/activity/overseas', page: landing, title: '留学生回国求职', home, props: { about: 'overseas' } },
  { path: 'pages/activity/offerApply', page: form, title: '预约诊断', home: 'pages/activity/offer', props: { about: 'offer' } },
  { path: 'pages/activity/overseasApply', page: form, title: '预约通话', home: 'pages/activity/overseas', props: { about: 'overseas' } },
  { path: 'pages/activity/receiveMember', page: () => import('@/components/promotion/MemberGift.vue'), title: '领取会员' },
  { path: 'pages/activity/myMember', page: () => import('./myMember.vue'), title: '我的会员' },
] satisfies Route[]
