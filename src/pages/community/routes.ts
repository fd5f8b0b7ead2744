import type { Route } from '@/platform/routes'

const articleInfo = () => import('./articleInfo.vue')
const answerInfo = () => import('./answerInfo.vue')
const questionInfo = () => import('./questionInfo.vue')
const fact = () => import('./searchInputFromInterview.vue')

export default [
  { path: 'pages/community/index', page: () => import('./index.vue'), title: '求职社区' },
  { path: 'pages/community/search', page: () => import('./search.vue'), title: '搜索' },
  { path: 'pages/community/articleInfo', page: articleInfo, title: '文章' },
  { path: 'pages/community/articleInfoShare', page: articleInfo, title: '文章', props: { shared: true } },
  { path: 'pages/community/answerInfo', page: answerInfo, title: '回答' },
  { path: 'pages/community/answerInfoShare', page: answerInfo, title: '回答', props: { shared: true } },
  { path: 'pages/community/questionInfo', page: questionInfo, title: '问题' },
  { path: 'pages/community/questionInfoShare', page: questionInfo, title: '问题', props: { shared: true } },
  { path: 'pages/community/askQuestion', page: () => import('./askQuestion.vue'), title: '提问题' },
  { path: 'pages/community/askQuestionSuccess', page: () => import('./askQuestionSuccess.vue'), title: '提问成功' },
  { path: 'pages/community/questionReply', page: () => import('./questionReply.vue'), title: '写回答' },
  { path: 'pages/community/publishArticle', page: () => import('./publishArticle.vue'), title: '写文章' },
  { path: 'pages/community/publishInterview', page: () => import('./publishInterview.vue'), title: '写面经' },
  { path: 'pages/community/publishInterview2', page: () => import('./publishInterview2.vue'), title: '写面经' },
  { path: 'pages/community/searchInputFromInterview', page: fact, title: '公司' },
  { path: 'pages/community/searchInput', page: fact, title: '公司' },
  { path: 'pages/community/interviewInfo', page: () => import('./interviewInfo.vue'), title: '面经征集' },
  { path: 'pages/community/publishSuccess', page: () => import('./publishSuccess.vue'), title: '提交成功' },
  { path: 'pages/community/convention', page: () => import('./convention.vue'), title: '社区公约' },
  { path: 'pages/community/courseList', page: () => import('./courseList.vue'), title: '导师的课程' },
  { path: 'pages/community/cropperCover', page: () => import('./cropperCover.vue'), title: '封面' },
] satisfies Route[]
