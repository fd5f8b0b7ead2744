/*
 * Declares the job preference page and its steps as routes that share one title and load their
 * components on demand.
 */
import type { Route } from '@/platform/routes'

/**
 * Serves both the industry and the job step, which differ only in `kind`.
 */
const tree = () => import('./jobInfoStepTree.vue')
const title = '求职意向'

export default [
  { path: 'pages/user/jobInfo', page: () => import('./jobInfo.vue'), title },
  { path: 'pages/user/jobInfoStepSchool', page: () => import('./jobInfoStepSchool.vue'), title },
  { path: 'pages/user/jobInfoStepCity', page: () => import('./jobInfoStepCity.vue'), title },
  { path: 'pages/user/jobInfoStepIndustry', page: tree, title, props: { kind: 'Industry' } },
  { path: 'pages/user/jobInfoStepJob', page: tree, title, props: { kind: 'Job' } },
] satisfies Route[]
