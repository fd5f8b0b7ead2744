import type { Person } from './person/person'
import type { ImportedResume } from './sections'
import { endOf } from '@domain/resumes/newestFirst'
import { degrees } from '@domain/resumes/resumeCodes'
import { toLine } from './document/line'
import { readCertificates } from './entries/certificates'
import { linesToHtml } from './entries/html'
import { usualRow } from './sections'

// Facts among the personal details that belong in a section: a school, certificates, and texts without a field.

/**
 * Adds the school among the personal details to the education. It may be the only school, another one, or the same one
 * with a degree that the education section lacks. Returns the texts that couldn't be added.
 */
export function addSchool({ lang, info, sort }: ImportedResume, { school, schoolTexts }: Person): string[] {
  const schools = info.education
  if (!school)
    return schoolTexts
  if (!schools) {
    info.education = [school]
    sort.unshift(usualRow('education', lang))
    return []
  }
  const { schoolName: ownName = '', specialtyName, educationBackground: degree } = school
  // A further school, such as that of an evening course, but not one where the applicant works as a teacher.
  const names = [...schools, ...info.practice ?? []].map(({ schoolName, companyName }) => schoolName || companyName)
  const isListed = names.some(name => name && (name.includes(ownName) || ownName.includes(name)))
  if (ownName && degree !== degrees.juniorHighSchool && !isListed) {
    schools.push(school)
    return []
  }
  // "最高学历：大专" above schools that have no degree, or only 高中.
  if (Number(degree) > Math.max(...schools.map(({ educationBackground = 0 }) => Number(educationBackground)))) {
    const [latest] = schools.toSorted((a, b) => endOf(b).localeCompare(endOf(a)))
    const { schoolName: name = '', educationBackground } = latest
    // 帝国理工 and the University of Leeds can grant a 硕士, 绵阳中学 can't. A 技师学院 may lead to either kind of degree.
    const canGrant = Number(degree) > degrees.highSchool
      ? !/高中|(?:中学?|中专|教育中心|(?<!专科学|党)校)$/.test(name)
      : !/大学|(?<!技师)学院/.test(name)
    if (educationBackground === undefined && canGrant)
      latest.educationBackground = degree
    // "历史学博士 | 江南大学 讲师" doesn't say which school granted the degree.
    else if (Number(degree) > degrees.highSchool)
      schools.push({ ...school, schoolName: '' })
  }
  if (specialtyName && schools.length === 1 && ['', schools[0].schoolName].includes(ownName))
    schools[0].specialtyName ||= specialtyName
  return schoolTexts
}

/** Adds professional titles such as "职称：工程师" to the certificates. Returns all other texts. */
export function addCertificates({ lang, info, sort }: ImportedResume, texts: string[]): string[] {
  const isProfessionalTitle = (text: string) => /^(?:[专技职执]业?技?术?(?:职称|职务|资格)|职称|技术等级)[:：]/.test(text)
  const certificates = JSON.stringify(info.cert ?? '')
  const titles = texts.filter(isProfessionalTitle).map(text => text.replace(/^.*?[:：]/, '')).filter(text => !certificates.includes(text))
  if (titles.length) {
    if (!info.cert)
      sort.push(usualRow('cert', lang))
    info.cert = [...info.cert ?? [], ...readCertificates(titles.map(text => toLine([text])))]
  }
  return texts.filter(text => !isProfessionalTitle(text))
}

const lettersOf = (text: string) => text.replace(/<[^<>]+>|[^\p{L}\p{N}]/gu, '').toLowerCase()

/** Adds texts that fit no field to the summary (个人评价), unless the resume has them elsewhere. */
export function addToSummary({ lang, basic, info, sort }: ImportedResume, texts: string[]) {
  const existingText = JSON.stringify([basic, info])
  const words = new Set(existingText.replace(/<[^<>]+>/g, ' ').split(/[^\p{L}\p{N}]+/u).map(lettersOf))
  // A short text must be a whole word: 安检员 doesn't mention 安检.
  const isMentioned = (text: string) => text.length < 6 ? words.has(text) : lettersOf(existingText).includes(text)
  const missing = [...new Set(texts)].filter(text => !isMentioned(lettersOf(text.replace(/^[^:：]{1,12}[:：]/, ''))))
  if (!missing.length)
    return
  if (!info.personal)
    sort.push(usualRow('personal', lang))
  const description = linesToHtml(missing.map(text => ({ text, cells: [text], isPoint: false })))
  info.personal = [{ description: `${info.personal?.[0].description ?? ''}${description}` }]
}
