/*
 * Declares the job preference, feedback, points rules, invitation and project pages as route
 * entries. `everyRoute.ts` finds this list by its file name and default export, and joins it with
 * the others. Each page is an import function, so its component loads only when that function is
 * called.
 */
import type { Route } from '@/platform/routes'

/**
 * Two routes share this component, and only their `kind` prop, 'Industry' or 'Job', tells it which
 * one was opened.
 */
const tree = () => import('./jobInfoStepTree.vue')
const title = '求职意向'

export default [
  { path: 'pages/user/jobInfo', page: () => import('./jobInfo.vue'), title },
  { path: 'pages/user/jobInfoStepSchool', page: () => import('./jobInfoStepSchool.vue'), title },
  { path: 'pages/user/jobInfoStepCity', page: () => import('./jobInfoStepCity.vue'), title },
  { path: 'pages/user/jobInfoStepIndustry', page: tree, title, props: { kind: 'Industry' } },
  { path: 'pages/user/jobInfoStepJob', page: tree, title, props: { kind: 'Job' } },
  { path: 'pages/user/feedBack', page: () => import('./feedBack.vue'), title: '意见反馈', home: 'pages/my/my' },
  {
    path: 'pages/user/integral',
    // This component comes from the register folder, so changes to it for registration also reach
    // this page.
    page: () => import('./register/agreement.vue'),
    title: '积分规则',
    props: { document: 'points' },
    home: 'pages/user/purse/integralMall',
  },
  { path: 'pages/user/inviteRegister', page: () => import('./inviteRegister.vue'), title: '好友邀请' },
  { path: 'pages/user/projectBinding', page: () => import('./projectBinding.vue'), title: '加入项目' },
  { path: 'pages/user/bindingInfo', page: () => import('./bindingInfo.vue'), title: '加入项目' },
] satisfies Route[]
