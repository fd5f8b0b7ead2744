/*
 * Maps the addresses of the member and message pages to components that are loaded on demand, each
 * with its title. Pages that differ only in their data share a component and are told apart by
 * `props`.
 */
import type { Route } from '@/platform/routes'

/**
 * Used by two paths, for changing a profile and for completing it.
 */
const editProfile = () => import('./editProfile.vue')
/**
 * `field` in the props says which picture of the profile is meant.
 */
const cropPicture = () => import('./cropPicture.vue')
/**
 * The three lists differ in `type` and in the text for an empty list. `type: 4`, for instance,
 * goes with the unread count `messageType4`.
 */
const messageList = () => import('./messageList.vue')

export default [
  { path: 'pages/community/homepage', page: () => import('./homepage.vue'), title: '个人主页' },
  { path: 'pages/community/userInfo', page: () => import('./profile.vue'), title: '个人资料' },
  { path: 'pages/community/editInfo', page: editProfile, title: '编辑资料' },
  { path: 'pages/common/perfectCommunity', page: editProfile, title: '完善社区身份' },
  { path: 'pages/community/cropperHead', page: cropPicture, title: '头像', props: { field: 'headImg' } },
  { path: 'pages/community/cropperBackground', page: cropPicture, title: '背景图', props: { field: 'backgroundUrlApp' } },
  { path: 'pages/community/followRecommend', page: () => import('./whoToFollow.vue'), title: '为你推荐以下职场达人' },
  { path: 'pages/community/messageCenter', page: () => import('./messages.vue'), title: '消息' },
  { path: 'pages/community/likeFavorite', page: messageList, title: '点赞&收藏', props: { type: 1, empty: '暂无点赞 & 收藏' } },
  { path: 'pages/community/commentAnswer', page: messageList, title: '评论&回答', props: { type: 2, empty: '暂无评论 & 回答' } },
  { path: 'pages/community/addFans', page: messageList, title: '新增粉丝', props: { type: 4, empty: '暂无新增粉丝' } },
  { path: 'pages/community/invitedAnswer', page: () => import('./invitations.vue'), title: '受邀回答' },
  { path: 'pages/community/askQuestionRecommend', page: () => import('./inviteToAnswer.vue'), title: '受邀答主' },
] satisfies Route[]
