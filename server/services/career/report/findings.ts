import type { Interest } from '@domain/personality/scoring'
import type { Experience, ReportFacts, Schooling } from './facts'
import { interests, isFlat, ranked } from '@domain/personality/scoring'
import { jobs } from '@domain/tables/jobs'
import { jobMeant } from '../../professions/professions'
import { fits, lettersOfJob, majorEntries, subjectNamed, subjectsOf } from '../library'
import { levels } from './facts'
import { callings, degreeFor, planFor, roleWords } from './rules'

/** Years and days are no measure of what somebody has done. */
export const hasFigure = (line: string) => /\d/.test(line.replace(/(?:19|20)\d\d(?:\s*[年./-]\s*\d{1,2})?(?:\s*[月./-]\s*\d{1,2}日?)?|\d{1,2}月/g, ''))

const escaped = (word: string) => word.replace(/[.*+?^${}()|[\]\\]/g, '\\$&')
/** "Go" isn't in "Google", nor "Java" in "JavaScript"; but "SQL" is in "MySQL". */
const matcher = (word: string) => /^[a-z]+$/i.test(word)
  ? new RegExp(word.length < 4 && !['SQL', 'CAD'].includes(word) ? `(?<![a-z])${word}(?![a-z])` : word === 'Java' ? 'Java(?!Script)' : word, 'i')
  : new RegExp(escaped(word), 'i')
const denial = /没有?学过|没用过|没接触|不会|不熟|不懂|零基础/
/** Whether a text tells of one of the words, and doesn't deny it. */
export const tellsOf = (text: string, words: string[]) =>
  text.split(/[，。；,;！!]/).some(part => !denial.test(part) && words.some(word => matcher(word).test(part)))

export function monthsOf({ start, end }: Pick<Experience, 'start' | 'end'>, today: string) {
  const count = (date: string) => Number(date.slice(0, 4)) * 12 + Number(date.slice(5, 7) || 1)
  return start ? Math.max(1, count(end || today) - count(start) + 1) : 1
}

/** "护理学（中外合作）" is known as "护理学", "护理" as the nearest name that begins so. */
function knownMajor(name: string) {
  const plain = name.replace(/[（(].*?[）)]/g, '').trim()
  return plain.length < 2 ? undefined : subjectNamed(1, plain) ?? subjectNamed(1, `${plain}学`) ?? subjectsOf(1).find(({ name }) => name.startsWith(plain))
}

export type Relation = '对口' | '相近' | '远' | ''

function relationOf(major: string, job: string): Relation {
  const known = knownMajor(major)
  if (!known)
    return ''
  if (fits(known.name, job))
    return '对口'
  const classOf = (name: string) => subjectNamed(1, name)?.parents[1]
  const fitting = [...majorEntries().keys()].filter(name => fits(name, job))
  return fitting.some(name => classOf(name) === known.parents[1]) ? '相近' : '远'
}

const order: Relation[] = ['对口', '相近', '远', '']

/** The studies that speak most for the job, the latest first. */
function studiesFor(job: string, schooling: Schooling[]) {
  const studies = schooling.filter(({ major, level }) => major && level !== '高中').map(one => ({ ...one, relation: relationOf(one.major, job) }))
  return studies.sort((a, b) => order.indexOf(a.relation) - order.indexOf(b.relation) || b.end.localeCompare(a.end))[0]
}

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
  const needed = degreeFor(job)
  const isEducated = !needed || levels.indexOf(degree) >= levels.indexOf(needed)
  const studies = studiesFor(facts.job, schooling)

  // Skills, and the line that shows each best
  const strength = (line: string) => plan.skills.filter(({ words }) => tellsOf(line, words)).length * 2 + (hasFigure(line) ? 3 : 0) + Math.min(line.match(/\d+/g)?.length ?? 0, 3)
  const best = (lines: string[]) => [...lines].sort((a, b) => strength(b) - strength(a))[0] ?? ''
  const skills = plan.skills.map(({ name, words }) => {
    const shown = experiences.flatMap((experience): Found[] => {
      const line = best(experience.lines.filter(line => tellsOf(line, words)))
      return line || tellsOf(`${experience.role}，${experience.place}`, words) ? [{ experience, line }] : []
    }).sort((a, b) => strength(b.line) - strength(a.line))[0]
    return { name, shown, listed: named.concat(certificates).find(text => tellsOf(text, words)) }
  })

  // Work, as far as it is the same
  const titles = roleWords(job)
  const isSameWork = ({ role }: Experience) => {
    // "机械工程师" has a word of software jobs, too.
    const meant = jobMeant(role)
    return titles.some(word => role.includes(word)) && (!meant || meant.nameOne === job.nameOne || meant.nameThree.includes('实习'))
  }
  const skillsIn = ({ role, lines }: Experience) =>
    plan.skills.filter(({ words }) => [role, ...lines].some(line => tellsOf(line, words))).length
  const work = experiences.filter(({ kind }) => kind === 'work').map(experience => ({
    experience,
    relation: isSameWork(experience) ? '同岗' as const : skillsIn(experience) >= 2 ? '沾边' as const : '不相关' as const,
    months: monthsOf(experience, today),
    proof: best(experience.lines),
  }))
  const projects = experiences.filter(({ kind }) => kind === 'project').map(experience => ({ experience, isRelated: skillsIn(experience) > 0, proof: best(experience.lines) })).sort((a, b) => Number(b.isRelated) - Number(a.isRelated) || strength(b.proof) - strength(a.proof))
  const activities = experiences.filter(({ kind }) => kind === 'activity').map(experience => ({ experience, proof: best(experience.lines) })).sort((a, b) => strength(b.proof) - strength(a.proof))

  // Certificates
  const isHeld = (certificate: string) => certificates.concat(named).some(text => tellsOf(text, callings(certificate)))
  const required = plan.required.find(({ jobs }) => jobs.includes(facts.job))
  const useful = [...new Set(plan.useful)].filter(name => name !== required?.name)
  const isAward = (name: string) => /奖|优秀|荣誉|称号|竞赛|大赛|冠军|亚军|季军|第.名|标兵|先进/.test(name)
  const others = certificates.filter(text => text && !isAward(text) && ![required?.name ?? '', ...useful].some(name => name && tellsOf(text, callings(name))))
  /** Whoever has had this very job has passed every gate, whatever they once studied. */
  const before = isStudent ? [] : experiences.filter(({ kind, role }) => kind === 'work' && (role.includes(facts.job) || jobMeant(role) === job))
  const isShut = !!required?.isClosed && studies?.relation === '远' && !isHeld(required.name) && !before.length

  // Interests
  const letters = [...lettersOfJob(job)] as Interest[]
  const order = ranked(scores)

  return {
    job,
    plan,
    isStudent,
    isBetweenJobs:
      !isStudent && (work.length ? work.every(({ experience }) => experience.end) : facts.isStudent === undefined),
    /** They have the job now, or have had it. */
    isThere: before.some(({ end }) => !end),
    wasThere: before.length > 0 && before.every(({ end }) => end),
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
      : degree === '高中' || !graduation || monthsLeft >= 24
        ? '早'
        : monthsLeft >= 12
          ? '中'
          : '末',
  }
}
export type Findings = ReturnType<typeof findingsOf>
