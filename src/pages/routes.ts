import type { Route } from '@/platform/routes'

/** The tabs. The app may begin with any of them, so that these rows come first and all others after them. */
export default [
  { path: 'pages/index/index', page: () => import('./index/index.vue') },
  { path: 'pages/cv/index', page: () => import('./cv/index.vue'), title: '简历' },
  { path: 'pages/recruitment/recommendPosition', page: () => import('./recruitment/recommendPosition.vue'), title: '职位' },
  { path: 'pages/project/home', page: () => import('./project/home.vue'), title: '项目' },
  { path: 'pages/my/my', page: () => import('./my/my.vue') },
] satisfies Route[]
