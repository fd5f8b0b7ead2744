import type { Line } from '../document/line'
import { degreeIn } from '../words/degrees'
import { topicOf } from '../words/headings'
import { labelAndValue, personLabelAndValue } from '../words/labels'
import { isChinese, looksLikeAny } from '../words/looksLike'

/** Whether a short line could be the title of a section: it has no person, school, job or date. */
export const couldBeTitle = ({ text, cells, isPoint, sign }: Line) => cells.length === 1 && (!isPoint || !!sign)
  && text.length <= (isChinese(text) ? 12 : 40) && !/[\d，。；,;:：@]/.test(text)
  && !looksLikeAny(text, 'person', 'school', 'role', 'major', 'company', 'city')
  && degreeIn(text) === undefined && !personLabelAndValue(text)?.[1] && !labelAndValue(text)?.[1]

/** The format of a line: its font, and the sign before it. Icons don't count, as each title may have its own. */
export const formatOf = ({ format = '', sign = '' }: Line) => format + sign.replace(/\p{Co}/u, '')

/**
 * The formats in which this document sets the titles of its sections, learned from the known titles. Another line in
 * such a format is a title, too: 我的足迹.
 */
export function titleFormats(lines: Line[]) {
  /** How many known titles have each format. */
  const counts = new Map<string, number>()
  // The lines above the first title are about the person, and have formats of their own.
  const below = lines.slice(Math.max(lines.findIndex(({ text }, index) => index && topicOf(text)), 1))
  for (const line of below) {
    if (formatOf(line) && topicOf(line.text))
      counts.set(formatOf(line), (counts.get(formatOf(line)) ?? 0) + 1)
  }
  const most = Math.max(...counts.values())
  // A format only marks titles if nearly all of its lines could be titles.
  const isForTitles = (format: string) => {
    const sameFormat = below.filter(line => formatOf(line) === format)
    return sameFormat.length < lines.length / 2
      && sameFormat.filter(line => topicOf(line.text) || couldBeTitle(line)).length > sameFormat.length * 0.7
  }
  const isFrequent = (format: string) => counts.get(format)! >= Math.max(most / 2, 2)
  return new Set([...counts.keys()].filter(format => isFrequent(format) && isForTitles(format)))
}
