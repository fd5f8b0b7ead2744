/*
 * Maps addresses to page components, which a dynamic import loads when `page` is called.
 * `satisfies` checks the entries against `Route` without widening their types.
 */
import type { Route } from '@/platform/routes'

export default [
  { path: 'pages/index/webview', page: () => import('./webView.vue'), title: '网页' },
  { path: 'pages/index/kfWebview', page: () => import('./support.vue'), title: '在线客服' },
  { path: 'pages/index/download', page: () => import('./installApp.vue'), title: '安装应用' },
  { path: 'hybrid/html/advertise', page: () => import('./advertisement.vue') },
  { path: 'pages/my/contact', page: () => import('./contactUs.vue'), title: '联系我们', home: 'pages/my/my' },
  { path: 'pages/common/entranceCustom', page: () => import('./arrangeShortcuts.vue'), title: '自定义功能' },
] satisfies Route[]
