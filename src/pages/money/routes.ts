/*
 * Registers the pages for orders, memberships, AI points, the cashier and the result of a payment.
 * Each path loads its page on demand, and several old and new looking paths end at the same page.
 * The payment results are generated from a list of names, since they differ in nothing but the
 * path.
 */
import type { Route } from '@/platform/routes'

/**
 * Both order paths show this page, but pages/tutor/order passes part as 'service' and has the
 * tutors as its home, while memberList passes no props.
 */
const orders = () => import('./orders.vue')
const membership = () => import('./membership.vue')
const home = 'pages/my/my'

/**
 * With satisfies, each entry is checked against Route while the array keeps its own inferred type.
 * The nine paySuccess paths and receivePack set no home.
 */
export default [
  { path: 'pages/tutor/order', page: orders, title: '我的订单', home: 'pages/tutor/index', props: { part: 'service' } },
  { path: 'pages/user/member/member', page: membership, title: '简历会员', home },
  { path: 'pages/user/member/member139', page: membership, title: '简历会员', home },
  { path: 'pages/user/member/course', page: () => import('./jobMembership.vue'), title: '求职会员', home },
  { path: 'pages/user/member/aiPoint', page: () => import('./aiPoints.vue'), title: 'AI点数', home },
  { path: 'pages/user/member/aiPointRecord', page: () => import('./aiPointRecords.vue'), title: '点数记录', home: 'pages/user/member/aiPoint' },
  { path: 'pages/user/member/receivePack', page: () => import('./claimPack.vue'), title: '领取礼包' },
  { path: 'pages/user/member/payMember', page: () => import('@/components/money/Cashier.vue'), title: '收银台', home },
  ...['paySuccess', 'paySuccess20App', 'paySuccess5App', 'paySuccess20', 'paySuccess5', 'paySuccessNew', 'paySuccess139', 'paySuccessCourse', 'paySuccessAi']
    .map(name => ({ path: `pages/user/member/${name}`, page: () => import('./paid.vue'), title: '支付结果' })),
  { path: 'pages/user/member/memberList', page: orders, title: '我的订单', home },
  { path: 'pages/user/member/cvMemberEquity', page: () => import('./membershipRights.vue'), title: '会员权益', home },
  { path: 'pages/user/member/courseEquity', page: () => import('./jobMembershipRights.vue'), title: '求职会员权益', home },
  { path: 'pages/user/member/privilegeList', page: () => import('./privileges.vue'), title: '全部权益', home },
] satisfies Route[]
