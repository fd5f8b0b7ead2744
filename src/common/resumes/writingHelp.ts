import type { SectionKey } from '@domain/resumes/sections'

/** What the writing assistant is told about an entry, and what it has made of it. */
export interface WritingInfo {
  /** The section that the text is for, where it was opened from one. */
  section?: SectionKey
  jobName: string
  workYear: string
  projectName: string
  roleInProject: string
  keywords: string[]
  /** What the user did, in their own words. */
  instruct: string
  /** The text to be improved. */
  aiOptimizeOriginal: string
  ghostwritingResult: string
}

export const newWritingInfo: WritingInfo = {
  jobName: '',
  workYear: '',
  projectName: '',
  roleInProject: '',
  keywords: [],
  instruct: '',
  aiOptimizeOriginal: '',
  ghostwritingResult: '',
}
