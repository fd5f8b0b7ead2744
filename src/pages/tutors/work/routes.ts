/*
 * Connects page addresses to the components that show them, each with a title and a home, which is
 * the path of another page. Components that serve several addresses are named once at the top, and
 * the rest are imported in their own row. Paths have no leading slash.
 */
import type { Route } from '@/platform/routes'

/**
 * The import sits in a function, so the component is loaded on the first call and not with this
 * table. Three addresses share it.
 */
const itemPage = () => import('@/components/tutors/work/ItemPage.vue')
const consultationPage = () => import('@/components/tutors/work/ConsultationPage.vue')
const dayTasks = () => import('@/components/tutors/work/DayTasks.vue')
const timeSetting = () => import('@/components/tutors/work/TimeSetting.vue')
/**
 * Must stay equal to the path of the myTask row below. The folder in an address doesn't decide its
 * home: chatDetail and chatInfoReject lie under tutor, but lead to the buyer's list of orders.
 */
const home = 'pages/service/tutor/myTask'

/**
 * `satisfies` checks the rows against Route without widening their inferred type. Tests and links
 * use these paths literally, so a renamed path breaks them.
 */
export default [
  { path: 'pages/service/user/orderInfo', page: itemPage, title: '服务详情', home: 'pages/user/member/memberList' },
  { path: 'pages/service/user/orderInfo1v1', page: itemPage, title: '服务详情', home: 'pages/user/member/memberList' },
  { path: 'pages/service/tutor/orderInfo', page: itemPage, title: '服务详情', home },
  { path: 'pages/service/user/serviceInfo', page: () => import('./delivered.vue'), title: '导师交付', home: 'pages/user/member/memberList' },
  { path: 'pages/service/user/evaluate', page: () => import('./evaluate.vue'), title: '评价', home: 'pages/user/member/memberList' },
  // The same page shows a question in every state, but messages and lists link to a separate address for each state.
  { path: 'pages/service/user/chatUser', page: consultationPage, title: '图文咨询', home: 'pages/user/member/memberList' },
  { path: 'pages/service/tutor/chatDetail', page: consultationPage, title: '图文咨询', home: 'pages/user/member/memberList' },
  { path: 'pages/service/tutor/chatInfoReject', page: consultationPage, title: '图文咨询', home: 'pages/user/member/memberList' },
  { path: 'pages/service/tutor/chatInfo', page: consultationPage, title: '图文咨询', home },
  { path: 'pages/service/tutor/chatTutor', page: consultationPage, title: '图文咨询', home },
  { path: 'pages/service/tutor/chatReply', page: () => import('./answerQuestion.vue'), title: '回答提问', home },
  { path: 'pages/service/user/taskList', page: dayTasks, title: '日程', home: 'pages/my/my' },
  { path: 'pages/service/tutor/taskList', page: dayTasks, title: '日程', home },
  { path: 'pages/service/tutor/editServiceTime', page: timeSetting, title: '服务时间', home },
  { path: 'pages/wechat/editServiceTime', page: timeSetting, title: '服务时间', home },
  { path: 'pages/wechat/serviceOrderInfo', page: () => import('./orderInWechat.vue'), title: '服务订单', home },
  { path: 'pages/service/tutor/myTask', page: () => import('./tasks.vue'), title: '导师服务', home: 'pages/my/my' },
  { path: 'pages/service/tutor/myService', page: () => import('./myServices.vue'), title: '我的服务', home: 'pages/tutor/rate' },
  { path: 'pages/service/tutor/myAnswer', page: () => import('./invitedAnswers.vue'), title: '受邀回答', home: 'pages/tutor/rate' },
  { path: 'pages/service/tutor/shareEvaluation', page: () => import('./evaluationPoster.vue'), title: '评价海报', home },
] satisfies Route[]
