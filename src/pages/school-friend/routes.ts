/*
 * Lists the pages for campus ambassadors, for invitations by friends and for goods paid with
 * points, each loaded when it is needed. Several paths share one component; they differ by path
 * alone or by the `props` given here. `home` names the page above an entry, and the pages behind
 * friends' links have none.
 */
import type { Route } from '@/platform/routes'

/**
 * Shared by the three application paths, which pass no props, so the component can't tell them
 * apart by props.
 */
const apply = () => import('./apply.vue')
const goods = () => import('../user/purse/exchangeDetailInkind.vue')
/**
 * Serves two invitation paths, and only `shareFriend` sets `code`.
 */
const register = () => import('../user/inviteRegister.vue')
/**
 * For the pages below the ambassador centre. The centre itself sets its own `home`, or it would
 * point to itself.
 */
const home = 'pages/school-friend/inviteList'
const mall = 'pages/user/purse/integralMall'

export default [
  { path: 'pages/school-friend/joinAmbassador', page: () => import('./joinAmbassador.vue'), title: '校园大使', home: 'pages/my/my' },
  { path: 'pages/school-friend/apply', page: apply, title: '申请校园大使', home: 'pages/school-friend/joinAmbassador' },
  { path: 'pages/school-friend/applying', page: apply, title: '申请校园大使', home: 'pages/school-friend/joinAmbassador' },
  { path: 'pages/school-friend/applyRefuse', page: apply, title: '申请校园大使', home: 'pages/school-friend/joinAmbassador' },
  { path: 'pages/school-friend/inviteList', page: () => import('./inviteList.vue'), title: '大使中心', home: 'pages/my/my' },
  { path: 'pages/school-friend/rule', page: () => import('../kol/rule.vue'), title: '校园大使规则', home, props: { text: 'ambassador' } },
  { path: 'pages/school-friend/thElite', page: () => import('./thElite.vue'), title: '分享海报', home },

  // Links of friends; those of ambassadors bring a longer gift
  { path: 'pages/school-friend/shareFriendInfo', page: () => import('../share/shareFriendInfo.vue'), title: '邀请好友' },
  { path: 'pages/school-friend/shareFriend', page: register, title: '好友邀请', props: { code: true } },
  { path: 'pages/school-friend/shareFriendInfoRegister', page: register, title: '好友邀请' },
  {
    path: 'pages/school-friend/shareFriendAmbassador',
    // `memberId` is a string here, not a number.
    page: () => import('@/components/promotion/MemberGift.vue'),
    title: '好友邀请',
    props: { from: 'xyds', memberId: '15' },
  },

  // Goods that points have paid
  { path: 'pages/school-friend/orderSubmit', page: goods, title: '确认收货地址', home: mall },
  { path: 'pages/school-friend/orderDetail', page: goods, title: '订单详情', home: mall },
  { path: 'pages/school-friend/papersRecheck', page: () => import('../user/purse/exchangeDetail.vue'), title: '券码兑换', home: mall },
  { path: 'pages/school-friend/addressChoose', page: () => import('../user/set/addressChoose.vue'), title: '收货地址', home: mall },
  { path: 'pages/school-friend/addAddress', page: () => import('../user/set/addAddress.vue'), title: '新增地址', home: mall },
] satisfies Route[]
