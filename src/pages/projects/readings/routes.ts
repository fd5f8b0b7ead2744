/*
 * Registers the articles and their search. The search and result addresses load one shared page,
 * so a change to it affects both.
 */
import type { Route } from '@/platform/routes'

const search = () => import('./search.vue')
const home = 'pages/project/home'

export default [
  { path: 'pages/pro-sch/advice', page: () => import('./readings.vue'), title: '求职文章', home },
  { path: 'pages/pro-sch/search', page: search, title: '搜索文章', home },
  { path: 'pages/pro-sch/result', page: search, title: '搜索文章', home },
] satisfies Route[]
