import type { ReportStage } from '@domain/career/report'
import type { ReportFacts } from './facts'
import type { Findings } from './findings'
import { addMonths, formatDate } from '@domain/dates'
import { examOf } from './rules'

export const monthName = (date: Date) => `${date.getFullYear()}年${date.getMonth() + 1}月`

/** The dates that a report speaks of. */
export function calendar({ today }: ReportFacts, { isStudent, stage, graduation }: Findings) {
  const now = new Date(`${today}T00:00:00`)
  const next = (months: number[], after = now) =>
    [1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12]
      .map(count => addMonths(new Date(after.getFullYear(), after.getMonth(), 1), count))
      .find(date => months.includes(date.getMonth() + 1))!
  const term = isStudent ? next([1, 6]) : addMonths(now, 6)
  const check = !isStudent ? addMonths(now, 9) : stage === '末' && formatDate(next([3])).slice(0, 7) <= graduation ? next([3]) : next([1, 6])
  return { now, next, term, year: addMonths(now, 12), later: addMonths(now, 36), check }
}

/** The next time that a certificate can be taken, where it has fixed months. */
export function examFor(
  certificate: string,
  { isStudent, graduation }: Findings,
  { now, next }: ReturnType<typeof calendar>,
) {
  const exam = examOf(certificate)
  if (!exam || exam.from === '工作后')
    return exam && { ...exam, register: undefined, exam: undefined }
  const graduates
    = isStudent && exam.from === '毕业那年' && graduation ? new Date(Number(graduation.slice(0, 4)), 0, 1) : undefined
  // An exam of spring is applied for in the winter before.
  const takes = graduates && next(exam.exam, new Date(graduates.getFullYear() - 1, 11, 1))
  const before = (date: Date) =>
    exam.register
      .map(month => new Date(date.getFullYear() - (month > date.getMonth() + 1 ? 1 : 0), month - 1, 1))
      .filter(start => start < date)
      .sort((a, b) => b.getTime() - a.getTime())[0]
  const register = takes && before(takes) > now ? before(takes) : next(exam.register)
  return { ...exam, register, exam: next(exam.exam, register) }
}

/** What to do this term, in one year and in three. */
export function stagesOf(
  { plan, stage, isShut, isStudent, isBetweenJobs }: Findings,
  { term, year, later, now }: ReturnType<typeof calendar>,
  steps: string[][],
  exam?: { at: Date, text: string },
): ReportStage[] {
  const rows = [
    ...(isShut || isBetweenJobs ? [] : plan.stages.filter(one => one.stage === stage).map(({ steps }) => steps)),
    ...steps,
  ]
  const isHoliday = [0, 1, 5, 6, 7].includes(now.getMonth())
  const until = [term, year, later]
  const examStage = exam && until.findIndex(end => exam.at <= end)
  return [isStudent ? (isHoliday ? '下学期' : '这学期') : '这半年', '一年内', '三年内'].map((title, index) => ({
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
