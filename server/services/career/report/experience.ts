import type { Job } from '@domain/tables/jobs'
import type { Experience, ReportFacts } from './facts'
import type { Plan } from './rules'
import { armed, jobAt, jobMeant, stepsTo } from '../../professions/professions'
import { roleWords, schoolsOf, workplaces } from './rules'

/** Years and days are no measure of what somebody has done; "三个账户" counts as well as "3个账户". */
export const hasFigure = (line: string) =>
  /\d|[二两三四五六七八九十百千万]多?[个家位人次件张份篇场道部条台套]/.test(
    line.replace(/(?:19|20)\d\d(?:\s*[年./-]\s*\d{1,2})?(?:\s*[月./-]\s*\d{1,2}日?)?|\d{1,2}月/g, ''),
  )

const escaped = (word: string) => word.replace(/[.*+?^${}()|[\]\\]/g, '\\$&')
/** "Go" isn't in "Google", nor "Java" in "JavaScript"; but "SQL" is in "MySQL". */
const pattern = (word: string) => /^[a-z]+$/i.test(word)
  ? word.length < 4 && !['SQL', 'CAD'].includes(word) ? `(?<![a-z])${word}(?![a-z])` : word === 'Java' ? 'Java(?!Script)' : word
  : escaped(word).replace('…', '.{0,8}')
const matchers = new Map<string, RegExp>()
/** "上…课" has room for what stands between. */
function matcher(word: string) {
  const known = matchers.get(word) ?? new RegExp(pattern(word), 'i')
  matchers.set(word, known)
  return known
}
const denial = /没有?学过|没用过|没接触|不会|不熟|不懂|零基础/
/** Nobody has learned to handle complaints by having none. */
const noComplaints = /(?:零|无|没有?)(?:(?!处理|解决)[^，。；,;！!]){0,6}投诉过?/g
/** Whether a text tells of one of the words, and doesn't deny it. */
export const tellsOf = (text: string, words: string[]) =>
  text.replace(noComplaints, '').split(/[，。；,;！!]/).some(part => !denial.test(part) && words.some(word => matcher(word).test(part)))

export function monthsOf({ start, end }: Pick<Experience, 'start' | 'end'>, today: string) {
  const count = (date: string) => Number(date.slice(0, 4)) * 12 + Number(date.slice(5, 7) || 1)
  return start ? Math.max(1, count(end || today) - count(start) + 1) : 1
}

/** Those who learn a job haven't had it yet. */
export const isTraining = (role: string) => /实习|见习|学徒|志愿|义务/.test(role)

const helpers = /助理(?!工程师|会计师|经济师|研究员|教授)|助手/
/** Some do by hand what others plan. */
const workers = /(?<![高总])工$|工人$|[手兵农民]$|养.?[员人户]$|监理员$/
const planners = /工程师$|^(?:施工员|农艺师|畜牧师|水产养殖技术员)$/
/** Who helps somebody of a job, or works for them, hasn't had it: 律师助理 is no 律师, a miner no engineer. */
export const isHelping = (role: string, { nameThree }: Job) =>
  (helpers.test(role) && !/助/.test(nameThree)) || (workers.test(role) && planners.test(nameThree))

const tutoring = /培训|辅导|补习|托管|家教|琴行|画室|工作室|教育(?:科技|咨询)/
/** What somebody has worked as: tutors at no school. */
export function jobOf({ place, role }: Experience) {
  const job = jobAt(place, role)
  const isTutor = tutoring.test(place) && /^(?:中学|学前与小学|艺术与体育)教育$/.test(job?.nameTwo ?? '')
  return isTutor ? undefined : job
}

/** How much a line says for such a job: first by the skills that it tells of, then by its figures. */
const strengthFor = ({ skills }: Plan) => (line: string) => {
  const fitting = skills.filter(({ words }) => tellsOf(line, words)).length
  return (fitting ? 10 : 0) + fitting * 2 + (hasFigure(line) ? 3 : 0) + Math.min(line.match(/\d+/g)?.length ?? 0, 3)
}

function bestLine(lines: string[], plan: Plan) {
  const strength = strengthFor(plan)
  return [...lines].sort((a, b) => strength(b) - strength(a))[0] ?? ''
}

