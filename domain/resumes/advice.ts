import type { CvBasic, ModuleRow, Resume, ResumeSides, SectionItem } from '../records'
import type { SectionKey } from './sections'
import { withinQuotes } from '../excerpts'
import { plainText } from '../richText'
import { isEmail } from '../validators'
import { isBesideWork, isOwnWork, isSideJob } from './besideWork'
import { finishedLines, hasGap, isBorrowed, ownResume } from './borrowed'
import { isBreak } from './breaks'
import { itemsOf } from './itemsOf'
import { isMisdialled } from './paper/filters'
import { privateRemarks } from './privateRemarks'
import { isBelowMajors } from './resumeCodes'
import { fieldsInEnglish, isUntitled, sectionKeys, sections } from './sections'

/** One thing to improve. */
export interface Advice {
  id: number
  advice: string
  /** What it costs of the score of 100. */
  points: number
  /** The entry that it is about, and whether it is about its text, which has an editor of its own. */
  itemId?: number
  ofText?: boolean
  /** The section that would mend it, where it is about the whole resume. */
  section?: SectionKey
  /** An article that helps with it, and the end of its address, "article/12". */
  articleTitle?: string
  jumpUrl?: string
}

/** What there is to improve in one part of a resume. */
export interface AdviceRow {
  id: string
  module: SectionKey | 'basic' | 'detail'
  moduleName: string
  /** The section's row, where it has one. */
  row?: ModuleRow
  checkAdviceList: Advice[]
}

type Place = Pick<Advice, 'itemId' | 'ofText' | 'section'>
type Finding = [points: number, advice: string, place?: 'text' | SectionKey | Place]
type Rule<Subject> = (subject: Subject, resume: Resume) => Finding | false | undefined

const experience = ['practice', 'project', 'research', 'pioneer', 'schoolyard'] as const
const isExperience = (key: SectionKey) => (experience as readonly SectionKey[]).includes(key)
const chinese = /[\u4E00-\u9FFF]/
const figures = /[\d一二三四五六七八九十百千万两]|\b(?:two|three|four|five|six|seven|eight|nine|ten|dozen|hundred|thousand)\b/i
const placeholders = /^(?:姓名|XX证书|(?:描述\s*)+)$/

/** Names, places and the like that nobody has translated. */
function leftChinese(points: number, facts: unknown[], { lang }: Resume): Finding | false {
  const left = facts.filter(fact => String(fact ?? '').match(chinese))
  return !!lang && !!left.length && [points, `“${left.join('”“')}”还是中文，请译成英文`]
}

const basicRules: Rule<CvBasic>[] = [
  ({ name }) => (!name || placeholders.test(name)) && [8, '填写姓名，让招聘方知道怎么称呼你'],
  ({ phone }) => !/\d/.test(phone) && [6, '填写手机号，这是招聘方联系你的第一方式'],
  ({ phone }, { lang }) => !lang && isMisdialled(phone) && [3, '手机号似乎不完整，请核对'],
  ({ email }) => !email && [5, '填写邮箱，面试通知常发到邮箱'],
  ({ email }) => !!email && !isEmail(email) && [3, '邮箱格式似乎不对，请核对'],
  ({ headImg }, { lang }) => !headImg && !lang && [2, '添加一张清晰的证件照'],
  ({ expectJob }) => !expectJob && [2, '写明目标岗位，让简历更有针对性'],
  ({ name, expectJob, expectIndustry, nowCityName, targetCityName, grade, ethnic, hometown }, resume) =>
    leftChinese(2, [name, expectJob, expectIndustry, nowCityName, targetCityName, grade, ethnic, hometown], resume),
]

/** Where a degree and a major are to be told of. */
const isCollege = ({ schoolName, educationBackground }: SectionItem) =>
  !isBelowMajors(educationBackground) && !/(?:中学|高中|附中|[一二三四五六七八九十]中|中专|技校|职高)$/.test(schoolName ?? '')

/** Nobody asks for the grades of somebody who has had a job since, or all the time. */
const hasWorkedSince = (school: SectionItem, { info: [{ practice = [] }] }: Resume) =>
  isBesideWork(school, practice) || practice.some(job => school.endTime
    ? !!job.startTime && job.startTime >= school.endTime && !isSideJob(job.jobName)
    // "学历：初中" says nothing of when that was.
    : !school.startTime && !school.ifNow && isOwnWork(job))

/** Nobody asks more about a time without work, nor about a paper that is named. */
const speaksForItself = (key: SectionKey, item: SectionItem) =>
  key === 'practice' ? isBreak(item) : key === 'research' && /^《.+》/.test(item.researchName ?? '')

const lastYear = ({ endTime = '', ifNow }: SectionItem) => ifNow ? new Date().getFullYear() : Number.parseInt(endTime)

