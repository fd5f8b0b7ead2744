/*
 * Maps three paths to pages that load on demand. The result page has the assistant as its `home`,
 * while the job search names a page outside this list.
 */
import type { Route } from '@/platform/routes'

export default [
  { path: 'pages/packageA/basic/aiOptimize', page: () => import('./assistant.vue'), title: 'AI写作助手' },
  { path: 'pages/packageA/basic/aiOptimizeResult', page: () => import('./result.vue'), title: 'AI写作助手', home: 'pages/packageA/basic/aiOptimize' },
  { path: 'pages/packageA/basic/expectJobSearch', page: () => import('./searchJob.vue'), title: '目标岗位', home: 'pages/packageA/basic/expectJob' },
] satisfies Route[]
