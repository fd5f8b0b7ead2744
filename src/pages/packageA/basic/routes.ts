import type { Route } from '@/platform/routes'

export default [
  { path: 'pages/packageA/basic/editorBasicInfo', page: () => import('./editorBasicInfo.vue'), title: '基本信息' },
  { path: 'pages/packageA/basic/searchInput', page: () => import('./searchInput.vue'), title: '搜索' },
  { path: 'pages/packageA/basic/myPhoto', page: () => import('./myPhoto.vue'), title: '我的照片' },
  { path: 'pages/packageA/basic/editorPhoto', page: () => import('./editorPhoto.vue'), title: '证件照' },
  { path: 'pages/packageA/basic/cropper', page: () => import('./editorPhoto.vue'), title: '简历照片' },
  { path: 'pages/onlinecv/basic/cropper', page: () => import('./editorPhoto.vue'), title: '简历照片', props: { home: 'pages/onlinecv/basic/basicInfo' } },
] satisfies Route[]
