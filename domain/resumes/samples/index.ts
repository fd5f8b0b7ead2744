import type { CvBasic, Lang, Resume, ResumeRecord } from '../../records'
import type { SectionKey } from '../sections'
import { emptyBasic, newResume } from '../newResume'
import { sectionKeys } from '../sections'

/** A whole sample resume, made for one kind of applicant. */
export interface Sample {
  /** The id under which it is offered. */
  tmplId: number
  category: string
  lang: Lang
  /** The template that suits it. */
  styleId: number
  /** The job it is written for, always in Chinese, and where that stands in the tables of jobs and industries. */
  jobName: string
  jobClass: string
  industry: string
  title: string
  intro: string
  /** What its owner wants it to be found by. */
  tags?: string[]
  /** Shown in the sample, and never handed to who begins with it. */
  photo?: string
  basic: Record<string, string | number>
  sort: { resumeModule: SectionKey, customModuleName: string, delFlag: 0 | 1 }[]
  info: Partial<Record<SectionKey, Record<string, any>[]>>
}

const files = import.meta.glob<Sample>('./*.json', { eager: true, import: 'default' })

export const samples: readonly Sample[] = Object.values(files)

export const findSample = (tmplId: unknown) => samples.find(sample => sample.tmplId === Number(tmplId))

/** The sample as a resume that can be shown and printed, in any style. */
export function asResume(sample: Sample, style: Partial<ResumeRecord> = {}) {
  const rows = sample.sort.map((row, index) => ({ ...row, id: index + 1, sort: index + 1, isShow: row.delFlag === 1 }))
  const customModuleId = rows.find(row => row.resumeModule === 'custom')?.id
  const lists = sectionKeys.map(key => [
    key,
    (sample.info[key] ?? []).map((item, index) => ({
      customModuleId,
      ...item,
      id: index + 1,
      delFlag: 1,
      isShow: true,
    })),
  ])
  return {
    resume: {
      ...newResume,
      resumeName: sample.title,
      lang: sample.lang,
      ...style,
      sort: rows,
      info: [Object.fromEntries(lists)],
    } as unknown as Resume,
    basic: { ...emptyBasic, ...sample.basic, headImg: sample.photo ?? '' } as CvBasic,
  }
}
