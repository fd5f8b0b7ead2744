import { escapeHtml, plainText } from '@domain/richText'
import { list, paragraph } from '../../personality/chapters'
import { analysed } from '../../personality/report'
import { asked } from '../asked'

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
  form: { feasibility: ['text'], careerPlan: ['text'], development: ['text'] },
  written(answer, ruled) {
    const [feasibility, careerPlan, development] = [answer.feasibility, answer.careerPlan, answer.development].map(
      lines => lines.map(escapeHtml),
    )
    const paragraphs = (lines: string[]) => lines.map(line => paragraph(line)).join('')
    return feasibility.length && careerPlan.length && development.length
      ? {
          ...ruled,
          feasibility: headingOf(ruled.feasibility) + paragraphs(feasibility),
          careerPlan: headingOf(ruled.careerPlan) + list(careerPlan),
          development: headingOf(ruled.development) + paragraphs(development),
        }
      : undefined
  },
})
