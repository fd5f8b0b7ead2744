/*
 * Registers the pages of the purse and of the points mall. The two groups have different homes,
 * and both the purse and the mall lead on to pages/my/my.
 */
import type { Route } from '@/platform/routes'

/**
 * Shared with the pages for registering. The prop `document` is withdraw here.
 */
const agreement = () => import('../register/agreement.vue')
/**
 * Shows a record of the balance, or one of the other currency when `coins` is true. Both addresses
 * have the same title, so only the prop tells them apart.
 */
const detail = () => import('./RecordDetail.vue')
/**
 * Has to match the path of the first row, as nothing here derives one from the other.
 */
const home = 'pages/user/purse/purseIndex'
/**
 * Home of the pages about gifts, points and exchanges. It has to match the integralMall row.
 */
const mall = 'pages/user/purse/integralMall'

export default [
  { path: 'pages/user/purse/purseIndex', page: () => import('./purseIndex.vue'), title: '我的钱包', home: 'pages/my/my' },
  { path: 'pages/user/purse/balanceList', page: () => import('./balanceList.vue'), title: '余额明细', home },
  { path: 'pages/user/purse/balanceDetail', page: detail, title: '收入详情', home },
  { path: 'pages/user/purse/balanceWithdrawal', page: () => import('./balanceWithdrawal.vue'), title: '提现', home },
  { path: 'pages/user/purse/bankInfo', page: () => import('./bankInfo.vue'), title: '提现账户', home },
  { path: 'pages/user/purse/withdrawRules', page: agreement, title: '提现规则', props: { document: 'withdraw' }, home },
  { path: 'pages/user/purse/zhibiList', page: () => import('./zhibiList.vue'), title: '职币明细', home },
  { path: 'pages/user/purse/zhibiDetail', page: detail, title: '收入详情', props: { coins: true }, home },
  { path: 'pages/user/purse/myCoupons', page: () => import('./myCoupons.vue'), title: '优惠券', home: 'pages/my/my' },
  { path: 'pages/user/purse/integralMall', page: () => import('./integralMall.vue'), title: '积分商城', home: 'pages/my/my' },
  { path: 'pages/user/purse/mallAll', page: () => import('./mallAll.vue'), title: '全部礼包', home: mall },
  { path: 'pages/user/purse/mallDetail', page: () => import('./mallDetail.vue'), title: '礼包详情', home: mall },
  { path: 'pages/user/purse/integralDetail', page: () => import('./integralDetail.vue'), title: '积分明细', home: mall },
  { path: 'pages/user/purse/exchangeDetail', page: () => import('./exchangeDetail.vue'), title: '兑换详情', home: mall },
  { path: 'pages/user/purse/exchangeDetailInkind', page: () => import('./exchangeDetailInkind.vue'), title: '兑换详情', home: mall },
  { path: 'pages/user/purse/reviewIntegral', page: () => import('./reviewIntegral.vue'), title: '赚积分', home: mall },
] satisfies Route[]
