import type { Line } from '../document/line'
import type { Part } from './part'
import { withTabs } from '../document/line'
import { periodIn } from '../words/dates'
import { personFieldFor, personLabelAndValue } from '../words/labels'

// Below the last entry of a resume, people often add something about themselves without another heading.

/** Whether a line has the person's degree: "学历：高中". */
export function hasDegreeLabel({ text }: Line) {
  const [label = '', value = ''] = personLabelAndValue(text) ?? []
  return personFieldFor(label) === 'educationBackground' && !!value && !periodIn(value)
}

/** Whether a line after certificates is about the person: "到岗时间：随时", "人老实，不喝酒，能加班". */
export const isPersonalDetail = ({ text }: Line, { isOneLine }: Part) =>
  (isOneLine || /^[\u4E00-\u9FFF]{2,6}(?:[:：]|，.+，)./.test(text)) && !/[证奖级称誉]|资[格质]|比赛/.test(text)

/** How remarks on oneself begin: 想找…, 本人…, 退伍军人. */
const remark = /^(?:[我想找]|本人|希望|要求|擅长|身体|性格|退[伍役]|驾照|自有)/
/** Other beginnings of such remarks, which only count below jobs: 会做川菜, 能上夜班, 有健康证. */
const remarkBelowJobs = /^[会能有]|^(?:现在|以后)?想|想找/

/** Whether a line is a remark on the person, below jobs or schools that each have a single line: "会做川菜，有健康证". */
export function isPersonalRemark({ text }: Line, { topic, lines }: Part) {
  const isBelowJobs = topic === 'practice' && lines.length > 1
  return (topic === 'education' || isBelowJobs)
    && (remark.test(text) || (isBelowJobs && remarkBelowJobs.test(text)))
    && lines.every(line => periodIn(withTabs(line)))
}
