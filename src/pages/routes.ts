import type { Route } from '@/platform/routes'

/** The routes of the tabs, which load first, because the app may start with any tab. Other routes load later. */
export default [
  { path: 'pages/index/index', page: () => import('./home/home.vue') },
  { path: 'pages/cv/index', page: () => import('./resumes/resumes.vue'), title: '简历' },
  { path: 'pages/recruitment/recommendPosition', page: () => import('./jobs/positions.vue'), title: '职位' },
  { path: 'pages/project/home', page: () => import('./projects/projects.vue'), title: '项目' },
  { path: 'pages/my/my', page: () => import('./home/mine.vue') },
] satisfies Route[]
