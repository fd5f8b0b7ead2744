/*
 * Maps the paths for naming, downloading and emailing a resume to lazily imported pages. Three
 * paths share the download page, and only `pages/cv/downCvV3` sets `full`.
 */
import type { Route } from '@/platform/routes'

const download = () => import('./download.vue')

export default [
  { path: 'pages/cv/cvName', page: () => import('./fileName.vue'), title: '简历命名' },
  { path: 'pages/cv/downCv', page: download, title: '下载简历' },
  { path: 'pages/cv/downCvV2', page: download, title: '下载简历' },
  { path: 'pages/cv/downCvV3', page: download, title: '下载简历', props: { full: true } },
  { path: 'pages/cv/sendEmail', page: () => import('./sendMail.vue'), title: '发送简历至邮箱' },
] satisfies Route[]
