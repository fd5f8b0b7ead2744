import type { Route } from '@/platform/routes'

export default [
  { path: 'pages/user/login/login', page: () => import('./login/login.vue'), title: '登录' },
] satisfies Route[]
