import type { TalkFacts } from '@domain/career/report'
import type { ReportFacts } from './facts'
import { jobDataOf } from '../../professions/jobData'
import { industryEntries, jobEntries, majorEntries } from '../library'
import { goalJob } from './facts'
import { citySize } from './rules'
import { yearsAs } from './scores'

/** "5-8K" as numbers. Daily and hourly pay is ignored. */
const payRange = (pay = '') => /^(\d+(?:\.\d+)?)-(\d+(?:\.\d+)?)K$/.exec(pay)?.slice(1).map(Number)

const firstSentence = (text = '') => text.split(/[。；]/)[0]

/** Additional facts for the slides, from the resume and the encyclopedia. */
export function talkOf(facts: ReportFacts): TalkFacts {
  const entry = jobEntries().get(facts.job)
  const goal = goalJob(facts)
  const lines = [...new Set(facts.experiences.flatMap(({ lines }) => lines))].filter(line => line.length <= 80)
  const size = citySize(facts.city)
  return {
    intros: [
      majorEntries().get(facts.goalMajor)?.learns,
      industryEntries().get(facts.industry)?.business,
      entry?.day ?? jobDataOf(goal).duties.slice(0, 3).join('、'),
    ].map(firstSentence),
    day: entry?.day ?? '',
    bad: entry?.drawback ?? '',
    done: lines.filter(line => /\d/.test(line)).slice(0, 3).map(text => ({ text })),
    // Starting salaries don't matter to users who have had the job.
    pay: ['一线城市', '大城市', '中小城市'].flatMap((name, index) => {
      const range = yearsAs(facts, goal) === undefined && payRange(entry?.pay[index])
      return range ? [{ name, from: range[0], to: range[1], isOwn: !!facts.city && index === size }] : []
    }),
  }
}
