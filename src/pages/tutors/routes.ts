/*
 * Maps two families of addresses, pages/tutor and the older pages/mentor-tutor, to one set of
 * lazily loaded pages. Both families share loaders, so a change to a component affects old links
 * as well as new ones. Where an older address needs other behaviour, its entry passes a prop
 * instead of naming another component.
 */
import type { Route } from '@/platform/routes'
import { categoryIds } from '@domain/tutors/serviceIds'

const tutors = () => import('./tutors.vue')
/**
 * Only the older address passes sorts, and it also names index2 as its opener. The filter page
 * therefore has to work without both.
 */
const filter = () => import('./filter.vue')
/**
 * Profiles are opened by six addresses. Two of them, tutorDetails2 and tutorDetailsShare, come
 * from the map in the table, which gives both older: true; a further name in that array adds
 * another such address.
 */
const tutorProfile = () => import('@/components/tutors/TutorProfile.vue')
/**
 * With choosable, services are chosen in the form itself. Without it, the form follows
 * pages/tutor/chooseService, where they have already been chosen.
 */
const orderForm = () => import('./orderForm.vue')
/**
 * Three addresses end here. Only pages/mentor-tutor/orderDetails passes details: true, together
 * with a title of its own.
 */
const checkout = () => import('./checkout.vue')
const paid = () => import('./paid.vue')
/**
 * The names prop selects the sections to show, so one component serves the purchase terms, the
 * explanation of the rating and the page about grades.
 */
const terms = () => import('./terms.vue')
/**
 * The second address that uses this loader is pages/service/tutor/myServiceInfo, at the end of the
 * table, outside both families.
 */
const editOffer = () => import('./editOffer.vue')
const home = 'pages/tutor/index'

/**
 * The satisfies operator checks every entry against Route, including those that the spread map
 * creates, without widening the type of the exported array to Route[].
 */
export default [
  { path: 'pages/tutor/index', page: tutors, title: '导师辅导' },
  { path: 'pages/tutor/home', page: tutors, title: '导师辅导', home },
  { path: 'pages/tutor/chatHome', page: tutors, title: '导师辅导', home, props: { category: categoryIds.questions } },
  { path: 'pages/tutor/search', page: () => import('./search.vue'), title: '搜索导师', home },
  { path: 'pages/tutor/screen', page: filter, title: '筛选', home },
  { path: 'pages/tutor/tutorDetails', page: tutorProfile, title: '导师主页', home },
  { path: 'pages/tutor/tutorDetailsRecommend', page: tutorProfile, title: '导师主页', home, props: { recommends: true } },
  { path: 'pages/tutor/tutorService', page: () => import('./service.vue'), title: '服务详情', home },
  { path: 'pages/tutor/chooseService', page: () => import('./chooseService.vue'), title: '选择服务', home },
  { path: 'pages/tutor/userOrder', page: orderForm, title: '填写订单', home },
  { path: 'pages/tutor/userChatOrder', page: () => import('./writeQuestion.vue'), title: '向导师提问', home },
  { path: 'pages/tutor/settlement', page: checkout, title: '确认订单', home },
  { path: 'pages/tutor/payService', page: checkout, title: '确认订单', home },
  { path: 'pages/tutor/payorder', page: () => import('@/components/money/Cashier.vue'), title: '收银台', home, props: { tab: 'service', alone: true } },
  { path: 'pages/tutor/paySuccess', page: paid, title: '支付结果', home },
  { path: 'pages/tutor/paySuccessChat', page: paid, title: '支付结果', home },
  { path: 'pages/tutor/protocol', page: terms, title: '导师辅导服务购买协议', home, props: { names: ['agreement', 'refund'] } },
  { path: 'pages/tutor/rate', page: () => import('./grade.vue'), title: '导师等级', home: 'pages/my/my' },
  { path: 'pages/tutor/rateIllustrate', page: terms, title: '等级是怎么评出来的', home: 'pages/tutor/rate', props: { names: ['rating', 'tips', 'pledge'] } },
  { path: 'pages/tutor/equity', page: terms, title: '导师等级', home: 'pages/tutor/rate', props: { names: ['grades', 'earn'] } },
  { path: 'pages/tutor/offer', page: editOffer, title: '我的服务', home: 'pages/tutor/rate' },
  { path: 'pages/tutor/editInfo', page: () => import('./editInfo.vue'), title: '我的导师信息', home: 'pages/tutor/rate' },
  { path: 'pages/tutor/apply', page: () => import('./register.vue'), title: '导师信息登记' },
  // Older addresses, which external links and other pages still use.
  { path: 'pages/mentor-tutor/index', page: tutors, title: '导师辅导' },
  { path: 'pages/mentor-tutor/index2', page: tutors, title: '导师辅导', props: { standard: true } },
  {
    path: 'pages/mentor-tutor/screen',
    page: filter,
    title: '筛选',
    props: { sorts: true },
    home,
    opener: 'pages/mentor-tutor/index2',
  },
  { path: 'pages/mentor-tutor/tutorDetails', page: tutorProfile, title: '导师主页', home },
  ...['tutorDetails2', 'tutorDetailsShare'].map(name => ({
    path: `pages/mentor-tutor/${name}`,
    page: tutorProfile,
    title: '导师主页',
    home,
    props: { older: true },
  })),
  { path: 'pages/mentor-tutor/tutorDetailsRecommend', page: tutorProfile, title: '导师主页', home, props: { recommends: true } },
  { path: 'pages/mentor-tutor/chooseServe', page: orderForm, title: '选择服务', home, props: { choosable: true } },
  { path: 'pages/mentor-tutor/chooseServe2', page: orderForm, title: '选择服务', home, props: { choosable: true } },
  { path: 'pages/mentor-tutor/orderDetails', page: checkout, title: '订单详情', home, props: { details: true } },
  { path: 'pages/mentor-tutor/paySuccess', page: paid, title: '支付结果' },
  { path: 'pages/service/tutor/myServiceInfo', page: editOffer, title: '我的服务', home: 'pages/tutor/rate' },
] satisfies Route[]
