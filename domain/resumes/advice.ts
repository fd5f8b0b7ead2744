import type { CvBasic, PartialScores, Resume, ResumeSection, SectionEntry } from '../records'
import type { SectionKey } from './sections'
import { withinQuotes } from '../excerpts'
import { plainText } from '../richText'
import { isEmail } from '../validators'
import { finishedLines, hasPlaceholder, isBorrowed, withoutBorrowed } from './borrowed'
import { isCareerBreak } from './careerBreaks'
import { isInvalidMobile } from './paper/filters'
import { privateRemarks } from './privateRemarks'
import { degrees, isBelowMajors } from './resumeCodes'
import { sectionEntries } from './sectionEntries'
import { fieldsInEnglish, isUntitled, sectionKeys, sections, sectionStates } from './sections'
import { isRegularJob, isSideJob, wasAlongsideJob } from './studentStatus'

/** A suggestion for improving a resume. */
export interface Advice {
  id: number
  advice: string
  /** How many points the problem deducts from the resume's score of 100. */
  points: number
  /** The id of the resume entry that the suggestion is about. */
  itemId?: number
  /** Whether the suggestion is about the entry's description, which has its own editor. */
  ofText?: boolean
  /** For suggestions about the whole resume: the section to edit. */
  section?: SectionKey
  /** The title of an article that helps to solve the problem. */
  articleTitle?: string
  /** The end of that article's URL, such as "article/12". */
  jumpUrl?: string
}

/** The suggestions for a section, for the personal details ('basic') or for the whole resume ('detail'). */
export interface AdviceRow {
  id: string
  module: SectionKey | 'basic' | 'detail'
  moduleName: string
  /** The section that the suggestions are about. Missing for 'basic' and 'detail'. */
  row?: ResumeSection
  checkAdviceList: Advice[]
}

type AdviceTarget = Pick<Advice, 'itemId' | 'ofText' | 'section'>
type Finding = [points: number, advice: string, place?: 'text' | SectionKey | AdviceTarget]
type Rule<Subject> = (subject: Subject, resume: Resume) => Finding | false | undefined

const experience = ['practice', 'project', 'research', 'pioneer', 'schoolyard'] as const
const isExperience = (key: SectionKey) => (experience as readonly SectionKey[]).includes(key)
const chinese = /[\u4E00-\u9FFF]/
export const figures = /[\d一二三四五六七八九十百千万两]|\b(?:two|three|four|five|six|seven|eight|nine|ten|dozen|hundred|thousand)\b/i
const placeholders = /^(?:姓名|XX证书|(?:描述\s*)+)$/

/** Reports names, places and other facts that are still Chinese in an English resume. */
function findChinese(points: number, facts: unknown[], { lang }: Resume): Finding | false {
  const chineseFacts = facts.filter(fact => String(fact ?? '').match(chinese))
  return !!lang && !!chineseFacts.length && [points, `“${chineseFacts.join('”“')}”还是中文，请译成英文`]
}

const basicRules: Rule<CvBasic>[] = [
  ({ name }) => (!name || placeholders.test(name)) && [8, '填写姓名，让招聘方知道怎么称呼你'],
  ({ phone }) => !/\d/.test(phone) && [6, '填写手机号，这是招聘方联系你的第一方式'],
  ({ phone }, { lang }) => !lang && isInvalidMobile(phone) && [3, '手机号似乎不完整，请核对'],
  ({ email }) => !email && [5, '填写邮箱，面试通知常发到邮箱'],
  ({ email }) => !!email && !isEmail(email) && [3, '邮箱格式似乎不对，请核对'],
  ({ headImg }, { lang }) => !headImg && !lang && [2, '添加一张清晰的证件照'],
  ({ expectJob }) => !expectJob && [2, '写明目标岗位，让简历更有针对性'],
  ({ name, expectJob, expectIndustry, nowCityName, targetCityName, grade, ethnic, hometown }, resume) =>
    findChinese(2, [name, expectJob, expectIndustry, nowCityName, targetCityName, grade, ethnic, hometown], resume),
]

/** Whether a school is a college. The resume should then name the degree and the major. */
const isCollege = ({ schoolName, educationBackground }: SectionEntry) =>
  !isBelowMajors(educationBackground) && !/(?:中学|高中|附中|[一二三四五六七八九十]中|中专|技校|职高)$/.test(schoolName ?? '')

