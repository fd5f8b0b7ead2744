/*
 * Maps the paths of the interview pages to the components that show them, each with a title and,
 * where needed, props, a home and an opener. Components are given as functions that call
 * `import()`, so a component's module is requested when its function is first called and not when
 * this list is loaded. Several paths share one component and differ in their title, props or home.
 * Paths are written without a leading slash, but the `loading` props have one.
 */
import type { Route } from '@/platform/routes'

/**
 * Serves three paths. `interviewInfoShare` adds `shared: true`, and `aiInterviewInfo` differs in
 * its home.
 */
const question = () => import('./question.vue')
const examSet = () => import('./examSet.vue')
const shareQuestion = () => import('./shareQuestion.vue')
/**
 * Has two addresses. The one for mock interviews also passes `fromTree: true`.
 */
const shareQuestionSource = () => import('./shareQuestionSource.vue')
const companyOrJob = () => import('./companyOrJob.vue')
/**
 * Both entries that use this must pass as `loading` the path of a `descriptionLoading` entry in
 * the same section, or the user ends up under another home.
 */
const descriptionPage = () => import('@/components/questions/DescriptionPage.vue')
const descriptionLoading = () => import('@/components/questions/DescriptionLoading.vue')
/**
 * Named `home` so that entries can use the shorthand property. Entries that belong to another home
 * write it out, and the page at this path has none.
 */
const home = 'pages/interview/index'

/**
 * `satisfies` checks each entry against `Route` but keeps the narrower inferred type for
 * importers, which an annotation would widen.
 */
export default [
  { path: 'pages/interview/index', page: () => import('./bank.vue'), title: '面试题库' },
  { path: 'pages/interview/search', page: () => import('./search.vue'), title: '搜索面试题', home },
  { path: 'pages/interview/companySearch', page: () => import('./chooseCompany.vue'), title: '选择公司', home },
  { path: 'pages/interview/choosePosition', page: () => import('./jobsOfCompany.vue'), title: '公司真题', home },
  { path: 'pages/interview/interviewInfo', page: question, title: '面试题', home },
  { path: 'pages/interview/interviewInfoShare', page: question, title: '面试题', props: { shared: true }, home },
  { path: 'pages/interview/interviewInfoCollect', page: examSet, title: '公司真题', home },
  { path: 'pages/interview/interviewInfoCollectShare', page: examSet, title: '公司真题', props: { shared: true }, home },
  { path: 'pages/interview/myInterview', page: () => import('./mine.vue'), title: '我的面试', home },
  { path: 'pages/interview/publishInterview', page: shareQuestion, title: '分享面试题', home },
  { path: 'pages/interview/publishInterview2', page: shareQuestionSource, title: '分享面试题', home },
  { path: 'pages/interview/searchInput', page: companyOrJob, title: '', home },
  { path: 'pages/interview/publishInterviewSuccess', page: () => import('./questionShared.vue'), title: '分享面试题', home },
  { path: 'pages/interview/publishInterviewRecommend', page: () => import('./inviteToAnswer.vue'), title: '推荐回答者', home },
  {
    path: 'pages/interview/aiJob',
    // A general component for choosing a job. The props below adapt it to this address.
    page: () => import('@/components/choosing/JobPage.vue'),
    title: '面试岗位',
    props: { placeholder: '期望岗位', allowsEmpty: true },
    home: 'pages/interview/aiIndex',
    opener: 'pages/interview/aiStep2',
  },
  {
    path: 'pages/interview/aiStepPost',
    page: descriptionPage,
    title: '岗位描述',
    props: { loading: '/pages/interview/aiJobLoading' },
    home: 'pages/interview/aiIndex',
    opener: 'pages/interview/aiStep2',
  },
  { path: 'pages/interview/aiJobLoading', page: descriptionLoading, title: '岗位描述', home: 'pages/interview/aiIndex' },
  // The pages for job descriptions, with the addresses that mock interviews use
  {
    path: 'pages/mockInterview/post',
    page: descriptionPage,
    title: '岗位描述',
    props: { heading: '岗位招聘要求', line: '岗位信息越完整，生成结果更准确', loading: '/pages/mockInterview/aiJobLoading' },
    home: 'pages/mockInterview/index',
  },
  { path: 'pages/mockInterview/aiJobLoading', page: descriptionLoading, title: '岗位描述', home: 'pages/mockInterview/index' },
  { path: 'pages/interview/aiInterviewInfo', page: question, title: '面试题', home: 'pages/interview/aiIndex' },
  { path: 'pages/interview/questionReply', page: () => import('./writeAnswer.vue'), title: '写回答', home: 'pages/interview/myInterview?createType=3' },
  // Publishing a question
  { path: 'pages/mockInterview/publishInterview', page: shareQuestion, title: '分享面试题', home: 'pages/mockInterview/index' },
  { path: 'pages/mockInterview/publishInterview2', page: shareQuestionSource, title: '分享面试题', props: { fromTree: true }, home: 'pages/mockInterview/index' },
  { path: 'pages/mockInterview/searchInput', page: companyOrJob, title: '', home: 'pages/mockInterview/index' },
] satisfies Route[]
