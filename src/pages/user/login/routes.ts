/*
 * Registers the pages for signing in and for binding a phone number.
 */
import type { Route } from '@/platform/routes'

/**
 * Three addresses share this component and differ by props: one passes fromWeb, one skippable, and
 * one neither of them.
 */
const bindPhone = () => import('./bindPhone.vue')

export default [
  { path: 'pages/user/login/login', page: () => import('./login.vue'), title: '登录' },
  { path: 'pages/user/login/loginByMsg', page: () => import('./loginByMsg.vue'), title: '登录' },
  { path: 'pages/user/login/wechat', page: () => import('./wechat.vue'), title: '微信登录（模拟）' },
  { path: 'pages/user/login/bindPhone', page: bindPhone, title: '绑定手机号', props: { fromWeb: true } },
  { path: 'pages/user/login/bindPhoneMy', page: bindPhone, title: '绑定手机号' },
  { path: 'pages/user/login/bindPhoneSkip', page: bindPhone, title: '绑定手机号', props: { skippable: true } },
] satisfies Route[]
