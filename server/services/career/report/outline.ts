import type { Basis } from './basis'
import type { ReportFacts } from './facts'
import type { Worry } from './worries'
import { basisOf } from './basis'
import { conditionsOf } from './conditions'
import { allAbout, rulesOf, sentence } from './sentences'
import { valuesOf } from './values'
import { worryIn } from './worries'

/** What can weigh most in a report. */
const mattersOf = (
  { findings, scores, isFar, wish }: Basis,
  conditions: Set<string>,
  worry?: Worry,
): Record<string, boolean> => ({
  有门槛: findings.isShut,
  公考: findings.isByExam && !findings.isStudent,
  学历不够: conditions.has('学历不够'),
  兴趣不合: scores.careePerSc.score < 60,
  跨专业: isFar,
  担心属实: !!worry?.isTrue && worry.canTry,
  薪资偏高: wish === '偏高',
  了解不够: scores.cogSc.score < 60,
  刚起步: !findings.work.length && !findings.projects.length,
  顺路: true,
})

/** What a report rests on, and how it finds its sentences. */
export function outlineOf(facts: ReportFacts) {
  const basis = basisOf(facts)
  const { certificate } = basis
  const conditions = conditionsOf(basis)
  const worry = worryIn(facts, conditions)
  const known = valuesOf(basis, worry)
  const say = (section: string, ...more: (string | false | undefined)[]) =>
    sentence(section, [...conditions, ...more.filter(one => !!one) as string[]], known, facts.seed)
  known.examline = certificate.name && say('examline', certificate.exam ? certificate.exam.from : '没有统一日期')

  const matters = mattersOf(basis, conditions, worry)
  const [[order]] = rulesOf('verdict')
  const first = order.split('、').find(name => matters[name])!
  /** All that holds, but of what matters only the first. */
  const weighed = new Set([...conditions].filter(one => !(one in matters)).concat(first))
  const fears = worry?.isTrue ? [worry.name] : []
  return {
    ...basis,
    conditions,
    worry,
    known,
    first,
    weighed,
    say,
    /** What matters most decides how a report begins, one more step, and when to look back. */
    lead: (section: string) => sentence(section, [...weighed, ...fears], known, facts.seed),
    /** Places that spare somebody what they are afraid of. */
    ways: fears.flatMap(fear => allAbout(fear, 'ways', [...conditions, fear], known)),
  }
}
export type Outline = ReturnType<typeof outlineOf>
