import type { Route } from '@/platform/routes'

export default [
  { path: 'pages/user/purse/myCoupons', page: () => import('./myCoupons.vue'), title: '优惠券', home: 'pages/my/my' },
] satisfies Route[]
