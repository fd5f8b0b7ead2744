import text from './majors.tsv?raw'
import { parseTable } from './rows'

export interface Major { category: string, class: string, name: string, nameEn: string, level: string }

/** Majors by category and class. Some names exist at two levels. */
export const majors: readonly Major[] = parseTable<Major>(text)

/** Removes additions to a major: 护理学（中外合作） and 护理学专业 become 护理学. */
export const plainMajorName = (name: string) => name.trim().replace(/[（(][^（()）]*[）)]|专业(?=[（(]|$)/g, '').trim()

/** Finds a major by its name. 护理学专业 and 护理 both mean 护理学. */
export function findMajor(name: string) {
  const bareName = plainMajorName(name)
  return bareName.length < 2
    ? undefined
    : majors.find(major => major.name === name.trim())
      ?? majors.find(major => major.name === bareName)
      ?? majors.find(major => major.name === `${bareName}学`)
      ?? majors.find(major => major.nameEn.toLowerCase() === bareName.toLowerCase())
      ?? majors.find(major => major.name.startsWith(bareName))
}
