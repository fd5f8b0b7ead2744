/*
 * Maps the campus paths to lazily imported pages and their titles. Three paths share the company
 * page, and only campusInfo passes it campus: true. Every entry except the calendar and the offers
 * names the calendar as its home.
 */
import type { Route } from '@/platform/routes'

const company = () => import('./company.vue')
/**
 * Must stay equal to the path of the calendar's own entry.
 */
const home = 'pages/recruitment/campus'

export default [
  { path: 'pages/recruitment/campus', page: () => import('./calendar.vue'), title: '校招日历' },
  { path: 'pages/recruitment/chooseCity', page: () => import('./chooseCity.vue'), title: '选择工作城市', home },
  { path: 'pages/recruitment/campusInfo', page: company, title: '校招详情', home, props: { campus: true } },
  { path: 'pages/recruitment/company', page: company, title: '公司详情', home },
  { path: 'pages/recruitment/companyDetail', page: company, title: '公司详情', home },
  { path: 'pages/recruitment/transfer', page: () => import('./leaveApp.vue'), title: 'Velto简历 - 安全中心', home },
  { path: 'pages/recruitment/campusWechat', page: () => import('./assistant.vue'), title: '求职小助手', home },
  { path: 'pages/recruitment/offer', page: () => import('./offers.vue'), title: 'Offer喜讯' },
] satisfies Route[]
