import type { ReportFacts } from './facts'
import type { Findings } from './findings'
import { jobs } from '@domain/tables/jobs'
import { interestOf } from '../../personality/report'
import { workMeant } from '../../professions/professions'
import { leadsFor } from '../leads'
import { jobEntries } from '../library'
import { calendar, examFor } from './calendar'
import { isTraining } from './experience'
import { findingsOf } from './findings'
import { isEnoughFor, sizeOf } from './rules'
import { bestWork, gainsOf, scoresOf } from './scores'
import { payRange } from './talk'
import { isUnwanted } from './values'
import { avoidsCalls, healthIn } from './worries'

type Work = ReturnType<typeof bestWork>

/** What the wish says to the usual pay. */
function wishTo(pay: string | undefined, [from, to = from]: number[], work?: Work) {
  const range = payRange(pay)
  if (!range)
    return '没行情'
  if (!from)
    return '没填'
  const isSeasoned = work?.relation === '同岗' && work.months >= 24 && !isTraining(work.experience.role)
  if (to <= range[1])
    return (from + to) / 2 < range[0] ? '偏低' : '合适'
  return isSeasoned ? '有经验' : from >= range[1] ? '偏高' : '略高'
}

/** How the interests of somebody and of the job go together. */
function interestsOf({ interests: scores }: ReportFacts, { interests }: Findings) {
  const { letters, order, isFlat, highest } = interests
  const name = (letter: string) => interestOf(letter).name
  const strongest = order.slice(0, 2)
  const shared = letters.find(letter => strongest.includes(letter))
  const wanted = letters.find(letter => letter !== order[0] && letter !== shared) ?? letters[0]
  const harmony = () => {
    if (order[0] === letters[0])
      return '一致'
    if (letters.every(letter => strongest.includes(letter)))
      return '都有'
    if (letters.every(letter => scores[letter] >= 0.9 * highest))
      return '都合拍'
    return shared ? '有交集' : '没有交集'
  }
  return {
    fact: isFlat ? '差别不大' : harmony(),
    wantedLetter: wanted,
    known: {
      interest: name(order[0]),
      shared: shared && name(shared),
      wanted: wanted && name(wanted),
    },
    shown: letters.map(letter => ({ name: name(letter), score: scores[letter], rank: order.indexOf(letter) + 1 })),
    all: order.map(letter => ({ name: name(letter), score: scores[letter] })),
  }
}

/** The certificate that matters most, and when it can be taken by whoever hasn't got it. */
function certificateOf(findings: Findings, dates: ReturnType<typeof calendar>) {
  const { required, isHeld, useful, held } = findings.certificates
  const name = required?.name ?? useful.find(name => !held.includes(name))
  const isDone = !!required && isHeld(required.name)
  return { name, isDone, exam: name && !isDone ? examFor(name, findings, dates) : undefined }
}

/** Other jobs worth a look: neighbours of the wanted one, unless the way there is shut. */
function leadsOf(facts: ReportFacts, findings: Findings, work?: Work) {
  const { job, industry } = facts
  const noCalls = avoidsCalls(facts)
  const { plan, hasBeen, isShut, isStudent, isPupil, degree, studies, interests } = findings
  const isOnPhone = (name: string) => /电话|来电|接听|外呼|回访|随访/.test(workMeant(name)?.duties.join() ?? '')
  /** Nobody is sent round to a job that asks for the schooling which they lack, or that they don't want. */
  const isInReach = (name: string) => {
    const lead = jobs.find(({ nameThree }) => nameThree === name)
    return !lead || ((isPupil || !degree || isEnoughFor(lead, degree)) && !isUnwanted(lead, facts))
  }
  const isBelow = (name: string) => name.endsWith('助理') && hasBeen.has(name.slice(0, -2))
  const isOpen = ({ name }: { name: string }) => isInReach(name) && !isBelow(name) && !(noCalls && isOnPhone(name))
  const neighbours = plan.neighbours.filter(one => one.name !== job && !hasBeen.has(one.name) && isOpen(one))
  if (neighbours.length && !isShut)
    return neighbours
  const others = leadsFor({
    major: isStudent ? studies?.major ?? '' : '',
    industry,
    job,
    interest: interests.order[0],
    isBeginner: !work || work.relation === '不相关',
    hasBeen: [...hasBeen],
  })
  return others.filter(isOpen).slice(0, 2).map(({ name, reason }) => ({ name, text: reason }))
}

/** All that is worked out before a sentence is chosen. */
export function basisOf(facts: ReportFacts) {
  const findings = findingsOf(facts)
  const { isShut, isThere, wasThere, studies, skills } = findings
  const scores = scoresOf(facts, findings)
  const dates = calendar(facts, findings)
  const work = bestWork(findings)
  const entry = jobEntries().get(facts.job)
  const pay = entry?.pay[sizeOf(facts.city)]
  const isSameWork = work?.relation === '同岗' && !isTraining(work.experience.role)
  return {
    facts,
    findings,
    scores,
    gains: gainsOf(findings, scores),
    dates,
    work,
    missing: skills.filter(({ shown, listed }) => !shown && !listed),
    interests: interestsOf(facts, findings),
    certificate: certificateOf(findings, dates),
    // Whose back hurts isn't sent round to carry parcels: nobody knows here which work would spare it. Nor is whoever
    // has a trade sent to another one.
    leads: healthIn(facts) || isThere || wasThere ? [] : leadsOf(facts, findings, work),
    isFar: studies?.relation === '远' && !isShut && !isThere && !wasThere && !isSameWork,
    pay,
    wish: pay && findings.isByExam ? '按标准' : wishTo(pay, facts.wish, work),
    drawback: entry?.drawback,
  }
}
export type Basis = ReturnType<typeof basisOf>
