/*
 * Maps four addresses to page components in this folder, each loaded by a dynamic import when
 * `page` is called.
 */
import type { Route } from '@/platform/routes'

export default [
  { path: 'pages/index/webview', page: () => import('./webview.vue'), title: '网页' },
  { path: 'pages/index/kfWebview', page: () => import('./kfWebview.vue'), title: '在线客服' },
  { path: 'pages/index/download', page: () => import('./download.vue'), title: '安装应用' },
  { path: 'hybrid/html/advertise', page: () => import('./advertise.vue') },
] satisfies Route[]
