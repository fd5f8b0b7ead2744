import type { Lang } from '@domain/records'
import { rows } from '@domain/tables/rows'
import { lazy } from '../../../lazy'

export type Pair = readonly [chinese: string, english: string]

/** What a name is called in the other language, where that is known. */
export type Word = (name: string, to: Lang) => string | undefined

/** The names in a table. Where several share a row, each means the first of the other language. */
export const pairsIn = (table: string) =>
  rows<{ chinese: string, english: string }>(table).flatMap(({ chinese, english }): Pair[] => {
    const [ours, theirs] = [chinese.split('、'), english.split('、')]
    return [...ours.map(name => [name, theirs[0]] as const), ...theirs.slice(1).map(name => [ours[0], name] as const)]
  })

/** Many leave out the article of The University of Manchester. 老师 and 证书 are 教师 and 证, too. */
const keyOf = (name: string) =>
  name.trim().toLowerCase().replace(/^the |[\s:：]/g, '').replace('&', 'and').replace('老师', '教师').replace(/证书$|(?<=资格)$/, '证')

/** Knows names in both directions. The first of several is the usual one. */
export function dictionary(pairs: () => readonly Pair[]): Word {
  const names = lazy(() => {
    const known = pairs().filter(([chinese, english]) => chinese && english).toReversed()
    return [0, 1].map(to => new Map(known.map(pair => [keyOf(pair[1 - to]), pair[to]])))
  })
  return (name, to) => names()[to].get(keyOf(name))
}

/** Several names in a row, where each is known: 数学与统计. */
export function all(names: string[], find: (name: string) => string | undefined, joint: string) {
  const found = names.map(find)
  return found.every(Boolean) ? found.join(joint) : undefined
}
