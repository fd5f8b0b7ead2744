/*
 * Loads the sample resumes and converts them to the shape of a user's own resume, so that the same
 * code can show, print and check them.
 */
import type { CvBasic, Resume, ResumeRecord, Sample } from '../../records'
import { newResume } from '../newResume'
import { emptyBasic } from '../personalDetails'
import { sectionKeys, sectionStates } from '../sections'

/**
 * Vite bundles the files; `eager` makes them available without waiting.
 */
const files = import.meta.glob<Sample>('./*.json', { eager: true, import: 'default' })

export const samples: readonly Sample[] = Object.values(files)

/**
 * Accepts numeric strings too; an unknown id gives `undefined`.
 */
export const findSample = (tmplId: unknown) => samples.find(sample => sample.tmplId === Number(tmplId))

/** Converts a sample to a resume that can be shown and printed. */
export function asResume(sample: Sample, style: Partial<ResumeRecord> = {}) {
  const rows = sample.sort.map((row, index) =>
    ({ ...row, id: index + 1, sort: index + 1, isShow: row.delFlag === sectionStates.shown }))
  // Entries without their own `customModuleId` belong to the first custom section.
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
  // `style` can override the title and language, but not the content.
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
