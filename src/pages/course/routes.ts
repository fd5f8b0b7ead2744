/*
 * Declares one route, whose component is loaded by a dynamic import.
 */
import type { Route } from '@/platform/routes'

export default [
  { path: 'pages/course/zhibi', page: () => import('./zhibi.vue'), title: '职币充值', home: 'pages/user/purse/purseIndex' },
] satisfies Route[]