/**
 * `text` is what has been finished of it: a line with a gap is still missing. A few words are enough for what ended
 * more than ten years before somebody's latest work.
 */
interface Entry { key: SectionKey, item: SectionItem, text: string, gaps: boolean, isLongAgo: boolean, label: string }

/** Employers decide by it, and needn't know. */
const privacy: Rule<Entry> = ({ text, label }) => {
  const [remark] = privateRemarks(text)
  return !!remark && [10, `${label}删掉“${remark.trim()}”，不必写进简历`, 'text']
}

/**
 * A time without work needs a reason, and no illness by its name. What stands below 考研 or 照顾老人 is what somebody learnt
 * or did. Career reports quote this advice.
 */
const illness: Rule<Entry> = ({ item: { companyName, jobName }, text }) => {
  const reason = `${companyName}${jobName}`
  const told = /休养|病|身体/.test(reason) ? reason + text : reason
  return /癌|瘤(?!学)|手术|化疗|透析|抑郁|流产/.test(told) && [10, '停下来的原因一句话带过，病情不必写进简历']
}

/** Whoever asks for an English resume reads no Chinese. */
const isLeftChinese = (text: string, { lang }: Resume) => !!lang && text.replace(/[^\u4E00-\u9FFF]+/g, '').length > 3
const languageRules: Rule<Entry>[] = [
  ({ key, text, label }, resume) => isLeftChinese(text, resume) && [isExperience(key) ? 8 : 3, `${label}描述里还有中文，请译成英文`, 'text'],
  ({ key, item }, resume) => {
    const facts = fieldsInEnglish(key).filter(field => field !== sections[key].text).map(field => item[field])
    const skills = item.skillorcertInfoEntityList?.flatMap(({ name, describe }) => [name, describe]) ?? []
    return leftChinese(2, [...facts, ...skills], resume)
  },
]

