import type { Basis } from './basis'
import type { ReportFacts } from './facts'
import type { Known } from './sentences'
import type { Worry } from './worries'
import { many } from '@domain/career/report'
import { monthName } from './calendar'
import { hasFigure } from './experience'
import { learning } from './rules'
import { rightOf, spanOf } from './scores'
import { rulesOf } from './sentences'

/** What somebody wrote, as far as it can be quoted: its first sentence, up to a comma where it is long. */
function quoted(text: string) {
  const [first = ''] = text.split(/[。！？!?\n；;]/).map(part => part.trim()).filter(Boolean)
  const parts = first.split('，')
  while (parts.join('，').length > 60 && parts.length > 1)
    parts.pop()
  const quote = parts.join('，')
  return quote.length < 6 || quote.length > 60 || /^(?:没有?|暂无|无)/.test(quote) ? '' : quote
}

/** A line of a resume, or the part of it that counts something. */
function proofIn(line: string) {
  if (line.length <= 70)
    return line
  const parts = line.split(/[。；;]/).map(part => part.trim()).filter(Boolean)
  return parts.find(part => hasFigure(part) && part.length <= 90) ?? parts.find(part => part.length <= 90) ?? ''
}

/** Why somebody wants the job. What is answered as a worry isn't quoted as a reason as well. */
function reasonIn({ reason }: ReportFacts, worry?: Worry) {
  const quote = quoted(reason)
  // Nobody is asked to tell an interviewer of a misfortune.
  const [, [misfortunes]] = rulesOf('supplement')
  const isMisfortune = misfortunes.split('、').some(word => quote.includes(word))
  const isWorry = worry && reason.includes(worry.said) && quote.includes(worry.said.slice(0, 6))
  return isMisfortune || isWorry ? '' : quote
}

/** "两年多", "7个月". */
function timeLeft(months: number) {
  if (months < 12)
    return months > 0 ? `${many(months)}个月` : ''
  return months < 24 ? '一年多' : `${many(Math.floor(months / 12))}年多`
}

const listed = (skills: { name: string }[]) => skills.map(({ name }) => name).join('、')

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

const ofStudies = ({ facts: { tests }, findings: { studies, degree, monthsLeft }, dates }: Basis): Known => ({
  major: studies?.major,
  degree,
  wrongs: tests.reduce((sum, test) => sum + test.questions.length - rightOf(test), 0) || undefined,
  left: timeLeft(monthsLeft),
  date: monthName(dates.check),
})

const ofSkills = ({ findings: { isStudent }, used, missing }: Basis): Known => ({
  have: listed(used.slice(0, 3)),
  missing: listed(missing.slice(0, 2)),
  skill: missing[0]?.name,
  learn: missing[0] && learning(missing[0].name, isStudent),
})

const ofWork = ({ work, change }: Basis): Known => ({
  proof: work && proofIn(work.proof),
  place: work?.experience.place,
  change,
  role: work?.experience.role,
  months: work && spanOf(work.months),
})

const ofProjects = ({ findings: { projects: [project], activities: [activity] } }: Basis): Known => ({
  project: project?.experience.place,
  projectproof: project && proofIn(project.proof),
  activity: activity?.experience.place,
  activityproof: activity && proofIn(activity.proof),
})

const ofCertificate = ({ certificate: { name, exam }, gains }: Basis): Known => ({
  certificate: name,
  certto: gains.certSc,
  register: exam?.register && monthName(exam.register),
  exam: exam?.exam && monthName(exam.exam),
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
  reason: reasonIn(basis.facts, worry),
  effort: quoted(basis.facts.effort),
})
