import type { Resume, SectionEntry } from '@domain/records'
import { degreeNames } from '@domain/resumes/resumeCodes'
import { graduationMonth, hasNotEnded, isStudent, latestSchool, wasAlongsideJob } from '@domain/resumes/studentStatus'
import { findMajor } from '@domain/tables/majors'
import { professionOf } from '../professions/internships'
import { jobDataOf } from '../professions/jobData'
import { jobMeant } from '../professions/jobsMeant'
import { endMonth, monthOf } from '../resumes/periods'

const degrees = ['', '大专', '本科', '硕士', '博士']

/** Majors that suit a category of jobs. Categories that are open to all majors are missing. */
const suitableMajors: Record<string, RegExp> = {
  技术: /计算机|软件|信息|电子|自动化|数学|统计|数据|智能|通信|网络|控制/,
  财务审计: /会计|财务|审计|金融|经济|税|统计/,
  金融: /金融|经济|会计|财|数学|统计|保险|投资|管理/,
  设计: /设计|艺术|美术|动画|视觉|建筑|媒体/,
  医疗健康: /医|药|护理|生物|卫生|康复|临床/,
  建筑房产: /建筑|土木|工程|规划|测绘|造价|房地产/,
  电子半导体: /电子|微电|集成|自动化|通信|物理|材料|电气|仪器/,
  生产制造: /机械|自动化|材料|工业|电气|制造|化工|质量|数控|模具/,
  汽车: /汽车|车辆|机械|电气|自动化|能源|电子/,
  能源环保: /能源|环境|电气|化|地质|材料|动力|水/,
  传媒影视: /新闻|传播|影视|广播|文学|广告|编导|戏剧|动画|媒体/,
  农林食品: /农|林|食品|园艺|动物|生物|植物|水产/,
}

/** The main category of a job. */
export function categoryOf(name = '') {
  const job = jobMeant(name)
  return job && professionOf(job).nameOne
}

type ResumeContent = Partial<Resume['info'][0]>
interface TargetJob { jobName: string, description: string, workYear: string }

/** The major at each school, or ''. */
export const majorsOf = (schools: SectionEntry[] = []) => schools.map(({ specialtyName }) => String(specialtyName ?? ''))

/** Compares the highest degree with the one in the job description. Both are indexes of `degrees`. */
function compareDegrees(schools: SectionEntry[], description: string) {
  const level = Math.max(0, ...schools
    .map(({ educationBackground }) => Number(educationBackground) - 2)
    .filter(level => level > 0 && level < 5))
  const required = degrees.findIndex(name => name && description.includes(name))
  const isMinimum = required > 0 && new RegExp(`${degrees[required]}(?:及|或)?以上`).test(description)
  return {
    level,
    required,
    isBelow: isMinimum && level > 0 && level < required,
    isAbove: required > 0 && level >= required + (isMinimum ? 2 : 1),
  }
}

/** Whether studies, work and certificates have nothing to do with the job. */
function isUnrelated({ jobName, description }: TargetJob, resume: ResumeContent, schools: SectionEntry[]) {
  const job = jobMeant(jobName)
  const category = categoryOf(jobName)
  // English names of majors are translated. Majors without a translation are left out, as they may suit the job.
  const majors = majorsOf(schools)
    .map(name => /[\u4E00-\u9FFF]/.test(name) ? name : findMajor(name)?.name)
    .filter(name => name !== undefined)
  const whole = JSON.stringify(resume)
  return !!job && !!category && majors.length > 0 && !!suitableMajors[category]
    && !majors.some(major => suitableMajors[category].test(major) || `${jobName}${description}`.includes(major.slice(0, 2)))
    && !(resume.practice ?? []).some(({ jobName }) => categoryOf(jobName) === category)
    && !jobDataOf(job).certificates.some(name => whole.includes(name))
}

/** Whether the applicant's rank among classmates, or their average grade, is low. */
function isWeak({ my, total, rankingType }: Partial<SectionEntry> = {}) {
  const rank = Number(my) / Number(total)
  return Number(rankingType) ? rank < 0.65 : rank > 0.6
}

/** The applicant's studies, compared with the wanted job. */
export function studiesOf(resume: ResumeContent, target: TargetJob, today: string) {
  const now = monthOf(today)
  const schools = resume.education?.filter(({ schoolName }) => schoolName) ?? []
  const school = latestSchool(schools)
  // Applicants with years of work aren't students, even if the resume says 至今 for their school.
  const isStudying = target.workYear === '在校生' || (!/-|以上/.test(target.workYear) && isStudent('', resume, today))
  const graduated = school && !hasNotEnded(school, today) ? endMonth(school) : 0
  const studiedBesideJob = !!school && wasAlongsideJob(school, resume.practice)
  const couldStartMaster = isStudying ? now >= monthOf(graduationMonth(school?.endTime)) - 12 : graduated > now - 36
  const { level, required, isBelow, isAbove } = compareDegrees(schools, target.description)

  return {
    schools,
    school,
    /** The month of graduation as a number from `monthOf`, or 0. */
    graduated,
    /** The applicant is a student, or has graduated within the last year. */
    isBeginner: !studiedBesideJob && (isStudying || (graduated > 0 && now - graduated < 12)),
    studiedBesideJob,
    /** The names of the applicant's degree and the required degree, if they differ. */
    degree: isBelow || isAbove ? { degree: degreeNames[level + 2]?.[0], required: degrees[required] } : undefined,
    isUnrelated: isUnrelated(target, resume, schools),
    conditions: {
      学历低于要求: isBelow,
      学历高于要求: isAbove,
      学历不同于要求: isBelow || isAbove,
      读过研: level > 2,
      本科未读研: level === 2 && required < 3 && couldStartMaster,
      成绩靠后: isWeak(school),
      在读: isStudying,
      已毕业: graduated > 0,
    },
  }
}
