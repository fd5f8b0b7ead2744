/*
 * Maps four addresses onto two pages that are loaded on demand, with the `about` prop telling each
 * page which of two subjects it serves. Each application route names the landing route of its own
 * subject as `home`.
 */
import type { Route } from '@/platform/routes'

const landing = () => import('./landing.vue')
const appointment = () => import('./appointment.vue')

export default [
  { path: 'pages/activity/offer', page: landing, title: '职业问题诊断', home: 'pages/activity/center', props: { about: 'offer' } },
  { path: 'pages/activity/overseas', page: landing, title: '留学生回国求职', home: 'pages/activity/center', props: { about: 'overseas' } },
  { path: 'pages/activity/offerApply', page: appointment, title: '预约诊断', home: 'pages/activity/offer', props: { about: 'offer' } },
  { path: 'pages/activity/overseasApply', page: appointment, title: '预约通话', home: 'pages/activity/overseas', props: { about: 'overseas' } },
] satisfies Route[]
