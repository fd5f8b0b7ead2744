import type { AxisKey, ReportAdvice, ReportAxis, ReportContent, ReportPart, ReportStage } from '@domain/career/report'
import type { Interest } from '@domain/personality/scoring'
import type { ReportFacts } from './facts'
import { reportAxes } from '@domain/career/report'
import { withinQuotes } from '@domain/excerpts'
import { strongestFirst } from '@domain/personality/scoring'
import { interestOf } from '../../personality/report'
import { jobDataOf, ownJobDataOf } from '../../professions/jobData'
import { industryEntries, jobEntries, majorEntries } from '../library'
import { adviceOf } from './advice'
import { goalJob, isPupil } from './facts'
import { citySize } from './rules'
import { certificateStatus, countRight, highestDegreeOf, scoresByAxis, yearsAs } from './scores'
import { talkOf } from './talk'

/*
 * Reports only contain facts: what the user has written, their scores, and general information about the job and the
 * industry. They make no claims about the user's strengths and weaknesses.
 */

export interface WrittenReport { scores: Record<AxisKey, number>, content: ReportContent, advice: ReportAdvice[] }

const quote = (text: string) => text && `“${withinQuotes(text)}”`

function partsOf(facts: ReportFacts): ReportPart[] {
  const { job, industry, goalMajor, city, reason, effort } = facts
  const goal = goalJob(facts)
  const ownData = ownJobDataOf(goal)
  const entry = jobEntries().get(job)
  const industryEntry = industryEntries().get(industry)
  const major = isPupil(facts) ? majorEntries().get(goalMajor) : undefined
  const achievements = talkOf(facts).done.map(({ text }) => quote(text))
  const pay = city && entry?.pay[citySize(city)]

  type Row = [title: string, text?: string]
  const forBeginners: Row[] = [
    // If the table lists no duties for this job, the report shows the duties of the whole group of jobs.
    [`${job}${entry || ownData ? '' : '这类工作'}平常做什么`, entry?.day ?? `${jobDataOf(goal).duties.join('、')}。`],
    ['要有什么本事', entry?.needs],
    // If the job requires a certificate, the advice says how to get it.
    ['用得上的证书', certificateStatus(facts).required ? '' : ownData?.certificates.join('、')],
    ['收入', pay && `${city}的${job}起步大约${pay}，是税前收入的粗略估计。`],
    [`${industry}靠什么运转`, industryEntry?.business],
  ]
  const rows: Row[] = [
    ...yearsAs(facts, goal) === undefined ? forBeginners : [],
    ['这一行谁在招人', industryEntry?.employers],
    [`${industry}正在怎样变`, industryEntry?.changes],
    [`${job}难在哪里`, entry?.drawback],
    [`${goalMajor}学什么`, major && `${major.learns}${major.hard}`],
    ['为什么选这个目标', quote(reason)],
    ['简历以外，为它做过什么', quote(effort)],
  ]
  return [
    ...rows.flatMap(([title, text]) => text ? [{ title, text, items: [] }] : []),
    ...achievements.length ? [{ title: '你做过的事', text: '', items: achievements }] : [],
  ]
}

/** How to start in the job, and where it leads. Stages that the user has passed are left out. */
function stagesOf(facts: ReportFacts): ReportStage[] {
  const { job } = facts
  const { entry, after3, after10 } = jobEntries().get(job) ?? {}
  const years = yearsAs(facts, goalJob(facts)) ?? -1
  // Users without experience may have chosen an internship, which doesn't last for three years.
  const after = (count: string) => years < 0 ? `${count}年以后` : `做满${count}年`
  const stages: [from: number, title: string, text?: string][] = [
    [0, entry ? '一般怎么入行' : '先看招聘', entry ?? `找十则${job}的招聘，把要求和工资抄在一起看。`],
    [3, after('三'), after3],
    [10, after('十'), after10],
  ]
  return stages.flatMap(([from, title, text]) => from > years && text ? [{ title, items: [text] }] : [])
}

/** Writes the report of a plan by rules. */
export function writeReport(facts: ReportFacts): WrittenReport {
  const { job, goalMajor, industry, interests, name, schooling, tests, today } = facts
  const scores = scoresByAxis(facts)
  const axes = reportAxes.map((axis): ReportAxis => ({ ...axis, ...scores[axis.key] }))
  return {
    scores: Object.fromEntries(axes.map(({ key, score }) => [key, score])) as WrittenReport['scores'],
    content: {
      date: today,
      owner: { userName: name, schoolName: schooling[0]?.school ?? '', degree: highestDegreeOf(facts) },
      job,
      major: goalMajor,
      industry,
      axes,
      interests: {
        wanted: [...jobEntries().get(job)?.letters ?? ''].map(letter => interestOf(letter).name),
        all: strongestFirst(interests).map((letter: Interest) =>
          ({ name: interestOf(letter).name, score: interests[letter] })),
      },
      parts: partsOf(facts),
      stages: stagesOf(facts),
      tests: tests.map(test => ({ name: `${['专业', '行业', '职位'][test.kind - 1]}·${test.name}`, right: countRight(test) })),
      note: '这份报告由程序根据你的简历、测评和答题自动生成。它能帮你理清思路，不能预测录用结果，也不能代替老师、家人和业内人士的意见。',
      talk: talkOf(facts),
    },
    advice: adviceOf(facts, scores),
  }
}
