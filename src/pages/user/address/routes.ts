/*
 * Registers the choice of a delivery address and the form that adds one, whose home is the choice.
 */
import type { Route } from '@/platform/routes'

export default [
  { path: 'pages/user/set/addressChoose', page: () => import('./addressChoose.vue'), title: '收货地址', home: 'pages/my/my' },
  { path: 'pages/user/set/addAddress', page: () => import('./addAddress.vue'), title: '收货地址', home: 'pages/user/set/addressChoose' },
] satisfies Route[]
