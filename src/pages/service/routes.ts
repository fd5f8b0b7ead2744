/*
 * Maps the addresses of ordered services, consultations, schedules and the tutor's own tools to
 * lazily loaded pages. Several addresses share one component through the loaders below, and they
 * pass no props, so the entry alone doesn't tell the component which variant was opened. The home
 * of an entry is the address of another page, for example the order list for buyers or the task
 * page for tutors.
 */
import type { Route } from '@/platform/routes'

const item = () => import('@/components/tutors/work/ItemPage.vue')
/**
 * Five addresses lead here, so removing one breaks the messages or lists that use it, even though
 * the page itself stays reachable by the others.
 */
const consultation = () => import('@/components/tutors/work/ConsultationPage.vue')
const tasks = () => import('@/components/tutors/work/DayTasks.vue')
const time = () => import('@/components/tutors/work/TimeSetting.vue')
/**
 * This page isn't in the table below. If its address changes, this constant must change too.
 */
const orders = 'pages/user/member/memberList'
const work = 'pages/service/tutor/myTask'

/**
 * The prefix of a path doesn't decide its home: tutor/chatDetail has orders, but tutor/chatInfo
 * has work. Set home for each entry separately.
 */
export default [
  { path: 'pages/service/user/orderInfo', page: item, title: '服务详情', home: orders },
  { path: 'pages/service/user/orderInfo1v1', page: item, title: '服务详情', home: orders },
  { path: 'pages/service/tutor/orderInfo', page: item, title: '服务详情', home: work },
  { path: 'pages/service/user/serviceInfo', page: () => import('./user/serviceInfo.vue'), title: '导师交付', home: orders },
  { path: 'pages/service/user/evaluate', page: () => import('./user/evaluate.vue'), title: '评价', home: orders },
  // One page for a question in all its states. Messages and lists lead to each of them by its own address.
  { path: 'pages/service/user/chatUser', page: consultation, title: '图文咨询', home: orders },
  { path: 'pages/service/tutor/chatDetail', page: consultation, title: '图文咨询', home: orders },
  { path: 'pages/service/tutor/chatInfoReject', page: consultation, title: '图文咨询', home: orders },
  { path: 'pages/service/tutor/chatInfo', page: consultation, title: '图文咨询', home: work },
  { path: 'pages/service/tutor/chatTutor', page: consultation, title: '图文咨询', home: work },
  { path: 'pages/service/tutor/chatReply', page: () => import('./tutor/chatReply.vue'), title: '回答提问', home: work },
  { path: 'pages/service/user/taskList', page: tasks, title: '日程', home: 'pages/my/my' },
  { path: 'pages/service/tutor/taskList', page: tasks, title: '日程', home: work },
  { path: 'pages/service/tutor/editServiceTime', page: time, title: '服务时间', home: work },
  { path: 'pages/wechat/editServiceTime', page: time, title: '服务时间', home: work },
  { path: 'pages/wechat/serviceOrderInfo', page: () => import('../wechat/serviceOrderInfo.vue'), title: '服务订单', home: work },
  { path: 'pages/service/tutor/myTask', page: () => import('./tutor/myTask.vue'), title: '导师服务', home: 'pages/my/my' },
  { path: 'pages/service/tutor/myService', page: () => import('./tutor/myService.vue'), title: '我的服务', home: 'pages/tutor/rate' },
  { path: 'pages/service/tutor/myServiceInfo', page: () => import('../tutor/offer.vue'), title: '我的服务', home: 'pages/tutor/rate' },
  { path: 'pages/service/tutor/myAnswer', page: () => import('./tutor/myAnswer.vue'), title: '受邀回答', home: 'pages/tutor/rate' },
  { path: 'pages/service/tutor/shareEvaluation', page: () => import('./tutor/shareEvaluation.vue'), title: '评价海报', home: work },
] satisfies Route[]
