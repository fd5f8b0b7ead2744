/*
 * Builds the routes of the resume section editors from the section definitions. Sections with the
 * form "dated" get a list, an entry editor and two text editors, while those with the form "text"
 * get only the text editors. Certificates, skills and the school step have irregular paths and are
 * written out by hand.
 */
import type { Route } from '@/platform/routes'
import { sectionKeys, sections } from '@domain/resumes/sections'

/**
 * A section that is given this form in the definitions gets its pages without a change here.
 */
const dated = sectionKeys.filter(section => sections[section].form === 'dated')
const home = 'pages/cv/index'
const titleOf = (section: typeof sectionKeys[number]) => sections[section].titles[0][0]

/**
 * For practice, the first template gives pages/packageA/practice/editModule, and the section prop
 * tells the shared component what to edit.
 */
export default [
  ...dated.flatMap(section => [
    { path: `pages/packageA/${section}/editModule`, page: () => import('./SectionList.vue'), title: titleOf(section), home, props: { section } },
    { path: `pages/packageA/${section}/editDetail`, page: () => import('./EntryEditor.vue'), title: titleOf(section), home, props: { section } },
  ]),
  ...sectionKeys.filter(section => ['dated', 'text'].includes(sections[section].form)).flatMap(section => [
    { path: `pages/packageA/${section}/editDescribe`, page: () => import('./TextEditor.vue'), title: titleOf(section), home, props: { section } },
    { path: `pages/packageA/${section}/editDescribeWebview`, page: () => import('./HostTextEditor.vue'), title: titleOf(section), props: { section } },
  ]),
  {
    path: 'pages/packageA/education/editDetailOld',
    // Opens the same editor as the generated editDetail pages, with education as its fixed
    // section.
    page: () => import('./EntryEditor.vue'),
    title: titleOf('education'),
    home,
    props: { section: 'education' },
  },
  { path: 'pages/onlinecv/basic/basicEdu', page: () => import('./SchoolsStep.vue'), title: titleOf('education'), home },
  { path: 'pages/packageA/cert/editCert', page: () => import('./SectionList.vue'), title: titleOf('cert'), home, props: { section: 'cert' } },
  { path: 'pages/packageA/cert/editCertDetail', page: () => import('./EntryEditor.vue'), title: titleOf('cert'), home, props: { section: 'cert' } },
  { path: 'pages/packageA/skillOrCert/editSkillOrCert', page: () => import('./SkillGroups.vue'), title: titleOf('skillOrCert'), home },
  { path: 'pages/packageA/skillOrCert/editSkillOrCertDetail', page: () => import('./SkillEntry.vue'), title: titleOf('skillOrCert'), home },
] satisfies Route[]
