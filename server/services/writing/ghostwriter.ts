import { escapeHtml } from '@domain/richText'
import { dutiesOf } from '../questions/jobDescription'
import { listOf, polished } from './polish'

/** What the user says about an entry of a resume. */
export interface EntryFacts {
  /** The name of a project, a study or an activity. */
  name: string
  role: string
  jobName: string
  workYear: string
  keywords: string[]
  /** What they did, in their own words. */
  told: string
}

declare module '../making' {
  interface Works { ghostwriting: { facts: EntryFacts, text: string } }
}

/** For tools and for tasks. Only the user knows what stands in 【】. */
const patterns = {
  tool: ['使用{word}处理【数量】条数据或资料，把用时从【原来】缩短到【现在】', '用{word}完成【成果名称】，供【使用的人】继续使用'],
  task: [
    '负责{word}，共完成【数量】，按时交付',
    '改进{word}的做法，把【指标】从【原来】提升到【现在】',
    '和【合作的人】配合推进{word}，比计划提前【天数】完成',
    '总结{word}中的问题，整理成【成果名称】，供后来的同事参考',
  ],
}

/** A draft for the description of an entry: what the user has said, in the form that employers like to read. */
export function ghostwrite({ name, role, jobName, keywords, told }: EntryFacts) {
  const own = told ? polished(escapeHtml(told)) : []
  const places = { tool: 0, task: 0 }
  const lines = [...new Set(keywords)].slice(0, 6).map((word) => {
    const kind = /^[\w+#. ]+$/.test(word) ? 'tool' : 'task'
    return patterns[kind][places[kind]++ % patterns[kind].length].replace('{word}', word)
  })
  if (name)
    lines.unshift(`${role && `担任${role}，`}参与“${name}”，目标是【要解决的问题】`)
  // What the job usually asks for fills the rest.
  const known = [...own, ...lines]
  if (own.length)
    return listOf(known)
  const duties = jobName ? dutiesOf(jobName) : ['收集资料并提出方案，说明选择的理由', '按计划完成分工，及时同步进度', '整理成果并向【对象】汇报，收到【反馈】']
  return listOf([...known, ...duties.slice(0, Math.max(4 - known.length, 0))])
}
