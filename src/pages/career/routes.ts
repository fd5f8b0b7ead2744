import type { Route } from '@/platform/routes'

const home = 'pages/career/index'
const majors = () => import('./majorMy.vue')
const explore = () => import('./explore.vue')
const test = () => import('./subjectTest.vue')
const result = () => import('./testResult.vue')
const chooseTest = () => import('./chooseTest.vue')
const nameSearch = () => import('./nameSearch.vue')
const chooser = () => import('@/components/career/SubjectChooser.vue')
const info = () => import('@/components/career/SubjectInfo.vue')

export default [
  { path: home, page: () => import('./index.vue'), title: '职业规划' },
  { path: 'pages/career/myCareer', page: () => import('./myCareer.vue'), title: '规划记录', home },
  { path: 'pages/career/cv', page: () => import('./cv.vue'), title: '简历评估', home },
  { path: 'pages/career/cvComplete', page: () => import('./cvComplete.vue'), title: '简历评估', home },
  { path: 'pages/career/interest', page: () => import('./interest.vue'), title: '职业兴趣', home },
  { path: 'pages/career/interestComplete', page: () => import('./interestComplete.vue'), title: '职业兴趣', home },
  { path: 'pages/career/major', page: majors, title: '专业探索', home },
  { path: 'pages/career/majorMy', page: majors, title: '专业探索', home },
  { path: 'pages/career/majorEdit', page: () => import('./majorEdit.vue'), title: '完善专业信息', home },
  { path: 'pages/career/majorSearch', page: nameSearch, title: '专业名称', home, props: { kind: 'majorsToTest', placeholder: '请输入专业名称' } },
  { path: 'pages/career/schoolSearch', page: nameSearch, title: '高校名称', home, props: { kind: 'schools', placeholder: '请输入高校名称' } },
  { path: 'pages/career/industry', page: explore, title: '行业探索', home, props: { kind: 2 } },
  { path: 'pages/career/job', page: explore, title: '职位探索', home, props: { kind: 3 } },
  { path: 'pages/career/goal', page: () => import('./goal.vue'), title: '生涯目标', home },
  { path: 'pages/career/supplement', page: () => import('./supplement.vue'), title: '补充信息', home },
  { path: 'pages/career/reportLock', page: () => import('./reportLock.vue'), title: '解锁报告', home },
  { path: 'pages/career/settlement', page: () => import('./settlement.vue'), title: '解锁报告', home },
  { path: 'pages/career/report', page: () => import('./report.vue'), title: '职业规划报告', home },
  { path: 'pages/career/export', page: () => import('./export.vue'), title: '导出报告', home },

  { path: 'pages/career/industryChooseTest', page: chooseTest, title: '行业认知测试', home, props: { kind: 2 } },
  { path: 'pages/career/jobChooseTest', page: chooseTest, title: '职位认知测试', home, props: { kind: 3 } },
  { path: 'pages/career/majorTest', page: test, title: '专业认知测试', home, props: { kind: 1 } },
  { path: 'pages/career/industryTest', page: test, title: '行业认知测试', home, props: { kind: 2 } },
  { path: 'pages/career/jobTest', page: test, title: '职位认知测试', home, props: { kind: 3 } },
  { path: 'pages/career/majorComplete', page: result, title: '测试结果', home, props: { kind: 1 } },
  { path: 'pages/career/industryComplete', page: result, title: '测试结果', home, props: { kind: 2 } },
  { path: 'pages/career/jobComplete', page: result, title: '测试结果', home, props: { kind: 3 } },

  { path: 'pages/career/majorChoose', page: chooser, title: '专业探索', home, props: { kind: 1, title: '选择要探索的专业', text: '学什么、难在哪里、毕业后做什么' } },
  { path: 'pages/career/industryChoose', page: chooser, title: '行业探索', home, props: { kind: 2, title: '选择要探索的行业', text: '靠什么赚钱、谁在招人、正在怎样变' } },
  { path: 'pages/career/jobChoose', page: chooser, title: '职位探索', home, props: { kind: 3, title: '选择要探索的职位', text: '平常的一天、起薪、三年和十年以后' } },
  { path: 'pages/career/majorInfo', page: info, title: '专业介绍', home, props: { kind: 1 } },
  { path: 'pages/career/industryInfo', page: info, title: '行业介绍', home, props: { kind: 2 } },
  { path: 'pages/career/jobInfo', page: info, title: '职位介绍', home, props: { kind: 3 } },
] satisfies Route[]
