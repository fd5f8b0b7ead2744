/*
 * Registers the feedback page, which has pages/my/my as its home.
 */
import type { Route } from '@/platform/routes'

export default [
  { path: 'pages/user/feedBack', page: () => import('./feedBack.vue'), title: '意见反馈', home: 'pages/my/my' },
] satisfies Route[]
