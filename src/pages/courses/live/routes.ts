/*
 * Maps the addresses of live lessons, lectures and their evaluation to pages loaded by dynamic
 * imports. Users and tutors share components: the tutor's lesson differs by its `home`, and the
 * lecture of its speaker also by the prop `speaker`.
 */
import type { Route } from '@/platform/routes'

const lesson = () => import('./lesson.vue')
const lecture = () => import('./lecture.vue')

export default [
  { path: 'pages/service/user/courseLoading', page: () => import('./join.vue'), title: '课程' },
  { path: 'pages/service/user/courseInfo', page: lesson, title: '课程详情' },
  { path: 'pages/service/tutor/courseInfo', page: lesson, title: '课程详情', home: 'pages/service/tutor/myTask' },
  { path: 'pages/service/user/courseEvaluate', page: () => import('./evaluate.vue'), title: '评价课程' },
  { path: 'pages/service/user/evaluateSuccess', page: () => import('./evaluated.vue'), title: '评价完成' },
  { path: 'pages/service/user/lectureInfo', page: lecture, title: '讲座' },
  { path: 'pages/service/user/lectureInfoTutor', page: lecture, title: '讲座准备', home: 'pages/service/tutor/myTask', props: { speaker: true } },
] satisfies Route[]
