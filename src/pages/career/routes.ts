import type { Route } from '@/platform/routes'
import { subjectKinds } from '@domain/career/subjects'

const majorStep = () => import('./major.vue')
const chooseName = () => import('./chooseName.vue')
const explore = () => import('./explore.vue')
const chooseQuiz = () => import('./chooseQuiz.vue')
const quiz = () => import('./quiz.vue')
const quizResult = () => import('./quizResult.vue')
const subjectChooser = () => import('@/components/career/SubjectChooser.vue')
const subjectInfo = () => import('@/components/career/SubjectInfo.vue')
const home = 'pages/career/index'
const { industry, job, major } = subjectKinds

export default [
  { path: 'pages/career/index', page: () => import('./career.vue'), title: '职业规划' },
  { path: 'pages/career/myCareer', page: () => import('./plans.vue'), title: '规划记录', home },
  { path: 'pages/career/cv', page: () => import('./checkResume.vue'), title: '简历评估', home },
  { path: 'pages/career/cvComplete', page: () => import('./resumeChecked.vue'), title: '简历评估', home },
  { path: 'pages/career/interest', page: () => import('./interest.vue'), title: '职业兴趣', home },
  { path: 'pages/career/interestComplete', page: () => import('./interestResult.vue'), title: '职业兴趣', home },
  { path: 'pages/career/major', page: majorStep, title: '专业探索', home },
  { path: 'pages/career/majorMy', page: majorStep, title: '专业探索', home },
  { path: 'pages/career/majorEdit', page: () => import('./editMajor.vue'), title: '完善专业信息', home },
  { path: 'pages/career/majorSearch', page: chooseName, title: '专业名称', home, props: { kind: 'majorsToTest', placeholder: '请输入专业名称' } },
  { path: 'pages/career/schoolSearch', page: chooseName, title: '高校名称', home, props: { kind: 'schools', placeholder: '请输入高校名称' } },
  { path: 'pages/career/industry', page: explore, title: '行业探索', home, props: { kind: industry } },
  { path: 'pages/career/job', page: explore, title: '职位探索', home, props: { kind: job } },
  { path: 'pages/career/goal', page: () => import('./goal.vue'), title: '生涯目标', home },
  { path: 'pages/career/supplement', page: () => import('./lastQuestions.vue'), title: '补充信息', home },
  { path: 'pages/career/reportLock', page: () => import('./lockedReport.vue'), title: '解锁报告', home },
  { path: 'pages/career/settlement', page: () => import('./unlockReport.vue'), title: '解锁报告', home },
  { path: 'pages/career/report', page: () => import('./report.vue'), title: '职业规划报告', home },
  { path: 'pages/career/export', page: () => import('./export.vue'), title: '导出报告', home },
  { path: 'pages/career/industryChooseTest', page: chooseQuiz, title: '行业认知测试', home, props: { kind: industry } },
  { path: 'pages/career/jobChooseTest', page: chooseQuiz, title: '职位认知测试', home, props: { kind: job } },
  { path: 'pages/career/majorTest', page: quiz, title: '专业认知测试', home, props: { kind: major } },
  { path: 'pages/career/industryTest', page: quiz, title: '行业认知测试', home, props: { kind: industry } },
  { path: 'pages/career/jobTest', page: quiz, title: '职位认知测试', home, props: { kind: job } },
  { path: 'pages/career/majorComplete', page: quizResult, title: '测试结果', home, props: { kind: major } },
  { path: 'pages/career/industryComplete', page: quizResult, title: '测试结果', home, props: { kind: industry } },
  { path: 'pages/career/jobComplete', page: quizResult, title: '测试结果', home, props: { kind: job } },
  { path: 'pages/career/majorChoose', page: subjectChooser, title: '专业探索', home, props: { kind: major, title: '选择要探索的专业', text: '学什么、难在哪里、毕业后做什么' } },
  { path: 'pages/career/industryChoose', page: subjectChooser, title: '行业探索', home, props: { kind: industry, title: '选择要探索的行业', text: '靠什么赚钱、谁在招人、正在怎样变' } },
  { path: 'pages/career/jobChoose', page: subjectChooser, title: '职位探索', home, props: { kind: job, title: '选择要探索的职位', text: '平常的一天、起薪、三年和十年以后' } },
  { path: 'pages/career/majorInfo', page: subjectInfo, title: '专业介绍', home, props: { kind: major } },
  { path: 'pages/career/industryInfo', page: subjectInfo, title: '行业介绍', home, props: { kind: industry } },
  { path: 'pages/career/jobInfo', page: subjectInfo, title: '职位介绍', home, props: { kind: job } },
  // The encyclopedia, without a career plan
  { path: 'pages/wiki/majorChoose', page: subjectChooser, title: '专业百科', home, props: { kind: major, title: '这个专业学什么？', text: '课程、难处，和毕业以后的去处' } },
  {
    path: 'pages/wiki/industryChoose',
    page: subjectChooser,
    title: '行业百科',
    props: { kind: industry, icon: 'i-tabler-building-factory-2', title: '', text: '靠什么赚钱，谁在招人，正在怎样变' },
  },
  { path: 'pages/wiki/jobChoose', page: subjectChooser, title: '职位百科', props: { kind: job, title: '这份工作平常做什么？', text: '要会什么，起薪多少，往后怎么走' } },
  { path: 'pages/wiki/majorInfo', page: subjectInfo, title: '专业百科', home, props: { kind: major } },
  { path: 'pages/wiki/industryInfo', page: subjectInfo, title: '行业百科', home, props: { kind: industry } },
  { path: 'pages/wiki/jobInfo', page: subjectInfo, title: '职位百科', home, props: { kind: job } },
] satisfies Route[]
