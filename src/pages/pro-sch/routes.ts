/*
 * Lists the article pages for the router; searching and its results share one component.
 */
import type { Route } from '@/platform/routes'

const home = 'pages/project/home'
/**
 * Comes from the community pages; `readings` marks both uses here, and `shared` sets the second
 * one apart.
 */
const article = () => import('../community/articleInfo.vue')
const search = () => import('./search.vue')

export default [
  { path: 'pages/pro-sch/advice', page: () => import('./advice.vue'), title: '求职文章', home },
  { path: 'pages/pro-sch/search', page: search, title: '搜索文章', home },
  { path: 'pages/pro-sch/result', page: search, title: '搜索文章', home },
  { path: 'pages/pro-sch/details', page: article, title: '文章', home, props: { readings: true } },
  { path: 'pages/pro-sch/detailsShare', page: article, title: '文章', home, props: { readings: true, shared: true } },
] satisfies Route[]
