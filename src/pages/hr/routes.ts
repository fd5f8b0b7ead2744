/*
 * Two loaders serve four recruiting addresses. The employer page is told apart by its `info` prop,
 * while both manager addresses open the same page.
 */
import type { Route } from '@/platform/routes'

const employer = () => import('./employer.vue')
const manager = () => import('./manager.vue')
const home = 'pages/hr/index'

export default [
  { path: 'pages/hr/index', page: employer, title: '企业招聘' },
  { path: 'pages/hr/info', page: employer, title: '企业服务', home, props: { info: true } },
  { path: 'pages/hr/indexWechat', page: manager, title: '客户经理', home },
  { path: 'pages/hr/infoWechat', page: manager, title: '客户经理', home },
] satisfies Route[]
