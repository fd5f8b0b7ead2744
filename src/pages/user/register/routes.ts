/*
 * Registers the registration page and two agreements. One component shows both texts, chosen by
 * the `document` prop.
 */
import type { Route } from '@/platform/routes'

const agreement = () => import('./agreement.vue')

export default [
  { path: 'pages/user/register/register', page: () => import('./register.vue'), title: '注册' },
  { path: 'pages/user/register/protocol', page: agreement, title: '用户协议', props: { document: 'protocol' } },
  { path: 'pages/user/register/privacy', page: agreement, title: '隐私政策', props: { document: 'privacy' } },
] satisfies Route[]
