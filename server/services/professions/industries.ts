import { industries } from '@domain/tables/industries'
import { rows } from '@domain/tables/rows'
import { once } from '../../once'
import wordTable from './industries.tsv?raw'

const called = (names: string[]) => industries.filter(({ name }) => names.includes(name))

const words = once(() => new Map(
  rows<{ word: string, industries: string }>(wordTable)
    .map(({ word, industries }) => [word.toLowerCase(), called(industries.split('、'))]),
))

/** What people call industries that have other names in the table: 外贸 is 进出口贸易. */
export const industriesMeant = (text: string) => words().get(text.trim().toLowerCase()) ?? []
