import type { AxisKey } from '@domain/career/report'
import type { Interest } from '@domain/personality/scoring'
import type { Job } from '@domain/tables/jobs'
import type { Experience, ReportFacts } from './facts'
import { strongestFirst } from '@domain/personality/scoring'
import { interestOf } from '../../personality/report'
import { jobAt, jobMeant } from '../../professions/jobsMeant'
import { jobEntries } from '../library'
import { degreeLevels, goalJob } from './facts'
import { isSameWork, requiredCertificate } from './rules'

interface Score { score: number, counted: string }

export const countRight = ({ questions, answers }: ReportFacts['tests'][number]) =>
  questions.filter(({ right }, index) => answers[index] === right).length

/** A number in words, as in 两样 and 三样. */
const numberWord = (count: number) => ['零', '一', '两', '三', '四', '五', '六', '七', '八', '九', '十'][count] ?? String(count)

/** Adds up points and lists what each is for. */
function sumPoints(emptyText: string, ...rows: [what: string, points: number][]): Score {
  const earned = rows.filter(([, points]) => points > 0)
  return {
    score: earned.reduce((sum, [, points]) => sum + points, 0),
    counted: earned.map(([what, points]) => `${what}，${points}分`).join('；') || emptyText,
  }
}

/** The user's highest degree, whether finished or not. */
export const highestDegreeOf = ({ schooling }: ReportFacts) => degreeLevels.findLast(degree => schooling.some(({ level }) => level === degree)) ?? ''
/** 高中 includes vocational schools of the same level. */
export const degreeName = (degree: string) => degree === '高中' ? '高中阶段' : degree

const pointsOfDegree: Record<string, number> = { 初中: 25, 高中: 40, 大专: 60, 本科: 75, 硕士: 88, 博士: 95 }

function scoreKnowledge({ tests }: ReportFacts): Score {
  const right = tests.map(countRight)
  const questionCount = tests.reduce((sum, { questions }) => sum + questions.length, 0)
  return {
    score: Math.round(right.reduce((sum, count) => sum + count, 0) / Math.max(questionCount, 1) * 100),
    counted: `三份测验各十题，答对${right.join('、')}题`,
  }
}

/**
 * The score of the interest that is most important for the job. If that interest is unknown, the user's highest score.
 */
function scoreCharacter({ job, interests }: ReportFacts): Score {
  const wanted = jobEntries().get(job)?.letters[0] as Interest | undefined
  const letter = wanted ?? strongestFirst(interests)[0]
  const { name } = interestOf(letter)
  const score = interests[letter]
  return { score, counted: wanted ? `${job}最用得上${name}，你的${name}是${score}分` : `最强的兴趣是${name}，${score}分` }
}

/** Certificates that aren't finished yet: "注会过了4门", "教资笔试已过". */
const isUnderway = (name: string) => /过了?.{0,12}[门科]|(?:笔试|客观题)已?通?过|还差|在考|备考|准备|报名/.test(name)
/** Prizes aren't certificates: 焊工技能大赛二等奖, 湖南二建先进个人. */
const isPrize = (name: string) => /[奖赛]|优秀|先进/.test(name)

/** The certificate that is mandatory for the job, and the matching one in the resume. */
export function certificateStatus(facts: ReportFacts) {
  const required = requiredCertificate(goalJob(facts))
  // A kindergarten teaching certificate doesn't qualify for schools.
  const isForKindergarten = (text: string) => required?.name === '中小学教师资格证' && text.includes('幼')
  const held = facts.certificates.find(text =>
    !isUnderway(text) && !isPrize(text) && !isForKindergarten(text)
    && required?.resumeNames.some(name => text.includes(name)))
  return { required, held }
}

function scoreCertificates(facts: ReportFacts): Score {
  const { required, held } = certificateStatus(facts)
  const others = facts.certificates.filter(text => text && text !== held && !isUnderway(text)).length
  return sumPoints(
    '简历里没写证书',
    // 护考已过 already has a verb, so it needs no 有.
    [`${held?.includes('过') ? '' : '有'}${held}`, held ? 60 : 0],
    [`${held ? '还' : ''}写了${numberWord(others)}样证书或奖项`, Math.min(others * 20, required ? 40 : 100)],
  )
}

