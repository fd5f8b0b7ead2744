/*
 * Maps the addresses of the settings pages to components that load on demand. The address list and
 * form are each reachable under two paths, which differ in their home: the settings lead back to
 * the account pages, the school-friend paths to the points mall.
 */
import type { Route } from '@/platform/routes'

/**
 * Loaders that are used by two routes are named once, so that both keep showing the same
 * component.
 */
const addresses = () => import('./addresses.vue')
const address = () => import('./address.vue')
/**
 * Phone number and mail address share one component, and the by prop holds the name of the field
 * that it changes.
 */
const phoneOrMail = () => import('./phoneOrMail.vue')

export default [
  { path: 'pages/user/set/index', page: () => import('./settings.vue'), title: '设置', home: 'pages/my/my' },
  { path: 'pages/user/set/identityChange', page: () => import('./identity.vue'), title: '身份设置' },
  { path: 'pages/user/set/privacy', page: () => import('./privacy.vue'), title: '隐私设置' },
  { path: 'pages/user/set/subscribe', page: () => import('./subscriptions.vue'), title: '订阅管理', home: 'pages/user/set/index' },
  { path: 'pages/user/set/addressChoose', page: addresses, title: '收货地址', home: 'pages/my/my' },
  { path: 'pages/user/set/addAddress', page: address, title: '收货地址', home: 'pages/user/set/addressChoose' },
  { path: 'pages/user/set/accountSecurity', page: () => import('./security.vue'), title: '账号与安全' },
  { path: 'pages/user/set/updatePhone', page: phoneOrMail, title: '手机号', props: { by: 'tel' } },
  { path: 'pages/user/set/updateEmail', page: phoneOrMail, title: '邮箱', props: { by: 'email' } },
  { path: 'pages/user/set/updatePassword', page: () => import('./password.vue'), title: '密码' },
  { path: 'pages/user/set/cancellationAccount', page: () => import('./closeAccount.vue'), title: '注销账号' },
  { path: 'pages/school-friend/addressChoose', page: addresses, title: '收货地址', home: 'pages/user/purse/integralMall' },
  { path: 'pages/school-friend/addAddress', page: address, title: '新增地址', home: 'pages/user/purse/integralMall' },
] satisfies Route[]
