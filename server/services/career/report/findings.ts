import type { Interest } from '@domain/personality/scoring'
import type { Job } from '@domain/tables/jobs'
import type { Experience, ReportFacts, Schooling } from './facts'
import { interests, isFlat, ranked } from '@domain/personality/scoring'
import { jobs } from '@domain/tables/jobs'
import { jobMeant, stepsTo } from '../../professions/professions'
import { fits, lettersOfJob, majorEntries, nearestWritten, subjectNamed, subjectsOf } from '../library'
import { levels } from './facts'
import { callings, degreeFor, planFor, roleWords, sharesMajors } from './rules'

/** Years and days are no measure of what somebody has done; "三个账户" counts as well as "3个账户". */
export const hasFigure = (line: string) => /\d|[二两三四五六七八九十百千万]多?[个家位人次件张份篇场道部条台套]/.test(line.replace(/(?:19|20)\d\d(?:\s*[年./-]\s*\d{1,2})?(?:\s*[月./-]\s*\d{1,2}日?)?|\d{1,2}月/g, ''))

const escaped = (word: string) => word.replace(/[.*+?^${}()|[\]\\]/g, '\\$&')
/** "Go" isn't in "Google", nor "Java" in "JavaScript"; but "SQL" is in "MySQL". */
const matcher = (word: string) => /^[a-z]+$/i.test(word)
  ? new RegExp(word.length < 4 && !['SQL', 'CAD'].includes(word) ? `(?<![a-z])${word}(?![a-z])` : word === 'Java' ? 'Java(?!Script)' : word, 'i')
  : new RegExp(escaped(word), 'i')
const denial = /没有?学过|没用过|没接触|不会|不熟|不懂|零基础/
/** Whether a text tells of one of the words, and doesn't deny it. */
const tellsOf = (text: string, words: string[]) =>
  text.split(/[，。；,;！!]/).some(part => !denial.test(part) && words.some(word => matcher(word).test(part)))

function monthsOf({ start, end }: Pick<Experience, 'start' | 'end'>, today: string) {
  const count = (date: string) => Number(date.slice(0, 4)) * 12 + Number(date.slice(5, 7) || 1)
  return start ? Math.max(1, count(end || today) - count(start) + 1) : 1
}

/** "护理学（中外合作）" is known as "护理学", "护理" as the nearest name that begins so. */
function knownMajor(name: string) {
  const plain = name.replace(/[（(].*?[）)]/g, '').trim()
  return plain.length < 2 ? undefined : subjectNamed(1, plain) ?? subjectNamed(1, `${plain}学`) ?? subjectsOf(1).find(({ name }) => name.startsWith(plain))
}

export type Relation = '对口' | '相近' | '远' | ''

function relationOf(major: string, job: Job, isClosed: boolean): Relation {
  const known = knownMajor(major)
  if (!known)
    return ''
  if (fits(known.name, job.nameThree))
    return '对口'
  // Where nobody has written about a job, its neighbour tells which majors it takes.
  const written = nearestWritten(subjectNamed(3, job.nameThree)!)
  if (!isClosed && written.parents[1] === job.nameTwo && fits(known.name, written.name))
    return sharesMajors(job) ? '对口' : '相近'
  const classOf = (name: string) => subjectNamed(1, name)?.parents[1]
  const fitting = [...majorEntries().keys()].filter(name => fits(name, job.nameThree))
  return fitting.some(name => classOf(name) === known.parents[1]) ? '相近' : '远'
}

const order: Relation[] = ['对口', '相近', '远', '']

/** The studies that speak most for the job, the latest first. */
function studiesFor(job: Job, schooling: Schooling[], isClosed: boolean) {
  const studies = schooling.filter(({ major, level }) => major && level !== '高中').map(one => ({ ...one, relation: relationOf(one.major, job, isClosed) }))
  return studies.sort((a, b) => order.indexOf(a.relation) - order.indexOf(b.relation) || b.end.localeCompare(a.end))[0]
}

/** Those who learn a job haven't had it yet. */
export const isTraining = (role: string) => /实习|见习|学徒|志愿|义务/.test(role)

export interface Found { experience: Experience, line: string }

