import type { Lang } from '@domain/records'
import type { SectionKey } from '@domain/resumes/sections'
import { plainLines } from '@domain/richText'
import { keepPerTab } from '@/platform/storage'

declare module '@/platform/storage' {
  interface Keys {
    /** Input and results of the writing assistant. */
    aiWritingInfo: WritingInfo
    /** A text from the writing assistant that the entry's editor has yet to insert. */
    writtenText: WrittenText
    /** Copied text in an entry's editor, which isn't saved yet. */
    othersWords: CopiedText
  }
}
keepPerTab('aiWritingInfo', 'writtenText', 'othersWords')

/** The sections that the writing assistant supports, each with the id of its list of categories (0 for none). */
export const assistantSections: Partial<Record<SectionKey, number>> = {
  practice: 0,
  project: 129,
  research: 125,
  schoolyard: 25,
}

/** Input and results of the writing assistant for an entry. */
export interface WritingInfo {
  /** The section that the text is for, if the assistant was opened from one. */
  section?: SectionKey
  /** The page of the editor that gets the text. */
  editor?: string
  /** The draft key of the entry. */
  entry?: string
  /** Title of the section. */
  title: string
  lang: Lang
  jobName: string
  workYear: string
  /** Name of the company, project, study or activity. */
  projectName: string
  roleInProject: string
  /** The category that the user has chosen from the section's list (see `assistantSections`). */
  projectType: string
  projectTime: string
  keywords: string[]
  /** The instruction for the assistant: generated from the fields above, and then editable. */
  instruct: string
  /** The generated instruction, without the user's changes. */
  instructOriginal: string
  /** The text that the assistant should improve: at first the user's own text, or `writingGuide` if there is none. */
  aiOptimizeOriginal: string
  /** The user's own text in the resume. */
  ownText: string
  /** The ready-made text for the user's job that was shown last. */
  readyText: string
  ghostwritingResult: string
}

/** A text that the editor of an entry has yet to insert. */
export interface WrittenText {
  entry: string
  text: string
  /** The text that this one replaces. Empty if it replaces none. */
  original?: string
}

/** Texts that were copied into the text of an entry. */
export interface CopiedText {
  entry: string
  /** The copied sentences: from the resume's sample, and from example texts that the user has added. */
  examples: string
}

/** A guide for writing. It is the initial content of the field for the text that the assistant should improve. */
export const writingGuide = '<ul><li>&nbsp;组织/领导/参与/协助团队/独立完成+具体的工作(数据分析/报告撰写/活动策划/新媒体运营)+利用XXX工具（Wind/数据透视表）通过什么努力（查阅20份研究报告/分析2万条数据/沟通100余意向合作平台）+在多长时间内+获得了什么量化结果（获得XX付费用户/撰写N字的咨询报告/用户人数增加300%）</li><li>每个类别和模块的工作可以单独列示，如涉及具体行业，尽量使用专业化词汇及术语，具体案例可参考案例库</li></ul>'

const vagueResult = /(?:[^质]量|[率额数度]|粉丝)(?:有所?|明显|大幅|显著)*(?:提[升高]|增[长加]|上升|下降|降低|减少)了?$|(?:提[升高]|增加|降低|减少)了?.{0,6}(?:[^质]量|[率额])$/
/** Finds results without a figure, such as 阅读量有提升, so that the user can add one. */
export const vagueResults = (html?: string) => plainLines(html)
  .split(/[，。；！\n]/)
  .filter(clause => vagueResult.test(clause) && !/\d|[一两二三四五六七八九半]成|倍/.test(clause))

export const newWritingInfo: WritingInfo = {
  title: '',
  lang: 0,
  jobName: '',
  workYear: '',
  projectName: '',
  roleInProject: '',
  projectType: '',
  projectTime: '',
  keywords: [],
  instruct: '',
  instructOriginal: '',
  aiOptimizeOriginal: writingGuide,
  ownText: '',
  readyText: '',
  ghostwritingResult: '',
}