const entryRules: Rule<Entry>[] = [
  privacy,
  ({ key, item }) => !item[sections[key].name] && [3, `还没有填写${sections[key].placeholder[0]}`],
  ({ key, item, label }) => isExperience(key) && !item[sections[key].role!] && [2, `${label}写明你的角色或职位`],
  // What the user lists in a section of their own may be works, each with one date.
  ({ key, item, label }) => !item.startTime && !(key === 'custom' && item.endTime) && [2, `${label}补上${key === 'education' ? '入学' : '开始'}时间`],
  ({ key, item, label }) => !!item.startTime && !item.endTime && !item.ifNow
    && [2, `${label}补上${key === 'education' ? '毕业' : '结束'}时间`],
  // One of them may be a year alone.
  ({ item: { startTime, endTime, ifNow }, label }) => !!startTime && !!endTime && !ifNow
    && endTime < startTime.slice(0, endTime.length) && [3, `${label}结束时间早于开始时间`],
  ({ key, item, label }) => key === 'education' && !item.specialtyName && isCollege(item) && [2, `${label}填写专业`],
  ({ key, item, label }) => key === 'education' && !item.educationBackground && isCollege(item) && [2, `${label}选择学历`],
  ({ key, item, text, label }, resume) => key === 'education' && !text && !hasWorkedSince(item, resume) && [1, `${label}补充成绩、奖学金或相关课程`, 'text'],
  ({ text, gaps, label }) => gaps && [text.length < 30 ? 5 : 3, `${label}补充或删掉括号里的内容`, 'text'],
  ({ key, text, gaps, isLongAgo, label }) => isExperience(key) && !text && !gaps && !isLongAgo && [5, `${label}写下你做了什么、结果如何`, 'text'],
  ({ key, text, gaps, isLongAgo, label }, resume) => {
    // What still waits to be translated says as much in half as many characters.
    const least = resume.lang && !text.match(chinese) ? 60 : 30
    return isExperience(key) && !!text && !gaps && text.length < least && !isLongAgo && [3, `${label}描述太短，写清任务、做法和结果`, 'text']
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
  // Four words in a row are a sentence, not a list of skills or grades.
  ({ text, label }, { lang }) =>
    !lang && /[a-z](?: [a-z\d]+){3}/i.test(text) && !text.match(chinese) && [2, `${label}还是英文内容，请译成中文`, 'text'],
  ({ text, label }) => placeholders.test(text) && [3, `${label}还是示例文字，请换成你自己的内容`, 'text'],
]

const titleRules: Rule<ModuleRow>[] = [
  ({ id, resumeModule: key, customModuleName: title }, resume) =>
    isUntitled(title) && !!itemsOf(resume, key, id).length && [3, `标题“${title}”看不出是什么内容，换成“培训经历”这样的名字`],
  ({ customModuleName: title }, { lang }) => !!lang && !!title.match(chinese) && [3, `标题“${title}”还是中文，请译成英文`],
]

const certRules: Rule<SectionItem>[] = [
  ({ cert }) => (!cert || placeholders.test(cert)) && [2, '填写证书名称'],
  ({ cert, gmtGet }) => !!cert && !gmtGet && !/(?:19|20)\d\d/.test(cert) && [1, `“${withinQuotes(cert)}”补上获得时间`],
  ({ cert }, resume) => leftChinese(1, [cert], resume),
]

/** A sample counts as an empty place, which costs about as much as one experience. */
const sampleCost = 10

const entriesOf = (resume: Resume, keys: readonly SectionKey[]) => keys.flatMap(key => resume.info[0][key] ?? [])
/** All that its owner has finished. */
const textOf = (resume: Resume) => sectionKeys.flatMap(key =>
  entriesOf(resume, [key]).flatMap(item => sections[key].fields.map(field => finishedLines(item[field])))).join('')
/** Masters have been bachelors before. */
const lacksBachelor = (resume: Resume) => {
  const levels = entriesOf(resume, ['education']).map(({ educationBackground }) => Number(educationBackground))
  return levels.some(level => level === 5 || level === 6) && !levels.some(level => level === 4 || level === 8)
}
/** What stands under 其他 without a date: skills, certificates and the like. */
const othersOf = (resume: Resume) => resume.sort
  .filter(({ resumeModule, customModuleName }) => resumeModule === 'custom' && /^(?:其[他它]|附加|补充)/.test(customModuleName))
  .flatMap(({ id }) => itemsOf(resume, 'custom', id))
  .filter(({ startTime, endTime }) => !startTime && !endTime)
const skillsOf = (resume: Resume) => [
  ...entriesOf(resume, ['skill']).filter(({ description }) => finishedLines(description)),
  ...entriesOf(resume, ['cert']),
  ...entriesOf(resume, ['skillOrCert']).flatMap(group => group.skillorcertInfoEntityList ?? []),
  ...othersOf(resume),
]
/** Where whoever has told too little goes on: the experience that stands first on the resume, mostly the latest. */
function foremost({ sort, info: [info] }: Resume): Place | undefined {
  const [first] = sort
    .filter(({ resumeModule: key, delFlag }) => delFlag === 1 && isExperience(key))
    .flatMap(({ resumeModule: section }) => (info[section] ?? [])
      .filter(item => !speaksForItself(section, item))
      .map(item => ({ section, itemId: item.id, ofText: true })))
  return first
}
/** Whoever has stayed in one job for years has no other one to tell of. */
const hasStayed = (resume: Resume) => entriesOf(resume, ['practice']).some(job =>
  lastYear(job) - Number.parseInt(job.startTime ?? '') >= 5 && !isBreak(job))
const hasSummary = (resume: Resume) => entriesOf(resume, ['personal']).some(({ description }) => finishedLines(description))

const wholeRules: Rule<Resume>[] = [
  resume => !entriesOf(resume, ['education']).length && [25, '添加教育经历', 'education'],
  resume => !entriesOf(resume, experience).length && [35, '至少写一段实习、项目或校园经历'],
  resume => entriesOf(resume, experience).length === 1 && !hasStayed(resume) && [5, '只写了一段经历，再补一段，或者把其中一件事单独写成项目'],
  resume => !skillsOf(resume).length && [10, '补充技能或证书', 'skillOrCert'],
  resume => !hasSummary(resume) && [3, '用两三句话总结你的优势', 'personal'],
  resume => lacksBachelor(resume) && [5, '补上本科院校，招聘方也看第一学历', 'education'],
  (resume) => {
    const { length } = textOf(resume)
    return length < 250
      ? entriesOf(resume, experience).length > 0 && [Math.ceil((250 - length) / 8), '内容偏少，把做过的事写具体', foremost(resume)]
      : length > (resume.lang ? 7000 : 2800) && [2, '内容偏多，删去与岗位无关的部分']
  },
]

/** Reads a resume by fixed rules and says what to improve: by section, and first what costs most. */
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
  const latestWork = Math.max(...entriesOf(resume, ['practice']).filter(job => !isBreak(job)).map(lastYear).filter(Boolean))
  const findings = <Subject>(rules: Rule<Subject>[], subject: Subject) =>
    rules.map(rule => rule(subject, resume)).filter(finding => !!finding).map(advise)

  function ofItem(key: SectionKey, item: SectionItem, label: string): Advice[] {
    const { form, text: field } = sections[key]
    if (isBorrowed(item)) {
      // Of an entry that is its owner's by now, only the description is left to replace.
      const ofText = !item.borrowed && form === 'dated'
      return [advise([sampleCost, `${label}${ofText ? '描述' : ''}还是示例内容，换成你自己的`, ofText ? 'text' : undefined])]
    }
    if (key === 'cert')
      return findings(certRules, item)
    const asked: string = others.includes(item) ? 'text' : form
    const usual = { dated: entryRules, text: [privacy, ...languageRules], groups: languageRules }[asked] ?? []
    const rules = speaksForItself(key, item) ? [...key === 'practice' ? [illness] : [], ...languageRules] : usual
    return findings(rules, {
      key,
      item,
      label,
      text: finishedLines(item[field]),
      gaps: hasGap(plainText(item[field])),
      isLongAgo: latestWork - lastYear(item) > 10,
    })
  }

  function ofSection({ id, resumeModule: key }: ModuleRow) {
    const items = itemsOf(resume, key, id)
    const { form, name, role } = sections[key]
    const names = items.map(item => item[name])
    const labelOf = (item: SectionItem, index: number) => {
      if (form === 'text' || !item[name])
        return items.length > 1 ? `第${index + 1}段` : ''
      // Whoever has risen at one employer has several entries of that name.
      const isOne = names.indexOf(item[name]) === names.lastIndexOf(item[name])
      return `“${withinQuotes(isOne || !role ? item[name] : [item[name], item[role]].filter(Boolean).join(' '))}”`
    }
    return items.flatMap((item, index) =>
      ofItem(key, item, labelOf(item, index)).map(advice => ({ ...advice, itemId: item.id })),
    )
  }

  const rows = [
    { id: 'basic', module: 'basic' as const, moduleName: '基本信息', checkAdviceList: findings(basicRules, basic) },
    ...resume.sort
      .filter(row => row.delFlag === 1)
      .map(row => ({
        id: String(row.id),
        module: row.resumeModule,
        moduleName: row.customModuleName,
        row,
        checkAdviceList: [...findings(titleRules, row), ...ofSection(row)],
      })),
    { id: 'detail', module: 'detail' as const, moduleName: '整体内容', checkAdviceList: findings(wholeRules, resume) },
  ]
  const dearest = ({ checkAdviceList: [first] }: AdviceRow) => first?.points ?? 0
  return rows
    .map(row => ({ ...row, checkAdviceList: byCost(row.checkAdviceList) }))
    .sort((a, b) => dearest(b) - dearest(a))
}

