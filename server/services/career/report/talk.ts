import type { TalkFacts } from '@domain/career/report'
import type { ReportFacts } from './facts'
import { workOf } from '../../professions/professions'
import { industryEntries, jobEntries, majorEntries } from '../library'
import { goalOf } from './facts'
import { sizeOf } from './rules'
import { yearsAs } from './scores'

/** "5-8K" as numbers; pay by the day or the hour is something else. */
const payRange = (pay = '') => /^(\d+(?:\.\d+)?)-(\d+(?:\.\d+)?)K$/.exec(pay)?.slice(1).map(Number)

const firstSentence = (text = '') => text.split(/[。；]/)[0]

const amountOf = (figure: string) => Number(figure.replace(/[^\d.]/g, ''))

/** What is counted so: 985本科 and 618大促 are names. */
const counted = '人次|小时|分钟|公里|公斤|毫[秒升米克]|厘米|[平立]方米|美元|千[瓦克伏]|课时|个月|本(?!科)|度(?=电)'
  + '|[个名人位次家条份元天件处篇年张户台项秒页种场款节起周段例组箱吨道字册题单笔支票座枚克斤升米亩平幅封门只颗粒行步株期间倍把岁块棵头班通批双盒盘桌层楼具版首套轮所瓶杯碗袋包桶片根堂辆架艘床栋幢站店村镇县部集分万亿]'
const figure = new RegExp(`(?<![H\\d])\\d+(?:[.,]\\d+)*\\s?(?:%|[余多来万千百]{0,2}(?:${counted}))`, 'g')

/** "312人次" of a line, the largest figure, with the line; dates and bare numbers count nothing. */
export function figureIn(text: string) {
  const figures = text.replace(/(?:19|20)\d\d年/g, '').match(figure)?.sort((a, b) => amountOf(b) - amountOf(a)) ?? []
  return { figure: figures.find(figure => /[万元%]/.test(figure)) ?? figures[0] ?? '', text }
}

/**
 * "从8位减到3位", "从每月5单减到1单", but no stretch as 从0到1 or 从3岁到12岁. Of 2小时 and 50分钟 the columns would say the
 * opposite.
 */
export function changeIn(line: string): TalkFacts['change'] {
  const [, from, way, to, unit] = /[从由][\u4E00-\u9FA5]{0,3}(?!(?:19|20)\d\d)(\d+(?:\.\d+)?)(?![年月日点号时])([%\u4E00-\u9FA5]{0,4}?)[到至为](\d+(?:\.\d+)?)(?![.,]?\d|\2)个?([毫秒分小天周月年千万亿]?)/.exec(line) ?? []
  return from && way.includes(unit) ? { text: line, from: Number(from), to: Number(to) } : null
}

/** What a plan's owner shows an audience, out of the resume and the encyclopedia. */
export function talkOf(facts: ReportFacts): TalkFacts {
  const entry = jobEntries().get(facts.job)
  const goal = goalOf(facts)
  const lines = [...new Set(facts.experiences.flatMap(({ lines }) => lines))].filter(line => line.length <= 80)
  const change = lines.map(changeIn).find(Boolean) ?? null
  const size = sizeOf(facts.city)
  return {
    intros: [
      majorEntries().get(facts.goalMajor)?.learns,
      industryEntries().get(facts.industry)?.lives,
      entry?.day ?? workOf(goal).duties.slice(0, 3).join('、'),
    ].map(firstSentence),
    day: entry?.day ?? '',
    bad: entry?.drawback ?? '',
    done: lines
      .filter(line => line !== change?.text)
      .map(figureIn)
      .filter(({ figure }) => figure)
      .slice(0, change ? 2 : 3),
    change,
    // The first pay is nothing to whoever has had the job.
    pay: ['一线城市', '大城市', '中小城市'].flatMap((name, index) => {
      const range = yearsAs(facts, goal) === undefined && payRange(entry?.pay[index])
      return range ? [{ name, from: range[0], to: range[1], isOwn: !!facts.city && index === size }] : []
    }),
    wish: facts.wish,
  }
}
