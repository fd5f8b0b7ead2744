import text from './industries.tsv?raw'
import { rows } from './rows'

export interface Industry { id: number, main: string, mainEn: string, name: string, nameEn: string }

export const industries: readonly Industry[] = rows<Industry>(text).map((industry, index) => ({ ...industry, id: index + 1 }))
