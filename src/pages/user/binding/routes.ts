/*
 * Registers the two pages for joining a project. They share a title and name no home.
 */
import type { Route } from '@/platform/routes'

export default [
  { path: 'pages/user/projectBinding', page: () => import('./projectBinding.vue'), title: '加入项目' },
  { path: 'pages/user/bindingInfo', page: () => import('./bindingInfo.vue'), title: '加入项目' },
] satisfies Route[]
