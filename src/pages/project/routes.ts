import type { Route } from '@/platform/routes'

export default [
  { path: 'pages/project/home', page: () => import('./home.vue'), title: '项目' },
] satisfies Route[]
