/*
 * Maps the job pages to lazily imported components. Pages about finding a job have the
 * recommendations as their home, while the user's own favourites, applications and interviews lead
 * back to `mine`.
 */
import type { Route } from '@/platform/routes'

/**
 * Serves a job both inside the app and from a shared link path; only the latter gets `shared:
 * true`.
 */
const detail = () => import('./positionDetail.vue')
/**
 * Both search paths open this page with the same title and no props, so either can be used.
 */
const search = () => import('./searchPosition.vue')
const home = 'pages/recruitment/recommendPosition'
const mine = 'pages/my/my'

export default [
  { path: 'pages/recruitment/recommendPositionRecommend', page: () => import('./recommendPositionRecommend.vue'), title: '推荐职位', home },
  { path: 'pages/recruitment/positionDetail', page: detail, title: '职位详情', home },
  { path: 'pages/recruitment/positionDetailShare', page: detail, title: '职位详情', home, props: { shared: true } },
  { path: 'pages/recruitment/search', page: search, title: '搜索职位', home },
  { path: 'pages/recruitment/searchPosition', page: search, title: '搜索职位', home },
  { path: 'pages/recruitment/myCollect', page: () => import('./myCollect.vue'), title: '我的收藏', home: mine },
  { path: 'pages/recruitment/myDelivery', page: () => import('./myDelivery.vue'), title: '投递记录', home: mine },
  { path: 'pages/recruitment/reasonDetail', page: () => import('./reasonDetail.vue'), title: '不合适原因', home: mine },
  { path: 'pages/recruitment/myInterview', page: () => import('./myInterview.vue'), title: '面试邀请', home: mine },
  { path: 'pages/recruitment/interviewDetail', page: () => import('./interviewDetail.vue'), title: '面试详情', home: mine },
] satisfies Route[]
