import type { Route } from '@/platform/routes'

export default [
  { path: 'pages/cv/index', page: () => import('./index.vue'), title: '简历' },
  { path: 'pages/cv/home', page: () => import('./home.vue'), title: '我的简历', home: 'pages/cv/index' },
] satisfies Route[]
