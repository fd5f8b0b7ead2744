/*
 * Collects what should be mended before somebody else reads a resume, and words it for the user.
 * `openPlaces` builds the printed form of the resume and compares it with the basic details and
 * the stored entries, which gives one flat list of places, each with its kind of fault. `sayOpen`
 * then groups that list by fault and writes one sentence per kind for the given reader. Both rely
 * on the same set of fault names, so a new kind needs a wording in `faults` and a list in `found`.
 */
import type { CvBasic, Resume } from '../records'
import { withinQuotes } from '../excerpts'
import { isEmail } from '../validators'
import { goesOn, hasLeftSchool, isOwnWork, latestSchool, mayEndIn } from './besideWork'
import { borrowedPlaces, gapPlaces, placesWhere } from './borrowed'
import { isFreelance } from './breaks'
import { hasName } from './onlineResume'
import { isMisdialled } from './paper/filters'
import { resumeTree } from './paper/tree'
import { fieldsInEnglish, isUntitled } from './sections'

/**
 * Matches Chinese characters but not full-width punctuation, so a lone "，" doesn't count as
 * Chinese. `\p` needs the `u` flag.
 */
const chinese = /\p{Script=Han}/u

const experience = ['practice', 'project', 'research', 'pioneer', 'schoolyard', 'custom'] as const
/**
 * A section that is absent and one with an empty list both count as no experience.
 */
const hasExperience = ({ info: [info] }: Resume) => experience.some(section => info[section]?.length)

/** What is wrong with the places of one kind; `names` are theirs, `reader` is who gets the resume. */
const faults = {
  // Wordings that ignore `names` describe the resume as a whole. Their place is an empty string,
  // which only serves to make the list of that fault non-empty.
  empty: () => '简历里还没有内容',
  unnamed: () => '还没有写姓名',
  inexperienced: (_: string, reader: string) => `还没有写工作、实习或项目经历，${reader}看不出你做过什么`,
  sample: (names: string, reader: string) => `${names}还是示例，${reader}会当成你的经历`,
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

/** A place that is better mended before somebody else reads the resume, or the one that was made from it: `cvId`. */
export interface Place { name: string, rowId?: number, itemId?: number, cvId?: number }
export interface OpenPlace extends Place { fault: keyof typeof faults }

/** All of them, in a resume as it is printed. Only who wants to hire somebody must be able to reach them. */
export function openPlaces(
  { resume, basic, withheld = [] }: { resume: Resume, basic: CvBasic, withheld?: Place[] },
  { forEmployers = true, isAnswerable = true, graduationYear = '' } = {},
) {
  // Print mode leaves out entries that have neither lines nor text, so the checks on `tree` see
  // what a reader gets.
  const tree = resumeTree(resume, basic, { mode: 'print' })
  if (!tree)
    return []
  const isReachable = !!(basic.phone || basic.email)
  // An empty address isn't misspelt. It is handled by `unreachable` or `unanswerable` instead.
  const isMisspelt = !!basic.email && !isEmail(basic.email)
  const { education = [], practice = [] } = resume.info[0]
  const school = latestSchool(education)
  // Matches a status that begins with 离职 or 已离职.
  const hasQuit = /^已?离职/.test(basic.joinTime)
  // Holds the entries themselves, not copies, because `over.includes(item)` below compares by
  // identity. An ongoing job is listed only if the user has quit, and not if it is freelance work.
  const over: object[] = [
    ...education.filter(one => one.ifNow && hasLeftSchool({ graduationYear }) && mayEndIn(graduationYear, one)),
    ...practice.filter(job => hasQuit && job.ifNow && isOwnWork(job) && !isFreelance(job.companyName)),
  ]
  const isForeign = (text: string) => resume.lang === 1 && chinese.test(text)
  const { job, contacts, details } = tree.header
  // The order of the keys is the order in which faults are reported. Without phone and email only
  // `unreachable` applies, as `unanswerable` and `hidden` both require `isReachable`. With a phone
  // number but no email, and `isAnswerable` false, the result is `unanswerable`. A misspelt
  // address suppresses that fault, so the user isn't told that an address is missing when it is
  // wrong.
  const found: Record<OpenPlace['fault'], (string | Place)[]> = {
    empty: tree.sections.length ? [] : [''],
    unnamed: hasName(basic) ? [] : [''],
    inexperienced: forEmployers && tree.sections.length && !hasExperience(resume) ? [''] : [],
    sample: borrowedPlaces(resume),
    withheld,
    gap: gapPlaces(resume),
    over: [
      ...school && !goesOn(school) && /在[读校]|大[一二三四五]|[硕博研][一二三]/.test(basic.grade) ? [basic.grade] : [],
      ...placesWhere(item => over.includes(item))(resume),
    ],
    untitled: tree.sections.map(({ title }) => title).filter(isUntitled),
    chinese: [
      ...isForeign([job, ...details.map(({ text }) => text)].join()) ? ['基本信息'] : [],
      ...placesWhere((item, section) => isForeign([
        ...fieldsInEnglish(section).map(field => item[field]),
        ...(item.skillorcertInfoEntityList ?? []).map(entry => entry.name + entry.describe),
      ].join()))(resume),
    ],
    unreachable: forEmployers && !isReachable ? [''] : [],
    misspelt: isMisspelt && (contacts.length || !isAnswerable) ? [basic.email] : [],
    misdialled: isMisdialled(basic.phone) && contacts.length ? [basic.phone] : [],
    unanswerable: forEmployers && isReachable && !isAnswerable && !isMisspelt ? [''] : [],
    hidden: forEmployers && isReachable && !contacts.length ? [''] : [],
  }
  // Plain strings become the name of a place, while places that are already objects keep their
  // ids.
  return (Object.keys(found) as OpenPlace['fault'][]).flatMap(fault =>
    found[fault].map(place => ({ fault, ...typeof place === 'string' ? { name: place } : place })))
}

/** What is wrong, a line for each kind of fault. Of many places it names the first. */
export const sayOpen = (places: OpenPlace[], reader: string) =>
  [...new Set(places.map(({ fault }) => fault))].map((fault) => {
    const names = places.filter(place => place.fault === fault).map(({ name }) => `“${withinQuotes(name)}”`)
    // Names at most three places and then gives the total: five places end in "等5处".
    return faults[fault](names.slice(0, 3).join('、') + (names.length > 3 ? `等${names.length}处` : ''), reader)
  })
