import type { AxisKey, ReportAdvice, ReportAxis, ReportContent, ReportPart } from '@domain/career/report'
import type { ReportFacts } from './facts'
import type { Outline } from './outline'
import { reportAxes } from '@domain/career/report'
import { stagesOf } from './calendar'
import { demandsOf, lessonOf } from './demands'
import { outlineOf } from './outline'
import { waysTitle } from './rules'
import { rightOf } from './scores'
import { allAbout, rulesOf, sentence } from './sentences'
import { talkOf } from './talk'
import { onlyLeaves } from './values'
import { ailmentIn, healthIn } from './worries'

export interface WrittenReport { scores: Record<AxisKey, number>, content: ReportContent, advice: ReportAdvice[] }

/** When the certificate can be taken. */
function examTimes({ findings: { certificates: { required } }, certificate: { exam }, known }: Outline) {
  if (exam?.exam)
    return `${exam.sat ? `报过名的${known.sat}考试，没报的` : ''}${known.register}前后报名，${known.exam}考试`
  return exam?.rule ?? `${required?.isClosed ? '对口专业才能报考，' : ''}报名时间看官方公告`
}

function interestsOf({ facts, findings: { isStudent }, scores, interests, known, say }: Outline) {
  const { wantedLetter, fact, shown, all } = interests
  const isAgainst = isStudent && (scores.careePerSc.score < 60 || fact === '没有交集')
  const toTry = isAgainst && wantedLetter ? sentence('try', [wantedLetter], known, facts.seed) : ''
  return { wanted: shown, all, text: say('interest') + toTry }
}

/** Whoever has a wish of their own isn't led by others, whatever these say. */
function isLed(reason: string) {
  const [[named]] = rulesOf('supplement')
  const others = named.split('、')
  const hasOthers = (text: string) => others.some(word => text.includes(word))
  return hasOthers(reason) && !reason.split(/[，,]/).some(part => /想|喜欢|爱/.test(part) && !hasOthers(part))
}

/** What the report says to the reasons that its owner has given. */
const answerToReasons = ({ known: { reason, effort }, say }: Outline) => say(
  'supplement',
  !!reason && '写了原因',
  isLed(String(reason)) && '别人的理由',
  onlyLeaves(String(reason)) && '只想离开',
  !!effort && '写了努力',
)

const answerToWorry = ({ worry, say }: Outline) => worry ? say('worry', worry.name, worry.isTrue ? '属实' : '不属实') : ''

const part = (title: string, texts: string[], items: string[] = []): ReportPart =>
  ({ title, text: texts.join(''), items })

function partsOf(outline: Outline) {
  const { facts, findings, worry, ways, leads, wish, say, lead } = outline
  const health = healthIn(facts)
  return [
    part('先说结论', [lead('verdict')]),
    part('合适的地方', [say('evidence'), health ? '' : answerToReasons(outline)]),
    part('不合的地方', [answerToWorry(outline) || say('bad'), health]),
    part(worry && ways.length ? waysTitle(worry.name) : '', [], ways),
    part('收入', [findings.isShut ? '' : say('pay', wish)]),
    part('也可以看看', [], leads.map(({ name, text }) => `${name}：${text.replace(/。$/, '')}。`)),
  ].filter(({ text, items }) => text || items.length)
}

/** Plans are for those who study a trade or work in one, and these need no more. Pupils find other steps instead. */
function stepsOf({ findings: { isPupil, inJob, plan }, conditions, weighed, known, lead }: Outline) {
  if (inJob === '在岗' && plan.stages.some(({ stage }) => stage === '在'))
    return []
  const steps = isPupil
    ? allAbout(conditions.has('今年高考') ? '今年高考' : '高中生', 'step', weighed, known)
    : [lead('step')]
  return steps.map(step => step.split(' / '))
}

/** The exam as a step of its own, for whoever needs its certificate or gains much by it. */
function examStep({ facts, findings, scores, certificate: { exam }, known }: Outline) {
  const { isThere, wasThere, isPupil, certificates: { required } } = findings
  const isOpen = !isThere && !wasThere && (required || !isPupil)
  const isWorthIt = required ? !findings.isShut : scores.certSc.score < 60
  return exam?.exam && isOpen && isWorthIt
    ? { at: exam.sat ?? exam.register!, text: sentence('examline', ['排进日历', ...exam.sat ? ['已过报名'] : []], known, facts.seed) }
    : undefined
}

/** What each test has taught. */
const lessonsOf = ({ facts: { tests, seed }, worry }: Outline) => tests.map((test, index) => {
  const subject = ['专业', '行业', '职位'][test.kind - 1]
  const wrong = lessonOf(test, worry?.words ?? [], seed + index)
  const values = wrong && {
    chosen: wrong.chosen,
    right: wrong.options[wrong.right - 1],
    why: wrong.explanation,
  }
  return {
    name: `${subject}·${test.name}`,
    right: rightOf(test),
    question: wrong?.question ?? '',
    text: sentence('wrong', [wrong ? wrong.chosen && '答错' : '全对'], { ...values }, seed),
  }
})