/** Whether the user had a job after this school or alongside it. Employers then don't expect grades. */
const hasWorkedSince = (school: SectionEntry, { info: [{ practice = [] }] }: Resume) =>
  wasAlongsideJob(school, practice) || practice.some(job => school.endTime
    ? !!job.startTime && job.startTime >= school.endTime && !isSideJob(job.jobName)
    // A school without any dates, as in "学历：初中", is assumed to be older than a regular job.
    : !school.startTime && !school.ifNow && isRegularJob(job))

/** Whether an entry needs no description: a career break, or the title of a published paper. */
const needsNoDescription = (key: SectionKey, item: SectionEntry) =>
  key === 'practice' ? isCareerBreak(item) : key === 'research' && /^《.+》/.test(item.researchName ?? '')

const lastYear = ({ endTime = '', ifNow }: SectionEntry) => ifNow ? new Date().getFullYear() : Number.parseInt(endTime)

interface Entry {
  key: SectionKey
  item: SectionEntry
  /** The description, without lines that contain placeholders. */
  text: string
  hasPlaceholders: boolean
  /** Whether the entry ended over ten years before the latest job. A short description is then enough. */
  isLongAgo: boolean
  label: string
}

/** Private remarks can harm an application. */
const privacy: Rule<Entry> = ({ text, label }) => {
  const [remark] = privateRemarks(text)
  return !!remark && [10, `${label}删掉“${remark.trim()}”，不必写进简历`, 'text']
}

/**
 * The reason for a career break shouldn't name an illness. The description is only checked if the reason is the user's
 * health. For reasons such as 考研 or 照顾老人, a word such as 化疗 is about what the user learnt or did.
 */
const illness: Rule<Entry> = ({ item: { companyName, jobName }, text }) => {
  const reason = `${companyName}${jobName}`
  const checkedText = /休养|病|身体/.test(reason) ? reason + text : reason
  return /癌|瘤(?!学)|手术|化疗|透析|抑郁|流产/.test(checkedText) && [10, '停下来的原因一句话带过，病情不必写进简历']
}

/** Whether an English resume still has a text with more than three Chinese characters. */
const isLeftChinese = (text: string, { lang }: Resume) => !!lang && text.replace(/[^\u4E00-\u9FFF]+/g, '').length > 3
const languageRules: Rule<Entry>[] = [
  ({ key, text, label }, resume) => isLeftChinese(text, resume) && [isExperience(key) ? 8 : 3, `${label}描述里还有中文，请译成英文`, 'text'],
  ({ key, item }, resume) => {
    const facts = fieldsInEnglish(key).filter(field => field !== sections[key].text).map(field => item[field])
    const skills = item.skillorcertInfoEntityList?.flatMap(({ name, describe }) => [name, describe]) ?? []
    return findChinese(2, [...facts, ...skills], resume)
  },
]