/** Removed from titles, so that an internship counts as experience in the job itself. */
const traineeTitle = /实习生?|见习生?|学徒/

const isBegun = ({ kind, start }: Experience, today: string) => kind === 'work' && start <= today

/** Work experience and internships in a job. */
function experienceIn({ experiences, today }: ReportFacts, wanted: Job) {
  return experiences.filter((work) => {
    const { place, role } = work
    const title = role.replace(traineeTitle, '')
    // If the title is only 学徒, the job follows from the company.
    const job = isBegun(work, today) && (title ? jobAt(place, title) : jobMeant(place))
    // A 律师助理 isn't a 律师, and a 监理员 isn't a 监理工程师. But a 行政助理 is like a 行政专员.
    const isHelper = /助[理手]$|帮[厨工]$/.test(title) && !/助理$|员$/.test(wanted.nameThree)
    const lacksExam = title.endsWith('员') && wanted.nameThree.endsWith('师') && !!requiredCertificate(wanted)
    return job && !isHelper && !lacksExam && isSameWork(job, wanted)
  })
}

function monthsOf(works: Experience[], today: string) {
  const count = (date: string) => Number(date.slice(0, 4)) * 12 + Number(date.slice(5, 7) || 1)
  return works
    .filter(({ start }) => start)
    .reduce((sum, { start, end }) => sum + Math.max(1, count(end || today) - count(start) + 1), 0)
}

/** For how many years the user has had a job, without internships; `undefined` if never. */
export function yearsAs(facts: ReportFacts, job: Job) {
  const works = experienceIn(facts, job).filter(({ role }) => !traineeTitle.test(role))
  return works.length ? monthsOf(works, facts.today) / 12 : undefined
}

const titlesOf = (works: Experience[]) => [...new Set(works.map(({ place, role }) => role || place))].join('、')
const durationText = (months: number) => months < 12 ? `${numberWord(months)}个月` : `${numberWord(Math.floor(months / 12))}年`

/** Only counts the skills in the resume. Employers decide whether they are sufficient. */
function scoreAbilities(facts: ReportFacts): Score {
  const count = facts.skills.length
  const works = experienceIn(facts, goalJob(facts))
  return sumPoints(
    '简历里还没列技能',
    [`列了${count > 4 ? '四样以上' : `${numberWord(count)}样`}技能`, Math.min(count * 20, 80)],
    [`做过${titlesOf(works)}`, works.length ? 20 : 0],
  )
}

function scoreProjects({ experiences }: ReportFacts): Score {
  const count = (wantedKind: Experience['kind']) => experiences.filter(({ kind }) => kind === wantedKind).length
  return sumPoints(
    '简历里没有项目',
    [`${numberWord(count('project'))}个项目`, Math.min(count('project') * 40, 80)],
    [`${numberWord(count('activity'))}段活动经历`, Math.min(count('activity') * 10, 20)],
  )
}

/**
 * Scores the user's work experience. Half of the points are for work of any kind, half for experience in the wanted
 * job.
 */
function scorePractice(facts: ReportFacts): Score {
  const { experiences, isStudent, today } = facts
  const works = experienceIn(facts, goalJob(facts))
  const months = monthsOf(works, today)
  return sumPoints(
    isStudent ? '简历里没有实习' : '简历里没有工作经历',
    ['有工作或实习经历', experiences.some(experience => isBegun(experience, today)) ? 50 : 0],
    [`其中做${titlesOf(works)}${durationText(months)}`, Math.min(months * 5, 50)],
  )
}

export function scoresByAxis(facts: ReportFacts): Record<AxisKey, Score> {
  const degree = highestDegreeOf(facts)
  return {
    eduCompSc: sumPoints('简历里没写学历', [`学历按${degreeName(degree)}算`, pointsOfDegree[degree] ?? 0]),
    cogSc: scoreKnowledge(facts),
    careePerSc: scoreCharacter(facts),
    cvSc: { score: facts.resumeScore, counted: '简历评估打的分' },
    profSkillSc: scoreAbilities(facts),
    certSc: scoreCertificates(facts),
    projCompSc: scoreProjects(facts),
    internCompSc: scorePractice(facts),
  }
}
