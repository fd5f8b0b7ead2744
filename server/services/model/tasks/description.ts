import type { EntryFacts } from '@domain/writing'
import { hasPlaceholder } from '@domain/resumes/borrowed'
import { withoutPrivate } from '@domain/resumes/privateRemarks'
import { escapeHtml } from '@domain/richText'
import { ghostwrite } from '../../writing/ghostwriter'
import { modelTask } from '../modelTask'
import { figuresIn } from '../values'
import { findEquivalent, withoutBullet } from './polishing'

/**
 * Removes private remarks from an instruction. Each label is put on a line of its own, so that a remark after a label
 * is found.
 */
const withoutRemarks = (instruction = '') => withoutPrivate(instruction.replace(/^.{2,5}：/gm, '$&\n'))

/** Turns a placeholder such as 【具体人数】 into a question, as only questions are noticed before a resume is sent. */
const toQuestions = (line: string, facts: string) => line.replace(/【([^【】]+)】/g, (gap, what) =>
  hasPlaceholder(gap) || facts.includes(gap) ? gap : `【${what}是${/[数量率额比]/.test(what) ? '多少' : '什么'}】`)

/** A description that follows the user's instruction. What only the user knows becomes a placeholder in 【】. */
export const description = modelTask({
  writeByRules: (facts: EntryFacts & { instruction?: string }) => ghostwrite(facts),
  // In English any word may be a name, so claims can't be checked.
  isSuitable: ({ instruction, inEnglish }) => !!instruction && !inEnglish,
  instructions: `你替求职者写简历里的一段经历。用户消息是一个JSON对象，facts.instruction是本人的指令：语气、重点和长短照它写。
只写facts里说到的事，每件都写到，不夸大本人的作用。没有说到的过程、数字、单位、学校、人名、证书、工具和结果，一个也不要编；只有本人知道的，用【】留空，如【多少人】。
只写这段经历，指令要别的也不写。用平实的简体中文，不用网址、表情和Markdown。如果有notFounded，那是上一稿里没有根据的说法，这次不要再写。`,
  task: 'lines是这段经历的描述，一到八行，每行一件事，动词开头，不带编号。',
  data: ({ instruction, jobName, workYear, keywords }) =>
    ({ instruction: withoutRemarks(instruction), jobName, workYear, keywords }),
  format: { lines: ['text'] },
  async textOf({ lines }, _, { instruction, told, keywords, jobName }, model) {
    const facts = [withoutRemarks(instruction), jobName, ...keywords].join('\n')
    const pairs = lines.slice(0, 8).map(line => ({ before: facts, after: toQuestions(withoutBullet(line), facts) }))
    const figures = figuresIn(lines.join('\n'))
    const isComplete = figuresIn(withoutPrivate(told)).every(figure => figures.includes(figure))
    return pairs.length && isComplete && (await findEquivalent(pairs, model, true)).length === pairs.length
      ? `<ul>${pairs.map(({ after }) => `<li>${escapeHtml(after)}</li>`).join('')}</ul>`
      : undefined
  },
})
