import type { Route } from '@/platform/routes'

export default [
  { path: 'pages/cv/index', page: () => import('./index.vue'), title: '简历' },
] satisfies Route[]
