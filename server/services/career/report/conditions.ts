/*
 * Turns the basis of a report into the set of Chinese labels that sentences use as conditions. One
 * function for each side of the person or goal returns a list in which a label that doesn't hold
 * is false, undefined or empty, and conditionsOf joins the lists and drops those. Labels match as
 * plain strings, so renaming one here silently cuts off the sentences that ask for it.
 */
import type { Basis } from './basis'
import { interestOf } from '../../personality/report'
import { isStudyingBeside } from './worries'

type Condition = string | false | undefined

const ofPerson = ({ findings }: Basis): Condition[] => {
  const { degree, isStudent, isPupil, isBetweenJobs, hasJustLeft, monthsLeft, stage } = findings
  return [
    isStudent ? '在校生' : '职场人',
    stage,
    isPupil && '高中生',
    isPupil && degree === '高中' && monthsLeft < 12 && '今年高考',
    isBetweenJobs && '待业',
    hasJustLeft && '刚离开',
  ]
}

const ofStudies = ({ facts, findings, isFar }: Basis): Condition[] => {
  const { degree, isEducated, isShut, studies, certificates: { required } } = findings
  // The order of the cases decides: a shut way hides how far the major is. A major with the
  // relation 远 gives 跨专业 only while isFar holds; for somebody already in the job it gives 远
  // itself.
  return [
    degree,
    !degree ? '没写学历' : isEducated ? '学历够' : '学历不够',
    // Where only some studies count, evening classes may not.
    !required?.isClosed && isStudyingBeside(facts) && '边工作边读',
    isShut ? '有门槛' : isFar ? '跨专业' : studies?.relation,
  ]
}

const ofGoal = ({ findings: { job, isByExam, interests: { letters } }, interests }: Basis): Condition[] => [
  job.nameOne,
  job.nameTwo,
  isByExam && '公考',
  interests.fact,
  ...letters.slice(0, 2).map(letter => interestOf(letter).name),
]

const ofWork = ({ findings: { isStudent, inJob, isNear }, missing, work }: Basis): Condition[] => [
  work?.relation ?? '没有',
  work && !work.proof && '没写事',
  inJob,
  isNear && '内行',
  missing.length > 0 && '缺技能',
  // How near it is follows from tables of words: no sentence may claim more than that it can be told of.
  !inJob && !isStudent && work && work.relation !== '不相关' && '接得上',
]

const ofProjects = ({ findings: { projects, activities }, work }: Basis): Condition[] => [
  projects.length ? '有项目' : activities.length > 0 && '有活动',
  projects[0]?.isRelated && '项目相关',
  !work && !projects.length && !activities.length && '没事可讲',
]

const ofCertificates = ({ findings, certificate: { isDone, exam } }: Basis): Condition[] => {
  const { isShut, isStudent, certificates: { required } } = findings
  // A student whose exam comes 工作后 gets 以后必须, but one who can take it 随时 gets 必须 if the job asks
  // for it 上岗前.
  const isLater = required?.when !== '上岗前' && (!isStudent || ['工作后', '录用后'].includes(exam?.from ?? ''))
  return [
    exam?.from,
    exam?.sat && '已过报名',
    required?.isClosed && '限专业',
    required && !isDone && !isShut && (isLater ? '以后必须' : '必须'),
  ]
}

const all = [ofPerson, ofStudies, ofGoal, ofWork, ofProjects, ofCertificates]

/** Everything that holds, by the names that sentences have for it in their conditions. */
export const conditionsOf = (basis: Basis) => new Set(all.flatMap(of => of(basis)).filter(one => !!one) as string[])
