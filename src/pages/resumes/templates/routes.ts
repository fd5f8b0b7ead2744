/*
 * Maps page paths to Vue components that load on demand, with optional titles, props and a home
 * path. Several paths share a component and differ only in title, home or props, so a change to
 * one component reaches every path that lists it.
 */
import type { Route } from '@/platform/routes'

/**
 * Each import runs only when its function is called, so listing a page here doesn't load it.
 */
const badge = () => import('./badge.vue')
const templates = () => import('./templates.vue')
const template = () => import('./template.vue')
const chooseUniversity = () => import('./chooseUniversity.vue')
/**
 * Shared through the `home` shorthand below; the cropper gives its own value instead.
 */
const home = 'pages/packageA/mall/tmplMall'

/**
 * `satisfies` checks the entries against Route but keeps their narrower inferred type.
 */
export default [
  { path: 'pages/packageA/education/crestSet', page: badge, title: '校徽' },
  { path: 'pages/packageA/education/crestAdd', page: badge, title: '校徽' },
  { path: 'pages/packageA/universityMotto/editDetail', page: () => import('./motto.vue'), title: '校训' },
  { path: 'pages/packageA/mall/tmplMall', page: templates, title: '简历模板' },
  { path: 'pages/packageA/mall/tmplMallNoGeneral', page: templates, title: '简历模板', props: { opensAt: 2, openToGuests: true } },
  { path: 'pages/packageA/mall/tmplMallSearch', page: () => import('./search.vue'), home },
  { path: 'pages/packageA/mall/tmplMallDetail', page: template, title: '简历模板', home },
  { path: 'pages/packageA/mall/universityTmplDetail', page: template, title: '高校简历模板', home },
  { path: 'pages/packageA/mall/tmplMallDetailById', page: template, title: '简历模板', props: { shared: true } },
  { path: 'pages/packageA/mall/universityTmpl', page: () => import('./ofUniversity.vue'), title: '高校简历模板', home },
  { path: 'pages/packageA/mall/universityList', page: chooseUniversity, title: '选择高校', home },
  {
    path: 'pages/packageA/mall/universitySearch',
    page: chooseUniversity,
    title: '搜索高校',
    props: { searching: true },
    home,
  },
  { path: 'pages/packageA/mall/universityCropper', page: () => import('./cropBackground.vue'), title: '', home: 'pages/cv/index' },
] satisfies Route[]