/** What the slides tell of worries, and of the ways around them. */
function talkIn(outline: Outline) {
  const { facts, findings, worry, ways, leads, known } = outline
  const answer = answerToWorry(outline)
  const said = worry?.said ?? ''
  const reason = String(known.reason ?? '')
  // What to do about it follows the first sentence.
  const way = answer.slice(answer.indexOf('。') + 1).replace(/。$/, '')
  const others = way && !ways.length ? [way] : leads.map(({ name }) => `也看看${name}`)
  return talkOf(facts, findings, {
    worry: said,
    // Nor need it know of an ailment: without a way, no worry is shown.
    ways: ailmentIn(said) ? [] : [...ways, ...others],
    // An audience wants to hear what draws somebody, and of their own.
    reason: isLed(reason) || onlyLeaves(reason) ? '' : reason,
  })
}

/** The score that a report's conclusion speaks of. */
const concluded: Partial<Record<string, AxisKey>> = { 学历不够: 'eduCompSc', 了解不够: 'cogSc' }

/**
 * What to do first: what the job can't be had without, then what the conclusion names, then what can be raised most.
 * Three scores at most, and no high one while another is low.
 */
function lowest(axes: ReportAxis[], { facts, first, conditions, findings }: Outline) {
  const { isEducated, isStudent, isPupil, isNear, certificates, job, plan, projects, work } = findings
  const isOfTrade = findings.isThere || findings.wasThere
  const isTooEarly = conditions.has('录用后') || conditions.has('升本后') || (conditions.has('工作后') && conditions.has('在校生'))
  const takesNone = !certificates.required && !certificates.useful.length
  const settled: Partial<Record<AxisKey, boolean>> = {
    eduCompSc: isEducated || facts.schooling.some(({ level }) => level === '在读'),
    cogSc: isNear,
    // What somebody likes isn't raised.
    careePerSc: true,
    cvSc: isPupil,
    profSkillSc: isPupil || !plan.isOfTrade,
    certSc: isPupil || isTooEarly || takesNone || (isOfTrade && !certificates.required),
    // Cooks, nurses and salespeople have work to show, and no projects. Programmers and designers are asked for some.
    projCompSc: !isStudent && (projects.length > 0 || !['技术', '产品', '设计'].includes(job.nameOne)),
    // Nor do years of work come at once.
    internCompSc: isPupil || (!isStudent && work.length > 0),
  }
  const isSettled = ({ key, score }: ReportAxis) => settled[key] || (key === 'certSc' && score >= 60)
  const isCompulsory = (key: AxisKey) => key === 'certSc' && conditions.has('必须') && !isOfTrade
  const rank = ({ key }: ReportAxis) => isCompulsory(key) ? 0 : key === concluded[first] ? 1 : 2
  const open = axes.filter(axis => !isSettled(axis)).sort((a, b) => rank(a) - rank(b) || a.score - b.score)
  return open.filter(({ score }, index) => !index || score < 80).slice(0, 3)
}

/** What following an advice does to its score. */
function gainOf({ key, name, score }: ReportAxis, { facts, findings, gains, conditions }: Outline) {
  const to = gains[key]
  if (name === '证书资质' && (findings.isThere || findings.wasThere))
    return ''
  return name === '专业技能' || (to && to > score)
    ? sentence('gain', [...conditions, name], { from: score, to, step: gains.profSkillSc }, facts.seed)
    : ''
}

function adviceOf(outline: Outline, axes: ReportAxis[]): ReportAdvice[] {
  const { findings, conditions, known, say } = outline
  const other = findings.isShut ? '有门槛' : ['今年高考', '公考'].find(one => conditions.has(one))
  return other
    ? allAbout(other, 'suggest', conditions, known).map(text => ({ name: '', score: 0, text }))
    : lowest(axes, outline).map(axis => ({
        name: axis.name,
        score: axis.score,
        text: say('suggest', axis.name) + gainOf(axis, outline),
      }))
}

/** Writes the report of a plan by rules, over its user's own facts alone. */
export function writeReport(facts: ReportFacts, outline = outlineOf(facts)): WrittenReport {
  const { findings, scores, dates, lead } = outline
  const axes = reportAxes.map((axis): ReportAxis => ({ ...axis, ...scores[axis.key] }))
  const advice = adviceOf(outline, axes)
  // Whoever has but one stretch of a plan has just read of the exam.
  const exam = findings.isStudent || !advice.some(({ name }) => name === '证书资质') ? examStep(outline) : undefined
  return {
    scores: Object.fromEntries(axes.map(({ key, score }) => [key, score])) as WrittenReport['scores'],
    content: {
      date: facts.today,
      owner: { userName: facts.name, schoolName: facts.schooling[0]?.school ?? '', degree: findings.degree },
      job: facts.job,
      major: facts.goalMajor,
      industry: facts.industry,
      axes,
      demands: demandsOf(findings, dates.soon, examTimes(outline)),
      interests: interestsOf(outline),
      parts: partsOf(outline),
      stages: stagesOf(findings, dates, stepsOf(outline), exam),
      check: findings.isStudent ? lead('check') : '',
      tests: lessonsOf(outline),
      note: sentence('note', ['说明'], {}, 0),
      talk: talkIn(outline),
    },
    advice,
  }
}
