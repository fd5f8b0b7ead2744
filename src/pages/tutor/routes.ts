/*
 * Maps the addresses for finding, booking and paying a tutor, and those for a tutor's own grade
 * and offers, to lazily loaded pages. Buyer pages mostly have the market as their home, and most
 * of the tutor's own pages have pages/tutor/rate. Where addresses share a component, props choose
 * the variant, if there is one.
 */
import type { Route } from '@/platform/routes'

/**
 * The market has three addresses. Only chatHome passes a category, so index.vue must also work
 * without one.
 */
const market = () => import('./index.vue')
const profile = () => import('@/components/tutors/TutorProfile.vue')
const settlement = () => import('./settlement.vue')
const success = () => import('./paySuccess.vue')
/**
 * One component shows different texts: the names prop lists the sections, for example agreement
 * and refund for the purchase terms, or grades and earn for pages/tutor/equity. A new page of text
 * needs only an entry with its own names.
 */
const text = () => import('./protocol.vue')
/**
 * The constant is named like the property so that entries can use the shorthand home. The market's
 * own entry, pages/tutor/index, leaves it out, since it would otherwise name itself as its home.
 */
const home = 'pages/tutor/index'

export default [
  { path: 'pages/tutor/index', page: market, title: '导师辅导' },
  { path: 'pages/tutor/home', page: market, title: '导师辅导', home },
  { path: 'pages/tutor/chatHome', page: market, title: '导师辅导', home, props: { category: 888 } },
  { path: 'pages/tutor/search', page: () => import('./search.vue'), title: '搜索导师', home },
  { path: 'pages/tutor/screen', page: () => import('./screen.vue'), title: '筛选', home },
  { path: 'pages/tutor/tutorDetails', page: profile, title: '导师主页', home },
  { path: 'pages/tutor/tutorDetailsRecommend', page: profile, title: '导师主页', home, props: { recommends: true } },
  { path: 'pages/tutor/tutorService', page: () => import('./tutorService.vue'), title: '服务详情', home },
  { path: 'pages/tutor/chooseService', page: () => import('./chooseService.vue'), title: '选择服务', home },
  { path: 'pages/tutor/userOrder', page: () => import('./userOrder.vue'), title: '填写订单', home },
  { path: 'pages/tutor/userChatOrder', page: () => import('./userChatOrder.vue'), title: '向导师提问', home },
  { path: 'pages/tutor/settlement', page: settlement, title: '确认订单', home },
  { path: 'pages/tutor/payService', page: settlement, title: '确认订单', home },
  { path: 'pages/tutor/payorder', page: () => import('@/components/money/Cashier.vue'), title: '收银台', home, props: { kind: 'service', alone: true } },
  { path: 'pages/tutor/paySuccess', page: success, title: '支付结果', home },
  { path: 'pages/tutor/paySuccessChat', page: success, title: '支付结果', home },
  { path: 'pages/tutor/order', page: () => import('../user/member/memberList.vue'), title: '我的订单', home, props: { part: 'service' } },
  { path: 'pages/tutor/protocol', page: text, title: '导师辅导服务购买协议', home, props: { names: ['agreement', 'refund'] } },
  { path: 'pages/tutor/rate', page: () => import('./rate.vue'), title: '导师等级', home: 'pages/my/my' },
  { path: 'pages/tutor/rateIllustrate', page: text, title: '等级是怎么评出来的', home: 'pages/tutor/rate', props: { names: ['rating', 'tips', 'pledge'] } },
  { path: 'pages/tutor/equity', page: text, title: '导师等级', home: 'pages/tutor/rate', props: { names: ['grades', 'earn'] } },
  { path: 'pages/tutor/offer', page: () => import('./offer.vue'), title: '我的服务', home: 'pages/tutor/rate' },
  { path: 'pages/tutor/editInfo', page: () => import('./editInfo.vue'), title: '我的导师信息', home: 'pages/tutor/rate' },
  { path: 'pages/tutor/apply', page: () => import('./apply.vue'), title: '导师信息登记' },
] satisfies Route[]
