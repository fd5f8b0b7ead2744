import type { Resume, SectionEntry, UserJobInfo } from '@domain/records'
import { availability } from '@domain/people/profileText'
import { isCareerBreak, isFreelance } from '@domain/resumes/careerBreaks'
import { newestFirst } from '@domain/resumes/newestFirst'
import { privateRemarks } from '@domain/resumes/privateRemarks'
import { sections } from '@domain/resumes/sections'
import { hasNotEnded, isStudent, latestSchool, wasAlongsideJob } from '@domain/resumes/studentStatus'
import { escapeHtml, listMark, plainLines } from '@domain/richText'
import { schools } from '@domain/tables/schools'
import { numbersIn } from '../model/unfoundedClaims'
import { roleInSentence } from '../professions/jobTitles'
import { hasEnded, isWithin, monthOf } from '../resumes/periods'
import { translateMajor } from '../resumes/translation/subjects'
import { stepsFrom } from './match'

/** Facts about the sender of a letter. The keys are the placeholders in the letters that the app offers. */
export type LetterFacts = Partial<Record<string, string>>

const month = (date = '') => {
  const [year, month] = date.split(/[-.]/).map(Number)
  return year ? `${year}年${month ? `${month}月` : ''}` : ''
}

/** Adds a space after an English name, so that Chinese text doesn't follow it directly. */
const spaced = (name = '') => name.replace(/[\w)]$/, '$& ')

/** Jobs that are named by a verb, as in 目前在家里种地. Other jobs need a 做 before them. */
const verbs = /^(?:做.+|务农|服役|当兵|教书|代课|打零?工|打扫卫生|开(?!发).*[车机租滴]|[送洗卖跑种养摆打](?!场).{1,2}(?<![员师工手人长生家商理户]))的?$/

/** Lines that are no achievements: durations, facts about the employer, referees, and failures. */
const noAchievement = new RegExp([
  '(?:工作|[干做待]|上班)[了过满有近约]*[\\d.一二两三四五六七八九十几多]+(?:年|个?月)[多半]?$',
  '证明人|1\\d\\d(?:[- ]?\\d{4}){2}|(?:性质|规模|行业|(?<!跨)部门|科室|床位数|汇报对象|下属(?:人数)?|技术栈?|月薪|离职原因)[:：]',
  '亏|倒闭|关[了到]|裁[员撤]|因.{1,9}[离辞]职|投诉(?!为零|0|零)|(?<!核.{1,9})工资(?!核|表)|房租',
].join('|'))
/** Labels that users have copied from a form, such as 工作内容： before a description. */
const label = /^(?:工作|岗位|项目|主要)(?:内容|描述|职责|业绩)[:：]\s*/

const sectionsWithAchievements = ['practice', 'project', 'research', 'schoolyard'] as const
type ResumeSections = Partial<Resume['info'][0]>

/** The best achievement in a text, if possible one with a figure. Dates don't count as figures. */
function achievementIn(text: string | undefined, lang: number) {
  const isFitting = (line: string) => lang
    ? line.length > 15 && line.length <= 160 && !/\p{Script=Han}/u.test(line)
    : line.length > 5 && line.length <= 60 && /\p{Script=Han}/u.test(line)
  const lines = plainLines(text)
    .split(lang ? '\n' : /[\n；;。]/)
    .map(line => line.replace(listMark, '').replace(label, '').replace(/\.$/, '').trim())
    .filter(line => isFitting(line) && !noAchievement.test(line) && !privateRemarks(line).length)
  const counted = lines.find(line => numbersIn(line.replace(/\d{4}年\d+月/g, '')).length)
  return { line: counted ?? lines[0], isCounted: !!counted }
}

/** An achievement from the work that is closest to the `wanted` jobs, such as 一小时出菜60份（珠江小馆）. */
function achievementFor(wanted: string[], info: ResumeSections, lang = 0) {
  const stepsTo = stepsFrom(wanted)
  const achievements = sectionsWithAchievements.flatMap(section => (info[section] ?? [])
    .toSorted(newestFirst)
    .map((item: SectionEntry) => {
      const fields = sections[section]
      const [name = '', role = '', text] = [fields.name, fields.role!, fields.text].map(field => item[field])
      // Related work counts as much as the same work.
      return { name, steps: Math.max(stepsTo(name + role), 1), ...achievementIn(text, lang) }
    })
    .filter(({ line }) => line)
    // Jobs stay sorted by date. In other sections, achievements with figures come first.
    .sort((a, b) => section === 'practice' ? 0 : Number(b.isCounted) - Number(a.isCounted)))
  const [best] = achievements.sort((a, b) => a.steps === b.steps ? 0 : a.steps - b.steps)
  if (!best)
    return undefined
  const { line, name } = best
  return !name || isFreelance(name) ? line : lang ? `${line} (${name})` : `${line}（${name}）`
}

