import type { AxisKey } from '@domain/career/report'
import type { ReportFacts } from './facts'
import type { Findings } from './findings'
import { many } from '@domain/career/report'
import { hasFigure } from './experience'
import { pointsFor } from './rules'

export interface Score { score: number, counted: string }

export const rightOf = ({ questions, answers }: ReportFacts['tests'][number]) => questions.filter(({ right }, index) => answers[index] === right).length
export const spanOf = (months: number) => months < 12 ? `${many(months)}个月` : months < 24 ? '一年多' : `${many(Math.floor(months / 12))}年`

/** Adds up points and says what each was for. */
function sum(rows: (false | undefined | [string, number])[]): Score {
  const given = rows.filter(row => Array.isArray(row)).filter(([, points]) => points > 0)
  return { score: Math.min(100, given.reduce((sum, [, points]) => sum + points, 0)), counted: given.map(([name, points]) => `${name}${points}`).join('，') }
}

function education({ degree, studies, needed, isEducated }: Findings): Score {
  const { relation = '', major = '' } = studies ?? {}
  const { score, counted } = sum([
    [degree === '高中' ? '高中阶段学历' : degree, pointsFor('教育竞争力', degree)],
    [`${major}${relation === '对口' ? '对口' : '专业相近'}`, pointsFor('教育竞争力', relation)],
  ])
  return { score, counted: [counted || '简历里没写学历', relation === '远' && '专业不加分', !isEducated && `这个岗位多招${needed}以上`].filter(Boolean).join('，') }
}

function knowledge({ tests }: ReportFacts): Score {
  const right = tests.map(rightOf)
  const all = tests.reduce((sum, { questions }) => sum + questions.length, 0)
  return { score: Math.round(right.reduce((sum, count) => sum + count, 0) / Math.max(all, 1) * 100), counted: `三次测验答对${right.join('、')}题` }
}

function character({ interests: scores, job }: ReportFacts, { interests: { letters, highest } }: Findings): Score {
  const weights = [3, 2, 1].slice(0, letters.length)
  const average
    = letters.reduce((sum, letter, index) => sum + scores[letter] * (weights[index] ?? 0), 0)
      / weights.reduce((sum, weight) => sum + weight, 0)
  const score = Math.round(average / Math.max(highest, 1) * 100)
  return { score, counted: `${job}用到的${many(letters.length)}样兴趣，平均有你最强那样的${score}%` }
}

function abilities({ skills }: Findings): Score {
  const used = skills.filter(({ shown }) => shown).length
  const listed = skills.filter(({ shown, listed }) => !shown && listed).length
  const missing = skills.length - used - listed
  const found = [
    used && `认出${many(used)}样`,
    listed && `写了名字${many(listed)}样`,
  ].filter(Boolean)
  return {
    score: Math.round((used + listed / 2) / skills.length * 100),
    counted: `${many(skills.length)}样常用技能${missing === skills.length ? '都没认出' : `里${found.join('，')}`}`,
  }
}

function certificates({ certificates: { required, isHeld, heldAs, others } }: Findings): Score {
  const axis = '证书资质'
  return sum([
    required
      ? isHeld(required.name)
        ? [`写了${required.name}`, pointsFor(axis, '必须，已有')]
        : [`没认出${required.name}`, pointsFor(axis, '必须，没有')]
      : ['不要求证书', pointsFor(axis, '不需要')],
    ...heldAs.map((name): [string, number] => [name, pointsFor(axis, '每张有用的')]),
    [`其他证书${many(others.length)}张`, pointsFor(axis, '每张别的', others.length)],
  ])
}

function projectPoints({ experience, isRelated }: Findings['projects'][number]) {
  const axis = '项目竞争力'
  return pointsFor(axis, '每个项目') + (experience.lines.some(hasFigure) ? pointsFor(axis, '写了数字') : 0) + (isRelated ? pointsFor(axis, '用到技能') : 0)
}

const nameOf = ({ experience: { place } }: Findings['projects'][number]) => place ? `“${place}”` : '没写名字的项目'

function projects({ projects, activities }: Findings): Score {
  const activity: [string, number] = [`${many(activities.length)}段活动经历`, pointsFor('项目竞争力', '每段校内活动', activities.length)]
  const each = projects.map((project): [string, number] => [nameOf(project), projectPoints(project)])
  const { score, counted } = sum([...each, activity])
  return { score, counted: projects.length ? counted : `简历里没有项目${counted && `，${counted}`}` }
}

const practicePoints = (relation: string, months: number, figures: boolean) => ({
  kind: pointsFor('实习竞争力', relation),
  time: pointsFor('实习竞争力', `${relation}每月`, months),
  figures: figures ? pointsFor('实习竞争力', '写了数字') : 0,
})
const total = ({ kind, time, figures }: ReturnType<typeof practicePoints>) => Math.min(100, kind + time + figures)

/** The work that speaks most for the goal. */
export function bestWork({ work }: Pick<Findings, 'work'>) {
  const weighed = work.map(one => ({
    ...one,
    points: practicePoints(one.relation, one.months, one.experience.lines.some(hasFigure)),
  }))
  return weighed.sort((a, b) => total(b.points) - total(a.points))[0]
}

function practice(findings: Findings): Score {
  const best = bestWork(findings)
  if (!best)
    return { score: 0, counted: findings.isStudent ? '简历里没有实习' : '简历里没有工作经历' }
  const { points: { kind, time, figures }, relation, months, experience } = best
  const name = experience.role || experience.place
  return {
    score: total(best.points),
    counted: [
      `${name}${{ 同岗: '按同类岗位算', 沾边: '按相近岗位算', 不相关: '按其他岗位算' }[relation]}${kind}`,
      `做了${spanOf(months)}${time}`,
      figures && `写了数字${figures}`,
    ]
      .filter(Boolean)
      .join('，'),
  }
}

export const scoresOf = (facts: ReportFacts, findings: Findings): Record<AxisKey, Score> => ({
  eduCompSc: education(findings),
  cogSc: knowledge(facts),
  careePerSc: character(facts, findings),
  cvSc: { score: facts.resumeScore, counted: '选用简历时的简历评估' },
  profSkillSc: abilities(findings),
  certSc: certificates(findings),
  projCompSc: projects(findings),
  internCompSc: practice(findings),
})

/** What a score becomes when its advice is followed. */
export function gainsOf(findings: Findings, scores: Record<AxisKey, Score>): Partial<Record<AxisKey, number>> {
  const { certificates: { required, isHeld, useful, held }, projects, skills } = findings
  return {
    certSc: required && !isHeld(required.name)
      ? Math.min(100, scores.certSc.score - pointsFor('证书资质', '必须，没有') + pointsFor('证书资质', '必须，已有'))
      : useful.length > held.length ? Math.min(100, scores.certSc.score + pointsFor('证书资质', '每张有用的')) : undefined,
    projCompSc: projects.length ? undefined : scores.projCompSc.score + 45,
    profSkillSc: Math.round(100 / skills.length),
  }
}
