/*
 * Lists the pages for inviting friends and for accepting an invitation, each loaded when first
 * opened. Several paths lead to the same component, so a change to `accept.vue` or
 * `inviteFriends.vue` affects all of their links.
 */
import type { Route } from '@/platform/routes'

/**
 * Serves three paths. Only `pages/school-friend/shareFriend` passes `code`, so the component has
 * to work without that prop as well.
 */
const accept = () => import('./accept.vue')
/**
 * The `school-friend` and `share` paths open the same page, with the same title and no props.
 */
const inviteFriends = () => import('./inviteFriends.vue')

export default [
  { path: 'pages/user/inviteRegister', page: accept, title: '好友邀请' },
  // Invitation links of users. Ambassadors have links of their own in `ambassadors/routes.ts`, which give more days
  // of membership.
  { path: 'pages/school-friend/shareFriendInfo', page: inviteFriends, title: '邀请好友' },
  { path: 'pages/school-friend/shareFriend', page: accept, title: '好友邀请', props: { code: true } },
  { path: 'pages/school-friend/shareFriendInfoRegister', page: accept, title: '好友邀请' },
  { path: 'pages/share/shareFriendInfo', page: inviteFriends, title: '邀请好友' },
  { path: 'pages/share/shareFaceToFace', page: () => import('./faceToFace.vue'), title: '面对面邀请' },
  { path: 'pages/share/shareUserUse', page: () => import('./friendsUse.vue'), title: '开始使用' },
  { path: 'pages/share/shareRule', page: () => import('./rules.vue'), title: '活动规则' },
  { path: 'pages/share/shareJobMember', page: () => import('./jobMembership.vue'), title: '邀请得会员' },
  { path: 'pages/share/shareTutorHomepage', page: () => import('./tutorPoster.vue'), title: '导师海报' },
  { path: 'pages/share/shareEvaluation', page: () => import('./evaluation.vue'), title: '评价海报' },
] satisfies Route[]
