import type { Route } from '@/platform/routes'

export default [
  { path: 'pages/index/index', page: () => import('./index.vue') },
  { path: 'pages/index/webview', page: () => import('./webview.vue'), title: '网页' },
  { path: 'pages/index/kfWebview', page: () => import('./kfWebview.vue'), title: '在线客服' },
] satisfies Route[]
