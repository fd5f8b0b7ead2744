import type { Route } from '@/platform/routes'

export default [
  { path: 'pages/school-tutor/chooseCv', page: () => import('@/components/schools/HandInResume.vue'), title: '交简历' },
] satisfies Route[]
