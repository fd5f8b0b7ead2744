/*
 * Registers the school motto page, which loads on demand.
 */
import type { Route } from '@/platform/routes'

export default [
  { path: 'pages/packageA/universityMotto/editDetail', page: () => import('./editDetail.vue'), title: '校训' },
] satisfies Route[]
