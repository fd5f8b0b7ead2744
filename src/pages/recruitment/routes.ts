import type { Route } from '@/platform/routes'

const detail = () => import('./positionDetail.vue')
const home = 'pages/recruitment/recommendPosition'

export default [
  { path: 'pages/recruitment/recommendPosition', page: () => import('./recommendPosition.vue'), title: '职位' },
  { path: 'pages/recruitment/positionDetail', page: detail, title: '职位详情', home },
  { path: 'pages/recruitment/positionDetailShare', page: detail, title: '职位详情', home, props: { shared: true } },
  { path: 'pages/recruitment/myCollect', page: () => import('./myCollect.vue'), title: '我的收藏', home: 'pages/my/my' },
  { path: 'pages/recruitment/myDelivery', page: () => import('./myDelivery.vue'), title: '投递记录', home: 'pages/my/my' },
] satisfies Route[]
