/*
 * Maps the addresses of the community's pages to components that are loaded on demand, each with
 * its title. Several addresses lead to the same component, which learns from `props` whether it
 * was opened by a shared link, for a project or among the readings. The entries outside
 * `pages/community` also name a `home` page in the project section.
 */
import type { Route } from '@/platform/routes'

/**
 * Serves four paths: the article and the readings, each with a variant for shared links.
 */
const article = () => import('./article.vue')
const answer = () => import('./answer.vue')
/**
 * The plain path and the shared one differ only in the `shared` prop.
 */
const question = () => import('./question.vue')
/**
 * Used for the community and for projects. `project: true` is what tells the component which of
 * them it is in.
 */
const writeQuestion = () => import('./writeQuestion.vue')
const questionSent = () => import('./questionSent.vue')
/**
 * Two paths lead here with the same title and without props, so the component gets no prop that
 * tells them apart.
 */
const chooseCompany = () => import('./chooseCompany.vue')

/**
 * `satisfies` checks each entry against `Route` while the array keeps its own narrower type. A
 * path has to match what other code opens: the tests, the message subjects and stored return
 * addresses spell out paths such as `pages/community/questionReply`.
 */
export default [
  { path: 'pages/community/index', page: () => import('./community.vue'), title: '求职社区' },
  { path: 'pages/community/search', page: () => import('./search.vue'), title: '搜索' },
  { path: 'pages/community/articleInfo', page: article, title: '文章' },
  { path: 'pages/community/articleInfoShare', page: article, title: '文章', props: { shared: true } },
  { path: 'pages/community/answerInfo', page: answer, title: '回答' },
  { path: 'pages/community/answerInfoShare', page: answer, title: '回答', props: { shared: true } },
  { path: 'pages/community/questionInfo', page: question, title: '问题' },
  { path: 'pages/community/questionInfoShare', page: question, title: '问题', props: { shared: true } },
  { path: 'pages/community/askQuestion', page: writeQuestion, title: '提问题' },
  { path: 'pages/community/askQuestionSuccess', page: questionSent, title: '提问成功' },
  { path: 'pages/community/questionReply', page: () => import('./writeAnswer.vue'), title: '写回答' },
  { path: 'pages/community/publishArticle', page: () => import('./writeArticle.vue'), title: '写文章' },
  { path: 'pages/community/publishInterview', page: () => import('./writeExperienceFacts.vue'), title: '写面经' },
  { path: 'pages/community/publishInterview2', page: () => import('./writeExperience.vue'), title: '写面经' },
  { path: 'pages/community/searchInputFromInterview', page: chooseCompany, title: '公司' },
  { path: 'pages/community/searchInput', page: chooseCompany, title: '公司' },
  { path: 'pages/community/interviewInfo', page: () => import('./callForExperiences.vue'), title: '面经征集' },
  { path: 'pages/community/publishSuccess', page: () => import('./postSent.vue'), title: '提交成功' },
  { path: 'pages/community/convention', page: () => import('./convention.vue'), title: '社区公约' },
  { path: 'pages/community/courseList', page: () => import('./coursesOfTutor.vue'), title: '导师的课程' },
  { path: 'pages/community/cropperCover', page: () => import('./cropCover.vue'), title: '封面' },
  { path: 'pages/projectmanage/askQuestion', page: writeQuestion, title: '提问题', home: 'pages/project/myApply', props: { project: true } },
  { path: 'pages/projectmanage/askQuestionSuccess', page: questionSent, title: '提问成功', home: 'pages/project/myApply', props: { project: true } },
  { path: 'pages/pro-sch/details', page: article, title: '文章', home: 'pages/project/home', props: { readings: true } },
  { path: 'pages/pro-sch/detailsShare', page: article, title: '文章', home: 'pages/project/home', props: { readings: true, shared: true } },
] satisfies Route[]
