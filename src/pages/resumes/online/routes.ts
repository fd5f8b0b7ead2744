/*
 * Maps the editor and the preview of the online resume to lazily imported pages with a common
 * `home`.
 */
import type { Route } from '@/platform/routes'

export default [
  { path: 'pages/onlinecv/onlineCv', page: () => import('./online.vue'), title: '在线简历', home: 'pages/cv/index' },
  { path: 'pages/onlinecv/onlineCvPreview', page: () => import('./preview.vue'), title: '预览在线简历', home: 'pages/cv/index' },
] satisfies Route[]
