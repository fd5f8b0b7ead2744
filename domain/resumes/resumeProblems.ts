/*
 * Finds what a user should fix in a resume before sending it, and words it as short messages.
 * `findProblems` compares the printed form of the resume with its stored entries and personal
 * details, and returns a flat list ordered by kind of problem. `describeProblems` then groups such
 * a list and looks up the message for each kind. The keys of `problemMessages` link the two, since
 * they also define the type of `fault`.
 */
import type { CvBasic, Resume } from '../records'
import { withinQuotes } from '../excerpts'
import { isEmail } from '../validators'
import { borrowedEntries, entriesWithPlaceholders, findEntries } from './borrowed'
import { isFreelance } from './careerBreaks'
import { hasName } from './onlineResume'
import { isInvalidMobile } from './paper/filters'
import { resumeTree } from './paper/tree'
import { fieldsInEnglish, isUntitled } from './sections'
import { canEndIn, hasLeftSchool, hasNotEnded, isRegularJob, latestSchool } from './studentStatus'

/**
 * Has no `g` flag on purpose of reuse: with one, `test` would remember its position between calls
 * and miss matches.
 */
const chinese = /\p{Script=Han}/u

const experience = ['practice', 'project', 'research', 'pioneer', 'schoolyard', 'custom'] as const
/**
 * One entry in one of these sections is enough. Education, skills and certificates don't count as
 * experience.
 */
const hasExperience = ({ info: [info] }: Resume) => experience.some(section => info[section]?.length)

/**
 * Messages for each kind of problem: `names` are the entries that have it, `reader` is who gets the resume. Never
 * rename a key: devices store the keys of problems that the user has chosen to ignore.
 */
const problemMessages = {
  empty: () => '简历里还没有内容',
  unnamed: () => '还没有写姓名',
  // Problems of the whole resume have an empty name, but `describeProblems` still passes quotation
  // marks for it. Messages of this kind must therefore ignore their first parameter.
  inexperienced: (_: string, reader: string) => `还没有写工作、实习或项目经历，${reader}看不出你做过什么`,
  sample: (names: string, reader: string) => `${names}还是示例，${reader}会当成你的经历`,
  // Unlike `sample`, these places aren't searched for here: the caller of `findProblems` passes
  // them in.
  withheld: (names: string, reader: string) => `${names}还有示例，示例不会发给${reader}`,
  gap: (names: string) => `${names}还没有补充`,
  over: (names: string) => `${names}写成现在的事，和教育经历、毕业年份或求职状态对不上`,
  untitled: (names: string, reader: string) => `标题${names}还没有改，${reader}看不出是什么内容`,
  chinese: (names: string) => `英文简历里，${names}还有中文`,
  unreachable: (_: string, reader: string) => `没有电话和邮箱，${reader}联系不到你`,
  misspelt: (names: string, reader: string) => `邮箱${names}格式不对，${reader}用它联系不到你`,
  misdialled: (names: string, reader: string) => `手机号${names}位数不对，${reader}打不通`,
  unanswerable: (_: string, reader: string) => `没有填写邮箱，${reader}不能回邮件给你`,
  hidden: (_: string, reader: string) => `联系方式已隐藏，${reader}联系不到你`,
}

/**
 * A part of a resume that the user should fix before others read the resume. `cvId` is set if the part is in a
 * different resume.
 */
export interface ProblemLocation { name: string, rowId?: number, itemId?: number, cvId?: number }
/**
 * A new message adds a new `fault`, and the compiler then demands an entry for it in `found`.
 */
export interface Problem extends ProblemLocation { fault: keyof typeof problemMessages }

