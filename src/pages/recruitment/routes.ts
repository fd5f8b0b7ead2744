import type { Route } from '@/platform/routes'

export default [
  { path: 'pages/recruitment/recommendPosition', page: () => import('./recommendPosition.vue'), title: '职位' },
] satisfies Route[]
