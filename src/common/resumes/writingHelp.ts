import type { Lang } from '@domain/records'
import type { SectionKey } from '@domain/resumes/sections'
import { plainLines } from '@domain/richText'

/** The sections that the writing assistant helps with, and where the categories of their entries are listed. */
export const helped: Partial<Record<SectionKey, number>> = { practice: 0, project: 129, research: 125, schoolyard: 25 }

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
  jobName: string
  workYear: string
  /** The company, or what the project, study or activity is called. */
  projectName: string
  roleInProject: string
  /** One of the categories. */
  projectType: string
  projectTime: string
  keywords: string[]
  /** What whoever writes is to do: made of the facts above, and then its user's to change. */
  instruct: string
  /** The same as it was made. */
  instructOriginal: string
  /** The text to be improved. */
  aiOptimizeOriginal: string
  /** What stands in the resume. */
  ownText: string
  /** What is ready for their job, once they have read it. */
  readyText: string
  ghostwritingResult: string
}

/** A text on its way to the editor of its entry. */
export interface WrittenText {
  entry: string
  text: string
  /** The lines that it replaces; a new text replaces none. */
  original?: string
}

/** Words in the text of an entry that its owner hasn't found themselves. */
export interface OthersWords {
  entry: string
  /** Of the sample, or of examples that were taken over. */
  examples: string
}

/** What stands in an empty text to be improved: how to write one. */
export const writingGuide = '<ul><li>&nbsp;组织/领导/参与/协助团队/独立完成+具体的工作(数据分析/报告撰写/活动策划/新媒体运营)+利用XXX工具（Wind/数据透视表）通过什么努力（查阅20份研究报告/分析2万条数据/沟通100余意向合作平台）+在多长时间内+获得了什么量化结果（获得XX付费用户/撰写N字的咨询报告/用户人数增加300%）</li><li>每个类别和模块的工作可以单独列示，如涉及具体行业，尽量使用专业化词汇及术语，具体案例可参考案例库</li></ul>'

const vagueResult = /(?:[^质]量|[率额数度]|粉丝)(?:有所?|明显|大幅|显著)*(?:提[升高]|增[长加]|上升|下降|降低|减少)了?$|(?:提[升高]|增加|降低|减少)了?.{0,6}(?:[^质]量|[率额])$/
/** What went up or down without a figure: 阅读量有提升. */
export const vagueResults = (html?: string) => plainLines(html).split(/[，。；！\n]/).filter(clause => vagueResult.test(clause))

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
