import type { Lang } from '@domain/records'
import type { SectionKey } from '@domain/resumes/sections'

/** What the writing assistant is told about an entry, and what it has made of it. */
export interface WritingInfo {
  /** The section that the text is for, where it was opened from one. */
  section?: SectionKey
  /** The editor that gets the text, and the entry that stands there, by the name of its draft. */
  editor?: string
  entry?: string
  /** What the section is called. */
  title: string
  lang: Lang
  /** Where the categories of such entries are listed. */
  categoriesId?: number
  jobName: string
  workYear: string
  /** The company, or what the project, study or activity is called. */
  projectName: string
  roleInProject: string
  /** One of the categories. */
  projectType: string
  keywords: string[]
  /** What the user did, in their own words. */
  instruct: string
  /** The text to be improved. */
  aiOptimizeOriginal: string
  /** What stands in the resume. */
  ownText: string
  ghostwritingResult: string
}

/** A text on its way to the editor of its entry. */
export interface WrittenText {
  entry: string
  text: string
}

/** Words in the text of an entry that its owner hasn't found themselves. */
export interface OthersWords {
  entry: string
  /** Of the sample, or of examples that were taken over. */
  examples: string
}

export const newWritingInfo: WritingInfo = {
  title: '',
  lang: 0,
  jobName: '',
  workYear: '',
  projectName: '',
  roleInProject: '',
  projectType: '',
  keywords: [],
  instruct: '',
  aiOptimizeOriginal: '',
  ownText: '',
  ghostwritingResult: '',
}
