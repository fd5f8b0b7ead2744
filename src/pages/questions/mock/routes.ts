/*
 * Maps the paths of the mock interview pages to lazily imported components, each with a title and,
 * where needed, props and a `home` path. A component is loaded only when its `page` function is
 * called. Some paths share one component, and then either the props or just the path and title
 * differ.
 */
import type { Route } from '@/platform/routes'

/**
 * Used by two paths, but only `chooseJob` passes `allowsEmpty`; `publishChooseJob` opens the same
 * page without it.
 */
const jobPage = () => import('@/components/choosing/JobPage.vue')
const chooseJob = () => import('./chooseJob.vue')
const rules = () => import('./rules.vue')
const onComputer = () => import('./onComputer.vue')
/**
 * The first route is this page itself, so it names `pages/interview/index` as its home instead.
 * The two `guide` routes have no home.
 */
const home = 'pages/mockInterview/index'

/**
 * `satisfies` checks every entry against `Route` but keeps the inferred type of the list.
 */
export default [
  { path: 'pages/mockInterview/index', page: () => import('./mockInterviews.vue'), title: 'AI模拟面试', home: 'pages/interview/index' },
  { path: 'pages/mockInterview/info', page: () => import('./about.vue'), title: 'AI模拟面试', home },
  { path: 'pages/mockInterview/chooseJob', page: jobPage, title: '面试岗位', props: { allowsEmpty: true }, home },
  { path: 'pages/mockInterview/screenJob', page: () => import('./filterJobs.vue'), title: '面试岗位', home },
  { path: 'pages/mockInterview/choosePosition', page: chooseJob, title: '选择岗位', home },
  { path: 'pages/mockInterview/choosePositionByCompany', page: chooseJob, title: '公司真题', home },
  { path: 'pages/mockInterview/search', page: () => import('./search.vue'), title: '搜索', home },
  { path: 'pages/mockInterview/note', page: rules, title: 'AI模拟面试', home },
  { path: 'pages/mockInterview/noteAgain', page: rules, title: 'AI模拟面试', home },
  { path: 'pages/mockInterview/permissionSetting', page: () => import('./allowCamera.vue'), title: '准备面试', home },
  { path: 'pages/mockInterview/interview', page: () => import('./interview.vue'), title: 'AI模拟面试', home },
  { path: 'pages/mockInterview/complete', page: () => import('./complete.vue'), title: '面试完成', home },
  { path: 'pages/mockInterview/report', page: () => import('./report.vue'), title: '面试报告', home },
  { path: 'pages/mockInterview/ranking', page: () => import('./ranking.vue'), title: '模拟面试排行', home },
  { path: 'pages/mockInterview/share', page: () => import('./poster.vue'), title: '分享海报', home },
  { path: 'pages/mockInterview/shareUse', page: () => import('./askForHelp.vue'), title: '邀请助力', home },
  { path: 'pages/mockInterview/shareRule', page: () => import('./rulesOfHelp.vue'), title: '助力规则', home },
  { path: 'pages/mockInterview/guideIndex', page: onComputer, title: '电脑端面试' },
  { path: 'pages/mockInterview/guideEq', page: onComputer, title: '设备调试', props: { checks: true } },
  { path: 'pages/mockInterview/publishChooseJob', page: jobPage, title: '岗位类别', home },
] satisfies Route[]
