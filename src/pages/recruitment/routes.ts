import type { Route } from '@/platform/routes'
import EmptyState from '@/components/EmptyState.vue'

export default [
  { path: 'pages/recruitment/recommendPosition', page: async () => ({ default: EmptyState }), title: '职位', props: { text: '即将开放' } },
  { path: 'pages/recruitment/myCollect', page: () => import('./myCollect.vue'), title: '我的收藏', home: 'pages/my/my' },
] satisfies Route[]
