import type { AxisKey, ReportAdvice } from '@domain/career/report'
import type { Job } from '@domain/tables/jobs'
import type { ReportFacts } from './facts'
import type { scoresByAxis } from './scores'
import { reportAxes } from '@domain/career/report'
import { withinQuotes } from '@domain/excerpts'
import { strongestFirst } from '@domain/personality/scoring'
import { figures } from '@domain/resumes/advice'
import { interestOf } from '../../personality/report'
import { jobDataFor, jobDataOf, ownJobDataOf } from '../../professions/jobData'
import { jobAt } from '../../professions/jobsMeant'
import { similarJobs } from '../../professions/similarJobs'
import { interestsOfJob, jobEntries, majorEntries } from '../library'
import { goalJob, isPupil } from './facts'
import { degreeAbove, needsNoDegree, practiceFor, requiredCertificate, routeFrom } from './rules'
import { certificateStatus, countRight, degreeName, highestDegreeOf, yearsAs } from './scores'

type AdviceRow = [key: AxisKey, text: string | false | undefined]

/** The report gives advice for each score below this one. */
const goodScore = 60

/** Whether a line of the resume is short enough to be quoted in the report. */
const isShort = (line: string) => line.length <= 60
const lacksFigures = (line: string) => isShort(line) && !figures.test(line)

const joinFirstThree = (names: string[]) => names.slice(0, 3).join('、')

/** Whether the user already studies beside a job, and so needs no advice on finding a school. */
const isStudying = ({ schooling, reason, effort }: ReportFacts) =>
  schooling.some(({ level }) => level === '在读') || /函授|自考|成人高考|开放大学|夜大|专升本|在读/.test(reason + effort)

/** Questions that can't be asked without their options, such as "哪一门不是…的主要课程？". */
const needsOptions = /下面|哪一段|哪件事|哪种说法|不(?:是|对口)/

function adviceOnKnowledge({ tests, schooling }: ReportFacts, isNewToJob: boolean) {
  const [worst] = [...tests].sort((a, b) => countRight(a) - countRight(b))
  const missed = worst?.questions.filter(({ right }, index) => worst.answers[index] !== right)
  if (!missed?.length)
    return
  const open = missed.find(({ question }) => !needsOptions.test(question))
  const insider = {
    1: schooling.some(({ major }) => major === worst.name) ? '同学' : '学这个专业的人',
    2: isNewToJob ? '在这一行上班的人' : '同行',
    3: isNewToJob ? '做这份工作的人' : '同行',
  }[worst.kind]
  return `“${worst.name}”的测验只答对${countRight(worst)}题。这个月找一位${insider}聊半小时，先问答错的${open ? `这一题：${open.question}` : '几题。'}`
}

function adviceOnCharacter(facts: ReportFacts, isNewToJob: boolean) {
  const { job, interests, isStudent } = facts
  const goal = goalJob(facts)
  const [strongest] = strongestFirst(interests)
  const degree = isStudent ? '' : highestDegreeOf(facts)
  const isOpen = (other: Job) =>
    !requiredCertificate(other) && !degreeAbove(degree, other) && (isStudent || other.nameThree !== '选调生')
  const other = interestsOfJob(goal)[0] === strongest
    ? undefined
    : similarJobs(goal).slice(0, 2).flat().find(near =>
      jobEntries().get(near.nameThree)?.letters[0] === strongest && isOpen(near))?.nameThree
  if (other)
    return `你最强的是${interestOf(strongest).name}，相近的${other}更用得上它。这个月把${job}和${other}的招聘各看三则，比比哪边的事你愿意天天做。`
  return isNewToJob
    ? `这个月请一位做${job}的人讲讲他昨天一整天，想想换成你愿不愿意天天过。`
    : '这个月每天下班记下最愿意做和最不愿意做的事各一件，月底看看哪些能和同事换着做。'
}

/**
 * Suggests adding numbers to a line of the resume that has none. Without such a line, suggests collecting numbers about
 * the work from now on.
 */
function adviceOnResume({ job, experiences, resumeScore }: ReportFacts, counted: string[]) {
  const entry = experiences.find(({ kind, lines }) => ['work', 'project'].includes(kind) && lines.some(lacksFigures))
  const named = (entry?.kind === 'work' && jobDataFor(entry.role)?.counted) || counted
  return [
    resumeScore < goodScore && '先照简历评估的建议改一遍。',
    entry
      ? `“${withinQuotes(entry.lines.find(lacksFigures)!)}”还没有数字。${joinFirstThree(named)}，记得哪样就补上哪样，记不准的这个月问问当时一起做的人。`
      : `应聘${job}常被问到${joinFirstThree(named)}。从这个月起，每做完一件事就记一个数，下次改简历用得上。`,
  ].filter(Boolean).join('')
}

/** Suggests turning a success at work into a project. The line with the most numbers is the likeliest example. */
function adviceOnProjects({ experiences }: ReportFacts) {
  const count = (line: string) => line.match(/\d+/g)?.length ?? 0
  const [best] = experiences.flatMap(({ lines }) => lines.filter(isShort)).sort((a, b) => count(b) - count(a))
  const example = best && count(best) > 1 ? `，比如“${withinQuotes(best)}”` : ''
  return `这个月挑一件你在工作里做成的事${example}，单独写成一个项目：为什么做，怎样做，后来怎样。`
}

