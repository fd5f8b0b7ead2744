/*
 * Maps the steps of question prediction to lazily imported pages. The start page has no `home`
 * because the others name it as theirs, and `aiStepSchool` also names `aiStep2` as its `opener`.
 */
import type { Route } from '@/platform/routes'

const home = 'pages/interview/aiIndex'

export default [
  { path: 'pages/interview/aiIndex', page: () => import('./prediction.vue'), title: '面试押题' },
  { path: 'pages/interview/aiStep1', page: () => import('./chooseResume.vue'), title: '面试押题', home },
  { path: 'pages/interview/aiStep2', page: () => import('./target.vue'), title: '面试押题', home },
  { path: 'pages/interview/aiStepSchool', page: () => import('./aboutSchool.vue'), title: '院校信息', home, opener: 'pages/interview/aiStep2' },
  { path: 'pages/interview/aiLoading', page: () => import('./making.vue'), title: '生成面试题', home },
  { path: 'pages/interview/aiResult', page: () => import('./result.vue'), title: 'AI面试题', home },
] satisfies Route[]
