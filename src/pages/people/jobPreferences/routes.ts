/*
 * Maps the steps of the job preference questions to components that load on demand, all under the
 * same title.
 */
import type { Route } from '@/platform/routes'

/**
 * Industries and jobs share one component, and the kind prop decides which of them it asks for.
 */
const industryOrJob = () => import('./industryOrJob.vue')

export default [
  { path: 'pages/user/jobInfo', page: () => import('./firstQuestions.vue'), title: '求职意向' },
  { path: 'pages/user/jobInfoStepSchool', page: () => import('./school.vue'), title: '求职意向' },
  { path: 'pages/user/jobInfoStepCity', page: () => import('./city.vue'), title: '求职意向' },
  { path: 'pages/user/jobInfoStepIndustry', page: industryOrJob, title: '求职意向', props: { kind: 'Industry' } },
  { path: 'pages/user/jobInfoStepJob', page: industryOrJob, title: '求职意向', props: { kind: 'Job' } },
] satisfies Route[]
