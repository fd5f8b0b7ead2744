import type { CvBasic, Lang, Resume, SectionEntry, User } from '@domain/records'
import type { Source } from './resumes'
import type { Translate } from './translation/words'
import { sectionKeys } from '@domain/resumes/sections'
import { industries } from '@domain/tables/industries'
import { schools } from '@domain/tables/schools'
import { translateCertificate } from './translation/certificates'
import { commonNames } from './translation/common'
import departments from './translation/departments.tsv?raw'
import { translateJob, translateRole } from './translation/jobs'
import { translatePersonName } from './translation/names'
import peoples from './translation/peoples.tsv?raw'
import { translatePlace } from './translation/places'
import skills from './translation/skills.tsv?raw'
import { translateState } from './translation/states'
import { translateCollege, translateMajor } from './translation/subjects'
import { translateSectionTitle } from './translation/titles'
import { dictionary, namePairs, translateEach } from './translation/words'

const translateCommonName = dictionary(commonNames)
const lookUpSkill = dictionary(() => [...namePairs(skills), ...commonNames()])
/**
 * Translates a skill or its level, such as 精通. Only names that end in 证 or "Certificate" are looked up as
 * certificates: `translateCertificate` also knows jobs, and would take the skill 口译 for one.
 */
const translateSkill: Translate = (name, to) => lookUpSkill(name, to)
  ?? (/证书?$| Certificate$/.test(name) ? translateCertificate(name, to) : undefined)
  ?? (to ? /^(\d+)分$/.exec(name)?.[1] : undefined)
const departmentNames = namePairs(departments)
const lookUpSchool = dictionary(() => [
  ...schools.map(({ name, nameEn }) => [name, nameEn] as const),
  // Former English names that resumes still use.
  ['西藏大学', 'Tibet University'],
  ['阳光学院', 'Yango College'],
  ['民政职业大学', 'Civil Affairs Vocational University'],
  ['安徽职业技术大学', 'Anhui Vocational and Technical University'],
])
/** Ambiguous names stay as they are: Northeastern University is in 沈阳 and in 波士顿. */
const translateSchool: Translate = (name, to) => {
  const translation = lookUpSchool(name, to)
  const english = translation && !to && lookUpSchool(translation, 1)
  const sameNamed = schools.filter(({ nameEn }) => english && nameEn === english)
  return new Set(sameNamed.map(({ province }) => province)).size > 1 ? undefined : translation
}

const lookUpSalary = dictionary(() => [['面议', 'Negotiable'], ['薪资面议', 'Negotiable']])
/** Translates "8000-10000元/月". Salaries such as 8-10K are the same in both languages. */
const translateSalary: Translate = (text, to) => {
  const [, range, perMonth] = (to ? /^(\d+-\d+)元(\/月)?$/ : /^RMB (\d+-\d+)(\/month)?$/).exec(text) ?? []
  if (!range)
    return lookUpSalary(text, to)
  // Without /月 or "/month", the amount may be a daily wage.
  return to ? `RMB ${range}${perMonth ? '/month' : ''}` : `${range}元${perMonth ? '/月' : ''}`
}

/**
 * Translates the value of each field. To add a name, add a row to a table in the folder `translation`:
 *
 * - jobs: otherJobs.tsv, or usualJobs.tsv if the app's own table of jobs has an unusual translation
 * - what precedes a job, such as 副 in 副店长: trades.tsv
 * - roles in groups, such as 组长: roles.tsv
 * - studies: majors.tsv, colleges.tsv and studies.tsv
 * - skills, languages, certificates, departments, cities, and the current state of a person: the tables of that name
 * - titles of sections: titles.tsv
 *
 * A row has the Chinese and the English name. It may have several of each, separated by 、. The first one is the
 * translation.
 */
