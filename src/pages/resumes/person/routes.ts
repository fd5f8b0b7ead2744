/*
 * Maps the addresses for personal details, photos, the search and the wanted job to their pages,
 * which are loaded when they are first opened.
 */
import type { Route } from '@/platform/routes'

/**
 * Three addresses share this loader, and differ in title and props.
 */
const editPhoto = () => import('./editPhoto.vue')

export default [
  { path: 'pages/packageA/basic/editorBasicInfo', page: () => import('./person.vue'), title: '基本信息', home: 'pages/cv/index' },
  { path: 'pages/packageA/basic/searchInput', page: () => import('./search.vue'), title: '搜索' },
  { path: 'pages/packageA/basic/myPhoto', page: () => import('./photos.vue'), title: '我的照片' },
  { path: 'pages/packageA/basic/editorPhoto', page: editPhoto, title: '证件照' },
  { path: 'pages/packageA/basic/cropper', page: editPhoto, title: '简历照片' },
  { path: 'pages/onlinecv/basic/cropper', page: editPhoto, title: '简历照片', props: { home: 'pages/onlinecv/basic/basicInfo' } },
  {
    path: 'pages/packageA/basic/expectJob',
    // This page is a shared component, so its texts and the address of its search come in as
    // `props`.
    page: () => import('@/components/choosing/JobPage.vue'),
    title: '目标岗位',
    props: { hot: '热门（限免）', search: 'pages/packageA/basic/expectJobSearch' },
    home: 'pages/packageA/basic/aiOptimize?type=1',
  },
] satisfies Route[]
