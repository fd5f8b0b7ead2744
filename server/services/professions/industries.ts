import { industries } from '@domain/tables/industries'
import { parseTable } from '@domain/tables/rows'
import { lazy } from '../../utils/lazy'
import wordTable from './industries.tsv?raw'

const industriesNamed = (names: string[]) => industries.filter(({ name }) => names.includes(name))

const industriesByWord = lazy(() => new Map(
  parseTable<{ word: string, industries: string }>(wordTable)
    .map(({ word, industries }) => [word.toLowerCase(), industriesNamed(industries.split('、'))]),
))

/**
 * The industries that a text can mean: by a synonym, as 外贸 for 进出口贸易, by a part of their name, or by the beginning of a
 * synonym.
 */
export function industriesMeant(text: string) {
  const wanted = text.trim().toLowerCase()
  if (wanted.length < 2)
    return []
  const containing = industries.filter(({ name }) => name.toLowerCase().includes(wanted))
  return industriesByWord().get(wanted)
    ?? (containing.length
      ? containing
      : [...industriesByWord()].filter(([word]) => word.startsWith(wanted)).flatMap(([, found]) => found))
}
