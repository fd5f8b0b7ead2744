/*
 * Maps the paths for signing in, registering and the agreements to page components, with their
 * titles and props. Several paths share one component and differ in props: agreement.vue is told
 * which document to show, and bindPhone.vue gets `fromWeb`, `skippable` or neither.
 */
import type { Route } from '@/platform/routes'

/**
 * The import runs when the function is called, so listing a page here doesn't load its code.
 */
const agreement = () => import('./agreement.vue')
const bindPhone = () => import('./bindPhone.vue')

/**
 * `satisfies` checks each entry against Route and still keeps the inferred type of the array.
 */
export default [
  {
    path: 'pages/user/integral',
    page: agreement,
    title: '积分规则',
    props: { document: 'points' },
    home: 'pages/user/purse/integralMall',
  },
  { path: 'pages/user/login/login', page: () => import('./signIn.vue'), title: '登录' },
  { path: 'pages/user/login/loginByMsg', page: () => import('./signInByCode.vue'), title: '登录' },
  { path: 'pages/user/login/wechat', page: () => import('./simulatedWechat.vue'), title: '微信登录（模拟）' },
  { path: 'pages/user/login/bindPhone', page: bindPhone, title: '绑定手机号', props: { fromWeb: true } },
  { path: 'pages/user/login/bindPhoneMy', page: bindPhone, title: '绑定手机号' },
  { path: 'pages/user/login/bindPhoneSkip', page: bindPhone, title: '绑定手机号', props: { skippable: true } },
  { path: 'pages/user/register/register', page: () => import('./register.vue'), title: '注册' },
  { path: 'pages/user/register/protocol', page: agreement, title: '用户协议', props: { document: 'protocol' } },
  { path: 'pages/user/register/privacy', page: agreement, title: '隐私政策', props: { document: 'privacy' } },
  { path: 'pages/course/protocol', page: agreement, title: '会员服务协议', props: { document: 'member' } },
  { path: 'pages/user/member/protocol', page: agreement, title: '会员服务协议', props: { document: 'member' } },
  { path: 'pages/user/member/aiProtocol', page: agreement, title: 'AI点数协议', props: { document: 'aiPoints' } },
  { path: 'pages/user/purse/withdrawRules', page: agreement, title: '提现规则', props: { document: 'withdraw' }, home: 'pages/user/purse/purseIndex' },
] satisfies Route[]
