import { escapeHtml, plainText } from '@domain/richText'
import { predictQuestions } from '../../questions/prediction'
import { asked } from '../asked'
import { unfounded } from '../unfounded'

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
  // A question that claims too much makes place for one of the rules.
  claims: () => [],
  form: { questions: [{ question: 'text', points: ['text'] }] },
  written({ questions }, ruled, given) {
    const { asked } = given
    const { resume: _, ...told } = given
    // The answers among the suggestions are out of other lives.
    const facts = JSON.stringify([told, ruled.map(({ question }) => question)])
    const fresh = questions.filter(
      ({ question, points }, index) =>
        points.length
        && !asked.includes(question)
        && !unfounded([question, ...points].join('\n'), facts).length
        && questions.findIndex(other => other.question === question) === index,
    )
    const made = fresh.map(({ question, points }) => ({
      question,
      suggest: `<ul>${points.map(point => `<li>${escapeHtml(point)}</li>`).join('')}</ul>`,
    }))
    const others = ruled.filter(({ question }) => made.every(one => one.question !== question))
    return made.length * 2 >= ruled.length ? [...made, ...others].slice(0, ruled.length) : undefined
  },
})
