import type { Demand } from '@domain/career/report'
import type { ReportFacts } from './facts'
import type { Findings } from './findings'
import { learning } from './rules'

/**
 * What the job asks for, where the resume shows it, and how the rest is learned: the first one now, the others within
 * a year.
 */
export function demandsOf(findings: Findings, soon: string, examline: string): Demand[] {
  const { plan, isStudent, isPupil, isShut, isNear, skills, needed, isEducated, degree } = findings
  const { required, isHeld } = findings.certificates
  /** Pupils learn none of it before they study, and whoever knows the work has only not said so. */
  const learns = plan.isOfTrade && !isShut && !isPupil && !isNear
  const gaps = skills.filter(({ shown }) => !shown)
  const demand = (name: string, more: Partial<Demand>): Demand => ({
    kind: 'skill',
    name,
    state: 'missing',
    place: '',
    line: '',
    next: '',
    by: '',
    ...more,
  })
  return [
    ...skills.map(({ name, shown, listed }) =>
      shown
        ? demand(name, {
            state: 'shown',
            place: [shown.experience.place, shown.experience.role].filter(Boolean).join(' · '),
            line: shown.line,
          })
        : demand(name, {
            state: listed ? 'named' : 'missing',
            line: listed ?? '',
            next: learns ? learning(name, isStudent) : '',
            by: learns ? name === gaps[0].name ? soon : '一年内' : '',
          }),
    ),
    ...(required
      ? [
          demand(
            required.name,
            isHeld(required.name)
              ? { kind: 'certificate', state: 'shown', place: '证书' }
              : { kind: 'certificate', next: isShut ? '先查清报考条件' : examline },
          ),
        ]
      : []),
    ...(needed && degree
      ? [
          demand(
            `${needed}学历`,
            isEducated
              ? { kind: 'degree', state: 'shown', place: '教育经历', line: degree }
              : { kind: 'degree', line: degree && `现在是${degree === '高中' ? '高中阶段' : degree}` },
          ),
        ]
      : []),
  ]
}

/** What a test has taught: first a wrong answer that touches a worry. */
export function lessonOf({ name, questions, answers }: ReportFacts['tests'][number], words: string[], seed: number) {
  const wrong = questions
    .map((question, index) => ({ ...question, chosen: question.options[answers[index] - 1] }))
    .filter(({ options, right, chosen }) => chosen !== options[right - 1])
  const touching = wrong.find(({ question, explanation, options }) =>
    words.some(word => [question, explanation, ...options].some(text => text.includes(word))),
  )
  // An explanation that only repeats the answer teaches less, and so does what isn't so.
  const telling = wrong.filter(({ question, options, right, explanation }) =>
    !explanation.startsWith(options[right - 1]) && !/不(?:是|归|对口|大会)|属于|同属/.test(question))
  // Some questions speak of a neighbour.
  const own = telling.filter(({ question }) => question.includes(name))
  const [first = wrong] = [own, telling].filter(({ length }) => length)
  return touching ?? first[seed % Math.max(first.length, 1)]
}
