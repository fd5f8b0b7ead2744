/*
 * Maps the addresses of course and lecture pages to components that load on demand. A component
 * that serves two addresses gets one shared loader, and the entry's props or home make the
 * difference.
 */
import type { Route } from '@/platform/routes'

const lesson = () => import('./courseInfo.vue')
/**
 * The user's address passes no props, while lectureInfoTutor passes speaker: true, so
 * lectureInfo.vue must work with and without it.
 */
const lecture = () => import('./lectureInfo.vue')
const work = 'pages/service/tutor/myTask'

export default [
  { path: 'pages/service/user/courseLoading', page: () => import('./courseLoading.vue'), title: '课程' },
  { path: 'pages/service/user/courseInfo', page: lesson, title: '课程详情' },
  { path: 'pages/service/tutor/courseInfo', page: lesson, title: '课程详情', home: work },
  { path: 'pages/service/user/courseEvaluate', page: () => import('./courseEvaluate.vue'), title: '评价课程' },
  { path: 'pages/service/user/evaluateSuccess', page: () => import('./evaluateSuccess.vue'), title: '评价完成' },
  { path: 'pages/service/user/lectureInfo', page: lecture, title: '讲座' },
  { path: 'pages/service/user/lectureInfoTutor', page: lecture, title: '讲座准备', home: work, props: { speaker: true } },
] satisfies Route[]
