/*
 * Lists the pages for promoters, each loaded when first opened. `home` names the page above each
 * one: the centre's own pages lead back to it, while the explanation of frozen amounts belongs to
 * the purse.
 */
import type { Route } from '@/platform/routes'

/**
 * One component shows three different texts, chosen by the `text` prop. The rules for ambassadors
 * live here too, although their other pages have routes of their own.
 */
const rules = () => import('./rules.vue')
const home = 'pages/my/my'

export default [
  { path: 'pages/kol/join', page: () => import('./join.vue'), title: '推广大使', home },
  { path: 'pages/kol/apply', page: () => import('./apply.vue'), title: '申请推广大使', home: 'pages/kol/join' },
  { path: 'pages/kol/applyResult', page: () => import('./applyResult.vue'), title: '申请结果', home: 'pages/kol/join' },
  { path: 'pages/kol/chooseModel', page: () => import('./chooseCommission.vue'), title: '选择分佣模式', home },
  { path: 'pages/kol/center', page: () => import('./centre.vue'), title: '推广中心', home },
  { path: 'pages/kol/centerItem', page: () => import('./allGoods.vue'), title: '全部推广', home: 'pages/kol/center' },
  { path: 'pages/kol/share', page: () => import('./poster.vue'), title: '推广海报', home: 'pages/kol/center' },
  { path: 'pages/kol/rule', page: rules, title: '推广大使规则', home: 'pages/kol/center', props: { text: 'promoter' } },
  { path: 'pages/kol/reason', page: rules, title: '冻结金额说明', home: 'pages/user/purse/purseIndex', props: { text: 'frozen' } },
  { path: 'pages/school-friend/rule', page: rules, title: '校园大使规则', home: 'pages/school-friend/inviteList', props: { text: 'ambassador' } },
] satisfies Route[]
