import type { CvBasic, Lang, Resume, SectionItem, User } from '@domain/records'
import type { Source } from './resumes'
import type { Word } from './translation/words'
import { sectionKeys } from '@domain/resumes/sections'
import { industries } from '@domain/tables/industries'
import { schools } from '@domain/tables/schools'
import { certificate } from './translation/certificates'
import { common } from './translation/common'
import departments from './translation/departments.tsv?raw'
import { calling, role } from './translation/jobs'
import { nameIn } from './translation/names'
import peoples from './translation/peoples.tsv?raw'
import { place } from './translation/places'
import skills from './translation/skills.tsv?raw'
import { state } from './translation/states'
import { college, major } from './translation/subjects'
import { titleIn } from './translation/titles'
import { all, dictionary, pairsIn } from './translation/words'

const usual = dictionary(common)
const skillNamed = dictionary(() => [...pairsIn(skills), ...common()])
/** Certificates stand among skills, too, and 口译 is a job elsewhere. */
const skill: Word = (name, to) => skillNamed(name, to)
  ?? (/证书?$| Certificate$/.test(name) ? certificate(name, to) : undefined)
  ?? (to ? /^(\d+)分$/.exec(name)?.[1] : undefined)
const departmentNames = pairsIn(departments)
const schoolNamed = dictionary(() => [
  ...schools.map(({ name, nameEn }) => [name, nameEn] as const),
  // English resumes still call them so.
  ['西藏大学', 'Tibet University'],
  ['阳光学院', 'Yango College'],
  ['民政职业大学', 'Civil Affairs Vocational University'],
  ['安徽职业技术大学', 'Anhui Vocational and Technical University'],
])
/** Northeastern University is in 沈阳 and in 波士顿: only whoever studied there knows which. */
const school: Word = (name, to) => {
  const found = schoolNamed(name, to)
  const english = found && !to && schoolNamed(found, 1)
  const alike = schools.filter(({ nameEn }) => english && nameEn === english)
  return new Set(alike.map(({ province }) => province)).size > 1 ? undefined : found
}

/** Who knows what stands in a field. */
const fields: Record<string, Word> = {
  companyName: dictionary(() => [['自由职业', 'Freelance'], ['个体经营', 'Self-Employed']]),
  schoolName: school,
  collegeName: college,
  specialtyName: major,
  city: place,
  jobName: calling,
  bumenName: dictionary(() => [
    ...departmentNames,
    ...departmentNames.map(([chinese, english]) => [chinese, english.replace(/ Department$/, '')] as const),
    ...common(),
  ]),
  roleInProject: role,
  // Whoever is 主持人 there leads it, and hosts no show.
  roleInResearch: (name, to) => role(to && name === '主持人' ? '负责人' : name, to),
  roleInPioneer: role,
  roleInActivity: role,
  activityName: usual,
  cert: certificate,
  customName: usual,
  customOne: certificate,
  name: skill,
  describe: skill,
  nowCityName: place,
  targetCityName: place,
  hometown: place,
  grade: state,
  ethnic: dictionary(() => pairsIn(peoples)),
  expectJob: calling,
  expectIndustry: dictionary(() => industries.map(({ name, nameEn }) => [name, nameEn])),
}

/** The text of a field in the other language as far as it is known, or as it is. There may be several: 北京、上海. */
function textIn(to: Lang, field: string, text: string) {
  const find = (name: string) => fields[field](name, to)
  return find(text) ?? all(text.split(/[、,，/兼]\s*/), find, to ? ', ' : '、') ?? text
}

/** A record with what tables know of it in the other language. */
export function inLanguage<T extends object>(record: T, to: Lang, except = ''): T {
  return Object.fromEntries(Object.entries(record).map(([field, value]) =>
    [field, field !== except && fields[field] && typeof value === 'string' ? textIn(to, field, value) : value])) as T
}

/** An entry in the other language. Of schools that are called alike it is the one in its owner's profile. */
export const entryIn = <T extends Partial<SectionItem>>(to: Lang, one: T, { schoolName = '' }: Partial<User>) =>
  inLanguage(!to && one.schoolName && schoolNamed(schoolName, 1) === one.schoolName ? { ...one, schoolName } : one, to)

/** 语言能力 as Languages: groups of skills are called like sections, but not in capitals. */
function groupIn(to: Lang, name = '') {
  const known = textIn(to, 'customName', name)
  const title = known && titleIn(to, { resumeModule: 'skillOrCert', customModuleName: name })
  return known !== name || title === name ? known : title.toLowerCase().replace(/\b[a-z]/g, letter => letter.toUpperCase())
}

/**
 * The resume in the other language as far as tables know it: titles, schools, majors, cities, jobs, the name. What its
 * owner wrote in sentences stays, and the check of the resume points at it.
 */
export function translated({ info: [info], sort, ...resume }: Resume, basic: CvBasic, to: Lang, user: User): Source {
  const item = (one: SectionItem): SectionItem => ({
    ...entryIn(to, one, user),
    ...(one.skillorcertInfoEntityList && {
      customName: groupIn(to, one.customName),
      skillorcertInfoEntityList: one.skillorcertInfoEntityList.map(entry => inLanguage(entry, to)),
    }),
  })
  return {
    ...resume,
    lang: to,
    // The faces of a language are its own.
    fontFamily: to ? 10 : 1,
    basic: { ...inLanguage(basic, to, 'name'), name: nameIn(to, basic.name, user) },
    sort: sort.map(row => ({ ...row, customModuleName: titleIn(to, row) })),
    info: Object.fromEntries(sectionKeys.map(key => [key, info[key].map(item)])),
  }
}
