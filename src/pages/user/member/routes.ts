import type { Route } from '@/platform/routes'

export default [
  { path: 'pages/user/member/member', page: () => import('./member.vue'), title: '简历会员' },
  { path: 'pages/user/member/payMember', page: () => import('./payMember.vue'), title: '收银台', home: 'pages/my/my' },
  { path: 'pages/user/member/paySuccess', page: () => import('./paySuccess.vue'), title: '支付结果' },
  { path: 'pages/user/member/protocol', page: () => import('../register/agreement.vue'), title: '会员服务协议', props: { document: 'member' } },
  { path: 'pages/user/member/memberList', page: () => import('./memberList.vue'), title: '我的订单', home: 'pages/my/my' },
  { path: 'pages/user/member/cvMemberEquity', page: () => import('./cvMemberEquity.vue'), title: '会员权益', home: 'pages/my/my' },
] satisfies Route[]
