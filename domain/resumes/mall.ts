import type { Lang, Sample } from '../records'
import type { School } from '../tables/schools'
import { schools } from '../tables/schools'
import { newResume } from './newResume'
import { isMemberTemplate, templateOf, wear } from './paper/templates'
import { dressIn, universityTemplates } from './paper/university'
import { findSample, samples } from './samples'
import { perSchool } from './templatePicture'
import { tmplCv } from './tmplCv'

/** What a new resume can begin with: a sample in a look, and with some looks in the dress of a school. */
export interface Beginning {
  tmplId: number
  lang: Lang
  sample: Sample
  styleId: number
  school?: School
}

const english = 200

/** The id of a look in a language and, for university templates, a school's dress. Samples have ids of their own. */
export const lookId = (styleId: number, lang: Lang = 0, schoolId = 0) => schoolId * perSchool + lang * english + styleId

export const isForStudents = ({ category }: Sample) => ['学生求职', '零经验', '申请研究生'].includes(category)

/** Of a junior college, whose diploma no university gives. */
const isFromCollege = ({ info }: Sample) => !!info.education?.some(school => Number(school.educationBackground) === 3)

/** The sample that a look is shown with. Schools' templates are looked at by students. */
function sampleFor(styleId: number, lang: Lang) {
  const fitting = samples.filter(sample => sample.lang === lang && (styleId < 100 || isForStudents(sample)))
  const sample = fitting.find(sample => sample.styleId === styleId) ?? fitting[styleId % fitting.length]
  return styleId > 100 && isFromCollege(sample)
    ? fitting.filter(one => !isFromCollege(one))[styleId % 100]
    : sample
}

/** The school's own students studied there. */
function at({ name, nameEn, city }: School, { info, ...sample }: Sample): Sample {
  const [first, ...others] = info.education ?? []
  const education = { ...first, schoolName: sample.lang ? nameEn : name, city: sample.lang ? '' : city.replace(/市$/, '') }
  return { ...sample, info: { ...info, education: [education, ...others] } }
}

/** The same with another sample in it. */
export const withSample = (beginning: Beginning, sample: Sample): Beginning =>
  ({ ...beginning, sample: beginning.school ? at(beginning.school, sample) : sample })

export function findBeginning(id: unknown): Beginning | undefined {
  const tmplId = Number(id)
  const sample = findSample(tmplId)
  if (sample)
    return { tmplId, lang: sample.lang, sample, styleId: sample.styleId }
  const lang = tmplId % perSchool > english ? 1 : 0
  const styleId = tmplId % perSchool - lang * english
  const template = templateOf(styleId)
  const schoolId = Math.floor(tmplId / perSchool)
  const school = schools[schoolId - 1]
  if (template && (schoolId ? school && template.badge : tmplId > 0)) {
    return {
      tmplId,
      lang,
      sample: school ? at(school, sampleFor(styleId, lang)) : sampleFor(styleId, lang),
      styleId,
      school,
    }
  }
}

/** The settings of a resume that begins so. */
export function settingsOf({ styleId, lang, school }: Beginning) {
  const { colour, badge } = templateOf(styleId)!
  const look = { ...wear(styleId), themeColor: colour }
  const card = badge && universityTemplates(school).find(one => one.styleId === styleId)
  return card ? { ...look, ...dressIn(card, { ...newResume, ...look, lang }) } : look
}

export const isForMembers = ({ styleId }: Beginning) => isMemberTemplate(styleId)

/** For which sample one with this id stands in the other language: of the same kind of resume, or of the same job. */
function counterpart({ tmplId, lang, jobName }: Sample) {
  const kind = tmplCv.find(({ chId, enId }) => [chId, enId].includes(tmplId))
  const sameJob = samples.find(other => other.lang !== lang && other.jobName === jobName)
  return (lang ? kind?.chId : kind?.enId) ?? sameJob?.tmplId ?? 0
}

/** The ids under which a template is offered in Chinese and in English; 0 where it isn't. */
export function inBothLanguages({ tmplId, lang, sample, styleId, school }: Beginning) {
  const other = sample.tmplId === tmplId ? counterpart(sample) : lookId(styleId, lang ? 0 : 1, school?.id)
  return lang ? { tmplIdCh: other, tmplIdEn: tmplId } : { tmplIdCh: tmplId, tmplIdEn: other }
}
