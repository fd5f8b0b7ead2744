/*
 * Maps six encyclopedia routes to two components, one for choosing a subject and one for showing
 * it. The number in `kind` links the two: 1 for majors, 2 for industries and 3 for jobs, so both
 * routes of a subject must pass the same one.
 */
import type { Route } from '@/platform/routes'

/**
 * The `title` inside `props` goes to this component and is separate from the route's own title.
 */
const chooser = () => import('@/components/career/SubjectChooser.vue')
const info = () => import('@/components/career/SubjectInfo.vue')
const home = 'pages/career/index'

/** The encyclopedia outside any plan. */
export default [
  { path: 'pages/wiki/majorChoose', page: chooser, title: '专业百科', home, props: { kind: 1, title: '这个专业学什么？', text: '课程、难处，和毕业以后的去处' } },
  {
    path: 'pages/wiki/industryChoose',
    page: chooser,
    title: '行业百科',
    props: { kind: 2, icon: 'i-tabler-building-factory-2', title: '', text: '靠什么赚钱，谁在招人，正在怎样变' },
  },
  { path: 'pages/wiki/jobChoose', page: chooser, title: '职位百科', props: { kind: 3, title: '这份工作平常做什么？', text: '要会什么，起薪多少，往后怎么走' } },
  { path: 'pages/wiki/majorInfo', page: info, title: '专业百科', home, props: { kind: 1 } },
  { path: 'pages/wiki/industryInfo', page: info, title: '行业百科', home, props: { kind: 2 } },
  { path: 'pages/wiki/jobInfo', page: info, title: '职位百科', home, props: { kind: 3 } },
] satisfies Route[]
