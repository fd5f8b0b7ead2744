/*
 * Serves four paths with two lazily imported pages. The info path differs from the index by its
 * info prop, and both Wechat paths show the account manager.
 */
import type { Route } from '@/platform/routes'

const forEmployers = () => import('./forEmployers.vue')
const accountManager = () => import('./accountManager.vue')
const home = 'pages/hr/index'

export default [
  { path: 'pages/hr/index', page: forEmployers, title: '企业招聘' },
  { path: 'pages/hr/info', page: forEmployers, title: '企业服务', home, props: { info: true } },
  { path: 'pages/hr/indexWechat', page: accountManager, title: '客户经理', home },
  { path: 'pages/hr/infoWechat', page: accountManager, title: '客户经理', home },
] satisfies Route[]
