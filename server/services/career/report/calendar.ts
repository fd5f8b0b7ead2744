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
export function calendar({ today }: ReportFacts, { isStudent, stage, graduation }: Findings) {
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
    check: !isStudent ? addMonths(now, 9) : stage === '末' && formatDate(spring).slice(0, 7) <= graduation ? spring : end,
    /** What the first stretch of a plan is called. */
    soon: !isStudent ? '这半年' : begin > now ? '下学期' : '这学期',
  }
}

/** The next time that a certificate can be taken, where it has fixed months. */
export function examFor(
  certificate: string,
  { isStudent, isPupil, graduation, degree }: Findings,
  { now, next }: ReturnType<typeof calendar>,
) {
  const known = examOf(certificate)
  // Whoever has a first degree needn't wait for the fourth year.
  const isGraduate = ['硕士', '博士'].includes(degree)
  const exam = known && { ...known, from: known.from === '大四' && isGraduate ? '随时' : known.from }
  if (exam && !exam.exam.length)
    return { ...exam, register: undefined, exam: undefined }
  if (isPupil && exam && !/高中|不限/.test(exam.rule))
    return { ...exam, from: '上大学后', register: undefined, exam: undefined }
  if (!exam || exam.from === '工作后')
    return exam && { ...exam, register: undefined, exam: undefined }
  const waits = { 毕业那年: 0, 大四: 1 }[exam.from]
  const isWaiting = isStudent && waits !== undefined && graduation
  const graduates = isWaiting ? new Date(Number(graduation.slice(0, 4)) - waits, 0, 1) : undefined
  // An exam of spring is applied for in the winter before.
  const takes = graduates && next(exam.exam, new Date(graduates.getFullYear() - 1, 11, 1))
  const before = (date: Date) =>
    exam.register
      .map(month => new Date(date.getFullYear() - (month > date.getMonth() + 1 ? 1 : 0), month - 1, 1))
      .filter(start => start < date)
      .sort((a, b) => b.getTime() - a.getTime())[0]
  // Who can still apply this month hears of this month.
  const thisMonth = new Date(now.getFullYear(), now.getMonth(), 1)
  const register = takes && before(takes) >= thisMonth ? before(takes) : next(exam.register, addMonths(thisMonth, -1))
  return { ...exam, register, exam: next(exam.exam, register) }
}

/** What to do this term, in one year and in three. */
export function stagesOf(
  { plan, stage, isShut, isPupil, isBetweenJobs }: Findings,
  { term, year, later, soon }: ReturnType<typeof calendar>,
  steps: string[][],
  exam?: { at: Date, text: string },
): ReportStage[] {
  const isOnWay = !isShut && !isPupil && !isBetweenJobs
  const rows = [
    ...plan.stages.filter(one => isOnWay && one.stage === stage).map(({ steps }) => steps),
    ...steps,
  ]
  const until = [term, year, later]
  const examStage = exam && until.findIndex(end => exam.at <= end)
  return [soon, '一年内', '三年内'].map((title, index) => ({
    title,
    until: monthName(until[index]),
    items: [
      ...(examStage === index ? [exam!.text] : []),
      ...rows
        .map(steps => steps[index])
        .filter(Boolean)
        .map(text => `${text}。`),
    ],
  }))
}
