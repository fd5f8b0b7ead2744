/*
 * Has the model write a job's duties and demands from a draft by the rules, which also supports
 * the claims of the answer.
 */
import { describeJob, formatDescription } from '../../questions/jobDescription'
import { modelTask } from '../modelTask'

export const jobDescription = modelTask({
  writeByRules: describeJob,
  task: `写用人单位对这个岗位可能的描述：duties是岗位职责，四到六条；demands是任职要求，三到五条，要和workYear相称。
draft是按规则写的初稿，其中的工具、证书和年限都属实，可以用，别的不要加。不写薪资、福利和单位介绍。每条一句，不带编号。`,
  data: (facts, draft) => ({ ...facts, draft }),
  format: { duties: ['text'], demands: ['text'] },
  // If either list is empty, the answer is rejected.
  textOf: ({ duties, demands }) =>
    duties.length && demands.length ? formatDescription(duties.slice(0, 8), demands.slice(0, 8)) : undefined,
})
