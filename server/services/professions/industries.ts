import { industries } from '@domain/tables/industries'
import { rows } from '@domain/tables/rows'
import { lazy } from '../../lazy'
import wordTable from './industries.tsv?raw'

const called = (names: string[]) => industries.filter(({ name }) => names.includes(name))

const words = lazy(() => new Map(
  rows<{ word: string, industries: string }>(wordTable)
    .map(({ word, industries }) => [word.toLowerCase(), called(industries.split('、'))]),
))

/** The industries that people mean by a word, by a part of their name, or by what begins so: 外贸 is 进出口贸易. */
export function industriesMeant(text: string) {
  const wanted = text.trim().toLowerCase()
  if (wanted.length < 2)
    return []
  const named = industries.filter(({ name }) => name.toLowerCase().includes(wanted))
  return words().get(wanted)
    ?? (named.length ? named : [...words()].filter(([word]) => word.startsWith(wanted)).flatMap(([, meant]) => meant))
}
