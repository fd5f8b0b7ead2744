import type { Lang } from '@domain/records'
import { parseTable } from '@domain/tables/rows'
import { lazy } from '../../../utils/lazy'

export type Pair = readonly [chinese: string, english: string]

/** Translates a name into English (`to` is 1) or Chinese (0). Returns undefined if the name isn't known. */
export type Translate = (name: string, to: Lang) => string | undefined

/**
 * The pairs of names in a table. If a row has several names, as in 组长、小组组长, each is translated by the first of the
 * other language.
 */
export const namePairs = (table: string) =>
  parseTable<{ chinese: string, english: string }>(table).flatMap(({ chinese, english }): Pair[] => {
    const [chineseNames, englishNames] = [chinese.split('、'), english.split('、')]
    return [
      ...chineseNames.map(name => [name, englishNames[0]] as const),
      ...englishNames.slice(1).map(name => [chineseNames[0], name] as const),
    ]
  })

/** Makes different spellings equal: "The University of Leeds" and "University of Leeds", 老师 and 教师, 证书 and 证. */
const keyOf = (name: string) =>
  name.trim().toLowerCase().replace(/^the |[\s:：]/g, '').replace('&', 'and').replace('老师', '教师').replace(/证书$|(?<=资格)$/, '证')

/** Translates names in both directions. Of several translations, the first is used. */
export function dictionary(pairs: () => readonly Pair[]): Translate {
  const names = lazy(() => {
    const known = pairs().filter(([chinese, english]) => chinese && english).toReversed()
    return [0, 1].map(to => new Map(known.map(pair => [keyOf(pair[1 - to]), pair[to]])))
  })
  return (name, to) => names()[to].get(keyOf(name))
}

/** Translates the parts of a name such as 数学与统计, if all of them are known. */
export function translateEach(names: string[], find: (name: string) => string | undefined, separator: string) {
  const found = names.map(find)
  return found.every(Boolean) ? found.join(separator) : undefined
}
