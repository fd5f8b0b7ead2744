import { escapeHtml, plainText } from '@domain/richText'
import { list, paragraph } from '../../personality/chapters'
import { analysed } from '../../personality/report'
import { asked } from '../asked'
import { unfounded } from '../unfounded'

const headingOf = (html: string) => /^<h2>.*?<\/h2>/.exec(html)?.[0] ?? ''

/** The three analyses. The chapters about the type, and what else is worth a look, stay the house's own. */
export const personalityReport = asked({
  rules: analysed,
  task: `改写测评报告里的三段分析，说给本人听。feasibility讲这个类型的人做jobName哪里顺手、哪里要练；careerPlan是按workYear分步的计划，每步一条；development是平时怎样发展。
analyses是按规则写的初稿，判断不变，写得更具体、更连贯。每段三到六条，每条一到三句，不带标题。`,
  given: ({ result, jobName, workYear }, { feasibility, careerPlan, development }) => ({
    result,
    jobName,
    workYear,
    analyses: {
      feasibility: plainText(feasibility),
      careerPlan: plainText(careerPlan),
      development: plainText(development),
    },
  }),
  // An analysis that claims too much makes place for the one of the rules.
  claims: () => [],
  form: { feasibility: ['text'], careerPlan: ['text'], development: ['text'] },
  written(answer, ruled, { result, jobName, workYear }) {
    const texts = [ruled.feasibility, ruled.careerPlan, ruled.development].map(plainText)
    const facts = [result, jobName, workYear, ...texts].join('\n')
    const written = (name: keyof typeof answer, frame: (lines: string[]) => string) =>
      answer[name].length && !unfounded(answer[name].join('\n'), facts).length
        ? headingOf(ruled[name]) + frame(answer[name].map(escapeHtml))
        : ruled[name]
    const paragraphs = (lines: string[]) => lines.map(line => paragraph(line)).join('')
    return {
      ...ruled,
      feasibility: written('feasibility', paragraphs),
      careerPlan: written('careerPlan', list),
      development: written('development', paragraphs),
    }
  },
})
