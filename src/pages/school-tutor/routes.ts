/*
 * Maps the paths of the cooperation with schools to pages that load on demand. Pages that a
 * teacher reaches from the application have it as their `home`; the others have none.
 */
import type { Route } from '@/platform/routes'

/**
 * Used through the shorthand `home`, so renaming the constant would also change the property's
 * name.
 */
const home = 'pages/school-tutor/apply'

export default [
  { path: 'pages/school-tutor/apply', page: () => import('./apply.vue'), title: '学校合作' },
  { path: 'pages/school-tutor/searchInput', page: () => import('./searchInput.vue'), title: '学校', home },
  { path: 'pages/school-tutor/myShareLink', page: () => import('./myShareLink.vue'), title: '简历收集链接', home },
  { path: 'pages/school-tutor/chooseCv', page: () => import('@/components/schools/HandInResume.vue'), title: '交简历' },
  { path: 'pages/school-tutor/myShareMemberLink', page: () => import('./myShareMemberLink.vue'), title: '会员赠送链接', home },
  { path: 'pages/school-tutor/receiveMember', page: () => import('./receiveMember.vue'), title: '领取会员' },
  { path: 'pages/school-tutor/myMember', page: () => import('../activity/myMember.vue'), title: '我的会员' },
  { path: 'pages/school-tutor/join', page: () => import('./join.vue'), title: '加入导师团' },
] satisfies Route[]
