/*
 * Maps the addresses of the basic information, photo and writing assistant pages to components
 * that load on demand. Three photo paths share one component, and one of them also gets a home of
 * its own as a prop. The job pages lead back step by step: search to the job page, and that to the
 * assistant.
 */
import type { Route } from '@/platform/routes'

/**
 * These paths are constants because other routes refer to them as home or search.
 */
const assistant = 'pages/packageA/basic/aiOptimize'
const job = 'pages/packageA/basic/expectJob'
const search = 'pages/packageA/basic/expectJobSearch'

export default [
  { path: 'pages/packageA/basic/editorBasicInfo', page: () => import('./editorBasicInfo.vue'), title: '基本信息', home: 'pages/cv/index' },
  { path: 'pages/packageA/basic/searchInput', page: () => import('./searchInput.vue'), title: '搜索' },
  { path: 'pages/packageA/basic/myPhoto', page: () => import('./myPhoto.vue'), title: '我的照片' },
  { path: 'pages/packageA/basic/editorPhoto', page: () => import('./editorPhoto.vue'), title: '证件照' },
  { path: 'pages/packageA/basic/cropper', page: () => import('./editorPhoto.vue'), title: '简历照片' },
  { path: 'pages/onlinecv/basic/cropper', page: () => import('./editorPhoto.vue'), title: '简历照片', props: { home: 'pages/onlinecv/basic/basicInfo' } },
  { path: assistant, page: () => import('./aiOptimize.vue'), title: 'AI写作助手' },
  { path: 'pages/packageA/basic/aiOptimizeResult', page: () => import('./aiOptimizeResult.vue'), title: 'AI写作助手', home: assistant },
  { path: job, page: () => import('@/components/choosing/JobPage.vue'), title: '目标岗位', props: { hot: '热门（限免）', search }, home: `${assistant}?type=1` },
  { path: search, page: () => import('./expectJobSearch.vue'), title: '目标岗位', home: job },
] satisfies Route[]
