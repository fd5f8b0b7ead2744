/*
 * Registers the pages around memberships, AI points and orders, including the cashier and the
 * result of a payment. Several addresses may lead to one component, which then gets its
 * differences through props.
 */
import type { Route } from '@/platform/routes'

/**
 * Belongs to the register folder. The `document` prop selects the text, here member or aiPoints.
 */
const agreement = () => import('../register/agreement.vue')
/**
 * Serves member and member139 with the same title and no props.
 */
const member = () => import('./member.vue')
/** What a purchase leads to, by its kind. Older links lead to the same place. */
const paySuccess = () => import('./paySuccess.vue')
/**
 * Rows without `home`, such as the result of a payment and the agreements, leave it out on purpose
 * of their own row: nothing fills it in here.
 */
const home = 'pages/my/my'

/**
 * The spread turns nine names into rows of their own: paySuccess139 becomes
 * pages/user/member/paySuccess139. A further name in that list is enough for another address.
 */
export default [
  { path: 'pages/user/member/member', page: member, title: '简历会员', home },
  { path: 'pages/user/member/member139', page: member, title: '简历会员', home },
  { path: 'pages/user/member/course', page: () => import('./course.vue'), title: '求职会员', home },
  { path: 'pages/user/member/aiPoint', page: () => import('./aiPoint.vue'), title: 'AI点数', home },
  { path: 'pages/user/member/aiPointRecord', page: () => import('./aiPointRecord.vue'), title: '点数记录', home: 'pages/user/member/aiPoint' },
  { path: 'pages/user/member/receivePack', page: () => import('./receivePack.vue'), title: '领取礼包' },
  { path: 'pages/user/member/payMember', page: () => import('@/components/money/Cashier.vue'), title: '收银台', home },
  ...['paySuccess', 'paySuccess20App', 'paySuccess5App', 'paySuccess20', 'paySuccess5', 'paySuccessNew', 'paySuccess139', 'paySuccessCourse', 'paySuccessAi']
    .map(name => ({ path: `pages/user/member/${name}`, page: paySuccess, title: '支付结果' })),
  { path: 'pages/user/member/protocol', page: agreement, title: '会员服务协议', props: { document: 'member' } },
  { path: 'pages/user/member/aiProtocol', page: agreement, title: 'AI点数协议', props: { document: 'aiPoints' } },
  { path: 'pages/user/member/memberList', page: () => import('./memberList.vue'), title: '我的订单', home },
  { path: 'pages/user/member/cvMemberEquity', page: () => import('./cvMemberEquity.vue'), title: '会员权益', home },
  { path: 'pages/user/member/courseEquity', page: () => import('./courseEquity.vue'), title: '求职会员权益', home },
  { path: 'pages/user/member/privilegeList', page: () => import('./privilegeList.vue'), title: '全部权益', home },
] satisfies Route[]
