/*
 * Registers the certificate search and the result page, whose `home` is the search.
 */
import type { Route } from '@/platform/routes'

export default [
  { path: 'pages/cert/index', page: () => import('./find.vue'), title: '证书查询' },
  { path: 'pages/cert/cert', page: () => import('./certificate.vue'), title: '证书信息', home: 'pages/cert/index' },
] satisfies Route[]
