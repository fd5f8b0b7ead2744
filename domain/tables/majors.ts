import text from './majors.tsv?raw'
import { rows } from './rows'

export interface Major { category: string, class: string, name: string, nameEn: string, level: string }

/** Majors by category and class. Some names stand at two levels. */
export const majors: readonly Major[] = rows<Major>(text)

/** "护理学（中外合作）" and "护理学专业" without what people and schools add to it. */
export const bareMajor = (name: string) => name.trim().replace(/[（(][^（()）]*[）)]|专业(?=[（(]|$)/g, '').trim()

/** "护理学专业" is known as "护理学", "护理" as the nearest name that begins so. */
export function majorNamed(name: string) {
  const plain = bareMajor(name)
  return plain.length < 2
    ? undefined
    : majors.find(one => one.name === name.trim())
      ?? majors.find(one => one.name === plain)
      ?? majors.find(one => one.name === `${plain}学`)
      ?? majors.find(one => one.nameEn.toLowerCase() === plain.toLowerCase())
      ?? majors.find(one => one.name.startsWith(plain))
}
