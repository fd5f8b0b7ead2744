import type { Route } from '@/platform/routes'

export default [
  { path: 'pages/project/home', page: () => import('@/components/EmptyState.vue'), title: '项目', props: { text: '即将开放' } },
] satisfies Route[]
