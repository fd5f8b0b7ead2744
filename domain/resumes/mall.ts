import type { Lang, Sample } from '../records'
import type { School } from '../tables/schools'
import { schools } from '../tables/schools'
import { newResume } from './newResume'
import { isMemberTemplate, templateOf, templateSettings } from './paper/templates'
import { settingsWithTheme, universityTemplates } from './paper/university'
import { degrees } from './resumeCodes'
import { resumeKinds } from './resumeKinds'
import { findSample, samples } from './samples'
import { templateIdsPerSchool } from './templatePicture'

/** A template for a new resume: a sample in a certain design. University templates can also have a school's theme. */
export interface ResumeTemplate {
  tmplId: number
  lang: Lang
  sample: Sample
  styleId: number
  school?: School
}

/** Added to a template's id to get the id of its English version. */
const englishOffset = 200

/** Template id of a design in a language, optionally with a school's theme. Sample resumes have ids of their own. */
export const templateId = (styleId: number, lang: Lang = 0, schoolId = 0) =>
  schoolId * templateIdsPerSchool + lang * englishOffset + styleId

export const isForStudents = ({ category }: Sample) => ['学生求职', '零经验', '申请研究生'].includes(category)

/**
 * Whether the applicant in a sample attended a junior college (大专). Such samples don't fit the templates of
 * universities.
 */
const isFromJuniorCollege = ({ info }: Sample) =>
  !!info.education?.some(school => Number(school.educationBackground) === degrees.juniorCollege)

/** The sample that is shown in a design. University templates show resumes of students. */
function sampleFor(styleId: number, lang: Lang) {
  const suitable = samples.filter(sample => sample.lang === lang && (styleId < 100 || isForStudents(sample)))
  const sample = suitable.find(sample => sample.styleId === styleId) ?? suitable[styleId % suitable.length]
  return styleId > 100 && isFromJuniorCollege(sample)
    ? suitable.filter(sample => !isFromJuniorCollege(sample))[styleId % 100]
    : sample
}

/** Puts the given school into a sample. */
function withSchool({ name, nameEn, city }: School, { info, ...sample }: Sample): Sample {
  const [first, ...others] = info.education ?? []
  const education = { ...first, schoolName: sample.lang ? nameEn : name, city: sample.lang ? '' : city.replace(/市$/, '') }
  return { ...sample, info: { ...info, education: [education, ...others] } }
}

/** Replaces the sample of a template. */
export const withSample = (template: ResumeTemplate, sample: Sample): ResumeTemplate =>
  ({ ...template, sample: template.school ? withSchool(template.school, sample) : sample })

export function findResumeTemplate(id: unknown): ResumeTemplate | undefined {
  const tmplId = Number(id)
  const sample = findSample(tmplId)
  if (sample)
    return { tmplId, lang: sample.lang, sample, styleId: sample.styleId }
  const lang = tmplId % templateIdsPerSchool > englishOffset ? 1 : 0
  const styleId = tmplId % templateIdsPerSchool - lang * englishOffset
  const template = templateOf(styleId)
  const schoolId = Math.floor(tmplId / templateIdsPerSchool)
  const school = schools[schoolId - 1]
  if (template && (schoolId ? school && template.badge : tmplId > 0)) {
    return {
      tmplId,
      lang,
      sample: school ? withSchool(school, sampleFor(styleId, lang)) : sampleFor(styleId, lang),
      styleId,
      school,
    }
  }
}

/** The initial settings of a resume that is created from a template. */
export function initialSettings({ styleId, lang, school }: ResumeTemplate) {
  const { colour, badge } = templateOf(styleId)!
  const look = { ...templateSettings(styleId), themeColor: colour }
  const template = badge && universityTemplates(school).find(template => template.styleId === styleId)
  return template ? { ...look, ...settingsWithTheme(template, { ...newResume, ...look, lang }) } : look
}

export const isForMembers = ({ styleId }: ResumeTemplate) => isMemberTemplate(styleId)

/**
 * The id of the corresponding sample in the other language: one for the same kind of resume, or else for the same job.
 */
function counterpart({ tmplId, lang, jobName }: Sample) {
  const kind = resumeKinds.find(({ chId, enId }) => [chId, enId].includes(tmplId))
  const sameJob = samples.find(other => other.lang !== lang && other.jobName === jobName)
  return (lang ? kind?.chId : kind?.enId) ?? sameJob?.tmplId ?? 0
}

/** The ids of a template's Chinese and English versions; 0 if there is none. */
export function inBothLanguages({ tmplId, lang, sample, styleId, school }: ResumeTemplate) {
  const other = sample.tmplId === tmplId ? counterpart(sample) : templateId(styleId, lang ? 0 : 1, school?.id)
  return lang ? { tmplIdCh: other, tmplIdEn: tmplId } : { tmplIdCh: tmplId, tmplIdEn: other }
}
