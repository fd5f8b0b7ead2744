import type { Route } from '@/platform/routes'

export default [
  { path: 'pages/recruitment/recommendPosition', page: () => import('@/components/EmptyState.vue'), title: '职位', props: { text: '即将开放' } },
  { path: 'pages/recruitment/myCollect', page: () => import('./myCollect.vue'), title: '我的收藏', home: 'pages/my/my' },
] satisfies Route[]
