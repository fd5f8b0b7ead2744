/*
 * Maps the addresses for creating, arranging, translating and tagging resumes, and for applying to
 * make a sample of one, to pages loaded by dynamic imports.
 */
import type { Route } from '@/platform/routes'

const home = 'pages/cv/index'

/**
 * `moduleList.vue` serves three addresses: a plain one, one with `inHost` and no `home`, and one
 * for online resumes with four `fixed` modules. The names in `fixed` are the visible Chinese
 * titles. `newCv.vue` likewise serves two, told apart by `online`.
 */
export default [
  { path: 'pages/cv/home', page: () => import('./home.vue'), title: '我的简历', home },
  { path: 'pages/cv/moduleList', page: () => import('./moduleList.vue'), title: '模块管理', home },
  { path: 'pages/cv/moduleListPreview', page: () => import('./moduleList.vue'), title: '模块管理', props: { inHost: true } },
  { path: 'pages/onlinecv/moduleList', page: () => import('./moduleList.vue'), title: '模块管理', home, props: { fixed: ['基本信息', '个人优势', '求职目标', '教育经历'] } },
  { path: 'pages/cv/newCv', page: () => import('./newCv.vue'), title: '新建简历' },
  { path: 'pages/cv/newOnlineCv', page: () => import('./newCv.vue'), title: '创建在线简历', props: { online: true } },
  { path: 'pages/cv/trans', page: () => import('./trans.vue'), title: '翻译简历' },
  { path: 'pages/cv/optimizeSuggestion', page: () => import('./optimizeSuggestion.vue'), title: '优化建议' },
  { path: 'pages/cv/cvTags', page: () => import('./cvTags.vue'), title: '标记简历' },
  { path: 'pages/cv/applyDaniuCv1', page: () => import('./sample/applyDaniuCv1.vue'), title: '申请大牛简历' },
  { path: 'pages/cv/applyDaniuCv2', page: () => import('./sample/applyDaniuCv2.vue'), title: '简历模板隐藏信息设置' },
  { path: 'pages/cv/applySearchInput', page: () => import('./sample/applySearchInput.vue'), title: '搜索' },
  { path: 'pages/cv/applyPrivacy', page: () => import('./sample/applyPrivacy.vue'), title: '隐私条款' },
] satisfies Route[]
