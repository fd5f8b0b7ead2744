/*
 * Registers the personal information and feedback pages, both with the account page as home.
 */
import type { Route } from '@/platform/routes'

export default [
  { path: 'pages/my/myInfo', page: () => import('./myInfo.vue'), title: '个人信息', home: 'pages/my/my' },
  { path: 'pages/user/feedBack', page: () => import('./feedback.vue'), title: '意见反馈', home: 'pages/my/my' },
] satisfies Route[]