const entryRules: Rule<Entry>[] = [
  privacy,
  ({ key, item }) => !item[sections[key].name] && [3, `还没有填写${sections[key].placeholder[0]}`],
  ({ key, item, label }) => isExperience(key) && !item[sections[key].role!] && [2, `${label}写明你的角色或职位`],
  // Custom sections may list works such as publications, which have a single date.
  ({ key, item, label }) => !item.startTime && !(key === 'custom' && item.endTime) && [2, `${label}补上${key === 'education' ? '入学' : '开始'}时间`],
  ({ key, item, label }) => !!item.startTime && !item.endTime && !item.ifNow
    && [2, `${label}补上${key === 'education' ? '毕业' : '结束'}时间`],
  // Compares only the year if the end has no month.
  ({ item: { startTime, endTime, ifNow }, label }) => !!startTime && !!endTime && !ifNow
    && endTime < startTime.slice(0, endTime.length) && [3, `${label}结束时间早于开始时间`],
  ({ key, item, label }) => key === 'education' && !item.specialtyName && isCollege(item) && [2, `${label}填写专业`],
  ({ key, item, label }) => key === 'education' && !item.educationBackground && isCollege(item) && [2, `${label}选择学历`],
  ({ key, item, text, label }, resume) => key === 'education' && !text && !hasWorkedSince(item, resume) && [1, `${label}补充成绩、奖学金或相关课程`, 'text'],
  ({ text, hasPlaceholders, label }) => hasPlaceholders && [text.length < 30 ? 5 : 3, `${label}补充或删掉括号里的内容`, 'text'],
  ({ key, text, hasPlaceholders, isLongAgo, label }) => isExperience(key) && !text && !hasPlaceholders && !isLongAgo && [5, `${label}写下你做了什么、结果如何`, 'text'],
  ({ key, text, hasPlaceholders, isLongAgo, label }, resume) => {
    // English texts need twice as many characters. An English resume may still contain Chinese texts.
    const minimumLength = resume.lang && !text.match(chinese) ? 60 : 30
    return isExperience(key) && !!text && !hasPlaceholders && text.length < minimumLength && !isLongAgo && [3, `${label}描述太短，写清任务、做法和结果`, 'text']
  },
  ({ key, text, label }) => isExperience(key) && text.length >= 30 && !figures.test(text) && [2, `${label}用数字说明成果，例如人数、金额或提升幅度`, 'text'],
  ({ key, item, text, label }, { lang }) =>
    isExperience(key)
    && text.length > (lang ? 350 : 150)
    && (String(item[sections[key].text]).match(/<(?:li|p)\b/g) ?? []).length < 2 && [
      1,
      `${label}把长段落分成几条，更易阅读`,
      'text',
    ],
  ({ text, label }, { lang }) => !lang && (text.match(/我/g) ?? []).length > 2 && [1, `${label}少用“我”，直接以动词开头`, 'text'],
  ...languageRules,
  // Four English words in a row are a sentence, not a list of skills or grades.
  ({ text, label }, { lang }) =>
    !lang && /[a-z](?: [a-z\d]+){3}/i.test(text) && !text.match(chinese) && [2, `${label}还是英文内容，请译成中文`, 'text'],
  ({ text, label }) => placeholders.test(text) && [3, `${label}还是示例文字，请换成你自己的内容`, 'text'],
]

const titleRules: Rule<ResumeSection>[] = [
  ({ id, resumeModule: key, customModuleName: title }, resume) =>
    isUntitled(title) && !!sectionEntries(resume, key, id).length && [3, `标题“${title}”看不出是什么内容，换成“培训经历”这样的名字`],
  ({ customModuleName: title }, { lang }) => !!lang && !!title.match(chinese) && [3, `标题“${title}”还是中文，请译成英文`],
]

const certRules: Rule<SectionEntry>[] = [
  ({ cert }) => (!cert || placeholders.test(cert)) && [2, '填写证书名称'],
  ({ cert, gmtGet }) => !!cert && !gmtGet && !/(?:19|20)\d\d/.test(cert) && [1, `“${withinQuotes(cert)}”补上获得时间`],
  ({ cert }, resume) => findChinese(1, [cert], resume),
]

/** The points to deduct for an entry with content from a sample: about as many as for a missing entry. */
const pointsForSampleContent = 10

const entriesOf = (resume: Resume, keys: readonly SectionKey[]): SectionEntry[] =>
  keys.flatMap(key => resume.info[0][key] ?? [])
/** The text of all entries, without lines that contain placeholders. */
const textOf = (resume: Resume) => sectionKeys.flatMap(key =>
  entriesOf(resume, [key]).flatMap(item => sections[key].fields.map(field => finishedLines(item[field])))).join('')
/** Whether a resume names a master's degree or a PhD, but no bachelor's degree. */
const lacksBachelor = (resume: Resume) => {
  const { bachelor, secondBachelor, master, phd } = degrees
  const levels = entriesOf(resume, ['education']).map(({ educationBackground }) => Number(educationBackground))
  return levels.some(level => level === master || level === phd)
    && !levels.some(level => level === bachelor || level === secondBachelor)
}
/** Entries without dates in sections such as 其他 ("others"): usually skills and certificates. */
const othersOf = (resume: Resume) => resume.sort
  .filter(({ resumeModule, customModuleName }) => resumeModule === 'custom' && /^(?:其[他它]|附加|补充)/.test(customModuleName))
  .flatMap(({ id }) => sectionEntries(resume, 'custom', id))
  .filter(({ startTime, endTime }) => !startTime && !endTime)
