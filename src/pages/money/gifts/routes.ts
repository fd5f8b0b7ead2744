/*
 * Maps the claim pages and the pages with the claimed gifts to components. `claim` adapts through
 * `pictures` and `coupons`, and takes from `result` the address of the matching gift page, which
 * must be one of the paths below, written with a leading slash.
 */
import type { Route } from '@/platform/routes'

const claim = () => import('./claim.vue')
const myMembership = () => import('./myMembership.vue')

export default [
  { path: 'pages/member-benefits/receiveMember', page: claim, title: '领取福利', props: { result: '/pages/member-benefits/myMember' } },
  { path: 'pages/member-benefits/receiveMemberNew', page: claim, title: '领取福利', props: { pictures: true, result: '/pages/member-benefits/myMemberNew' } },
  { path: 'pages/member-benefits/receiveCoupons', page: claim, title: '领取福利', props: { coupons: true, result: '/pages/member-benefits/myCoupons' } },
  { path: 'pages/member-benefits/myMember', page: myMembership, title: '我的会员' },
  { path: 'pages/member-benefits/myMemberNew', page: myMembership, title: '我的会员' },
  { path: 'pages/member-benefits/myCoupons', page: () => import('./myCoupons.vue'), title: '我的优惠券' },
] satisfies Route[]
