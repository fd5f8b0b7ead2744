import text from './industries.tsv?raw'
import { grouped, rows } from './rows'

export interface Industry { id: number, main: string, mainEn: string, name: string, nameEn: string }

export const industries: readonly Industry[] = rows<Industry>(text).map((industry, index) => ({
  ...industry,
  id: index + 1,
}))

const mains = new Map(industries.flatMap(({ name, main }) => [[name, main], [main, main]]))
/** The main one that an industry belongs to, or is; '' for what isn't known. */
export const mainIndustry = (name: string) => mains.get(name) ?? ''

/** The industries below the main ones, as two-level pickers show them. */
export const industryTree = grouped(industries, 'main').map(([label, children], index) => ({
  id: index + 1,
  label,
  children: children.map(({ id, name, nameEn }) => ({ value: id, label: name, labelEn: nameEn })),
}))
