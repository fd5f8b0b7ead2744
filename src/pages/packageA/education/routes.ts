/*
 * Registers two crest paths, both shown by the same component, loaded on demand.
 */
import type { Route } from '@/platform/routes'

export default [
  { path: 'pages/packageA/education/crestSet', page: () => import('./crestSet.vue'), title: '校徽' },
  { path: 'pages/packageA/education/crestAdd', page: () => import('./crestSet.vue'), title: '校徽' },
] satisfies Route[]
