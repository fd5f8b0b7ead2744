/*
 * Keeps six addresses under pages/job working. Three open the list of recommended positions and
 * one the position details, both from the recruitment folder, while the last two have components
 * of their own here. All of them name the list as `home`.
 */
import type { Route } from '@/platform/routes'

const list = () => import('../recruitment/recommendPosition.vue')
const home = 'pages/recruitment/recommendPosition'

/** Older addresses open what has taken their place. */
export default [
  { path: 'pages/job/job', page: list, title: '职位', home },
  { path: 'pages/job/jobFilter', page: list, title: '职位', home },
  { path: 'pages/job/cityList', page: list, title: '职位', home },
  { path: 'pages/job/jobDetail', page: () => import('../recruitment/positionDetail.vue'), title: '职位详情', home },
  { path: 'pages/job/invitationDelivery', page: () => import('./invitationDelivery.vue'), title: '职位邀约', home },
  { path: 'pages/job/unsubscribe', page: () => import('./unsubscribe.vue'), title: '退订邀约', home },
] satisfies Route[]
