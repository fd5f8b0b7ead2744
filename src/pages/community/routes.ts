import type { Route } from '@/platform/routes'

export default [
  { path: 'pages/community/articleInfo', page: () => import('./articleInfo.vue'), title: '文章' },
  { path: 'pages/community/articleInfoShare', page: () => import('./articleInfo.vue'), title: '文章', props: { shared: true } },
] satisfies Route[]
