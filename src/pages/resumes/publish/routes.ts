/*
 * Maps the pages for submitting a resume as a sample to their addresses. Each page is loaded when
 * it is opened.
 */
import type { Route } from '@/platform/routes'

export default [
  { path: 'pages/cv/applyDaniuCv1', page: () => import('./apply.vue'), title: '申请大牛简历' },
  { path: 'pages/cv/applyDaniuCv2', page: () => import('./hideFacts.vue'), title: '简历模板隐藏信息设置' },
  { path: 'pages/cv/applySearchInput', page: () => import('./search.vue'), title: '搜索' },
  { path: 'pages/cv/applyPrivacy', page: () => import('./privacy.vue'), title: '隐私条款' },
] satisfies Route[]
