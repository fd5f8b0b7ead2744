import type { Resume } from '@domain/records'
import type { Applicant, Target } from './applicant'
import type { TopicDraft } from './stories'
import { withinQuotes } from '@domain/excerpts'
import { findMajor } from '@domain/tables/majors'
import { majorEntries, standardMajorName } from '../career/library'
import { itemsIn } from '../career/report/facts'
import { professionOf } from '../professions/internships'
import { jobDataOf } from '../professions/jobData'
import { jobMeant } from '../professions/jobsMeant'
import { roleInSentence } from '../professions/jobTitles'
import { monthOf } from '../resumes/periods'
import { translateFields } from '../resumes/translation'
import { abilitiesOf } from './abilities'
import { applicantOf, wantedJob } from './applicant'
import { requirementsIn } from './requirements'
import { clubTopics, jobTopics, projectTopics } from './stories'

/**
 * Something that questions can be about: a job, a project, a skill. `facts` replace the placeholders of questions,
 * `conditions` are the names of the conditions that are true for it, and `lines` are from the resume.
 */
export interface QuestionTopic {
  facts: Record<string, string>
  conditions: Set<string>
  lines: string[]
}

const officeCategories = ['技术', '产品', '设计', '运营', '市场', '人力行政', '财务审计', '金融', '咨询法务', '教育培训', '传媒影视', '公共事业']
const nonOfficeGroups = ['公共安全', '公共交通与市政服务']
const manualJobs = /司机|师傅|医院|护士|护理|食堂|厨|店员|服务员|教练|操作工|普工/
function isAtDesk(jobName = '') {
  if (manualJobs.test(jobName) || /创始人|总监|研究员/.test(jobName))
    return !manualJobs.test(jobName)
  const job = jobMeant(jobName)
  if (!job)
    return undefined
  const { nameOne, nameTwo } = professionOf(job)
  return officeCategories.includes(nameOne) && !nonOfficeGroups.includes(nameTwo)
}

/** Conditions that are the same for all topics. */
function generalConditions({ target, now, info, items, works, category = '', studies }: Applicant) {
  const { jobName, companyName, schoolName, workYear } = target
  const { schools, graduated, isBeginner, studiedBesideJob } = studies
  const whole = JSON.stringify(info)
  const stories = (['project', 'research', 'pioneer', 'practice', 'schoolyard'] as const)
    .flatMap(items)
    .filter(item => item.projectName || item.researchName || item.pioneerName || item.companyName || item.jobName
      || item.activityName)
  return {
    有经历: stories.length,
    两段经历: stories.length > 1,
    没有工作: schools.length && !works.length && !items('pioneer').length && !/实习|兼职/.test(whole),
    ...studies.conditions,
    刚毕业: isBeginner,
    工作过: !isBeginner && (works.length || /-|以上/.test(workYear)),
    坐办公室: isAtDesk(works[0]?.jobName) ?? isAtDesk(jobName),
    没上过大学: schools.length && schools.every(({ educationBackground: code }) => code !== '' && Number(code) < 3),
    // After years of work, employers don't ask about courses any more.
    离校不久: schoolName || !works.length || (!studiedBesideJob && (!graduated || now - graduated < 36)),
    填了公司: companyName && jobName,
    填了岗位: jobName,
    不考公的岗位: isBeginner && !['公共事业', '生活服务'].includes(category) && !/考公|公务员/.test(whole),
    // Kindergarten teachers and hairdressers have no business trips.
    可能出差: !['教育培训', '医疗健康', '生活服务', '公共事业'].includes(category),
    // Civil servants can't negotiate their pay.
    可谈条件: jobMeant(jobName)?.nameTwo !== '机关与事业单位',
    有目标院校: schoolName,
  }
}

/** Drops a text with Chinese characters, which would not fit into an English question. */
const withoutChinese = (text: string) => /[\u4E00-\u9FFF]/.test(text) ? '' : text

function abilityTopics({ info, target }: Applicant, tools: string[]): TopicDraft[] {
  const { skills, certificates, contests, hobbies } = abilitiesOf(info)
  const description = target.description.toLowerCase()
  const used = `${description}、${tools.join('、').toLowerCase()}`
  return [
    ...skills.map(skill => ({
      conditions: {
        写了技能: true,
        岗位要这项技能: description.includes(skill.toLowerCase()),
        岗位用不上: !used.includes(skill.toLowerCase()),
      },
      facts: { skill: target.inEnglish ? withoutChinese(translateFields({ name: skill }, 1).name) : skill },
    })),
    ...contests.map(prize => ({ conditions: { 比赛奖项: true }, facts: { prize } })),
    ...certificates.map(cert => ({ conditions: { 写了证书: true }, facts: { cert } })),
    ...hobbies.map(hobby => ({ conditions: { 写了爱好: true }, facts: { hobby } })),
  ]
}

