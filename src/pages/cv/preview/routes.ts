/*
 * Maps the addresses of resume previews to pages loaded by dynamic imports. Most share
 * `PreviewPage.vue`; the addresses named after host apps pass `inHost` and have no `home`, whereas
 * `previewCvNew` has a `home` and passes no props.
 */
import type { Route } from '@/platform/routes'

const preview = () => import('./PreviewPage.vue')
const title = '简历预览'
const home = 'pages/cv/index'

export default [
  { path: 'pages/cv/previewCv', page: () => import('./previewCv.vue'), title, home },
  { path: 'pages/cv/previewCvNew', page: preview, title, home },
  { path: 'pages/cv/previewCvWeApp', page: preview, title, props: { inHost: true } },
  { path: 'pages/cv/previewCv139', page: preview, title, props: { inHost: true } },
  { path: 'pages/cv/previewCvQQApp', page: preview, title, props: { inHost: true } },
  { path: 'pages/cv/previewCvToutiaoApp', page: preview, title, props: { inHost: true } },
  { path: 'pages/cv/previewCvBaiduApp', page: preview, title, props: { inHost: true } },
  { path: 'pages/cv/shareCv', page: () => import('./shareCv.vue'), title: '简历' },
] satisfies Route[]
