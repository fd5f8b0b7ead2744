import type { Route } from '@/platform/routes'
import EmptyState from '@/components/EmptyState.vue'

export default [
  { path: 'pages/project/home', page: async () => ({ default: EmptyState }), title: '项目', props: { text: '即将开放' } },
] satisfies Route[]
