/*
 * Lists the routes of the mock interview, from choosing a job through notes, device permission and
 * the interview itself to report, ranking and sharing. All components load lazily, and some come
 * from the neighbouring interview folder or the shared components. Variants of a page are told
 * apart by `props`, or only by their path.
 */
import type { Route } from '@/platform/routes'

/**
 * Serves both as the path of the first entry and as the `home` of most others, so changing it
 * moves the start page together with everything that refers to it. The start page itself has
 * another `home`.
 */
const home = 'pages/mockInterview/index'
/**
 * `note` and `noteAgain` get the same title and no props, so nothing in these entries
 * distinguishes them except the path.
 */
const note = () => import('./note.vue')
/**
 * The two paths differ in title only. A choice by company can't be recognised from props.
 */
const jobs = () => import('./choosePosition.vue')
/**
 * Both guide entries have no `home`. `checks` is what turns the guide into the page for testing
 * devices.
 */
const guide = () => import('./guide.vue')
/**
 * With `saves` it chooses the job for the interview; without it, the category for a question that
 * the user shares.
 */
const jobCategories = () => import('@/components/choosing/JobPage.vue')

export default [
  { path: home, page: () => import('./index.vue'), title: 'AI模拟面试', home: 'pages/interview/index' },
  { path: 'pages/mockInterview/info', page: () => import('./info.vue'), title: 'AI模拟面试', home },
  { path: 'pages/mockInterview/chooseJob', page: jobCategories, title: '面试岗位', props: { saves: true }, home },
  { path: 'pages/mockInterview/screenJob', page: () => import('./screenJob.vue'), title: '面试岗位', home },
  { path: 'pages/mockInterview/choosePosition', page: jobs, title: '选择岗位', home },
  { path: 'pages/mockInterview/choosePositionByCompany', page: jobs, title: '公司真题', home },
  { path: 'pages/mockInterview/search', page: () => import('./search.vue'), title: '搜索', home },
  { path: 'pages/mockInterview/note', page: note, title: 'AI模拟面试', home },
  { path: 'pages/mockInterview/noteAgain', page: note, title: 'AI模拟面试', home },
  { path: 'pages/mockInterview/permissionSetting', page: () => import('./permissionSetting.vue'), title: '准备面试', home },
  { path: 'pages/mockInterview/interview', page: () => import('./interview.vue'), title: 'AI模拟面试', home },
  { path: 'pages/mockInterview/complete', page: () => import('./complete.vue'), title: '面试完成', home },
  { path: 'pages/mockInterview/report', page: () => import('./report.vue'), title: '面试报告', home },
  { path: 'pages/mockInterview/ranking', page: () => import('./ranking.vue'), title: '模拟面试排行', home },
  { path: 'pages/mockInterview/share', page: () => import('./share.vue'), title: '分享海报', home },
  { path: 'pages/mockInterview/shareUse', page: () => import('./shareUse.vue'), title: '邀请助力', home },
  { path: 'pages/mockInterview/shareRule', page: () => import('./shareRule.vue'), title: '助力规则', home },
  { path: 'pages/mockInterview/guideIndex', page: guide, title: '电脑端面试' },
  { path: 'pages/mockInterview/guideEq', page: guide, title: '设备调试', props: { checks: true } },
  // Sharing a question of one's own
  { path: 'pages/mockInterview/publishInterview', page: () => import('../interview/publishInterview.vue'), title: '分享面试题', home },
  { path: 'pages/mockInterview/publishInterview2', page: () => import('../interview/publishInterview2.vue'), title: '分享面试题', props: { fromTree: true }, home },
  { path: 'pages/mockInterview/searchInput', page: () => import('../interview/searchInput.vue'), title: '', home },
  { path: 'pages/mockInterview/publishChooseJob', page: jobCategories, title: '岗位类别', home },
] satisfies Route[]
