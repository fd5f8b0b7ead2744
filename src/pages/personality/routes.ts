/*
 * Lists the personality test pages for the router, each with its path, its title and a function
 * that imports its component on demand. Entries that share a component differ in their props, and
 * `satisfies` checks them all against Route without widening their type.
 */
import type { Route } from '@/platform/routes'
import { testKinds } from '@domain/personality/tests'

/**
 * Serves both questionnaires; the `kind` taken from testKinds tells it which one to show.
 */
const answering = () => import('./answering.vue')
/**
 * Used for unlocking a report and, with `explains`, for the page about why reports cost money.
 */
const unlock = () => import('./unlock.vue')
const home = 'pages/personality/index'

export default [
  { path: 'pages/personality/index', page: () => import('./personality.vue'), title: 'AI职业测评' },
  { path: 'pages/personality/info', page: () => import('./about.vue'), title: '职业测评', home },
  { path: 'pages/personality/protocol', page: () => import('./terms.vue'), title: '测评报告服务说明', home },
  { path: 'pages/personality/mbti', page: answering, title: 'MBTI职业性格测评', home, props: { kind: testKinds.mbti } },
  { path: 'pages/personality/holland', page: answering, title: '霍兰德职业兴趣测评', home, props: { kind: testKinds.holland } },
  { path: 'pages/personality/chooseJob', page: () => import('@/components/choosing/JobPage.vue'), title: '面试岗位', props: { allowsEmpty: true }, home },
  { path: 'pages/personality/pay', page: unlock, title: '解锁报告', home },
  { path: 'pages/personality/whyPay', page: unlock, title: '报告为什么收费？', home, props: { explains: true } },
  { path: 'pages/personality/reportList', page: () => import('./reports.vue'), title: 'AI职业测评报告', home },
  { path: 'pages/personality/mbtiReport', page: () => import('./characterReport.vue'), title: '性格测评报告', home },
  { path: 'pages/personality/hollandReport', page: () => import('./interestReport.vue'), title: '兴趣测评报告', home },
  { path: 'pages/personality/share', page: () => import('./poster.vue'), title: '测评海报', home },
] satisfies Route[]
