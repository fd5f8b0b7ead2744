/*
 * Maps the paths of the pickers to lazily imported pages. Cities have a page of their own,
 * industries and jobs share one that learns from `kind` what to offer, and schools have a third.
 * The paths under `pages/user/purse` open the same city picker, but pass it the path of a form.
 */
import type { Route } from '@/platform/routes'

/**
 * The import runs when the function is called, so listing the routes doesn't load the page.
 */
const chooseCity = () => import('./chooseCity.vue')
const industryOrJob = () => import('./industryOrJob.vue')

export default [
  // The search is part of the picker. Its own path opens the picker with the focus in the search field.
  { path: 'pages/onlinecv/expect/expectCity', page: chooseCity, title: '选择城市' },
  { path: 'pages/onlinecv/expect/expectCitySearch', page: chooseCity, title: '选择城市', props: { autofocus: true } },
  { path: 'pages/onlinecv/expect/expectIndustry', page: industryOrJob, title: '目标行业', props: { kind: 'Industry' } },
  { path: 'pages/onlinecv/expect/expectIndustrySearch', page: industryOrJob, title: '目标行业', props: { kind: 'Industry', autofocus: true } },
  { path: 'pages/onlinecv/expect/expectJob', page: industryOrJob, title: '期望岗位', props: { kind: 'Job' } },
  { path: 'pages/onlinecv/expect/expectJobSearch', page: industryOrJob, title: '期望岗位', props: { kind: 'Job', autofocus: true } },
  { path: 'pages/onlinecv/expect/universitySearch', page: () => import('./chooseSchool.vue'), title: '学校' },
  { path: 'pages/user/purse/expectCity', page: chooseCity, title: '选择城市', props: { form: 'pages/user/purse/bankInfo' } },
  { path: 'pages/user/purse/expectCitySearch', page: chooseCity, title: '选择城市', props: { form: 'pages/user/purse/bankInfo', autofocus: true } },
] satisfies Route[]
