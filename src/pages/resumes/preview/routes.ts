/*
 * Maps the addresses of the preview and the shared resume to their pages, loaded on demand. The
 * addresses for the different host apps open the same page as `previewCvNew`, but with `inHost`
 * set and without a `home`.
 */
import type { Route } from '@/platform/routes'

/**
 * Shared by all preview addresses except `previewCv`, which has a page of its own.
 */
const preview = () => import('./preview.vue')

export default [
  { path: 'pages/cv/previewCv', page: () => import('./scored.vue'), title: '简历预览', home: 'pages/cv/index' },
  { path: 'pages/cv/previewCvNew', page: preview, title: '简历预览', home: 'pages/cv/index' },
  { path: 'pages/cv/previewCvWeApp', page: preview, title: '简历预览', props: { inHost: true } },
  { path: 'pages/cv/previewCv139', page: preview, title: '简历预览', props: { inHost: true } },
  { path: 'pages/cv/previewCvQQApp', page: preview, title: '简历预览', props: { inHost: true } },
  { path: 'pages/cv/previewCvToutiaoApp', page: preview, title: '简历预览', props: { inHost: true } },
  { path: 'pages/cv/previewCvBaiduApp', page: preview, title: '简历预览', props: { inHost: true } },
  { path: 'pages/cv/shareCv', page: () => import('./shared.vue'), title: '简历' },
] satisfies Route[]