/** What the facts of a plan say about its goal. */
export function findingsOf(facts: ReportFacts) {
  const { today, schooling, experiences, skills: named, certificates, interests: scores } = facts
  const job = jobs.find(({ nameThree }) => nameThree === facts.job)!
  const plan = planFor(job)

  // Who it is
  const isWorking = experiences.some(one => one.kind === 'work' && !one.end && !/实习|见习|兼职/.test(one.role) && monthsOf(one, today) >= 12)
  const studying = schooling.filter(({ isOver }) => !isOver)
  const isStudent = facts.isStudent ?? (studying.length > 0 && !isWorking)
  const graduation = [facts.graduation, ...studying.map(({ end }) => end)].filter(date => date >= today.slice(0, 7)).sort()[0] ?? ''
  const monthsLeft = graduation ? monthsOf({ start: today, end: graduation }, today) - 1 : 0
  const degree = levels.findLast(level => schooling.some(one => one.level === level)) ?? ''
  /** Still on the way to an exam for universities; whoever learns a trade at school has a major. */
  const isPupil = isStudent && degree === '高中' && schooling.every(({ major }) => !major)
  const needed = degreeFor(job)
  const isEducated = !needed || levels.indexOf(degree) >= levels.indexOf(needed)
  const required = plan.required.find(({ jobs }) => jobs.includes(facts.job))
  const studies = studiesFor(job, schooling, !!required?.isClosed)

  // Skills, and the line that shows each best
  const strength = (line: string) => plan.skills.filter(({ words }) => tellsOf(line, words)).length * 2 + (hasFigure(line) ? 3 : 0) + Math.min(line.match(/\d+/g)?.length ?? 0, 3)
  const best = (lines: string[]) => [...lines].sort((a, b) => strength(b) - strength(a))[0] ?? ''
  const learned = [...named, ...certificates, ...schooling.map(({ major }) => major)]
  const skills = plan.skills.map(({ name, words }) => {
    const shown = experiences.flatMap((experience): Found[] => {
      const line = best(experience.lines.filter(line => tellsOf(line, words)))
      return line || tellsOf(`${experience.role}，${experience.place}`, words) ? [{ experience, line }] : []
    }).sort((a, b) => strength(b.line) - strength(a.line))[0]
    return { name, shown, listed: learned.find(text => tellsOf(text, words)) }
  })

  // Work, as far as it is the same
  const titles = roleWords(job)
  const skillsIn = ({ kind, place, role, lines }: Experience) =>
    plan.skills.filter(({ words }) => [kind === 'project' ? place : '', role, ...lines].some(line => tellsOf(line, words))).length
  const relationTo = (experience: Experience) => {
    const meant = jobMeant(experience.role)
    const steps = meant ? stepsTo(job, meant) : Infinity
    // "机械工程师" has a word of software jobs, too.
    const isOfKind = !meant || meant.nameOne === job.nameOne || meant.nameThree.includes('实习')
    if (steps === 0 || (isOfKind && titles.some(word => experience.role.includes(word))))
      return '同岗'
    // Who has served knows what guarding others takes, whatever their rank was called.
    const hasServed = job.nameTwo === '公共安全' && /部队|武警|消防|服役/.test(`${experience.place}${experience.role}`)
    return steps === 1 || hasServed || skillsIn(experience) >= 2 ? '沾边' : '不相关'
  }
  // Who does the very job as a volunteer has practice in it.
  const isPractice = ({ kind, role }: Experience) => kind === 'work' || (kind === 'activity' && jobMeant(role) === job)
  const work = experiences.filter(isPractice).map(experience => ({
    experience,
    relation: relationTo(experience),
    months: monthsOf(experience, today),
    proof: best(experience.lines),
  }))
  const projects = experiences.filter(({ kind }) => kind === 'project').map(experience => ({ experience, isRelated: skillsIn(experience) > 0, proof: best(experience.lines) })).sort((a, b) => Number(b.isRelated) - Number(a.isRelated) || strength(b.proof) - strength(a.proof))
  const activities = experiences.filter(({ kind }) => kind === 'activity').map(experience => ({ experience, proof: best(experience.lines) })).sort((a, b) => strength(b.proof) - strength(a.proof))

  // Certificates
  const isHeld = (certificate: string) => certificates.concat(named).some(text => tellsOf(text, callings(certificate)))
  const useful = [...new Set(plan.useful)].filter(name => name !== required?.name)
  const isAward = (name: string) => /奖|优秀|荣誉|称号|竞赛|大赛|冠军|亚军|季军|第.名|标兵|先进/.test(name)
  const others = certificates.filter(text => text && !isAward(text) && ![required?.name ?? '', ...useful].some(name => name && tellsOf(text, callings(name))))
  /** Whoever has had this very job has passed every gate, whatever they once studied. */
  const before = isStudent ? [] : experiences.filter(({ kind, role }) => kind === 'work' && !isTraining(role) && (role.includes(facts.job) || jobMeant(role) === job))
  const isShut = !!required?.isClosed && studies?.relation === '远' && !isHeld(required.name) && !before.length

  // Interests
  const letters = [...lettersOfJob(job)] as Interest[]
  const order = ranked(scores)

  return {
    job,
    plan,
    isStudent,
    isPupil,
    isBetweenJobs:
      !isStudent && work.every(({ experience }) => experience.end),
    /** They have the job now, or have had it. */
    isThere: before.some(({ end }) => !end),
    wasThere: before.length > 0 && before.every(({ end }) => end),
    /** The last one has ended within a year: nothing has changed since. */
    hasJustLeft: before.some(({ end }) => end && monthsOf({ start: end, end: today }, today) <= 12),
    /** What they have worked as, by the names that jobs have here. */
    hasBeen: new Set(work.map(({ experience: { role } }) => jobMeant(role)?.nameThree)),
    monthsLeft,
    graduation,
    degree,
    needed,
    isEducated,
    studies,
    isShut,
    skills,
    work,
    projects,
    activities,
    certificates: { required, isHeld, useful, held: useful.filter(isHeld), others },
    interests: {
      letters,
      order,
      isFlat: isFlat(scores),
      highest: Math.max(...interests.map(letter => scores[letter])),
    },
    stage: !isStudent
      ? before.some(({ end }) => !end)
        ? '在'
        : before.length
          ? '回'
          : work.some(({ relation }) => relation !== '不相关') || !plan.stages.some(({ stage }) => stage === '外')
            ? '职'
            : '外'
      : isPupil || !graduation || monthsLeft >= 24
        ? '早'
        : monthsLeft >= 12
          ? '中'
          : '末',
  }
}
export type Findings = ReturnType<typeof findingsOf>
