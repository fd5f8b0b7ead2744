/*
 * Contributes the route of the subscription page to the list in `everyRoute.ts`.
 */
import type { Route } from '@/platform/routes'

export default [
  { path: 'pages/user/set/subscribe', page: () => import('./subscribe.vue'), title: '订阅管理', home: 'pages/user/set/index' },
] satisfies Route[]
