import type { Route } from '@/platform/routes'

const home = 'pages/cert/index'

export default [
  { path: home, page: () => import('./index.vue'), title: '证书查询' },
  { path: 'pages/cert/cert', page: () => import('./cert.vue'), title: '证书信息', home },
] satisfies Route[]
