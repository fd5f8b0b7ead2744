import type { Route } from '@/platform/routes'

export default [
  { path: 'pages/user/member/payMember', page: () => import('./payMember.vue'), title: '收银台', home: 'pages/my/my' },
] satisfies Route[]
