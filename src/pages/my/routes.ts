/*
 * Registers the pages for personal details and contact, both leading back to pages/my/my.
 */
import type { Route } from '@/platform/routes'

export default [
  { path: 'pages/my/myInfo', page: () => import('./myInfo.vue'), title: '个人信息', home: 'pages/my/my' },
  { path: 'pages/my/contact', page: () => import('./contact.vue'), title: '联系我们', home: 'pages/my/my' },
] satisfies Route[]
