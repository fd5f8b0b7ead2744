/*
 * Maps the addresses of the template mall to components that load on demand. Several addresses
 * share a component, and props or the address itself tell the variants apart. Most entries name
 * the mall as their home.
 */
import type { Route } from '@/platform/routes'

/**
 * A changed prop name in Mall.vue or MallDetail.vue has to be changed here too: opensAt,
 * openToGuests and shared are handed over by name.
 */
export default [
  { path: 'pages/packageA/mall/tmplMall', page: () => import('./Mall.vue'), title: '简历模板' },
  { path: 'pages/packageA/mall/tmplMallNoGeneral', page: () => import('./Mall.vue'), title: '简历模板', props: { opensAt: 2, openToGuests: true } },
  { path: 'pages/packageA/mall/tmplMallSearch', page: () => import('./tmplMallSearch.vue'), home: 'pages/packageA/mall/tmplMall' },
  { path: 'pages/packageA/mall/tmplMallDetail', page: () => import('./MallDetail.vue'), title: '简历模板', home: 'pages/packageA/mall/tmplMall' },
  { path: 'pages/packageA/mall/universityTmplDetail', page: () => import('./MallDetail.vue'), title: '高校简历模板', home: 'pages/packageA/mall/tmplMall' },
  { path: 'pages/packageA/mall/tmplMallDetailById', page: () => import('./MallDetail.vue'), title: '简历模板', props: { shared: true } },
  { path: 'pages/packageA/mall/universityTmpl', page: () => import('./universityTmpl.vue'), title: '高校简历模板', home: 'pages/packageA/mall/tmplMall' },
  { path: 'pages/packageA/mall/universityList', page: () => import('./universityList.vue'), title: '选择高校', home: 'pages/packageA/mall/tmplMall' },
  {
    path: 'pages/packageA/mall/universitySearch',
    // The search is the list of universities with searching set, so changes to that component
    // affect both pages.
    page: () => import('./universityList.vue'),
    title: '搜索高校',
    props: { searching: true },
    home: 'pages/packageA/mall/tmplMall',
  },
  { path: 'pages/packageA/mall/universityCropper', page: () => import('./universityCropper.vue'), title: '', home: 'pages/cv/index' },
] satisfies Route[]
