/*
 * Creates a resume in which every section has an entry, and opens the resume, template and editing
 * pages with it. The sample supplies most of the content and also serves as the collected
 * template. The complete resume is stored for the pages too, as if an earlier page had loaded it.
 */
import type { SubjectExamples } from '.'
import { findSample } from '@domain/resumes/samples'
import { sectionKeys, sections } from '@domain/resumes/sections'
import { newWritingInfo } from '@/common/resumes/writingHelp'

export default (({ catalogue, resumes, store }, user) => {
  const sample = findSample(785)!
  // The sample's `info` is replaced section by section. A missing or empty section gets one
  // made-up entry, whose title goes under the field that `sections` names for it. `whole` then
  // returns the resume with its entries, whose ids are needed below.
  const whole = resumes.whole(resumes.create(user, {
    ...sample,
    // Every section needs an entry, even those that are empty in the sample.
    info: Object.fromEntries(
      sectionKeys.map(section => [
        section,
        sample.info[section]?.length
          ? sample.info[section]
          : [{ [sections[section].name]: '乡村电商调研', startTime: '2025-03', endTime: '2025-06', delFlag: 1 }],
      ]),
    ),
  }, { resumeName: '产品实习' }))
  store.records('photo').insert({ userId: user.id, headImg: 'sample/person1.svg' })
  catalogue.collected.add(user, 785)

  // Pairs each section with its first entry, which becomes a query such as
  // `pages/packageA/skillOrCert/` with that entry's id as `currentModuleId`.
  const entries = sectionKeys.map(section => [section, whole.info[0][section][0]] as const)
  // `shareCv` replaces the `cvId` from `pages/cv/` with `desId`, but keeps its `resumeId`. The
  // inner quotation marks of `img` belong to the value, which is a JSON string.
  return {
    pages: {
      'pages/cv/': { resumeId: whole.id, cvId: whole.id },
      'pages/cv/shareCv': { cvId: whole.desId },
      'pages/onlinecv/': { resumeId: user.onlineCvId, cvId: user.onlineCvId },
      'pages/packageA/': { resumeId: whole.id },
      'pages/packageA/mall/': { tmplId: 785, id: 785 },
      'pages/packageA/mall/universityTmpl': { schoolId: 1 },
      'pages/packageA/mall/universityCropper': { img: '"/images/icon-512.png"', type: 'edit' },
      ...Object.fromEntries(entries.map(([section, entry]) => [`pages/packageA/${section}/`, { currentModuleId: entry?.id }])),
      'pages/packageA/skillOrCert/editSkillOrCertDetail': { groupId: whole.info[0].skillOrCert[0].id },
    },
    storage: {
      'pages/': { resume: whole, aiWritingInfo: { ...newWritingInfo, jobName: '产品经理', ghostwritingResult: '<p>走访十二个村，写成两万字报告。</p>' } },
    },
    // This page translates the resume, and then opens the translation.
    redirects: { 'pages/cv/trans': 'pages/cv/home' },
  }
}) satisfies SubjectExamples
