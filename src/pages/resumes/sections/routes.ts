/*
 * Builds the list of pages for editing the sections of a resume. Some are generated from the
 * section keys, others are written out by hand. The `section` prop tells a shared component what
 * it edits, so one component can serve several paths.
 */
import type { Route } from '@/platform/routes'
import { sectionKeys, sections } from '@domain/resumes/sections'

const entries = () => import('./entries.vue')
const editEntry = () => import('./editEntry.vue')
const home = 'pages/cv/index'
/**
 * The key becomes part of the paths: if `project` has this form, it gets
 * `pages/packageA/project/editModule` and `pages/packageA/project/editDetail`.
 */
const dated = sectionKeys.filter(section => sections[section].form === 'dated')
/**
 * Needs at least one item in `titles`. It runs while the module loads, so an empty list would
 * throw before a page could open.
 */
const titleOf = (section: typeof sectionKeys[number]) => sections[section].titles[0][0]

export default [
  ...dated.flatMap(section => [
    { path: `pages/packageA/${section}/editModule`, page: entries, title: titleOf(section), home, props: { section } },
    { path: `pages/packageA/${section}/editDetail`, page: editEntry, title: titleOf(section), home, props: { section } },
  ]),
  ...sectionKeys.filter(section => ['dated', 'text'].includes(sections[section].form)).flatMap(section => [
    { path: `pages/packageA/${section}/editDescribe`, page: () => import('./editText.vue'), title: titleOf(section), home, props: { section } },
    { path: `pages/packageA/${section}/editDescribeWebview`, page: () => import('./editTextInHost.vue'), title: titleOf(section), props: { section } },
  ]),
  {
    path: 'pages/packageA/education/editDetailOld',
    page: editEntry,
    title: titleOf('education'),
    home,
    props: { section: 'education' },
  },
  { path: 'pages/onlinecv/basic/basicEdu', page: () => import('./schools.vue'), title: titleOf('education'), home },
  { path: 'pages/packageA/cert/editCert', page: entries, title: titleOf('cert'), home, props: { section: 'cert' } },
  { path: 'pages/packageA/cert/editCertDetail', page: editEntry, title: titleOf('cert'), home, props: { section: 'cert' } },
  { path: 'pages/packageA/skillOrCert/editSkillOrCert', page: () => import('./skills.vue'), title: titleOf('skillOrCert'), home },
  { path: 'pages/packageA/skillOrCert/editSkillOrCertDetail', page: () => import('./editSkill.vue'), title: titleOf('skillOrCert'), home },
] satisfies Route[]
