import type { Basis } from './basis'
import { isFreelance } from '@domain/resumes/breaks'
import { interestOf } from '../../personality/report'
import { hasFigure, isTraining, isUnnamed } from './experience'
import { rightOf } from './scores'
import { isStudyingBeside } from './worries'

type Condition = string | false | undefined

const ofPerson = ({ findings, dates }: Basis): Condition[] => {
  const { isStudent, isPupil, isBetweenJobs, hasJustLeft, monthsLeft, stage } = findings
  return [
    isStudent ? '在校生' : '职场人',
    stage,
    isPupil && '高中生',
    isPupil && monthsLeft < 12 && '今年高考',
    dates.soon === '下学期' && '假期',
    isBetweenJobs && '待业',
    hasJustLeft && '刚离开',
  ]
}

const ofStudies = ({ facts, findings, isFar }: Basis): Condition[] => {
  const { degree, needed, isEducated, isShut, studies, certificates: { required } } = findings
  return [
    degree,
    !degree ? '没写学历' : isEducated ? '学历够' : '学历不够',
    // Where only some studies count, evening classes may not.
    !required?.isClosed && isStudyingBeside(facts) && '边工作边读',
    !needed && '不看学历',
    isShut ? '有门槛' : isFar ? '跨专业' : studies?.relation,
    isShut && '考不了',
  ]
}

const ofGoal = ({ findings: { job, isByExam, interests: { letters, order } }, interests }: Basis): Condition[] => [
  job.nameOne,
  job.nameTwo,
  isByExam && '公考',
  interests.fact,
  ...letters.slice(0, 2).map(letter => interestOf(letter).name),
  !letters.includes(order[0]) && '用不上',
]

const ofWork = ({ findings: { isStudent, inJob, isNear }, work, change }: Basis): Condition[] => [
  work?.relation ?? '没有',
  change && '有变化',
  work && isFreelance(work.experience.place) && '自由职业',
  work && isUnnamed(work.experience.role) && '没写岗位',
  work && !work.proof && '没写事',
  work && !work.experience.lines.some(hasFigure) && '没数字',
  inJob,
  isNear && '内行',
  // How near it is follows from tables of words: no sentence may claim more than that it can be told of.
  !inJob && !isStudent && work && work.relation !== '不相关' && '接得上',
  !inJob && work?.relation === '同岗' && isTraining(work.experience.role) && '实习过',
]

const ofProjects = ({ findings: { projects, activities }, work }: Basis): Condition[] => [
  projects.length ? '有项目' : '无项目',
  projects[0]?.isRelated && '项目相关',
  activities.length > 0 && '有活动',
  !work && !projects.length && !activities.length && '没事可讲',
]

const ofSkills = ({ findings: { skills }, used, missing }: Basis): Condition[] => [
  used.length > 0 && '有底子',
  !missing.length ? '齐全' : missing.length === skills.length ? '没写' : '缺一些',
]

const ofCertificates = ({ findings, certificate: { name, isDone, exam } }: Basis): Condition[] => {
  const { isShut, isStudent, certificates: { required, useful, others } } = findings
  const need = () => {
    const isLater = required?.when !== '上岗前' && (!isStudent || ['工作后', '录用后'].includes(exam?.from ?? ''))
    if (required)
      return isDone ? '已有' : isLater ? '以后必须' : '必须'
    return useful.length ? '加分' : '不需要'
  }
  return [name, others.length > 0 && '有别的证书', exam?.from, exam?.sat && '已过报名', required?.isClosed && '限专业', !isShut && need()]
}

const ofTests = ({ facts: { tests } }: Basis): Condition[] => {
  const [major, ...others] = tests.map(rightOf)
  return [major >= Math.max(...others) + 2 && '专业更熟']
}

const all = [ofPerson, ofStudies, ofGoal, ofWork, ofProjects, ofSkills, ofCertificates, ofTests]

/** Everything that holds, by the names that sentences have for it in their conditions. */
export const conditionsOf = (basis: Basis) => new Set(all.flatMap(of => of(basis)).filter(one => !!one) as string[])
