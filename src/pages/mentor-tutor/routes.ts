/*
 * Keeps a second set of paths for the tutor pages, with components taken from `../tutor` and the
 * shared components. Paths with the same component differ only in title and `props`, so a change
 * to such a component affects several addresses.
 */
import type { Route } from '@/platform/routes'

const market = () => import('../tutor/index.vue')
const profile = () => import('@/components/tutors/TutorProfile.vue')
const order = () => import('../tutor/userOrder.vue')
/**
 * Refers to the current tutor page, not to `pages/mentor-tutor/index` in this list.
 */
const home = 'pages/tutor/index'

/** Older addresses of the tutors' pages, which links and other pages know. */
export default [
  { path: 'pages/mentor-tutor/index', page: market, title: '导师辅导' },
  { path: 'pages/mentor-tutor/index2', page: market, title: '导师辅导', props: { standard: true } },
  {
    path: 'pages/mentor-tutor/screen',
    // The only entry here with an `asker`. It names the `index2` page, while `home` names the
    // current tutor page, so the two values aren't interchangeable.
    page: () => import('../tutor/screen.vue'),
    title: '筛选',
    props: { sorts: true },
    home,
    asker: 'pages/mentor-tutor/index2',
  },
  { path: 'pages/mentor-tutor/tutorDetails', page: profile, title: '导师主页', home },
  ...['tutorDetails2', 'tutorDetailsShare'].map(name => ({ path: `pages/mentor-tutor/${name}`, page: profile, title: '导师主页', home, props: { older: true } })),
  { path: 'pages/mentor-tutor/tutorDetailsRecommend', page: profile, title: '导师主页', home, props: { recommends: true } },
  { path: 'pages/mentor-tutor/chooseServe', page: order, title: '选择服务', home, props: { choosable: true } },
  { path: 'pages/mentor-tutor/chooseServe2', page: order, title: '选择服务', home, props: { choosable: true } },
  { path: 'pages/mentor-tutor/orderDetails', page: () => import('../tutor/settlement.vue'), title: '订单详情', home, props: { details: true } },
  { path: 'pages/mentor-tutor/paySuccess', page: () => import('../tutor/paySuccess.vue'), title: '支付结果' },
] satisfies Route[]
