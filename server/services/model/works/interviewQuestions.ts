import { escapeHtml, plainText } from '@domain/richText'
import { predictQuestions } from '../../questions/prediction'
import { asked } from '../asked'

export const interviewQuestions = asked({
  rules: predictQuestions,
  suits: ({ inEnglish }) => !inEnglish,
  task: `写面试官可能会问这位求职者的问题，和drafts里一样多，不重复，也不问asked里已经问过的。从自我介绍开始，接着问简历里的经历、专业、行为和动机。
points是怎样回答这个问题，二到四条，说给求职者听，用“你”。提到经历时用简历里的原话。drafts是按规则写的初稿，可以留用，可以改好。`,
  given: ({ resumeInfo, jobName, companyName, schoolName, description, workYear, asked }, ruled) => ({
    resumeInfo,
    jobName,
    companyName,
    schoolName,
    description,
    workYear,
    asked: asked.slice(-60),
    drafts: ruled.map(({ question, suggest }) => ({ question, suggest: plainText(suggest) })),
  }),
  form: { questions: [{ question: 'text', points: ['text'] }] },
  written({ questions }, ruled, { asked }) {
    const fresh = questions.filter(
      ({ question, points }, index) =>
        points.length
        && !asked.includes(question)
        && questions.findIndex(other => other.question === question) === index,
    )
    return fresh.length >= ruled.length
      ? fresh
          .slice(0, ruled.length)
          .map(({ question, points }) => ({
            question,
            suggest: `<ul>${points.map(point => `<li>${escapeHtml(point)}</li>`).join('')}</ul>`,
          }))
      : undefined
  },
})