function studyTopics({ studies, dated, info, now, target }: Applicant): TopicDraft[] {
  const { school, graduated, degree, isUnrelated } = studies
  const major = standardMajorName(school?.specialtyName ?? '')
  const nameOf = (major = '') => target.inEnglish ? findMajor(major)?.nameEn || withoutChinese(major) : major
  const wasIdle = graduated > 0 && now - graduated >= 3 && now - graduated < 36
    // Includes every entry of `practice`, because users list the preparation for an exam among their jobs.
    && ![...dated, ...info.practice ?? []].some(item =>
      item !== school && (item.ifNow || monthOf(item.endTime) > graduated))
  return [
    ...school
      ? [{
          conditions: { 写了专业: school.specialtyName, 专业较远: isUnrelated },
          facts: { college: school.schoolName, major: nameOf(school.specialtyName) },
          text: school.honor,
        }]
      : [],
    // Entries such as 油画或国画 are two courses.
    ...(majorEntries().get(major)?.courses ?? [major]).filter(course => !target.inEnglish && !course.includes('或')).map(course =>
      ({ conditions: { 写了专业: major }, facts: { course } })),
    ...degree ? [{ facts: degree }] : [],
    ...wasIdle ? [{ conditions: { 毕业未就业: true }, facts: { months: String(now - graduated) } }] : [],
  ]
}

/** Results in figures: 拔管率6.2%→2.1%, 月结从8号提前到3号, but not 从3月到8月. */
const results = [
  /\d\S{0,4} ?(?:→|[-—]+>) ?\d|(?<![功频税利汇费心])率(?:为|是|达到?)?\d/,
  /[从由](?!\d+[年月点])[^，。]{0,12}[\d两三四五六七八九十][^，。]{0,8}[升降提增减缩涨做改变加压][^，。]{0,3}[到至][^，。]{0,4}[\d两三四五六七八九十百千]/,
  /(?:提[高升]|增[长加]|上升|下降|降低|减少|缩短|节[省约]|省下)了?[^，。]{0,6}[\d两三四五六七八九十百千]/,
  /\b(?:increased|raised|grew|reduced|cut|saved)\b.+\d/i,
]
/** The first line with a result, or the part of it if the line is long. */
function resultIn(lines: string[]) {
  const isResult = (text: string) => results.some(result => result.test(text))
  const line = lines.find(isResult)
  return line && line.length > 40 ? line.split(/[，；。](?![从由])/).find(isResult) : line
}

const namesOfTrue = (conditions: Record<string, unknown>) => Object.keys(conditions).filter(name => conditions[name])

/**
 * Returns a function that completes topics. Each topic that can show the applicant's abilities (`isStory`) gets one of
 * the employer's requirements, in turn.
 */
function topicMaker(applicant: Applicant) {
  const { companyName, schoolName, description, inEnglish } = applicant.target
  // Without remarks such as （应届）.
  const jobName = applicant.target.jobName.replace(/(?<=.)[（(][^（(]*[）)]$/, '')
  const general = namesOfTrue(generalConditions(applicant))
  const target = {
    target: inEnglish ? jobMeant(jobName)?.nameThreeEn || withoutChinese(jobName) : roleInSentence(jobName),
    employer: companyName,
    school: schoolName,
  }
  const requirements = requirementsIn(description).filter(line => !inEnglish || withoutChinese(line))
  let stories = 0
  return ({ conditions, facts, text = '', isStory }: TopicDraft): QuestionTopic => {
    const requirement = isStory ? requirements[stories++ % requirements.length] : undefined
    const lines = itemsIn(text).filter(line => line.length > 7)
    const result = isStory ? resultIn(lines) : undefined
    return {
      facts: Object.fromEntries(
        Object.entries({ ...target, ...facts, requirement, result: inEnglish ? withoutChinese(result ?? '') : result })
          .filter(([, value]) => value?.trim())
          .map(([name, value]) => [name, name === 'scene' ? value! : withinQuotes(value!)]),
      ),
      conditions: new Set([...general, ...namesOfTrue({ ...conditions, 有要求: requirement })]),
      lines,
    }
  }
}

/**
 * All topics: an empty one for general questions, then one for each entry of the resume and each duty of the wanted
 * job.
 */
export function topicsOf(resume: Pick<Resume, 'info'> | undefined, target: Target, today: string): QuestionTopic[] {
  const applicant = applicantOf(resume, target, today)
  const job = target.inEnglish ? undefined : wantedJob(target.jobName, applicant.info)
  const { duties, tools, counted } = job ? jobDataOf(job) : { duties: [], tools: [], counted: [] }
  return [
    {},
    ...projectTopics(applicant),
    ...jobTopics(applicant),
    ...clubTopics(applicant),
    ...abilityTopics(applicant, tools),
    ...duties.map(duty => ({ facts: { duty, counted: counted.slice(0, 2).join('、') } })),
    ...studyTopics(applicant),
  ].map(topicMaker(applicant))
}