/** What there is to improve takes from the score, at most all of it. A sample counts for as much as an empty place. */
export function deducted(resume: Resume, basic: CvBasic, list = checkResume(resume, basic)) {
  const hasSample = entriesOf(resume, sectionKeys).some(isBorrowed)
  const found = (hasSample ? checkResume(ownResume(resume), basic) : list).flatMap(row => row.checkAdviceList)
  return Math.min(100, found.reduce((sum, { points }) => sum + points, 0))
}

/**
 * How complete a resume is, in percent: ten things that an employer looks for. What is still a sample's has yet to be
 * written, and so has what an English resume tells in Chinese.
 */
export function completeness(resume: Resume, basic: CvBasic) {
  const own = ownResume(resume)
  /** What each entry tells, if only by its heading. */
  const toldIn = (key: SectionKey) => entriesOf(own, [key])
    .map(item => finishedLines(item[sections[key].text]))
    .filter(text => !isLeftChinese(text, resume))
  const experiences = experience.flatMap(toldIn)
  const filled = [
    basic.name,
    basic.phone,
    basic.email,
    basic.expectJob,
    entriesOf(own, ['education']).length,
    experiences.length,
    experiences.length > 1 || hasStayed(own),
    experiences.some(Boolean),
    skillsOf(own).length,
    toldIn('personal').some(Boolean) || basic.headImg,
  ]
  return filled.filter(Boolean).length * 10
}

/** A side has fewer things to lose than the whole: each costs it more, and none all of it. */
const sideCost = 5

/** The same for each side of a resume. A sample counts as an empty place here, too. */
export function sidesOf(resume: Resume, basic: CvBasic): ResumeSides {
  const own = ownResume(resume)
  const rows = checkResume(own, basic)
  const scoreOf = (entries: unknown[], isOfIt: (row: AdviceRow, one: Advice) => unknown) => {
    const lost = rows.flatMap(row => row.checkAdviceList.filter(one => isOfIt(row, one)))
      .reduce((sum, { points }) => sum + Math.min(points, 8), 0)
    return entries.length ? Math.max(0, 100 - sideCost * lost) : 0
  }
  const side = (keys: SectionKey[], entries: unknown[] = entriesOf(own, keys)) =>
    scoreOf(entries, ({ module }) => (keys as string[]).includes(module))
  return {
    integrityScore: completeness(resume, basic),
    expressionScore: scoreOf(entriesOf(own, experience), (_, { ofText }) => ofText),
    educationScore: side(['education']),
    projectScore: side(['project', 'research', 'pioneer', 'schoolyard']),
    workScore: side(['practice']),
    skillcertScore: side(['skill', 'cert', 'skillOrCert'], skillsOf(own)),
  }
}
