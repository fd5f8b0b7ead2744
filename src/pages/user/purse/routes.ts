import type { Route } from '@/platform/routes'

export default [
  { path: 'pages/user/purse/myCoupons', page: () => import('./myCoupons.vue'), title: '优惠券', home: 'pages/my/my' },
  { path: 'pages/user/purse/integralMall', page: () => import('./integralMall.vue'), title: '积分商城', home: 'pages/my/my' },
  { path: 'pages/user/purse/integralDetail', page: () => import('./integralDetail.vue'), title: '积分明细', home: 'pages/user/purse/integralMall' },
] satisfies Route[]