/** How many of the skills that a job takes somebody has used there. */
const skillsIn = ({ kind, place, role, lines }: Experience, { skills }: Plan) =>
  skills.filter(({ words }) => [kind === 'project' ? place : '', role, ...lines].some(line => tellsOf(line, words))).length

interface Found { experience: Experience, line: string }

/** Each skill that the job takes, with the line that shows it best, or the place where it is only named. */
export function skillsFor(plan: Plan, { experiences, skills, certificates, schooling }: ReportFacts) {
  const strength = strengthFor(plan)
  const learned = [...skills, ...certificates, ...schooling.map(({ major }) => major)]
  return plan.skills.map(({ name, words }) => {
    const shown = experiences.flatMap((experience): Found[] => {
      const line = bestLine(experience.lines.filter(line => tellsOf(line, words)), plan)
      // What a company is called says nothing about the work there, but a project is called after its own.
      const title = experience.kind === 'project' ? `${experience.role}，${experience.place}` : experience.role
      return line || tellsOf(title, words) ? [{ experience, line }] : []
    }).sort((a, b) => strength(b.line) - strength(a.line))[0]
    return { name, shown, listed: learned.find(text => tellsOf(text, words)) }
  })
}

/** Cooks and carers, or nurses and chemists, share a category and little else. */
const mixed = ['生活服务', '医疗健康', '公共事业', '农林食品']

/** How near what somebody has done is to a job. */
function relationTo(job: Job, plan: Plan, experience: Experience) {
  const { place, role } = experience
  const meant = jobOf(experience)
  const steps = meant ? stepsTo(job, meant) : Infinity
  const isHelper = isHelping(role, job)
  const isCalledSo = !isHelper && roleWords(job).some(word => role.includes(word))
  // 客服 and 电商运营 share the words of their category, and are different work.
  const isOfGroup = !meant || meant.nameTwo === job.nameTwo || steps < 2 || meant.nameThree.includes('实习')
  if ((!isHelper && steps === 0) || (isCalledSo && isOfGroup))
    return '同岗'
  const isOfKind = meant?.nameOne === job.nameOne && !mixed.includes(job.nameOne)
  // Who has served knows what guarding others takes, whatever their rank was called.
  const hasServed = job.nameTwo === '公共安全' && armed.test(`${place}${role}`)
  // In "某某律师事务所" one sees lawyers at work, whatever one's own job is.
  const places = [job.nameThree, ...workplaces(job), ...meant ? [] : schoolsOf(job)]
  const isAmongThem = places.some(word => place.includes(word))
  const areResearchers = [job, meant].every(one => one?.nameThree.endsWith('研究员'))
  const isLike = isHelper
    ? role.includes(job.nameThree.replace(/师$/, ''))
    : areResearchers || (!meant && !!role && job.nameThree.endsWith(role))
  const isNear = steps <= 2 || (meant && stepsTo(meant, job) <= 2) || (isCalledSo && isOfKind)
    || hasServed || isAmongThem || isLike
  return isNear || skillsIn(experience, plan) >= 2 ? '沾边' : '不相关'
}

export function workFor(job: Job, plan: Plan, { experiences, today }: ReportFacts) {
  // Who does the very job as a volunteer has practice in it.
  const isPractice = ({ kind, role }: Experience) => kind === 'work' || (kind === 'activity' && jobMeant(role) === job)
  return experiences.filter(isPractice).map(experience => ({
    experience,
    relation: relationTo(job, plan, experience),
    months: monthsOf(experience, today),
    proof: bestLine(experience.lines, plan),
  }))
}

/** Projects or activities, those that speak most for the job first. */
function strongest(kind: Experience['kind'], plan: Plan, { experiences }: ReportFacts) {
  const strength = strengthFor(plan)
  return experiences
    .filter(one => one.kind === kind)
    .map(experience => ({ experience, proof: bestLine(experience.lines, plan) }))
    .sort((a, b) => strength(b.proof) - strength(a.proof))
}

export const activitiesFor = (plan: Plan, facts: ReportFacts) => strongest('activity', plan, facts)

export const projectsFor = (plan: Plan, facts: ReportFacts) =>
  strongest('project', plan, facts)
    .map(one => ({ ...one, isRelated: skillsIn(one.experience, plan) > 0 }))
    .sort((a, b) => Number(b.isRelated) - Number(a.isRelated))
