/*
 * Lists the addresses inside a joined project, from the workspace itself to its schedule,
 * homework, bookings and materials. Each page is loaded on demand, and all of them share one
 * `home`. Addresses that show the same kind of content share a page.
 */
import type { Route } from '@/platform/routes'

/**
 * `of` selects the lessons: `all`, `past`, or unset for `taskList`. The first and the last of
 * these carry the same title, so the prop is the real difference.
 */
const schedule = () => import('./schedule.vue')
/**
 * Its three routes pass no props and differ in path and title alone.
 */
const resources = () => import('./resources.vue')
/**
 * Someone who opens a workspace page directly belongs back at their list of applications, not at
 * the catalogue.
 */
const home = 'pages/project/myApply'

export default [
  { path: 'pages/projectmanage/index', page: () => import('./workspace.vue'), title: '我的项目', home },
  { path: 'pages/projectmanage/taskList', page: schedule, title: '全部日程', home },
  { path: 'pages/projectmanage/taskListAll', page: schedule, title: '全部日程', home, props: { of: 'all' } },
  { path: 'pages/projectmanage/taskListHistory', page: schedule, title: '历史日程', home, props: { of: 'past' } },
  { path: 'pages/projectmanage/practicalTasks', page: () => import('./homeworkList.vue'), title: '实践任务', home },
  { path: 'pages/projectmanage/practicalInfo', page: () => import('./homework.vue'), title: '作业', home },
  { path: 'pages/projectmanage/practicalSubmit', page: () => import('./submittedHomework.vue'), title: '作业详情', home },
  { path: 'pages/projectmanage/publishPractical', page: () => import('./writeHomework.vue'), title: '写作业', home },
  { path: 'pages/projectmanage/publishArticle', page: () => import('./writeReflection.vue'), title: '项目感言', home },
  { path: 'pages/projectmanage/publishSuccess', page: () => import('./reflectionSent.vue'), title: '提交成功', home },
  { path: 'pages/projectmanage/reservationService', page: () => import('./bookTutor.vue'), title: '预约导师', home },
  { path: 'pages/projectmanage/userOrder', page: () => import('./bookingForm.vue'), title: '填写预约', home },
  { path: 'pages/projectmanage/myEquity', page: () => import('./benefits.vue'), title: '项目权益', home },
  { path: 'pages/projectmanage/onlineCourse', page: () => import('./recordedCourses.vue'), title: '录播课', home },
  { path: 'pages/projectmanage/learningMaterials', page: resources, title: '学习资料', home },
  { path: 'pages/projectmanage/books', page: resources, title: '书籍推荐', home },
  { path: 'pages/projectmanage/software', page: resources, title: '软件推荐', home },
  { path: 'pages/projectmanage/projectQuestion', page: () => import('./questions.vue'), title: '课程问答', home },
] satisfies Route[]
