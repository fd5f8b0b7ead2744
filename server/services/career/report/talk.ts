import type { TalkFacts } from '@domain/career/report'
import type { ReportFacts } from './facts'
import { workOf } from '../../professions/professions'
import { industryEntries, jobEntries, majorEntries } from '../library'
import { goalOf } from './facts'
import { sizeOf, skillWords } from './rules'
import { hasFigure, tellsOf } from './words'

/** "5-8K" as numbers; pay by the day or the hour is something else. */
const payRange = (pay = '') => /^(\d+(?:\.\d+)?)-(\d+(?:\.\d+)?)K$/.exec(pay)?.slice(1).map(Number)

const firstSentence = (text = '') => text.split(/[。；]/)[0]

/** Lines of the resume that count something. */
function figuresOf(facts: ReportFacts) {
  const words = skillWords(goalOf(facts))
  const fits = (line: string) => Number(tellsOf(line, words))
  return [...new Set(facts.experiences.flatMap(({ lines }) => lines))]
    .filter(line => (hasFigure(line) || fits(line)) && line.length <= 80)
    .sort((a, b) => fits(b) - fits(a))
}

/** "312人次" of a line, with the line; dates count nothing. */
function figureIn(line: string) {
  const figures = line.replace(/(?:19|20)\d\d年?/g, '').match(/\d+(?:[.,]\d+)*\s?(?:%|[万千百]?(?:人次|小时|分钟|毫秒|公里|公斤|平方米|个月|(?!到)[\u4E00-\u9FA5]))?/g) ?? []
  return { figure: (figures.find(figure => /[万元%]/.test(figure)) ?? figures[0] ?? '').trim(), text: line }
}

/** "从8位减到3位", "从每月5单减到1单", but no stretch of time. */
export function changeIn(line: string): TalkFacts['change'] {
  const [, from, to] = /[从由][\u4E00-\u9FA5]{0,3}(?!(?:19|20)\d\d)(\d+(?:\.\d+)?)(?![年月日点号时])[%\u4E00-\u9FA5]{0,4}?[到至为](\d+(?:\.\d+)?)/.exec(line) ?? []
  return from ? { text: line, from: Number(from), to: Number(to) } : null
}

/** What a plan's owner shows an audience, out of the resume and the encyclopedia. */
export function talkOf(facts: ReportFacts): TalkFacts {
  const entry = jobEntries().get(facts.job)
  const lines = figuresOf(facts)
  const change = lines.map(changeIn).find(Boolean) ?? null
  const size = sizeOf(facts.city)
  return {
    intros: [
      majorEntries().get(facts.goalMajor)?.learns,
      industryEntries().get(facts.industry)?.lives,
      entry?.day ?? workOf(goalOf(facts)).duties.slice(0, 3).join('、'),
    ].map(firstSentence),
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
