/*
 * Maps the addresses of invitation pages and posters to components that load on demand. No entry
 * has a home or props, and each address has its own component, so an entry can be changed without
 * an effect on the others.
 */
import type { Route } from '@/platform/routes'

export default [
  { path: 'pages/share/shareFriendInfo', page: () => import('./shareFriendInfo.vue'), title: '邀请好友' },
  { path: 'pages/share/shareFaceToFace', page: () => import('./shareFaceToFace.vue'), title: '面对面邀请' },
  { path: 'pages/share/shareUserUse', page: () => import('./shareUserUse.vue'), title: '开始使用' },
  { path: 'pages/share/shareRule', page: () => import('./shareRule.vue'), title: '活动规则' },
  { path: 'pages/share/shareJobMember', page: () => import('./shareJobMember.vue'), title: '邀请得会员' },
  { path: 'pages/share/shareTutorHomepage', page: () => import('./shareTutorHomepage.vue'), title: '导师海报' },
  { path: 'pages/share/shareEvaluation', page: () => import('./shareEvaluation.vue'), title: '评价海报' },
] satisfies Route[]
