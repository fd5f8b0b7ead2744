import type { Route } from '@/platform/routes'

const goals = () => import('./goals.vue')
const home = 'pages/cv/index'

export default [
  // The steps for creating an online resume. The last one, for schools, is in `sections/routes.ts`.
  { path: 'pages/onlinecv/basic/basicInfo', page: () => import('./person.vue'), title: '基本信息', home },
  { path: 'pages/onlinecv/basic/jobGoals0318', page: goals, title: '求职意向', home },
  { path: 'pages/onlinecv/basic/jobGoals', page: goals, title: '求职意向', home },
  { path: 'pages/onlinecv/basic/jobGoalscopy', page: goals, title: '求职意向', home },
  { path: 'pages/onlinecv/basic/basicPersonal', page: () => import('./strengths.vue'), title: '个人优势', home },
] satisfies Route[]
