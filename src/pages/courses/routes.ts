/*
 * Maps the addresses of the recorded courses, from the list through checkout and payment to study
 * and evaluation, to pages loaded by dynamic imports. Where addresses share a component, `props`
 * tell it which variant to show, such as `hosted` or `readOnly`.
 */
import type { Route } from '@/platform/routes'

const course = () => import('./course.vue')
const evaluateOrder = () => import('@/components/money/EvaluateOrder.vue')
/**
 * Used by the pages around choosing a course. The cashier and the pages for the result and the
 * evaluation name the study centre instead.
 */
const home = 'pages/course/home'

export default [
  { path: 'pages/course/home', page: () => import('./courses.vue'), title: '求职微课' },
  // External links and mini programs use other addresses for the same page.
  ...['webview', 'index'].map(name => ({ path: `pages/course/${name}`, page: course, title: '课程', home })),
  { path: 'pages/course/indexWeApp', page: course, title: '课程', home, props: { hosted: true } },
  { path: 'pages/course/settlement', page: () => import('./checkout.vue'), title: '确认订单', home },
  {
    path: 'pages/course/payorder',
    page: () => import('@/components/money/Cashier.vue'),
    title: '收银台',
    props: { tab: 'course', alone: true },
    home: 'pages/course/study',
  },
  { path: 'pages/course/paySuccess', page: () => import('./paid.vue'), title: '支付结果', home: 'pages/course/study' },
  { path: 'pages/course/evaluate', page: evaluateOrder, title: '评价', home: 'pages/course/study' },
  { path: 'pages/course/evaluateInfo', page: evaluateOrder, title: '我的评价', home: 'pages/course/study', props: { readOnly: true } },
  { path: 'pages/course/study', page: () => import('./study.vue'), title: '学习中心', home },
  { path: 'pages/course/courseFile', page: () => import('./materials.vue'), title: '课程资料', home },
  { path: 'pages/course/zhibi', page: () => import('./buyCoins.vue'), title: '职币充值', home: 'pages/user/purse/purseIndex' },
] satisfies Route[]
