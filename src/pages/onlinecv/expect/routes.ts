/*
 * Registers the pickers for cities, industries, jobs and schools. Two components serve eight of
 * the nine paths, and props tell them what to pick and whether to start with the search.
 */
import type { Route } from '@/platform/routes'

/**
 * Under pages/user/purse, the form prop names the payout account page that the city is picked for.
 */
const city = () => import('./expectCity.vue')
/**
 * Shows industries or jobs depending on kind, so each path to it has to pass one.
 */
const tree = () => import('./expectTree.vue')

/** The search stands in the picker itself; its own address opens the picker ready to type. */
export default [
  { path: 'pages/onlinecv/expect/expectCity', page: city, title: '选择城市' },
  { path: 'pages/onlinecv/expect/expectCitySearch', page: city, title: '选择城市', props: { autofocus: true } },
  { path: 'pages/onlinecv/expect/expectIndustry', page: tree, title: '目标行业', props: { kind: 'Industry' } },
  { path: 'pages/onlinecv/expect/expectIndustrySearch', page: tree, title: '目标行业', props: { kind: 'Industry', autofocus: true } },
  { path: 'pages/onlinecv/expect/expectJob', page: tree, title: '期望岗位', props: { kind: 'Job' } },
  { path: 'pages/onlinecv/expect/expectJobSearch', page: tree, title: '期望岗位', props: { kind: 'Job', autofocus: true } },
  { path: 'pages/onlinecv/expect/universitySearch', page: () => import('./universitySearch.vue'), title: '学校' },
  { path: 'pages/user/purse/expectCity', page: city, title: '选择城市', props: { form: 'pages/user/purse/bankInfo' } },
  { path: 'pages/user/purse/expectCitySearch', page: city, title: '选择城市', props: { form: 'pages/user/purse/bankInfo', autofocus: true } },
] satisfies Route[]