function adviceForPupils(facts: ReportFacts): AdviceRow[] {
  const { job, goalMajor } = facts
  const goal = goalJob(facts)
  const { required } = certificateStatus(facts)
  const [course = goalMajor] = majorEntries().get(goalMajor)?.courses ?? []
  return [
    ['profSkillSc', `这个月在网上听完一节“${course}”的公开课，想想这样的课愿不愿意上几年。`],
    ['certSc', required && `以后做${job}要${required.name}。这个月查学校时一起问清，那里的毕业生能不能考。`],
    ['projCompSc', `这个月自己做一件：${practiceFor(goal)}。`],
    ['internCompSc', `这个月问问家里和老师，谁认识做${job}的人，约一天假期跟着看。`],
  ]
}

function adviceForOthers(facts: ReportFacts, isNewToJob: boolean): AdviceRow[] {
  const { job, industry, isStudent, experiences, skills, certificates } = facts
  const goal = goalJob(facts)
  const { duties, tools, counted } = jobDataOf(goal)
  const ownData = ownJobDataOf(goal)
  const { required } = certificateStatus(facts)
  const lacks = (written: string[]) => (name: string) =>
    !written.some(text => text.toLowerCase().includes(name.toLowerCase()))
  const isInField = !isStudent && experiences.some(({ kind, place, role }) =>
    kind === 'work' && jobAt(place, role)?.nameTwo === goal.nameTwo)
  const newTools = joinFirstThree(tools.filter(lacks(skills)))
  const newCertificates = joinFirstThree(ownData?.certificates.filter(lacks(certificates)) ?? [])
  return [
    ['eduCompSc', needsNoDegree(goal) && !isStudying(facts) && `${job}的招聘多半不限学历，不用为一张文凭花钱。`],
    ['profSkillSc', newTools && `${ownData ? job : '这类工作'}常用${newTools}，你的技能里还没有。${isNewToJob ? '用过的今天就写上，没用过的这个月先学其中一个' : '用得熟的今天就写上'}。`],
    ['certSc', required
      ? !isNewToJob && `简历里没写${required.name}，有的话今天就补上。`
      : newCertificates
        ? `${job}用得上${newCertificates}。有的今天就写上，没有的这个月查清怎样拿到、哪天报名，够得着再花钱。`
        : ownData && `${job}的招聘很少要证书，这个月不用为它花钱报班。`],
    ['projCompSc', isInField ? adviceOnProjects(facts) : `这个月自己做一件：${practiceFor(goal)}。做完写进简历的项目经历。`],
    ['internCompSc', isNewToJob && (isStudent
      ? ['临床医生', '护理与康复', '医技与药房'].includes(goal.nameTwo)
          ? '医院的实习多半由学校安排。这个月问清几月开始、去哪家医院、轮转哪些科室。'
          : `这个月给${industry}的五家单位投实习，问清能不能上手${duties.slice(0, 2).join('、')}，只打杂的先放一放。`
      : !required && `这个月揽一件和“${duties[0]}”沾边的活，分内的、帮忙的都算，做完写进简历。`)],
    ['cvSc', adviceOnResume(facts, counted)],
  ]
}

/** What to do this month: first what the job requires, then something for each low score, the lowest first. */
export function adviceOf(facts: ReportFacts, scores: ReturnType<typeof scoresByAxis>): ReportAdvice[] {
  const { job, goalMajor, isStudent } = facts
  const degree = highestDegreeOf(facts)
  const needed = degreeAbove(degree, goalJob(facts))
  const { required, held } = certificateStatus(facts)
  // Users who have had the job surely have its certificate and degree, even if the resume doesn't mention them.
  const isNewToJob = yearsAs(facts, goalJob(facts)) === undefined
  const lacksCertificate = isNewToJob && !!required && !held
  // The certificates of some jobs, such as doctor or lawyer, require full-time studies.
  const route = lacksCertificate && !isStudent ? '这个月问一家招人的单位，没有这个学历能先从哪个岗位做起。' : routeFrom(degree, isStudent)
  const first: AdviceRow[] = isPupil(facts)
    ? [['eduCompSc', `查三所开${goalMajor}的学校，抄下去年在本省的录取分数和选科要求。`]]
    : [
        ['eduCompSc', isNewToJob && !!needed && !isStudying(facts) && `${job}的招聘多写着${needed}以上，你写的最高是${degreeName(degree)}。${route}`],
        ['certSc', lacksCertificate && `做${job}要${required.name}。还没有的话，${required.way}。`],
      ]
  const others: AdviceRow[] = [
    ['cogSc', adviceOnKnowledge(facts, isNewToJob)],
    ['careePerSc', adviceOnCharacter(facts, isNewToJob)],
    ...isPupil(facts) ? adviceForPupils(facts) : adviceForOthers(facts, isNewToJob),
  ]
  const weak = others
    // Advice on the resume is given for any score.
    .filter(([key]) => key === 'cvSc' || scores[key].score < goodScore)
    .sort(([a], [b]) => scores[a].score - scores[b].score)
  return [...first, ...weak].flatMap(([key, text]) =>
    text ? [{ name: reportAxes.find(axis => axis.key === key)!.name, score: scores[key].score, text }] : [])
}
