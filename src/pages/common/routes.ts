import type { Route } from '@/platform/routes'

export default [
  { path: 'pages/common/entranceCustom', page: () => import('./entranceCustom.vue'), title: '自定义功能' },
  { path: 'pages/common/schoolWechat', page: () => import('./schoolWechat.vue'), title: '学校合作' },
] satisfies Route[]
