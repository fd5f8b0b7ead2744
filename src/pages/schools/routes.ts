/*
 * Maps two sign-in paths to one component, told apart by `byName`, and opens the shared resume
 * form with `homework` set.
 */
import type { Route } from '@/platform/routes'

const signIn = () => import('./signIn.vue')

export default [
  { path: 'pages/school/login', page: signIn, title: '学生登录' },
  { path: 'pages/school/loginBySchool', page: signIn, title: '学生登录', props: { byName: true } },
  { path: 'pages/school/chooseCv', page: () => import('@/components/schools/HandInResume.vue'), title: '交简历', props: { homework: true } },
] satisfies Route[]
