import type { Route } from '@/platform/routes'

export default [
  { path: 'pages/my/my', page: () => import('./my.vue'), title: '我的' },
] satisfies Route[]
