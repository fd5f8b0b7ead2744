/*
 * Lists the pages of the question bank, those that lead to predicted questions, and two mock
 * interview pages that reuse the same components. Loaders needed by several addresses are
 * constants, so such entries differ just in title, props, `home` or `asker`. The paths in `bank`
 * and `prediction` serve both as entries and as the `home` of the pages around them.
 */
import type { Route } from '@/platform/routes'

/**
 * Serves three addresses: the ordinary question, the shared one with `shared: true`, and the
 * predicted one, whose home is `prediction`. A change to this component affects all three.
 */
const question = () => import('./interviewInfo.vue')
const examSet = () => import('./interviewInfoCollect.vue')
/**
 * Serves the job description step of both the prediction and the mock interview. Both pass
 * `aiJobLoading` without a folder, and each folder has a waiting page of that name, so the two
 * have to be renamed together.
 */
const description = () => import('@/components/questions/DescriptionPage.vue')
const waiting = () => import('@/components/questions/DescriptionLoading.vue')
const bank = 'pages/interview/index'
const prediction = 'pages/interview/aiIndex'
/**
 * The `asker` of the pages for job, job description and school. The entry for this page spells out
 * its path again, so a new path has to be entered in both places.
 */
const predicted = 'pages/interview/aiStep2'

export default [
  { path: bank, page: () => import('./index.vue'), title: '面试题库' },
  { path: 'pages/interview/search', page: () => import('./search.vue'), title: '搜索面试题', home: bank },
  { path: 'pages/interview/companySearch', page: () => import('./companySearch.vue'), title: '选择公司', home: bank },
  { path: 'pages/interview/choosePosition', page: () => import('./choosePosition.vue'), title: '公司真题', home: bank },
  { path: 'pages/interview/interviewInfo', page: question, title: '面试题', home: bank },
  { path: 'pages/interview/interviewInfoShare', page: question, title: '面试题', props: { shared: true }, home: bank },
  { path: 'pages/interview/interviewInfoCollect', page: examSet, title: '公司真题', home: bank },
  { path: 'pages/interview/interviewInfoCollectShare', page: examSet, title: '公司真题', props: { shared: true }, home: bank },
  { path: 'pages/interview/myInterview', page: () => import('./myInterview.vue'), title: '我的面试', home: bank },
  { path: 'pages/interview/publishInterview', page: () => import('./publishInterview.vue'), title: '分享面试题', home: bank },
  { path: 'pages/interview/publishInterview2', page: () => import('./publishInterview2.vue'), title: '分享面试题', home: bank },
  { path: 'pages/interview/searchInput', page: () => import('./searchInput.vue'), title: '', home: bank },
  { path: 'pages/interview/publishInterviewSuccess', page: () => import('./publishInterviewSuccess.vue'), title: '分享面试题', home: bank },
  { path: 'pages/interview/publishInterviewRecommend', page: () => import('./publishInterviewRecommend.vue'), title: '推荐回答者', home: bank },

  { path: prediction, page: () => import('./aiIndex.vue'), title: '面试押题' },
  { path: 'pages/interview/aiStep1', page: () => import('./aiStep1.vue'), title: '面试押题', home: prediction },
  { path: 'pages/interview/aiStep2', page: () => import('./aiStep2.vue'), title: '面试押题', home: prediction },
  {
    path: 'pages/interview/aiJob',
    // The shared job picker is adapted to this step by its props alone.
    page: () => import('@/components/choosing/JobPage.vue'),
    title: '面试岗位',
    props: { placeholder: '期望岗位', saves: true },
    home: prediction,
    asker: predicted,
  },
  { path: 'pages/interview/aiStepPost', page: description, title: '岗位描述', props: { loading: 'aiJobLoading' }, home: prediction, asker: predicted },
  { path: 'pages/interview/aiJobLoading', page: waiting, title: '岗位描述', home: prediction },
  // The same for whoever prepares a mock interview.
  {
    path: 'pages/mockInterview/post',
    page: description,
    title: '岗位描述',
    props: { heading: '岗位招聘要求', line: '岗位信息越完整，生成结果更准确', loading: 'aiJobLoading' },
    home: 'pages/mockInterview/index',
  },
  { path: 'pages/mockInterview/aiJobLoading', page: waiting, title: '岗位描述', home: 'pages/mockInterview/index' },
  { path: 'pages/interview/aiStepSchool', page: () => import('./aiStepSchool.vue'), title: '院校信息', home: prediction, asker: predicted },
  { path: 'pages/interview/aiLoading', page: () => import('./aiLoading.vue'), title: '生成面试题', home: prediction },
  { path: 'pages/interview/aiResult', page: () => import('./aiResult.vue'), title: 'AI面试题', home: prediction },
  { path: 'pages/interview/aiInterviewInfo', page: question, title: '面试题', home: prediction },
  { path: 'pages/interview/questionReply', page: () => import('./questionReply.vue'), title: '写回答', home: 'pages/interview/myInterview?createType=3' },
] satisfies Route[]
