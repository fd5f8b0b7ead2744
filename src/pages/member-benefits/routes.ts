/*
 * Maps the pages for claiming a gift and for viewing it afterwards to three components. `receive`
 * serves three paths, and each passes as `result` the page that belongs to its kind of gift. These
 * values start with a slash, whereas `path` values don't.
 */
import type { Route } from '@/platform/routes'

const receive = () => import('./receive.vue')
const myMember = () => import('./myMember.vue')
const title = '领取福利'

export default [
  { path: 'pages/member-benefits/receiveMember', page: receive, title, props: { result: '/pages/member-benefits/myMember' } },
  { path: 'pages/member-benefits/receiveMemberNew', page: receive, title, props: { pictures: true, result: '/pages/member-benefits/myMemberNew' } },
  { path: 'pages/member-benefits/receiveCoupons', page: receive, title, props: { coupons: true, result: '/pages/member-benefits/myCoupons' } },
  { path: 'pages/member-benefits/myMember', page: myMember, title: '我的会员' },
  { path: 'pages/member-benefits/myMemberNew', page: myMember, title: '我的会员' },
  { path: 'pages/member-benefits/myCoupons', page: () => import('./myCoupons.vue'), title: '我的优惠券' },
] satisfies Route[]