/** Finds all problems in a resume. Experience and contact details are only required for employers. */
export function findProblems(
  { resume, basic, withheld = [] }: { resume: Resume, basic: CvBasic, withheld?: ProblemLocation[] },
  { forEmployers = true, isAnswerable = true, graduationYear = '' } = {},
) {
  const tree = resumeTree(resume, basic, { mode: 'print' })
  // An empty result can therefore also mean that there was nothing to check.
  if (!tree)
    return []
  // Tells whether contact details exist, even if the resume hides them. `contacts` from the header
  // tells whether they are printed; `hidden` is the case where only the first is true.
  const isReachable = !!(basic.phone || basic.email)
  // A missing address isn't misspelt; `unreachable` and `unanswerable` deal with that.
  const isMisspelt = !!basic.email && !isEmail(basic.email)
  const { education = [], practice = [] } = resume.info[0]
  // Can be missing, and then `grade` isn't checked. If this school has ended, a grade such as 大四在读
  // or 研二 is reported as `over`.
  const school = latestSchool(education)
  // Matches 离职 and 已离职 at the start, as in 已离职-立即到岗.
  const hasQuit = /^已?离职/.test(basic.joinTime)
  // Entries that claim to last until now, against the graduation year or the job status. They are
  // later recognized by identity, so these must be the resume's own objects, not copies. Freelance
  // work may go on after a user has quit a job.
  const outdated: object[] = [
    ...education.filter(item => item.ifNow && hasLeftSchool({ graduationYear }) && canEndIn(graduationYear, item)),
    ...practice.filter(job => hasQuit && job.ifNow && isRegularJob(job) && !isFreelance(job.companyName)),
  ]
  const isLeftChinese = (text: string) => resume.lang === 1 && chinese.test(text)
  const { job, contacts, details } = tree.header
  // The order of the keys is the order in which problems are returned. A string stands for a place
  // without ids, and an empty one for the resume as a whole.
  const found: Record<Problem['fault'], (string | ProblemLocation)[]> = {
    empty: tree.sections.length ? [] : [''],
    unnamed: hasName(basic) ? [] : [''],
    inexperienced: forEmployers && tree.sections.length && !hasExperience(resume) ? [''] : [],
    sample: borrowedEntries(resume),
    withheld,
    gap: entriesWithPlaceholders(resume),
    over: [
      ...school && !hasNotEnded(school) && /在[读校]|大[一二三四五]|[硕博研][一二三]/.test(basic.grade) ? [basic.grade] : [],
      ...findEntries(item => outdated.includes(item))(resume),
    ],
    untitled: tree.sections.map(({ title }) => title).filter(isUntitled),
    chinese: [
      ...isLeftChinese([job, ...details.map(({ text }) => text)].join()) ? ['基本信息'] : [],
      ...findEntries((item, section) => isLeftChinese([
        ...fieldsInEnglish(section).map(field => item[field]),
        ...(item.skillorcertInfoEntityList ?? []).map(entry => entry.name + entry.describe),
      ].join()))(resume),
    ],
    unreachable: forEmployers && !isReachable ? [''] : [],
    misspelt: isMisspelt && (contacts.length || !isAnswerable) ? [basic.email] : [],
    misdialled: isInvalidMobile(basic.phone) && contacts.length ? [basic.phone] : [],
    unanswerable: forEmployers && isReachable && !isAnswerable && !isMisspelt ? [''] : [],
    hidden: forEmployers && isReachable && !contacts.length ? [''] : [],
  }
  // Turns strings into locations with only a name, so that both forms leave as `Problem`.
  return (Object.keys(found) as Problem['fault'][]).flatMap(fault =>
    found[fault].map(place => ({ fault, ...typeof place === 'string' ? { name: place } : place })))
}

/** One message for each kind of problem, with the names of up to three entries. */
export const describeProblems = (problems: Problem[], reader: string) =>
  [...new Set(problems.map(({ fault }) => fault))].map((fault) => {
    // With five names, three are listed and 等5处 follows; up to three appear without a total.
    const names = problems.filter(problem => problem.fault === fault).map(({ name }) => `“${withinQuotes(name)}”`)
    return problemMessages[fault](names.slice(0, 3).join('、') + (names.length > 3 ? `等${names.length}处` : ''), reader)
  })
