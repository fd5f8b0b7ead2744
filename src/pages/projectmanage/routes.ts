/*
 * Lists the pages for managing a project that a user takes part in: its schedule, homework,
 * mentors, materials and questions. Each entry imports its component on demand. Some components
 * serve several paths, and the two for asking questions are borrowed from the community pages,
 * where `project` tells them about this use.
 */
import type { Route } from '@/platform/routes'

/**
 * Three paths share this list. `of` is 'all' or 'past' for two of them and absent for taskList, so
 * the component must handle its absence.
 */
const lessons = () => import('./taskList.vue')
/**
 * Materials, books and software get no props here. What differs between them has to come from the
 * route itself.
 */
const resources = () => import('./resources.vue')
/**
 * This page isn't in the list below; it belongs to the project pages.
 */
const home = 'pages/project/myApply'

/**
 * The paths are plain strings that tests and links also use, so renaming one means changing those
 * places too. `satisfies` checks the shape of an entry, not whether its path is unique.
 */
export default [
  { path: 'pages/projectmanage/index', page: () => import('./index.vue'), title: '我的项目', home },
  { path: 'pages/projectmanage/taskList', page: lessons, title: '全部日程', home },
  { path: 'pages/projectmanage/taskListAll', page: lessons, title: '全部日程', home, props: { of: 'all' } },
  { path: 'pages/projectmanage/taskListHistory', page: lessons, title: '历史日程', home, props: { of: 'past' } },
  { path: 'pages/projectmanage/practicalTasks', page: () => import('./practicalTasks.vue'), title: '实践任务', home },
  { path: 'pages/projectmanage/practicalInfo', page: () => import('./practicalInfo.vue'), title: '作业', home },
  { path: 'pages/projectmanage/practicalSubmit', page: () => import('./practicalSubmit.vue'), title: '作业详情', home },
  { path: 'pages/projectmanage/publishPractical', page: () => import('./publishPractical.vue'), title: '写作业', home },
  { path: 'pages/projectmanage/publishArticle', page: () => import('./publishArticle.vue'), title: '项目感言', home },
  { path: 'pages/projectmanage/publishSuccess', page: () => import('./publishSuccess.vue'), title: '提交成功', home },
  { path: 'pages/projectmanage/reservationService', page: () => import('./reservationService.vue'), title: '预约导师', home },
  { path: 'pages/projectmanage/userOrder', page: () => import('./userOrder.vue'), title: '填写预约', home },
  { path: 'pages/projectmanage/myEquity', page: () => import('./myEquity.vue'), title: '项目权益', home },
  { path: 'pages/projectmanage/onlineCourse', page: () => import('./onlineCourse.vue'), title: '录播课', home },
  { path: 'pages/projectmanage/learningMaterials', page: resources, title: '学习资料', home },
  { path: 'pages/projectmanage/books', page: resources, title: '书籍推荐', home },
  { path: 'pages/projectmanage/software', page: resources, title: '软件推荐', home },
  { path: 'pages/projectmanage/projectQuestion', page: () => import('./projectQuestion.vue'), title: '课程问答', home },
  { path: 'pages/projectmanage/askQuestion', page: () => import('../community/askQuestion.vue'), title: '提问题', home, props: { project: true } },
  { path: 'pages/projectmanage/askQuestionSuccess', page: () => import('../community/askQuestionSuccess.vue'), title: '提问成功', home, props: { project: true } },
] satisfies Route[]