const skillsOf = (resume: Resume) => [
  ...entriesOf(resume, ['skill']).filter(({ description }) => finishedLines(description)),
  ...entriesOf(resume, ['cert']),
  ...entriesOf(resume, ['skillOrCert']).flatMap(group => group.skillorcertInfoEntityList ?? []),
  ...othersOf(resume),
]
/** The entry to extend if a resume is too short: the first experience, which is usually the latest. */
function firstExperience({ sort, info: [info] }: Resume): AdviceTarget | undefined {
  const [first] = sort
    .filter(({ resumeModule: key, delFlag }) => delFlag === sectionStates.shown && isExperience(key))
    .flatMap(({ resumeModule: section }) => (info[section] ?? [])
      .filter(item => !needsNoDescription(section, item))
      .map(item => ({ section, itemId: item.id, ofText: true })))
  return first
}
/** Whether the user has stayed in one job for at least five years. The resume then needs only one experience. */
const hasLongJob = (resume: Resume) => entriesOf(resume, ['practice']).some(job =>
  lastYear(job) - Number.parseInt(job.startTime ?? '') >= 5 && !isCareerBreak(job))
const hasSummary = (resume: Resume) => entriesOf(resume, ['personal']).some(({ description }) => finishedLines(description))

const wholeRules: Rule<Resume>[] = [
  resume => !entriesOf(resume, ['education']).length && [25, '添加教育经历', 'education'],
  resume => !entriesOf(resume, experience).length && [35, '至少写一段实习、项目或校园经历'],
  resume => entriesOf(resume, experience).length === 1 && !hasLongJob(resume) && [5, '只写了一段经历，再补一段，或者把其中一件事单独写成项目'],
  resume => !skillsOf(resume).length && [10, '补充技能或证书', 'skillOrCert'],
  resume => !hasSummary(resume) && [3, '用两三句话总结你的优势', 'personal'],
  resume => lacksBachelor(resume) && [5, '补上本科院校，招聘方也看第一学历', 'education'],
  (resume) => {
    const { length } = textOf(resume)
    return length < 250
      ? entriesOf(resume, experience).length > 0 && [Math.ceil((250 - length) / 8), '内容偏少，把做过的事写具体', firstExperience(resume)]
      : length > (resume.lang ? 7000 : 2800) && [2, '内容偏多，删去与岗位无关的部分']
  },
]

/** Checks a resume by fixed rules. Returns the suggestions by section, those that cost most points first. */
export function checkResume(resume: Resume, basic: CvBasic): AdviceRow[] {
  let ids = 0
  const advise = ([points, advice, place]: Finding): Advice => ({
    id: ++ids,
    advice,
    points,
    ...place === 'text' ? { ofText: true } : typeof place === 'string' ? { section: place } : place,
  })
  const byCost = (list: Advice[]) => [...list].sort((a, b) => b.points - a.points)
  const others = othersOf(resume)
  const latestWork = Math.max(...entriesOf(resume, ['practice']).filter(job => !isCareerBreak(job)).map(lastYear).filter(Boolean))
  const findings = <Subject>(rules: Rule<Subject>[], subject: Subject) =>
    rules.map(rule => rule(subject, resume)).filter(finding => !!finding).map(advise)

  function ofItem(key: SectionKey, item: SectionEntry, label: string): Advice[] {
    const { form, text: field } = sections[key]
    if (isBorrowed(item)) {
      // If the user has changed the other fields, only the description is left to replace.
      const ofText = !item.borrowed && form === 'dated'
      return [advise([pointsForSampleContent, `${label}${ofText ? '描述' : ''}还是示例内容，换成你自己的`, ofText ? 'text' : undefined])]
    }
    if (key === 'cert')
      return findings(certRules, item)
    const kind: string = others.includes(item) ? 'text' : form
    const rulesOfKind = { dated: entryRules, text: [privacy, ...languageRules], groups: languageRules }[kind] ?? []
    const rules = needsNoDescription(key, item) ? [...key === 'practice' ? [illness] : [], ...languageRules] : rulesOfKind
    return findings(rules, {
      key,
      item,
      label,
      text: finishedLines(item[field]),
      hasPlaceholders: hasPlaceholder(plainText(item[field])),
      isLongAgo: latestWork - lastYear(item) > 10,
    })
  }

  function ofSection({ id, resumeModule: key }: ResumeSection) {
    const items = sectionEntries(resume, key, id)
    const { form, name, role } = sections[key]
    const names = items.map(item => item[name])
    const labelOf = (item: SectionEntry, index: number) => {
      if (form === 'text' || !item[name])
        return items.length > 1 ? `第${index + 1}段` : ''
      // If several jobs are at the same company, messages name the role, too.
      const isUnique = names.indexOf(item[name]) === names.lastIndexOf(item[name])
      return `“${withinQuotes(isUnique || !role ? item[name] : [item[name], item[role]].filter(Boolean).join(' '))}”`
    }
    return items.flatMap((item, index) =>
      ofItem(key, item, labelOf(item, index)).map(advice => ({ ...advice, itemId: item.id })),
    )
  }

  const rows = [
    { id: 'basic', module: 'basic' as const, moduleName: '基本信息', checkAdviceList: findings(basicRules, basic) },
    ...resume.sort
      .filter(row => row.delFlag === sectionStates.shown)
      .map(row => ({
        id: String(row.id),
        module: row.resumeModule,
        moduleName: row.customModuleName,
        row,
        checkAdviceList: [...findings(titleRules, row), ...ofSection(row)],
      })),
    { id: 'detail', module: 'detail' as const, moduleName: '整体内容', checkAdviceList: findings(wholeRules, resume) },
  ]
  const highestCost = ({ checkAdviceList: [first] }: AdviceRow) => first?.points ?? 0
  return rows
    .map(row => ({ ...row, checkAdviceList: byCost(row.checkAdviceList) }))
    .sort((a, b) => highestCost(b) - highestCost(a))
}

