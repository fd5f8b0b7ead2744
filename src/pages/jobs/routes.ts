/*
 * Lists the routes for finding positions, collecting them, applying and following up interviews.
 * Components used by several paths are held in constants, so each of them has one lazy import.
 * Pages about the user's own records have `pages/my/my` as their `home`, while the pages for
 * finding positions have the recommendation list.
 */
import type { Route } from '@/platform/routes'

/**
 * Used by three paths. Only `positionDetailShare` passes `shared`, so the component must work
 * without that prop.
 */
const position = () => import('./position.vue')
const search = () => import('./search.vue')
/**
 * Gets no props from the three old paths, so it can't tell from them whether a filter or a city
 * list was asked for.
 */
const positions = () => import('./positions.vue')
/**
 * This path is only referred to here; no entry below defines it.
 */
const home = 'pages/recruitment/recommendPosition'

export default [
  { path: 'pages/recruitment/recommendPositionRecommend', page: () => import('./recommended.vue'), title: '推荐职位', home },
  { path: 'pages/recruitment/positionDetail', page: position, title: '职位详情', home },
  { path: 'pages/recruitment/positionDetailShare', page: position, title: '职位详情', home, props: { shared: true } },
  { path: 'pages/recruitment/search', page: search, title: '搜索职位', home },
  { path: 'pages/recruitment/searchPosition', page: search, title: '搜索职位', home },
  { path: 'pages/recruitment/myCollect', page: () => import('./collection.vue'), title: '我的收藏', home: 'pages/my/my' },
  { path: 'pages/recruitment/myDelivery', page: () => import('./applications.vue'), title: '投递记录', home: 'pages/my/my' },
  { path: 'pages/recruitment/reasonDetail', page: () => import('./whyRefused.vue'), title: '不合适原因', home: 'pages/my/my' },
  { path: 'pages/recruitment/myInterview', page: () => import('./interviews.vue'), title: '面试邀请', home: 'pages/my/my' },
  { path: 'pages/recruitment/interviewDetail', page: () => import('./interview.vue'), title: '面试详情', home: 'pages/my/my' },
  // Old addresses, which open the current pages.
  { path: 'pages/job/job', page: positions, title: '职位', home },
  { path: 'pages/job/jobFilter', page: positions, title: '职位', home },
  { path: 'pages/job/cityList', page: positions, title: '职位', home },
  { path: 'pages/job/jobDetail', page: position, title: '职位详情', home },
  { path: 'pages/job/invitationDelivery', page: () => import('./invitation.vue'), title: '职位邀约', home },
  { path: 'pages/job/unsubscribe', page: () => import('./unsubscribe.vue'), title: '退订邀约', home },
] satisfies Route[]
