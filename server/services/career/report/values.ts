import type { Job } from '@domain/tables/jobs'
import type { Basis } from './basis'
import type { ReportFacts } from './facts'
import type { Known } from './sentences'
import type { Worry } from './worries'
import { privateRemarks } from '@domain/resumes/privateRemarks'
import { roleSaid } from '../../professions/professions'
import { monthName } from './calendar'
import { hasFigure } from './experience'
import { learning } from './rules'
import { rightOf, spanOf } from './scores'
import { rulesOf } from './sentences'
import { ailmentIn } from './worries'

/** "还没有做过什么", "没有别的选择", "说不上来". */
const denial = /^(?:其实|真的|目前|暂时|好像|[我也就还都并])*(?:没(?!日没夜)|暂无|无|说不|不知道|不太?清楚|谈不上)/
/** "每天按时吃饭算吗，哈哈" says nothing that can be quoted. */
const notMeant = /投了.*(?:简历|[份家])|行测|申论|没有?回[音应复]|没人回|石沉大海|差.{0,3}分|不知道|不晓得|算不算|哈哈|呵呵|嘿嘿|[吗嘛]$|是不是|能不能|够不够/
/** "打算报个班" isn't done yet, either. */
const plan = /^(?:其实|目前|[我也就还])*(?:打算|准备|计划|想|希望)(?!了)/

/**
 * What somebody wrote, as far as it can be quoted: the first sentence that says something, up to a comma where it is
 * long. A denial may stand beside what was done: "没有报班，自学了三个月Python".
 */
function quoted(text: string, isNothing = (part: string) => denial.test(part)) {
  for (const sentence of text.split(/[。！？!?\n；;]/)) {
    const parts = sentence.split(/[，,]/).map(part => part.trim()).filter(Boolean)
    while (parts.join('，').length > 60 && parts.length > 1)
      parts.pop()
    const quote = parts.join('，')
    if (quote.length >= (/想|喜欢/.test(quote) ? 4 : 6) && quote.length <= 60 && !parts.every(isNothing) && !parts.some(part => notMeant.test(part)))
      return quote
  }
  return ''
}

const against = /(?:不想|不愿意?|不太?喜欢|讨厌|不适合|没有?兴趣|不感兴趣)[再做当干学教]*(?<what>..)|对(?<whom>..).{0,6}(?:没有?兴趣|不感兴趣)/
/** The beginning of what somebody says that they don't want. */
function refusedIn(text: string) {
  const { what, whom } = against.exec(text)?.groups ?? {}
  return [what, whom].filter(said => !!said) as string[]
}

/** "不想做销售" wants to see no such job. */
export const isUnwanted = (job: Job, { reason, effort }: ReportFacts) =>
  [reason, effort].flatMap(refusedIn).includes(job.nameOne)

/** "其实我不喜欢护理，是爸妈选的" is no reason for becoming a nurse. */
const speaksAgainst = (text: string, { job, goalMajor, industry }: ReportFacts) =>
  refusedIn(text).some(said => `这个 这行 这一 这份 它， ${job} ${goalMajor} ${industry}`.includes(said))

/** A line of a resume, or the part of it that counts something. */
function proofIn(line: string) {
  if (line.length <= 70)
    return line
  const parts = line.split(/[。；;]/).map(part => part.trim()).filter(Boolean)
  return parts.find(part => hasFigure(part) && part.length <= 90) ?? parts.find(part => part.length <= 90) ?? ''
}

const motive = /[想爱愿梦帮]|喜欢|高兴|开心|踏实|因为|适合|兴趣|有意思|佩服|羡慕|成就|满足|骄傲|感动|值得|有用/
/** "孩子都不认识我了" tells what is hard, and nobody is asked to say so in an interview. */
const isMotive = (quote: string) => motive.test(quote) || rulesOf('supplement')[0][0].split('、').some(word => quote.includes(word))

/** Why somebody wants the job. What is answered as a worry isn't quoted as a reason as well. */
function reasonIn(facts: ReportFacts, worry?: Worry) {
  const { reason } = facts
  // Of two sides, the reason is the one that wants something.
  const sides = reason.split(/[，,。](?:可是|可(?=[我又也])|不过|但是?|只是|就是怕)/)
  const quote = quoted(sides.find(side => /想|喜欢|爱|愿意|高兴|踏实|因为/.test(side)) ?? sides[0])
  // Nobody is asked to tell an interviewer of a misfortune.
  const [, [misfortunes]] = rulesOf('supplement')
  const isMisfortune = misfortunes.split('、').some(word => quote.includes(word)) || privateRemarks(quote).length > 0
  const isWorry = worry && reason.includes(worry.said) && quote.includes(worry.said.slice(0, 6))
  return isMisfortune || isWorry || !isMotive(quote) || ailmentIn(quote) || speaksAgainst(reason, facts) ? '' : quote
}

/** "不想天天对着铁门了" says what somebody wants to leave, and not where they want to go. */
export const onlyLeaves = (reason: string) =>
  /^(?:我|实在|真的)*(?:不想|不愿|不喜欢|讨厌|受不了|受够|熬不|干不动|做不动|跑不动|厌倦|腻了)/.test(reason) && !reason.split(/[，,]/).slice(1).some(part => /想(?!再)|喜欢|爱/.test(part))

const ofGoal = ({ facts, findings, interests, leads, pay, drawback }: Basis): Known => ({
  job: facts.job,
  need: findings.needed,
  lead: leads[0]?.name,
  city: facts.city,
  pay,
  wish: facts.wish.length ? `${[...new Set(facts.wish)].join('-')}K` : '',
  bad: drawback,
  ...interests.known,
})

const ofStudies = ({ facts: { tests }, findings: { studies, degree }, dates }: Basis): Known => ({
  major: studies?.major,
  degree,
  wrongs: tests.reduce((sum, test) => sum + test.questions.length - rightOf(test), 0) || undefined,
  date: monthName(dates.check),
})

const ofSkills = ({ findings: { isStudent, isNear }, missing }: Basis): Known => ({
  skill: missing[0]?.name,
  learn: missing[0] && !isNear ? learning(missing[0].name, isStudent) : '',
})

const ofWork = ({ work }: Basis): Known => ({
  proof: work && proofIn(work.proof),
  role: work && roleSaid(work.experience.role),
  months: work && spanOf(work.months),
})

const ofProjects = ({ findings: { projects: [project], activities: [activity] } }: Basis): Known => ({
  project: project?.experience.place,
  projectproof: project && proofIn(project.proof),
  activity: activity?.experience.place,
  activityproof: activity && proofIn(activity.proof),
})

const ofCertificate = ({ certificate: { name, exam } }: Basis): Known => ({
  certificate: name,
  register: exam?.register && monthName(exam.register),
  exam: exam?.exam && monthName(exam.exam),
  sat: exam?.sat && monthName(exam.sat),
  rule: exam?.rule,
})

/** What fills the gaps of sentences. */
export const valuesOf = (basis: Basis, worry?: Worry): Known => ({
  ...ofGoal(basis),
  ...ofStudies(basis),
  ...ofSkills(basis),
  ...ofWork(basis),
  ...ofProjects(basis),
  ...ofCertificate(basis),
  worry: worry?.name === '说话' ? '和生人打交道' : worry?.name,
  reason: reasonIn(basis.facts, worry),
  effort: quoted(basis.facts.effort, part => denial.test(part) || plan.test(part)),
})
