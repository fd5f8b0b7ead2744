/*
 * Has the model reword three analyses of a personality report that the rules have written. Each
 * analysis is checked on its own and falls back to the rules' version, so one bad section doesn't
 * cost the others. As `textOf` returns a report in every case, the model isn't asked a second time
 * once it has answered.
 */
import { escapeHtml, plainText } from '@domain/richText'
import { htmlList, htmlParagraph } from '../../personality/chapters'
import { writeAnalyses } from '../../personality/report'
import { modelTask } from '../modelTask'
import { unfoundedClaims } from '../unfoundedClaims'

/**
 * Gives an empty string if the text doesn't begin with an h2.
 */
const headingOf = (html: string) => /^<h2>.*?<\/h2>/.exec(html)?.[0] ?? ''

/** Rewrites the three analyses of a report. The other chapters stay as the rules have written them. */
export const personalityReport = modelTask({
  writeByRules: writeAnalyses,
  task: `改写测评报告里的三段分析，说给本人听。feasibility讲这个类型的人做jobName哪里顺手、哪里要练；careerPlan是按workYear分步的计划，每步一条；development是平时怎样发展。
analyses是按规则写的初稿，判断不变，写得更具体、更连贯。每段三到六条，每条一到三句，不带标题。`,
  data: ({ result, jobName, workYear }, { feasibility, careerPlan, development }) => ({
    result,
    jobName,
    workYear,
    analyses: {
      feasibility: plainText(feasibility),
      careerPlan: plainText(careerPlan),
      development: plainText(development),
    },
  }),
  // `textOf` replaces each analysis with unfounded claims by that of the rules.
  findClaims: () => [],
  format: { feasibility: ['text'], careerPlan: ['text'], development: ['text'] },
  textOf(answer, ruleReport, { result, jobName, workYear }) {
    // The rules' analyses count as facts, so the model may repeat their numbers and names.
    const texts = [ruleReport.feasibility, ruleReport.careerPlan, ruleReport.development].map(plainText)
    const facts = [result, jobName, workYear, ...texts].join('\n')
    // The heading is taken from the rules' section, as the model is told to write none. Lines are
    // escaped before `format` wraps them in HTML.
    const sectionOf = (name: keyof typeof answer, format: (lines: string[]) => string) =>
      answer[name].length && !unfoundedClaims(answer[name].join('\n'), facts).length
        ? headingOf(ruleReport[name]) + format(answer[name].map(escapeHtml))
        : ruleReport[name]
    const paragraphs = (lines: string[]) => lines.map(line => htmlParagraph(line)).join('')
    return {
      ...ruleReport,
      feasibility: sectionOf('feasibility', paragraphs),
      careerPlan: sectionOf('careerPlan', htmlList),
      development: sectionOf('development', paragraphs),
    }
  },
})
