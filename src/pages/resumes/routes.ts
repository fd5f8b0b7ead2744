/*
 * Lists the pages for resumes with their paths, titles and loaders. Each `page` is a function
 * around a dynamic import, so loading this list doesn't load the components. Different paths can
 * share one component: `arrangeSections` serves three and learns from its props which variant is
 * wanted.
 */
import type { Route } from '@/platform/routes'

const arrangeSections = () => import('./arrangeSections.vue')
const newResume = () => import('./newResume.vue')
const home = 'pages/cv/index'

export default [
  { path: 'pages/cv/home', page: () => import('./resume.vue'), title: '我的简历', home },
  { path: 'pages/cv/moduleList', page: arrangeSections, title: '模块管理', home },
  { path: 'pages/cv/moduleListPreview', page: arrangeSections, title: '模块管理', props: { inHost: true } },
  { path: 'pages/onlinecv/moduleList', page: arrangeSections, title: '模块管理', home, props: { fixed: ['基本信息', '个人优势', '求职目标', '教育经历'] } },
  { path: 'pages/cv/newCv', page: newResume, title: '新建简历' },
  { path: 'pages/cv/newOnlineCv', page: newResume, title: '创建在线简历', props: { online: true } },
  { path: 'pages/cv/trans', page: () => import('./translate.vue'), title: '翻译简历' },
  { path: 'pages/cv/optimizeSuggestion', page: () => import('./advice.vue'), title: '优化建议' },
  { path: 'pages/cv/cvTags', page: () => import('./tags.vue'), title: '标记简历' },
] satisfies Route[]
