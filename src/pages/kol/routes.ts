/*
 * Maps the promoter pages to lazily loaded components, from joining and applying to the centre,
 * posters and rules. The `home` values follow these stages: application pages refer to
 * `pages/kol/join`, and pages for active promoters to the centre.
 */
import type { Route } from '@/platform/routes'

const center = 'pages/kol/center'
/**
 * One component for two texts. Each entry must pass `text`, which is `promoter` for the rules and
 * `frozen` for the explanation of frozen amounts.
 */
const rule = () => import('./rule.vue')

export default [
  { path: 'pages/kol/join', page: () => import('./join.vue'), title: '推广大使', home: 'pages/my/my' },
  { path: 'pages/kol/apply', page: () => import('./apply.vue'), title: '申请推广大使', home: 'pages/kol/join' },
  { path: 'pages/kol/applyResult', page: () => import('./applyResult.vue'), title: '申请结果', home: 'pages/kol/join' },
  { path: 'pages/kol/chooseModel', page: () => import('./chooseModel.vue'), title: '选择分佣模式', home: 'pages/my/my' },
  { path: 'pages/kol/center', page: () => import('./center.vue'), title: '推广中心', home: 'pages/my/my' },
  { path: 'pages/kol/centerItem', page: () => import('./centerItem.vue'), title: '全部推广', home: center },
  { path: 'pages/kol/share', page: () => import('./share.vue'), title: '推广海报', home: center },
  { path: 'pages/kol/rule', page: rule, title: '推广大使规则', home: center, props: { text: 'promoter' } },
  { path: 'pages/kol/reason', page: rule, title: '冻结金额说明', home: 'pages/user/purse/purseIndex', props: { text: 'frozen' } },
] satisfies Route[]
