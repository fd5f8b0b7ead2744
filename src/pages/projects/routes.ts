/*
 * Lists the addresses of the project section and the page that each one loads. Pages are given as
 * functions around `import()`, so their code is fetched when the function is called and not with
 * this table. Several addresses often share one page, and `props` then carries the difference
 * between them. `home` names the address a page belongs under, which is the section's start page
 * unless an entry sets another.
 */
import type { Route } from '@/platform/routes'

/**
 * Loaders used by more than one route are named here, while those used once stand inline in the
 * table.
 */
const catalogue = () => import('./catalogue.vue')
const search = () => import('./search.vue')
/**
 * Both evaluation routes pass `tab: 'camp'`. `evaluateInfo` adds `readOnly`, which is what
 * separates viewing from writing.
 */
const evaluateOrder = () => import('@/components/money/EvaluateOrder.vue')
/**
 * The `title` within `props` goes to the component and is independent of the route's own title:
 * `1V1ConsultingQR` is titled 求职顾问 but passes 请添加1V1求职顾问微信.
 */
const consultantPage = () => import('@/components/projects/ConsultantPage.vue')
/**
 * The addresses ending in V2 open the same pages with `pupils: true`, here as well as for the
 * photo and the result. The flag hangs on the address, so a link from `applyV2` to `cropper`
 * instead of `cropperV2` would open the photo page without it.
 */
const apply = () => import('./apply.vue')
/**
 * One page for two kinds of entry: `kind` is `education` for `applyEdu` and `english` for
 * `applyEng`.
 */
const applyEntry = () => import('./applyEntry.vue')
const applyPhoto = () => import('./applyPhoto.vue')
const applyResult = () => import('./applyResult.vue')
/**
 * Seven routes share this page, and the `programme` key picks one of five programmes. The
 * addresses ending in `old` repeat the key of their counterpart and add `leadOnly`, so a change to
 * `programmeA` or `programmeB` shows at two addresses.
 */
const programme = () => import('./programme.vue')
/**
 * Both agreement routes belong under `pages/school-tutor/apply`, outside this section. They differ
 * in `onComputer`, which `agreement2` leaves unset.
 */
const partnerAgreement = () => import('@/components/schools/PartnerAgreement.vue')
/**
 * The usual value of `home`. Steps of an application, from `applyEdu` to `contract`, use
 * `pages/project/myApply` instead, and the two routes for joining a project have none.
 */
const home = 'pages/project/home'

/**
 * `satisfies` makes the compiler check each entry against `Route`, while the export keeps its own
 * inferred type.
 */
export default [
  { path: 'pages/user/projectBinding', page: () => import('./joinByLink.vue'), title: '加入项目' },
  { path: 'pages/user/bindingInfo', page: () => import('./joined.vue'), title: '加入项目' },
  { path: 'pages/project/info', page: catalogue, title: '微课堂', home },
  { path: 'pages/project/more', page: catalogue, title: '微课堂', home },
  { path: 'pages/project/search', page: search, title: '搜索', home },
  { path: 'pages/project/searchResult', page: search, title: '搜索', home },
  { path: 'pages/project/index', page: () => import('./project.vue'), title: '项目详情', home },
  { path: 'pages/project/settlement', page: () => import('./checkout.vue'), title: '确认订单', home },
  { path: 'pages/project/payorder', page: () => import('@/components/money/Cashier.vue'), title: '收银台', home, props: { tab: 'camp', alone: true } },
  { path: 'pages/project/paySuccess', page: () => import('./paid.vue'), title: '支付结果', home },
  { path: 'pages/project/evaluate', page: evaluateOrder, title: '评价', props: { tab: 'camp' }, home },
  { path: 'pages/project/evaluateInfo', page: evaluateOrder, title: '我的评价', props: { tab: 'camp', readOnly: true }, home },
  { path: 'pages/project/1V1', page: () => import('./coaching.vue'), title: '求职陪伴', home },
  { path: 'pages/project/1V1Offer', page: () => import('./offers.vue'), title: 'Offer信息榜', home },
  { path: 'pages/project/1V1ConsultingQR', page: consultantPage, title: '求职顾问', home, props: { title: '请添加1V1求职顾问微信' } },
  { path: 'pages/project/projectConsultingQR', page: consultantPage, title: '项目咨询', home, props: { title: '请添加咨询顾问微信' } },
  { path: 'pages/project/create', page: () => import('./writingContest.vue'), title: '创作有奖', home },
  { path: 'pages/project/jobActivity', page: () => import('./memberGifts.vue'), title: '会员五选一', home },
  { path: 'pages/project/jobActivityWechat', page: () => import('./chosenMemberGift.vue'), title: 'Velto简历', home: 'pages/project/jobActivity' },
  { path: 'pages/project/apply', page: apply, title: '项目申请', home },
  { path: 'pages/project/applyV2', page: apply, title: '项目申请', home, props: { pupils: true } },
  { path: 'pages/project/applyEdu', page: applyEntry, title: '教育经历', home: 'pages/project/myApply', props: { kind: 'education' } },
  { path: 'pages/project/applyEng', page: applyEntry, title: '英语成绩', home: 'pages/project/myApply', props: { kind: 'english' } },
  { path: 'pages/project/cropper', page: applyPhoto, title: '申请照片', home: 'pages/project/myApply' },
  { path: 'pages/project/cropperV2', page: applyPhoto, title: '申请照片', home: 'pages/project/myApply', props: { pupils: true } },
  { path: 'pages/project/applyReview', page: () => import('./applyReview.vue'), title: '核对申请表', home: 'pages/project/myApply' },
  { path: 'pages/project/applyResult', page: applyResult, title: '申请结果', home: 'pages/project/myApply' },
  { path: 'pages/project/applyResultV2', page: applyResult, title: '申请结果', home: 'pages/project/myApply', props: { pupils: true } },
  { path: 'pages/project/myApply', page: () => import('./myApplications.vue'), title: '我的项目申请', home },
  { path: 'pages/project/contract', page: () => import('./contract.vue'), title: '签署合同', home: 'pages/project/myApply' },
  { path: 'pages/project/operate', page: programme, title: '项目介绍', home, props: { programme: 'operate' } },
  { path: 'pages/project/sh_investment', page: programme, title: '项目介绍', home, props: { programme: 'programmeA' } },
  { path: 'pages/project/sh_investmentold', page: programme, title: '项目介绍', home, props: { programme: 'programmeA', leadOnly: true } },
  { path: 'pages/project/sh_security', page: programme, title: '项目介绍', home, props: { programme: 'programmeB' } },
  { path: 'pages/project/sh_securityold', page: programme, title: '项目介绍', home, props: { programme: 'programmeB', leadOnly: true } },
  { path: 'pages/project/hk_project', page: programme, title: '项目介绍', home, props: { programme: 'programmeC' } },
  { path: 'pages/project/hk_asset', page: programme, title: '项目介绍', home, props: { programme: 'programmeD' } },
  { path: 'pages/project/qmrv', page: () => import('./freeTrial.vue'), title: '免费试听', home },
  { path: 'pages/project/agreement', page: partnerAgreement, title: '合作协议', home: 'pages/school-tutor/apply', props: { onComputer: true } },
  { path: 'pages/project/agreement2', page: partnerAgreement, title: '合作协议', home: 'pages/school-tutor/apply' },
] satisfies Route[]
