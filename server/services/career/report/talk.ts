import type { TalkFacts } from '@domain/career/report'
import type { ReportFacts } from './facts'
import type { Findings } from './findings'
import { industryEntries, jobEntries, majorEntries } from '../library'
import { hasFigure } from './experience'
import { sizeOf } from './rules'

/** "5-8K" as numbers; pay by the day or the hour is something else. */
export const payRange = (pay = '') => /^(\d+(?:\.\d+)?)-(\d+(?:\.\d+)?)K$/.exec(pay)?.slice(1).map(Number)

const firstSentence = (text = '') => text.split(/[。；]/)[0]

/** "312人次" of a line, with the line; dates count nothing. */
function figureIn(line: string) {
  const figures = line.replace(/(?:19|20)\d\d年?/g, '').match(/\d+(?:[.,]\d+)*\s?(?:%|[万千百]?(?:人次|小时|分钟|毫秒|公里|公斤|平方米|个月|[\u4E00-\u9FA5]))?/g) ?? []
  return { figure: (figures.find(figure => /[万元%]/.test(figure)) ?? figures[0] ?? '').trim(), text: line }
}

/** "从8位减到3位", "从每月5单减到1单", but no stretch of time. */
export function changeIn(line: string): TalkFacts['change'] {
  const [, from, to] = /[从由][\u4E00-\u9FA5]{0,3}(?!(?:19|20)\d\d)(\d+(?:\.\d+)?)(?![年月日点号时])[%\u4E00-\u9FA5]{0,4}?[到至为](\d+(?:\.\d+)?)/.exec(line) ?? []
  return from ? { text: line, from: Number(from), to: Number(to) } : null
}

/** What a plan's owner tells an audience, out of the resume and the encyclopedia. */
export function talkOf(
  facts: ReportFacts,
  { work, projects, activities }: Findings,
  { reason, worry, ways }: Pick<TalkFacts, 'reason' | 'worry' | 'ways'>,
): TalkFacts {
  const entry = jobEntries().get(facts.job)
  const told = [...work, ...projects, ...activities]
  // First the best of each, then whatever else there is.
  const lines = [
    ...new Set([...told.map(({ proof }) => proof), ...told.flatMap(({ experience }) => experience.lines)]),
  ].filter(line => hasFigure(line) && line.length <= 80)
  const change = lines.map(changeIn).find(Boolean) ?? null
  const size = sizeOf(facts.city)
  return {
    reason,
    worry,
    ways,
    intros: [majorEntries().get(facts.goalMajor)?.learns, industryEntries().get(facts.industry)?.lives, entry?.day].map(
      firstSentence,
    ),
    day: entry?.day ?? '',
    bad: entry?.drawback ?? '',
    done: lines
      .filter(line => line !== change?.text)
      .slice(0, change ? 2 : 3)
      .map(figureIn),
    change,
    pay: ['一线城市', '大城市', '中小城市'].flatMap((name, index) => {
      const range = payRange(entry?.pay[index])
      return range ? [{ name, from: range[0], to: range[1], isOwn: !!facts.city && index === size }] : []
    }),
    wish: facts.wish,
  }
}
