import type { AxisKey } from '@domain/career/report'
import type { Interest } from '@domain/personality/scoring'
import type { Job } from '@domain/tables/jobs'
import type { Experience, ReportFacts } from './facts'
import { ranked } from '@domain/personality/scoring'
import { interestOf } from '../../personality/report'
import { jobAt, jobMeant } from '../../professions/professions'
import { jobEntries } from '../library'
import { goalOf, levels } from './facts'
import { certificateFor, isSameWork } from './rules'

interface Score { score: number, counted: string }

export const rightOf = ({ questions, answers }: ReportFacts['tests'][number]) => questions.filter(({ right }, index) => answers[index] === right).length

/** So many in words that count things: 两样, 三样. */
const many = (count: number) => ['零', '一', '两', '三', '四', '五', '六', '七', '八', '九', '十'][count] ?? String(count)

/** Adds up points and says what each was for. */
function sum(nothing: string, ...rows: [what: string, points: number][]): Score {
  const given = rows.filter(([, points]) => points > 0)
  return {
    score: given.reduce((sum, [, points]) => sum + points, 0),
    counted: given.map(([what, points]) => `${what}，${points}分`).join('；') || nothing,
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
    counted: `三份测验各十题，答对${right.join('、')}题`,
  }
}

/** The interest that the job uses most, or else the strongest: nobody knows what other jobs use. */
function character({ job, interests }: ReportFacts): Score {
  const wanted = jobEntries().get(job)?.letters[0] as Interest | undefined
  const letter = wanted ?? ranked(interests)[0]
  const { name } = interestOf(letter)
  const score = interests[letter]
  return { score, counted: wanted ? `${job}最用得上${name}，你的${name}是${score}分` : `最强的兴趣是${name}，${score}分` }
}

/** "注会过了4门" isn't there yet, nor is "教资笔试已过". */
const isUnderway = (name: string) => /过了?.{0,12}[门科]|(?:笔试|客观题)已?通?过|还差|在考|备考|准备|报名/.test(name)
/** 焊工技能大赛二等奖 and 湖南二建先进个人 allow nobody to do a job. */
const isPrize = (name: string) => /[奖赛]|优秀|先进/.test(name)

/** The certificate that the job can't be done without, and how the resume calls it. */
export function certificateIn(facts: ReportFacts) {
  const required = certificateFor(goalOf(facts))
  // Who may teach the smallest may not teach at a school yet.
  const isShort = (text: string) => required?.name === '中小学教师资格证' && text.includes('幼')
  const held = facts.certificates.find(text =>
    !isUnderway(text) && !isPrize(text) && !isShort(text) && required?.callings.some(calling => text.includes(calling)))
  return { required, held }
}

function papers(facts: ReportFacts): Score {
  const { required, held } = certificateIn(facts)
  const others = facts.certificates.filter(text => text && text !== held && !isUnderway(text)).length
  return sum(
    '简历里没写证书',
    // 护考已过 says it by itself.
    [`${held?.includes('过') ? '' : '有'}${held}`, held ? 60 : 0],
    [`${held ? '还' : ''}写了${many(others)}样证书或奖项`, Math.min(others * 20, required ? 40 : 100)],
  )
}

/** Interns are called after what they learn. */
const training = /实习生?|见习生?|学徒/

const isBegun = ({ kind, start }: Experience, today: string) => kind === 'work' && start <= today

/** Somebody's work in a job, and their internships in it. */
function worksAs({ experiences, today }: ReportFacts, wanted: Job) {
  return experiences.filter((work) => {
    const { place, role } = work
    const title = role.replace(training, '')
    // Many are called no more than 学徒: the place says of what.
    const job = isBegun(work, today) && (title ? jobAt(place, title) : jobMeant(place))
    // A 律师助理 isn't a 律师 yet, nor a 监理员 a 监理工程师. A 行政助理 does what a 行政专员 does.
    const isHelper = /助[理手]$|帮[厨工]$/.test(title) && !/助理$|员$/.test(wanted.nameThree)
    const lacksExam = title.endsWith('员') && wanted.nameThree.endsWith('师') && !!certificateFor(wanted)
    return job && !isHelper && !lacksExam && isSameWork(job, wanted)
  })
}

function monthsOf(works: Experience[], today: string) {
  const count = (date: string) => Number(date.slice(0, 4)) * 12 + Number(date.slice(5, 7) || 1)
  return works
    .filter(({ start }) => start)
    .reduce((sum, { start, end }) => sum + Math.max(1, count(end || today) - count(start) + 1), 0)
}

/** For how many years somebody has had a job, or `undefined` where they haven't yet. */
export function yearsAs(facts: ReportFacts, job: Job) {
  const works = worksAs(facts, job).filter(({ role }) => !training.test(role))
  return works.length ? monthsOf(works, facts.today) / 12 : undefined
}

const called = (works: Experience[]) => [...new Set(works.map(({ place, role }) => role || place))].join('、')
const spanOf = (months: number) => months < 12 ? `${many(months)}个月` : `${many(Math.floor(months / 12))}年`

/** What is written about skills: whether they are enough, those who hire decide. */
function abilities(facts: ReportFacts): Score {
  const count = facts.skills.length
  const works = worksAs(facts, goalOf(facts))
  return sum(
    '简历里还没列技能',
    [`列了${count > 4 ? '四样以上' : `${many(count)}样`}技能`, Math.min(count * 20, 80)],
    [`做过${called(works)}`, works.length ? 20 : 0],
  )
}

function projects({ experiences }: ReportFacts): Score {
  const count = (wanted: Experience['kind']) => experiences.filter(({ kind }) => kind === wanted).length
  return sum(
    '简历里没有项目',
    [`${many(count('project'))}个项目`, Math.min(count('project') * 40, 80)],
    [`${many(count('activity'))}段活动经历`, Math.min(count('activity') * 10, 20)],
  )
}

/** Half is for having worked at all. Years of other work are no practice in this one. */
function practice(facts: ReportFacts): Score {
  const { experiences, isStudent, today } = facts
  const works = worksAs(facts, goalOf(facts))
  const months = monthsOf(works, today)
  return sum(
    isStudent ? '简历里没有实习' : '简历里没有工作经历',
    ['有工作或实习经历', experiences.some(one => isBegun(one, today)) ? 50 : 0],
    [`其中做${called(works)}${spanOf(months)}`, Math.min(months * 5, 50)],
  )
}

export function scoresOf(facts: ReportFacts): Record<AxisKey, Score> {
  const degree = degreeOf(facts)
  return {
    eduCompSc: sum('简历里没写学历', [`学历按${degreeSaid(degree)}算`, pointsOfDegree[degree] ?? 0]),
    cogSc: knowledge(facts),
    careePerSc: character(facts),
    cvSc: { score: facts.resumeScore, counted: '简历评估打的分' },
    profSkillSc: abilities(facts),
    certSc: papers(facts),
    projCompSc: projects(facts),
    internCompSc: practice(facts),
  }
}
