/*
 * Lists the project pages for the router, from the catalogue and search through settlement and
 * payment to evaluation, offers and gifts. Components are imported on demand, and several paths
 * lead to the same one, sometimes told apart by props.
 */
import type { Route } from '@/platform/routes'

/**
 * Shared by the entries below except jobActivityWechat, which names the page of the gifts as its
 * home.
 */
const home = 'pages/project/home'
/**
 * Two paths show the catalogue with the same title and no props, so a change to this component
 * affects both.
 */
const catalogue = () => import('./info.vue')
/**
 * One component for both consultant pages; the `title` inside props is passed to it and is
 * separate from the title of the route.
 */
const consultant = () => import('@/components/projects/ConsultantPage.vue')
/**
 * Writing an evaluation and looking at one's own use the same component without props, so the
 * routes differ only in path and title.
 */
const evaluate = () => import('@/components/money/EvaluateOrder.vue')
const search = () => import('./search.vue')

export default [
  { path: 'pages/project/info', page: catalogue, title: '微课堂', home },
  { path: 'pages/project/more', page: catalogue, title: '微课堂', home },
  { path: 'pages/project/search', page: search, title: '搜索', home },
  { path: 'pages/project/searchResult', page: search, title: '搜索', home },
  { path: 'pages/project/index', page: () => import('./index.vue'), title: '项目详情', home },
  { path: 'pages/project/settlement', page: () => import('./settlement.vue'), title: '确认订单', home },
  { path: 'pages/project/payorder', page: () => import('@/components/money/Cashier.vue'), title: '收银台', home, props: { alone: true } },
  { path: 'pages/project/paySuccess', page: () => import('./paySuccess.vue'), title: '支付结果', home },
  { path: 'pages/project/evaluate', page: evaluate, title: '评价', home },
  { path: 'pages/project/evaluateInfo', page: evaluate, title: '我的评价', home },
  { path: 'pages/project/1V1', page: () => import('./1V1.vue'), title: '求职陪伴', home },
  { path: 'pages/project/1V1Offer', page: () => import('./1V1Offer.vue'), title: '录用信息榜', home },
  { path: 'pages/project/1V1ConsultingQR', page: consultant, title: '求职顾问', home, props: { title: '添加1V1求职顾问微信' } },
  { path: 'pages/project/projectConsultingQR', page: consultant, title: '项目咨询', home, props: { title: '添加咨询顾问微信' } },
  { path: 'pages/project/create', page: () => import('./create.vue'), title: '创作有奖', home },
  { path: 'pages/project/jobActivity', page: () => import('./jobActivity.vue'), title: '会员五选一', home },
  { path: 'pages/project/jobActivityWechat', page: () => import('./jobActivityWechat.vue'), title: '领取礼包', home: 'pages/project/jobActivity' },
] satisfies Route[]
