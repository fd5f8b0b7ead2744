import type { Lang } from '../records'
import type { SectionKey } from '../sections'

/** A whole sample resume, made for one kind of applicant. */
export interface Sample {
  /** The id under which it is offered. */
  tmplId: number
  category: string
  lang: Lang
  title: string
  intro: string
  basic: Record<string, string | number>
  sort: { resumeModule: SectionKey, customModuleName: string, delFlag: 0 | 1 }[]
  info: Partial<Record<SectionKey, Record<string, any>[]>>
}

const files = import.meta.glob<Sample>('./*.json', { eager: true, import: 'default' })

export const samples: readonly Sample[] = Object.values(files)

export const findSample = (tmplId: unknown) => samples.find(sample => sample.tmplId === Number(tmplId))
