/*
 * Registers the pages of the wallet: balance, withdrawal, payout account, coins and coupons. Paths
 * that show the same page differ by their props.
 */
import type { Route } from '@/platform/routes'

/**
 * Shows one entry of either kind of money: zhibiDetail passes coins as true, balanceDetail passes
 * nothing.
 */
const record = () => import('./record.vue')
const home = 'pages/user/purse/purseIndex'

/**
 * The wallet and the coupons lead back to pages/my/my, the other pages to the wallet.
 */
export default [
  { path: 'pages/user/purse/purseIndex', page: () => import('./wallet.vue'), title: '我的钱包', home: 'pages/my/my' },
  { path: 'pages/user/purse/balanceList', page: () => import('./balance.vue'), title: '余额明细', home },
  { path: 'pages/user/purse/balanceDetail', page: record, title: '收入详情', home },
  { path: 'pages/user/purse/balanceWithdrawal', page: () => import('./withdraw.vue'), title: '提现', home },
  { path: 'pages/user/purse/bankInfo', page: () => import('./payoutAccount.vue'), title: '提现账户', home },
  { path: 'pages/user/purse/zhibiList', page: () => import('./coins.vue'), title: '职币明细', home },
  { path: 'pages/user/purse/zhibiDetail', page: record, title: '收入详情', props: { coins: true }, home },
  { path: 'pages/user/purse/myCoupons', page: () => import('./coupons.vue'), title: '优惠券', home: 'pages/my/my' },
] satisfies Route[]