/** The points to deduct from the score of 100. Content that still comes from a sample counts as missing. */
export function deductedPoints(resume: Resume, basic: CvBasic, list = checkResume(resume, basic)) {
  const hasSample = entriesOf(resume, sectionKeys).some(isBorrowed)
  const found = (hasSample ? checkResume(withoutBorrowed(resume), basic) : list).flatMap(row => row.checkAdviceList)
  return Math.min(100, found.reduce((sum, { points }) => sum + points, 0))
}

/**
 * How complete a resume is, in percent: ten criteria count equally. Content from a sample counts as missing, and so
 * does Chinese text in an English resume.
 */
export function completeness(resume: Resume, basic: CvBasic) {
  const ownContent = withoutBorrowed(resume)
  /** The description of each entry: '' if it only has a heading. */
  const descriptionsIn = (key: SectionKey) => entriesOf(ownContent, [key])
    .map(item => finishedLines(item[sections[key].text]))
    .filter(text => !isLeftChinese(text, resume))
  const experiences = experience.flatMap(descriptionsIn)
  const filled = [
    basic.name,
    basic.phone,
    basic.email,
    basic.expectJob,
    entriesOf(ownContent, ['education']).length,
    experiences.length,
    experiences.length > 1 || hasLongJob(ownContent),
    experiences.some(Boolean),
    skillsOf(ownContent).length,
    descriptionsIn('personal').some(Boolean) || basic.headImg,
  ]
  return filled.filter(Boolean).length * 10
}

/** Partial scores lose more points for each problem than the total, as fewer rules apply to them. */
const partialScoreFactor = 5

/** The partial scores of a resume. Content from a sample counts as missing. */
export function partialScores(resume: Resume, basic: CvBasic): PartialScores {
  const ownContent = withoutBorrowed(resume)
  const rows = checkResume(ownContent, basic)
  const scoreOf = (entries: unknown[], applies: (row: AdviceRow, advice: Advice) => unknown) => {
    const problems = rows.flatMap(row => row.checkAdviceList.filter(advice => applies(row, advice)))
    const lost = partialScoreFactor * problems.reduce((sum, { points }) => sum + Math.min(points, 8), 0)
    return entries.length ? Math.max(0, 100 - lost) : 0
  }
  const scoreOfSections = (keys: SectionKey[], entries: unknown[] = entriesOf(ownContent, keys)) =>
    scoreOf(entries, ({ module }) => (keys as string[]).includes(module))
  return {
    integrityScore: completeness(resume, basic),
    expressionScore: scoreOf(entriesOf(ownContent, experience), (_, { ofText }) => ofText),
    educationScore: scoreOfSections(['education']),
    projectScore: scoreOfSections(['project', 'research', 'pioneer', 'schoolyard']),
    workScore: scoreOfSections(['practice']),
    skillcertScore: scoreOfSections(['skill', 'cert', 'skillOrCert'], skillsOf(ownContent)),
  }
}
