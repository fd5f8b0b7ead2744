/*
 * Lists the pages for ambassadors and loads each component only when its page is opened. Applying,
 * waiting and being refused are three paths to one component.
 */
import type { Route } from '@/platform/routes'

const apply = () => import('./apply.vue')
const home = 'pages/school-friend/joinAmbassador'

export default [
  { path: 'pages/school-friend/joinAmbassador', page: () => import('./join.vue'), title: '校园大使', home: 'pages/my/my' },
  { path: 'pages/school-friend/apply', page: apply, title: '申请校园大使', home },
  { path: 'pages/school-friend/applying', page: apply, title: '申请校园大使', home },
  { path: 'pages/school-friend/applyRefuse', page: apply, title: '申请校园大使', home },
  { path: 'pages/school-friend/inviteList', page: () => import('./centre.vue'), title: '大使中心', home: 'pages/my/my' },
  { path: 'pages/school-friend/thElite', page: () => import('./poster.vue'), title: '分享海报', home: 'pages/school-friend/inviteList' },
  {
    path: 'pages/school-friend/shareFriendAmbassador',
    // The gift page is shared with `pages/activity/receiveMember`, so the fixed props tell it
    // which gift this link stands for.
    page: () => import('@/components/promotion/MemberGift.vue'),
    title: '好友邀请',
    props: { from: 'xyds', memberId: '15' },
  },
] satisfies Route[]
