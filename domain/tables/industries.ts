import text from './industries.tsv?raw'
import { groupBy, parseTable } from './rows'

export interface Industry { id: number, main: string, mainEn: string, name: string, nameEn: string }

export const industries: readonly Industry[] = parseTable<Industry>(text).map((industry, index) => ({
  ...industry,
  id: index + 1,
}))

const mainByName = new Map(industries.flatMap(({ name, main }) => [[name, main], [main, main]]))
/** The main industry that an industry belongs to, or is itself; '' if it is unknown. */
export const mainIndustry = (name: string) => mainByName.get(name) ?? ''

/** The industries below the main ones, as two-level pickers show them. */
export const industryTree = groupBy(industries, 'main').map(([label, children], index) => ({
  id: index + 1,
  label,
  children: children.map(({ id, name, nameEn }) => ({ value: id, label: name, labelEn: nameEn })),
}))
