/*
 * Registers the pages of the points mall: the mall itself, the gift packs, the points records, the
 * tasks that earn points, and the pages of an exchange. Each path is paired with a function that
 * imports its page on demand. Several paths share one page, so a change to that page shows at all
 * of them.
 */
import type { Route } from '@/platform/routes'

/**
 * Serves three paths: orderSubmit, orderDetail and exchangeDetailInkind.
 */
const goods = () => import('./shippedGift.vue')
const voucher = () => import('./boughtGift.vue')
/**
 * The mall is home to the other pages here, while its own home is pages/my/my.
 */
const home = 'pages/user/purse/integralMall'

export default [
  // Pages about goods that were bought with points
  { path: 'pages/school-friend/orderSubmit', page: goods, title: '确认收货地址', home },
  { path: 'pages/school-friend/orderDetail', page: goods, title: '订单详情', home },
  { path: 'pages/school-friend/papersRecheck', page: voucher, title: '券码兑换', home },
  { path: 'pages/user/purse/integralMall', page: () => import('./store.vue'), title: '积分商城', home: 'pages/my/my' },
  { path: 'pages/user/purse/mallAll', page: () => import('./giftPacks.vue'), title: '全部礼包', home },
  { path: 'pages/user/purse/mallDetail', page: () => import('./giftPack.vue'), title: '礼包详情', home },
  { path: 'pages/user/purse/integralDetail', page: () => import('./records.vue'), title: '积分明细', home },
  { path: 'pages/user/purse/exchangeDetail', page: voucher, title: '兑换详情', home },
  { path: 'pages/user/purse/exchangeDetailInkind', page: goods, title: '兑换详情', home },
  { path: 'pages/user/purse/reviewIntegral', page: () => import('./earn.vue'), title: '赚积分', home },
] satisfies Route[]
