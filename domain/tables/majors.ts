import text from './majors.tsv?raw'
import { rows } from './rows'

export interface Major { category: string, class: string, name: string, nameEn: string, level: string }

/** Majors by category and class. Some names stand at two levels. */
export const majors: readonly Major[] = rows<Major>(text)
