import type { ReportStage } from '@domain/career/report'
import type { ReportFacts } from './facts'
import type { Findings } from './findings'
import { addMonths, formatDate } from '@domain/dates'
import { examOf } from './rules'

export const monthName = (date: Date) => `${date.getFullYear()}年${date.getMonth() + 1}月`

/** Terms of schools: the months in which they begin and end. */
const terms = [[9, 1], [3, 6]]
/** Less than this is no time for a plan. */
const sixWeeks = 45 * 24 * 3600_000

/** The dates that a report speaks of. */
export function calendar({ today }: ReportFacts, { isStudent, isPupil, stage, graduation }: Findings) {
  const now = new Date(`${today}T00:00:00`)
  const next = (months: number[], after = now) =>
    [1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12]
      .map(count => addMonths(new Date(after.getFullYear(), after.getMonth(), 1), count))
      .find(date => months.includes(date.getMonth() + 1))!
  const [begin, end] = terms
    .flatMap(([begin, end]) => [now.getFullYear(), now.getFullYear() + 1].map(year =>
      [new Date(year - (begin > end ? 1 : 0), begin - 1, 1), new Date(year, end - 1, 15)]))
    .sort(([, one], [, other]) => one.getTime() - other.getTime())
    .find(([, end]) => end.getTime() - now.getTime() >= sixWeeks)!
  const spring = next([3], addMonths(now, 1))
  return {
    now,
    next,
    term: isStudent ? end : addMonths(now, 6),
    year: addMonths(now, 12),
    later: addMonths(now, 36),
    check: !isStudent ? addMonths(now, 9) : (stage === '末' || isPupil) && formatDate(spring).slice(0, 7) <= graduation ? spring : end,
    begin,
    /** What the first stretch of a plan is called. */
    soon: !isStudent ? '这半年' : begin > now ? '下学期' : '这学期',
  }
}

/** When a certificate can be taken. Some have no fixed months. */
interface ExamTimes {
  /** From when on: as a student, in the last year … */
  from: string
  rule: string
  register?: Date
  exam?: Date
  /** An exam still to come for which registration has ended: whoever has registered takes this one. */
  sat?: Date
}

const monthOf = (date: Date) => new Date(date.getFullYear(), date.getMonth(), 1)

/** When one registers for an exam: the latest such month before it. */
const registrationFor = (exam: Date, months: number[]) =>
  months
    .map(month => new Date(exam.getFullYear() - (month > exam.getMonth() + 1 ? 1 : 0), month - 1, 1))
    .filter(start => start < exam)
    .sort((a, b) => b.getTime() - a.getTime())[0]

/** The next time that a certificate can be taken. */
export function examFor(
  certificate: string,
  { isStudent, isPupil, graduation, degree, studies }: Findings,
  { now, next }: ReturnType<typeof calendar>,
): ExamTimes | undefined {
  const known = examOf(certificate)
  if (!known)
    return undefined
  const { rule, register: open, exam: held } = known
  // A college has no fourth year: its students go on to a university first.
  if (known.from === '大四' && degree === '大专')
    return { from: '升本后', rule: '要先升到全日制本科' }
  // Whoever has a first degree needn't wait for the fourth year.
  const from = known.from === '大四' && ['硕士', '博士'].includes(degree) ? '随时' : known.from
  if (!held.length || from === '工作后')
    return { from, rule }
  if (known.fitting && studies?.relation !== '对口' && !isPupil)
    return { from: '工作后', rule }
  if (isPupil && !/高中|不限/.test(rule))
    return { from: '上大学后', rule }
  const waits = { 毕业那年: 0, 大四: 1 }[from]
  const isWaiting = isStudent && waits !== undefined && graduation
  // Who can still register this month hears of this month.
  const before = addMonths(monthOf(now), -1)
  const earliest = isWaiting ? new Date(Number(graduation.slice(0, 4)) - waits - 1, 11, 1) : before
  // An exam of spring is applied for in the winter before.
  const coming = next(held, earliest > before ? earliest : before)
  if (registrationFor(coming, open) > before)
    return { from, rule, register: registrationFor(coming, open), exam: coming }
  const register = next(open, before)
  return { from, rule, sat: coming, register, exam: next(held, register) }
}

/** What students do this term, in one year and in three; of a life at work nobody knows more than the next months. */
export function stagesOf(
  { plan, stage, isShut, isStudent, isPupil, isBetweenJobs }: Findings,
  { term, year, later, begin, soon }: ReturnType<typeof calendar>,
  steps: string[][],
  exam?: { at: Date, text: string },
): ReportStage[] {
  const isOnWay = !isShut && !isPupil && !isBetweenJobs
  const rows = [
    ...plan.stages.filter(one => isOnWay && one.stage === stage).map(({ steps }) => steps),
    ...steps,
  ]
  const until = isStudent ? [term, year, later] : [term]
  const examStage = isStudent ? until.findIndex(end => exam && exam.at <= end) : 0
  const first = soon === '下学期' && exam && exam.at < begin ? '现在到下学期' : soon
  return until.map((end, index) => ({
    title: [first, '一年内', '三年内'][index],
    until: monthName(end),
    items: [
      ...(exam && examStage === index ? [exam.text] : []),
      ...rows
        .map(steps => steps[index])
        .filter(Boolean)
        .map(text => `${text}。`),
    ],
  }))
}
