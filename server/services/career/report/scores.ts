import type { AxisKey } from '@domain/career/report'
import type { Experience, ReportFacts } from './facts'
import { many } from '@domain/career/report'
import { isKindOf, jobAt, stepsTo } from '../../professions/professions'
import { jobEntries, lettersOfJob } from '../library'
import { goalOf, isPupil, levels } from './facts'
import { certificateFor, skillWords } from './rules'
import { hasFigure, tellsOf } from './words'

interface Score { score: number, counted: string }

export const rightOf = ({ questions, answers }: ReportFacts['tests'][number]) => questions.filter(({ right }, index) => answers[index] === right).length

/** Adds up points and says what each was for. */
function sum(nothing: string, ...rows: [string, number][]): Score {
  const given = rows.filter(([, points]) => points > 0)
  return {
    score: Math.min(100, given.reduce((sum, [, points]) => sum + points, 0)),
    counted: given.map(([name, points]) => `${name}${points}`).join('，') || nothing,
  }
}

/** The highest that somebody has, or is about to have. */
export const degreeOf = ({ schooling }: ReportFacts) => levels.findLast(one => schooling.some(({ level }) => level === one)) ?? ''
/** Schools of trades count like those that lead to a university. */
export const degreeSaid = (degree: string) => degree === '高中' ? '高中阶段' : degree

const pointsOfDegree: Record<string, number> = { 初中: 25, 高中: 40, 大专: 60, 本科: 75, 硕士: 88, 博士: 95 }

function knowledge({ tests }: ReportFacts): Score {
  const right = tests.map(rightOf)
  const all = tests.reduce((sum, { questions }) => sum + questions.length, 0)
  return {
    score: Math.round(right.reduce((sum, count) => sum + count, 0) / Math.max(all, 1) * 100),
    counted: `三次测验答对${right.join('、')}题`,
  }
}

function character(facts: ReportFacts): Score {
  const { interests, job } = facts
  const letters = [...lettersOfJob(goalOf(facts))] as (keyof typeof interests)[]
  const weights = [3, 2, 1].slice(0, letters.length)
  const average = letters.reduce((sum, letter, index) => sum + interests[letter] * weights[index], 0)
    / weights.reduce((sum, weight) => sum + weight, 0)
  const score = Math.round(average / Math.max(...Object.values(interests), 1) * 100)
  return {
    score,
    counted: `${jobEntries().has(job) ? job : '这类工作'}用到的${many(letters.length)}样兴趣，平均有你最强那样的${score}%`,
  }
}

const isAward = (name: string) => /奖|优秀|荣誉|称号|竞赛|大赛|冠军|亚军|季军|第.名|标兵|先进|残疾/.test(name)
/** "注会过了4门" isn't there yet. */
const isUnderway = (name: string) => /过了?.{0,3}[门科]|还差|在考|备考/.test(name)

/** The certificate that the job can't be done without, and how the resume calls it. */
export function certificateIn(facts: ReportFacts) {
  const { certificates, skills } = facts
  // Pupils have years to go until then.
  const required = isPupil(facts) ? undefined : certificateFor(goalOf(facts))
  // Who may teach the smallest may not teach at a school yet.
  const isShort = (text: string) => required?.name === '中小学教师资格证' && text.includes('幼')
  // Some name theirs among their skills: "高级电工", but not "焊接".
  const papers = [...certificates, ...skills.filter(text => /[证级师考甲乙]|资格|执照|教资|^[A-Z]{3}/.test(text))]
  const held = required
    && papers.find(text => !isUnderway(text) && !isShort(text) && tellsOf(text, required.callings))
  return { required, held }
}

function papers(facts: ReportFacts): Score {
  const { required, held } = certificateIn(facts)
  const others = facts.certificates.filter(text => text && text !== held && !isAward(text)).length
  return sum(
    '',
    required ? held ? [held, 80] : [`${required.name}还没写进简历`, 20] : ['起点', 50],
    [`${required ? '其他' : ''}证书${many(others)}张`, Math.min(others * 10, 20)],
  )
}