/** When a job or a school in the resume ended, or when it began if it hasn't ended. */
const whenOf = (item?: SectionEntry) => item?.endTime || item?.startTime

/**
 * A sentence about a job in the resume. `hasLeft`: the user says that they have left it. Many forget to enter the end.
 */
function aboutWork(job: SectionEntry, now: number, hasLeft: boolean) {
  const { companyName, jobName = '' } = job
  const isSelfEmployed = !companyName || isFreelance(companyName)
  const when = hasEnded(job, now) || (hasLeft && !isSelfEmployed) ? '以前' : '目前'
  return `${when}${isSelfEmployed ? '' : `在${companyName}`}${verbs.test(jobName) ? jobName.replace(/的$/, '') : `做${roleInSentence(jobName)}`}`
}

/** The user's jobs, without breaks and entries such as 无. */
const jobsIn = (practice: SectionEntry[] = []) => practice.filter(job => !/^(?:暂?无)?$/.test(job.jobName ?? '') && !isCareerBreak(job))

/**
 * The facts for a letter about the `wanted` jobs. Names of schools and majors that no table has in English come from
 * the English resume, unless that is about another school.
 */
export function letterFacts(
  { education = [], practice = [], project = [], research = [], schoolyard = [] }: ResumeSections,
  preferences: UserJobInfo | undefined,
  today: string,
  wanted: string[] = [],
  english: ResumeSections = {},
): LetterFacts {
  const now = monthOf(today)
  const school = latestSchool(education)
  const major = school?.specialtyName?.replace(/专业$|^暂?无$/, '')
  const hasLeft = !!school && !hasNotEnded(school, today)
  const jobs = jobsIn(practice).toSorted(newestFirst)
  // Jobs during full-time studies don't count as work experience.
  const wasAtSchool = (job: SectionEntry) => hasLeft && isWithin(job, school, now) && !wasAlongsideJob(school, practice)
  // Internships and part-time jobs don't count, but trainee positions such as 见习店长 do.
  const latestJob = school && isStudent(preferences?.identityType, { education, practice }, today)
    ? undefined
    : jobs.find(job => !/实习|兼职/.test(job.jobName ?? '') && !wasAtSchool(job))

  const aboutSchool = (school: SectionEntry) => {
    const studies = major && `${major}专业`
    return hasLeft ? `毕业于${spaced(school.schoolName)}${studies}` : `在${school.schoolName}读${studies || '书'}`
  }

  const { onceAWeek, internshipStart, internshipEnd } = preferences ?? {}
  const translated = latestSchool(english.education)
  const inEnglish = (field: 'schoolName' | 'specialtyName') =>
    whenOf(translated) === whenOf(school) && !/\p{Script=Han}/u.test(translated?.[field] ?? '') ? translated?.[field] : undefined
  return {
    学校: spaced(school?.schoolName),
    专业: major,
    毕业时间: month(school?.endTime),
    已毕业: hasLeft ? '是' : '',
    有工作经验: latestJob ? '是' : '',
    一句话介绍自己: latestJob ? aboutWork(latestJob, now, availability({}, preferences).startsWith('已离职')) : school && aboutSchool(school),
    做过的一件事: achievementFor(wanted, { practice: jobs, project, research, schoolyard }),
    每周几天: onceAWeek ? `${onceAWeek}天` : '',
    // If the stored period of the internship is over, a placeholder asks for the new period.
    从几月到几月: internshipStart && (monthOf(internshipEnd) > now ? `${month(internshipStart)}到${month(internshipEnd)}` : '【从几月到几月】'),
    University: schools.find(({ name }) => name === school?.schoolName)?.nameEn || inEnglish('schoolName'),
    Major: (major && translateMajor(major, 1)) || inEnglish('specialtyName'),
    ...{ 'one thing you did, and how it turned out': achievementFor(wanted, english, 1) },
  }
}

/** Fills in the placeholders of a letter, as far as the facts are known. */
export function filledIn(content: string, facts: LetterFacts) {
  return content
    // Removes or replaces phrases that don't fit users who have graduated, or who have no major, mail address or notice
    // period.
    .replaceAll('【专业】专业', facts.学校 && !facts.专业 ? '' : '【专业】专业')
    .replaceAll('的学生【姓名】', facts.已毕业 ? '毕业的【姓名】' : '的学生【姓名】')
    .replace(/，邮箱：【邮箱】| or at 【Email】/, facts.邮箱 ? '$&' : '')
    .replace('到岗时间可以商量', facts.可以立即到岗 ? '可以立即到岗' : '$&')
    .replace(/My starting date is open to discussion|I am available from 【date】/, facts.可以立即到岗 ? 'I can start immediately' : '$&')
    // Only placeholders inside a sentence: letters may also have labels in such brackets, as in 【姓名】林晓.
    .replace(/【([^【】]+)】(?=[，。,.的【<]|专业|毕业| or)/g, (gap, name) => facts[name] ? escapeHtml(facts[name]) : gap)
}
