/*
 * Maps the paths of the cooperation with schools to pages that load on demand, from the first
 * information and the application to the links for resumes and memberships. The pages that
 * students open from a link have no `home`.
 */
import type { Route } from '@/platform/routes'

/**
 * The application page is the parent of the school search and of the teacher's two link pages.
 */
const home = 'pages/school-tutor/apply'

export default [
  { path: 'pages/common/schoolWechat', page: () => import('./recommendSchool.vue'), title: '学校合作' },
  { path: 'pages/project/universityCooperation', page: () => import('./cooperation.vue'), title: '学校合作' },
  { path: 'pages/school-tutor/apply', page: () => import('./apply.vue'), title: '学校合作' },
  { path: 'pages/school-tutor/searchInput', page: () => import('./chooseSchool.vue'), title: '学校', home },
  { path: 'pages/school-tutor/myShareLink', page: () => import('./resumeLink.vue'), title: '简历收集链接', home },
  { path: 'pages/school-tutor/chooseCv', page: () => import('@/components/schools/HandInResume.vue'), title: '交简历' },
  { path: 'pages/school-tutor/myShareMemberLink', page: () => import('./membershipLink.vue'), title: '会员赠送链接', home },
  { path: 'pages/school-tutor/receiveMember', page: () => import('./claimMembership.vue'), title: '领取会员' },
  { path: 'pages/school-tutor/join', page: () => import('./joinTutors.vue'), title: '加入导师团' },
] satisfies Route[]