const figuresIn = ({ lines }: Experience) => lines.filter(hasFigure).length

function monthsOf({ start, end }: Experience, today: string) {
  const count = (date: string) => Number(date.slice(0, 4)) * 12 + Number(date.slice(5, 7) || 1)
  return start ? Math.max(1, count(end || today) - count(start) + 1) : 0
}
const spanOf = (months: number) => months < 12 ? `${many(months)}个月` : months < 24 ? '一年多' : `${many(Math.floor(months / 12))}年`

/** Interns are called after what they learn. */
const training = /实习生?|见习生?|学徒/

/** The work that has the name of the wanted job, or else the latest. */
export function workIn(facts: ReportFacts) {
  const goal = goalOf(facts)
  const isBegun = ({ kind, start }: Experience) => kind === 'work' && start <= facts.today
  const works = facts.experiences.filter(isBegun).map((work) => {
    const job = jobAt(work.place, work.role.replace(training, ''))
    // A 律师助理 works for a 律师, and a 监理员 for a 监理工程师.
    const isBelow = /助理|助手|^副|兵$/.test(work.role) || (/[工员手]$/.test(work.role) && goal.nameThree.endsWith('师'))
    return {
      ...work,
      name: work.role || work.place || '一份工作',
      isGoal: !!job && !isBelow && isKindOf(job, goal),
      isTraining: training.test(work.role),
      // A name near the wanted one proves it, or a line that tells of what the job takes.
      isNear: (!!job && stepsTo(goal, job) <= 2) || work.lines.some(line => tellsOf(line, skillWords(goal))),
    }
  })
  return works.sort((a, b) =>
    Number(b.isGoal) - Number(a.isGoal) || Number(b.isNear) - Number(a.isNear) || b.start.localeCompare(a.start))[0]
}

/** What is written about skills: whether they are enough, those who hire decide. */
function abilities(facts: ReportFacts): Score {
  const { skills, experiences } = facts
  const work = workIn(facts)
  const figures = experiences.filter(({ kind }) => kind !== 'activity').reduce((sum, one) => sum + figuresIn(one), 0)
  return sum(
    '简历里还没列技能',
    [`做过${work?.name}`, work?.isGoal ? 40 : work?.isNear ? 20 : 0],
    [`列了${many(skills.length)}样技能`, Math.min(skills.length * 10, 30)],
    [`${many(figures)}句写了数字`, Math.min(figures * 5, 20)],
  )
}

function projects({ experiences }: ReportFacts): Score {
  const activities = experiences.filter(({ kind }) => kind === 'activity').length
  return sum(
    '简历里没有项目',
    ...experiences
      .filter(({ kind }) => kind === 'project')
      .map((one): [string, number] => [one.place ? `“${one.place}”` : '没写名字的项目', figuresIn(one) ? 40 : 30]),
    [`${many(activities)}段活动经历`, Math.min(activities * 10, 20)],
  )
}

function practice(facts: ReportFacts): Score {
  const work = workIn(facts)
  if (!work)
    return { score: 0, counted: facts.isStudent ? '简历里没有实习' : '简历里没有工作经历' }
  const months = monthsOf(work, facts.today)
  return sum(
    '',
    [
      months ? `${work.name}做了${spanOf(months)}` : work.name,
      work.isGoal ? 50 + Math.min(months * 4, 40) : 35 + (work.isNear ? Math.min(Math.round(months / 5), 25) : 0),
    ],
    ['写了数字', figuresIn(work) ? 10 : 0],
  )
}

export function scoresOf(facts: ReportFacts): Record<AxisKey, Score> {
  const degree = degreeOf(facts)
  return {
    eduCompSc: sum('简历里没写学历', [`${degreeSaid(degree)}学历`, pointsOfDegree[degree] ?? 0]),
    cogSc: knowledge(facts),
    careePerSc: character(facts),
    cvSc: { score: facts.resumeScore, counted: '选用简历时的简历评估' },
    profSkillSc: abilities(facts),
    certSc: papers(facts),
    projCompSc: projects(facts),
    internCompSc: practice(facts),
  }
}
