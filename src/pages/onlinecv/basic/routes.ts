import type { Route } from '@/platform/routes'

const jobGoals = () => import('./jobGoals.vue')
const home = 'pages/cv/index'

/** The steps to an online resume. The last one, its schools, stands with the other lists of entries. */
export default [
  { path: 'pages/onlinecv/basic/basicInfo', page: () => import('./basicInfo.vue'), title: '基本信息', home },
  { path: 'pages/onlinecv/basic/jobGoals0318', page: jobGoals, title: '求职意向', home },
  { path: 'pages/onlinecv/basic/jobGoals', page: jobGoals, title: '求职意向', home },
  { path: 'pages/onlinecv/basic/jobGoalscopy', page: jobGoals, title: '求职意向', home },
  { path: 'pages/onlinecv/basic/basicPersonal', page: () => import('./basicPersonal.vue'), title: '个人优势', home },
] satisfies Route[]
