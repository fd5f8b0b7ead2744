/*
 * Declares the settings pages, from the settings index to closing the account, for `everyRoute.ts`
 * to collect. Some entries name another page as `home` by its path, as `addAddress` does with
 * `addressChoose`, so changing a path here means changing those strings too.
 */
import type { Route } from '@/platform/routes'

/**
 * Phone and email share one component. The `by` prop, 'tel' or 'email', is what separates them, so
 * both routes must keep passing it.
 */
const contact = () => import('./updateContact.vue')

export default [
  { path: 'pages/user/set/index', page: () => import('./index.vue'), title: '设置', home: 'pages/my/my' },
  { path: 'pages/user/set/identityChange', page: () => import('./identityChange.vue'), title: '身份设置' },
  { path: 'pages/user/set/privacy', page: () => import('./privacy.vue'), title: '隐私设置' },
  { path: 'pages/user/set/subscribe', page: () => import('./subscribe.vue'), title: '订阅管理', home: 'pages/user/set/index' },
  { path: 'pages/user/set/addressChoose', page: () => import('./addressChoose.vue'), title: '收货地址', home: 'pages/my/my' },
  { path: 'pages/user/set/addAddress', page: () => import('./addAddress.vue'), title: '收货地址', home: 'pages/user/set/addressChoose' },
  { path: 'pages/user/set/accountSecurity', page: () => import('./accountSecurity.vue'), title: '账号与安全' },
  { path: 'pages/user/set/updatePhone', page: contact, title: '手机号', props: { by: 'tel' } },
  { path: 'pages/user/set/updateEmail', page: contact, title: '邮箱', props: { by: 'email' } },
  { path: 'pages/user/set/updatePassword', page: () => import('./updatePassword.vue'), title: '密码' },
  { path: 'pages/user/set/cancellationAccount', page: () => import('./cancellationAccount.vue'), title: '注销账号' },
] satisfies Route[]
