import { rows } from './rows'
import text from './schools.tsv?raw'

export interface School { id: number, name: string, nameEn: string, province: string, city: string, level: string }

/** Institutions of higher education, old names beside new ones. Ids count from 1 in this order. */
export const schools: readonly School[] = rows<School>(text).map((school, index) => ({ ...school, id: index + 1 }))