const dictionaries: Record<string, Translate> = {
  companyName: dictionary(() => [['自由职业', 'Freelance'], ['个体经营', 'Self-Employed']]),
  schoolName: translateSchool,
  collegeName: translateCollege,
  specialtyName: translateMajor,
  city: translatePlace,
  jobName: translateJob,
  bumenName: dictionary(() => [
    ...departmentNames,
    ...departmentNames.map(([chinese, english]) => [chinese, english.replace(/ Department$/, '')] as const),
    ...commonNames(),
  ]),
  roleInProject: translateRole,
  // In research, 主持人 is who leads a project, not who hosts a show.
  roleInResearch: (name, to) => translateRole(to && name === '主持人' ? '负责人' : name, to),
  roleInPioneer: translateRole,
  roleInActivity: translateRole,
  activityName: translateCommonName,
  cert: translateCertificate,
  customName: translateCommonName,
  customOne: translateCertificate,
  name: translateSkill,
  describe: translateSkill,
  nowCityName: translatePlace,
  targetCityName: translatePlace,
  hometown: translatePlace,
  grade: translateState,
  ethnic: dictionary(() => namePairs(peoples)),
  expectJob: translateJob,
  expectSalary: translateSalary,
  expectIndustry: dictionary(() => industries.map(({ name, nameEn }) => [name, nameEn])),
}

/** Translates the text of a field, which may be a list such as 北京、上海. Unknown texts stay as they are. */
function translatedText(to: Lang, field: string, text: string) {
  const find = (name: string) => dictionaries[field](name, to)
  return find(text) ?? translateEach(text.split(/[、,，/兼]\s*/), find, to ? ', ' : '、') ?? text
}

/** Translates all fields of a record that the dictionaries know. */
export function translateFields<T extends object>(record: T, to: Lang, except = ''): T {
  return Object.fromEntries(Object.entries(record).map(([field, value]) =>
    [field, field !== except && dictionaries[field] && typeof value === 'string' ? translatedText(to, field, value) : value])) as T
}

/** Translates an entry. If several schools share its English name, the one in the owner's profile is meant. */
export function translateEntry<T extends Partial<SectionEntry>>(to: Lang, entry: T, { schoolName = '' }: Partial<User>) {
  const isOwnSchool = !to && entry.schoolName && lookUpSchool(schoolName, 1) === entry.schoolName
  return translateFields(isOwnSchool ? { ...entry, schoolName } : entry, to)
}

/** Translates the title of a skill group, such as 语言能力 to Languages. Titles of sections would be in capitals. */
function translatedGroup(to: Lang, name = '') {
  const translation = translatedText(to, 'customName', name)
  const title = translation && translateSectionTitle(to, { resumeModule: 'skillOrCert', customModuleName: name })
  return translation !== name || title === name ? translation : title.toLowerCase().replace(/\b[a-z]/g, letter => letter.toUpperCase())
}

/**
 * Translates a resume as far as dictionaries know it: titles, schools, majors, cities, jobs, the name. Sentences stay
 * as they are: `translateSentences` is for them.
 */
export function translatedResume(
  { info: [info], sort, ...resume }: Resume,
  basic: CvBasic,
  to: Lang,
  user: User,
): Source & { lang: Lang } {
  const item = (entry: SectionEntry): SectionEntry => ({
    ...translateEntry(to, entry, user),
    ...(entry.skillorcertInfoEntityList && {
      customName: translatedGroup(to, entry.customName),
      skillorcertInfoEntityList: entry.skillorcertInfoEntityList.map(skill => translateFields(skill, to)),
    }),
  })
  return {
    ...resume,
    lang: to,
    // Each language has its own fonts.
    fontFamily: to ? 10 : 1,
    basic: { ...translateFields(basic, to, 'name'), name: translatePersonName(to, basic.name, user) },
    sort: sort.map(row => ({ ...row, customModuleName: translateSectionTitle(to, row) })),
    info: Object.fromEntries(sectionKeys.map(key => [key, info[key].map(item)])),
  }
}
