import type { CvBasic, Lang, Resume, SectionItem, User } from '@domain/records'
import type { Source } from './resumes'
import type { Translate } from './translation/words'
import { sectionKeys } from '@domain/resumes/sections'
import { industries } from '@domain/tables/industries'
import { schools } from '@domain/tables/schools'
import { certificate } from './translation/certificates'
import { commonNames } from './translation/common'
import departments from './translation/departments.tsv?raw'
import { jobTitle, role } from './translation/jobs'
import { nameIn } from './translation/names'
import peoples from './translation/peoples.tsv?raw'
import { place } from './translation/places'
import skills from './translation/skills.tsv?raw'
import { state } from './translation/states'
import { college, major } from './translation/subjects'
import { titleIn } from './translation/titles'
import { dictionary, pairsIn, translateAll } from './translation/words'

const usual = dictionary(commonNames)
const skillNamed = dictionary(() => [...pairsIn(skills), ...commonNames()])
/** Skills may be certificates. Only names that end like one are looked up there, as 口译 would be taken for a job. */
const skill: Translate = (name, to) => skillNamed(name, to)
  ?? (/证书?$| Certificate$/.test(name) ? certificate(name, to) : undefined)
  ?? (to ? /^(\d+)分$/.exec(name)?.[1] : undefined)
const departmentNames = pairsIn(departments)
const schoolNamed = dictionary(() => [
  ...schools.map(({ name, nameEn }) => [name, nameEn] as const),
  // Former English names that resumes still use.
  ['西藏大学', 'Tibet University'],
  ['阳光学院', 'Yango College'],
  ['民政职业大学', 'Civil Affairs Vocational University'],
  ['安徽职业技术大学', 'Anhui Vocational and Technical University'],
])
/** Ambiguous names stay as they are: Northeastern University is in 沈阳 and in 波士顿. */
const school: Translate = (name, to) => {
  const translation = schoolNamed(name, to)
  const english = translation && !to && schoolNamed(translation, 1)
  const sameNamed = schools.filter(({ nameEn }) => english && nameEn === english)
  return new Set(sameNamed.map(({ province }) => province)).size > 1 ? undefined : translation
}

/** The dictionary of each field. */
const dictionaries: Record<string, Translate> = {
  companyName: dictionary(() => [['自由职业', 'Freelance'], ['个体经营', 'Self-Employed']]),
  schoolName: school,
  collegeName: college,
  specialtyName: major,
  city: place,
  jobName: jobTitle,
  bumenName: dictionary(() => [
    ...departmentNames,
    ...departmentNames.map(([chinese, english]) => [chinese, english.replace(/ Department$/, '')] as const),
    ...commonNames(),
  ]),
  roleInProject: role,
  // In research, 主持人 is who leads a project, not who hosts a show.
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
  expectJob: jobTitle,
  expectIndustry: dictionary(() => industries.map(({ name, nameEn }) => [name, nameEn])),
}

/** Translates the text of a field, which may be a list such as 北京、上海. Unknown texts stay as they are. */
function translatedText(to: Lang, field: string, text: string) {
  const find = (name: string) => dictionaries[field](name, to)
  return find(text) ?? translateAll(text.split(/[、,，/兼]\s*/), find, to ? ', ' : '、') ?? text
}

/** Translates all fields of a record that the dictionaries know. */
export function inLanguage<T extends object>(record: T, to: Lang, except = ''): T {
  return Object.fromEntries(Object.entries(record).map(([field, value]) =>
    [field, field !== except && dictionaries[field] && typeof value === 'string' ? translatedText(to, field, value) : value])) as T
}

/** Translates an entry. If several schools share its English name, the one in the owner's profile is meant. */
export function entryIn<T extends Partial<SectionItem>>(to: Lang, entry: T, { schoolName = '' }: Partial<User>) {
  const isOwnSchool = !to && entry.schoolName && schoolNamed(schoolName, 1) === entry.schoolName
  return inLanguage(isOwnSchool ? { ...entry, schoolName } : entry, to)
}

/** Translates the title of a skill group, such as 语言能力 to Languages. Titles of sections would be in capitals. */
function translatedGroup(to: Lang, name = '') {
  const translation = translatedText(to, 'customName', name)
  const title = translation && titleIn(to, { resumeModule: 'skillOrCert', customModuleName: name })
  return translation !== name || title === name ? translation : title.toLowerCase().replace(/\b[a-z]/g, letter => letter.toUpperCase())
}

/**
 * The resume in the other language, as far as dictionaries know it: titles, schools, majors, cities, jobs, the name.
 * Sentences stay as they are, and the check of the resume points them out.
 */
export function translated(
  { info: [info], sort, ...resume }: Resume,
  basic: CvBasic,
  to: Lang,
  user: User,
): Source & { lang: Lang } {
  const item = (entry: SectionItem): SectionItem => ({
    ...entryIn(to, entry, user),
    ...(entry.skillorcertInfoEntityList && {
      customName: translatedGroup(to, entry.customName),
      skillorcertInfoEntityList: entry.skillorcertInfoEntityList.map(skill => inLanguage(skill, to)),
    }),
  })
  return {
    ...resume,
    lang: to,
    // Each language has its own fonts.
    fontFamily: to ? 10 : 1,
    basic: { ...inLanguage(basic, to, 'name'), name: nameIn(to, basic.name, user) },
    sort: sort.map(row => ({ ...row, customModuleName: titleIn(to, row) })),
    info: Object.fromEntries(sectionKeys.map(key => [key, info[key].map(item)])),
  }
}
