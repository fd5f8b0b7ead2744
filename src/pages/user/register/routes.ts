import type { Route } from '@/platform/routes'

export default [
  { path: 'pages/user/register/register', page: () => import('./register.vue'), title: '注册' },
] satisfies Route[]
