import type { SectionKey } from '@domain/resumes/sections'
import type { Line } from '../document/line'
import { withTabs } from '../document/line'
import { dateBefore, isLonePeriod, periodIn } from '../words/dates'
import { entryFieldFor, labelAndValue } from '../words/labels'
import { canContinueHeading, factsIn, maxHeadingLength, splitHeading } from './facts'
import { jobFacts } from './jobs'

/** A citation, whose commas don't separate facts: "Chen S., Li W. Quantum Transport. Phys. Rev. B, 2021". */
export const isCitation = (text: string) => /^\p{Lu}[\p{L}-]+,? \p{Lu}\.?,/u.test(text) && text.includes('. ')

/** Whether a line could be part of an entry's heading: it has names, and no sentence. */
export const isTitle = (line: Line) => !line.isPoint && canContinueHeading(withTabs(line))

/** Whether a line begins with a date. */
export const beginsByDate = ({ text }: Line) => /^[\d'（(自从]/.test(text)

/**
 * Splits a line that begins an entry: "2021.1-2022.6 麦田公司 会计，负责报税" has a period, the title 麦田公司 会计, and more text.
 * Returns undefined for any other line.
 */
export function datedTitle(line: Line) {
  // Labels before the dates: "地方工作：2017年3月-2024年8月 麦田餐饮 厨师", "工作经历二 | 2015.07-2018.02 永辉超市".
  const text = withTabs(line).replace(/^[\u4E00-\u9FFF]{0,4}(?:工作|经历|简历|情况)[一二三四五六七八九十]?[:：\t](?=\d)|^(?:小学|初中|高中|大学)[:：]/, '')
  const { period, rest } = isCitation(line.text) ? {} : periodIn(text) ?? dateBefore(text) ?? {}
  const parts = period && rest!.length < maxHeadingLength ? splitHeading(rest!) : undefined
  // A description in place of a title: "2021.1-2022.6 创业：开网店".
  const isDescribed = !parts && !!period?.startTime && (beginsByDate(line) || line.cells.slice(1).some(isLonePeriod))
  return parts || isDescribed ? { period: period!, ...parts ?? { title: rest!, more: '' }, isDescribed } : undefined
}

/** The field that the label of a line stands for: `name` in "公司名称：麦田公司". */
export const labelledField = ({ text }: Line) => entryFieldFor(labelAndValue(text)?.[0] ?? '')

/** Returns the function that reads the facts in a heading of this section. */
export const factReaderFor = (section: SectionKey) => section === 'practice' ? jobFacts : factsIn
