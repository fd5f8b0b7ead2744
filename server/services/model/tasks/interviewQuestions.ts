/*
 * Has the model rewrite the interview questions that the rules drafted. The drafts go to the model
 * along with the resume, and its answer is then checked question by question, with drafts filling
 * the gaps. If fewer than half as many questions pass as there are drafts, the answer is rejected,
 * so the writer asks once more and then keeps the drafts.
 */
import { escapeHtml, plainText } from '@domain/richText'
import { predictQuestions } from '../../questions/prediction'
import { modelTask } from '../modelTask'
import { unfoundedClaims } from '../unfoundedClaims'

export const interviewQuestions = modelTask({
  writeByRules: predictQuestions,
  isSuitable: ({ inEnglish }) => !inEnglish,
  task: `写面试官可能会问这位求职者的问题，和drafts里一样多，不重复，也不问asked里已经问过的。从自我介绍开始，接着问简历里的经历、专业、行为和动机。
points是怎样回答这个问题，二到四条，说给求职者听，用“你”。提到经历时用简历里的原话。drafts是按规则写的初稿，可以留用，可以改好。`,
  // The model sees only the last 60 questions asked, but `textOf` compares its answer with all of
  // them.
  data: ({ resumeInfo, jobName, companyName, schoolName, description, workYear, asked }, drafts) => ({
    resumeInfo,
    jobName,
    companyName,
    schoolName,
    description,
    workYear,
    asked: asked.slice(-60),
    drafts: drafts.map(({ question, suggest }) => ({ question, suggest: plainText(suggest) })),
  }),
  // `textOf` replaces each question with unfounded claims by one from the rules.
  findClaims: () => [],
  format: { questions: [{ question: 'text', points: ['text'] }] },
  textOf({ questions }, drafts, input) {
    const { asked: askedBefore } = input
    const { resume: _, ...knownData } = input
    // The suggested answers come from examples of other people, so they aren't facts.
    const facts = JSON.stringify([knownData, drafts.map(({ question }) => question)])
    // Of equal questions only the first can pass; if it fails another check, its repeats are
    // dropped too.
    const accepted = questions.filter(
      ({ question, points }, index) =>
        points.length
        && !askedBefore.includes(question)
        && !unfoundedClaims([question, ...points].join('\n'), facts).length
        && questions.findIndex(other => other.question === question) === index,
    )
    const written = accepted.map(({ question, points }) => ({
      question,
      suggest: `<ul>${points.map(point => `<li>${escapeHtml(point)}</li>`).join('')}</ul>`,
    }))
    const others = drafts.filter(({ question }) => written.every(other => other.question !== question))
    // With 10 drafts, 5 accepted questions are enough and up to 5 unused drafts follow them; 4
    // reject the answer.
    return written.length * 2 >= drafts.length ? [...written, ...others].slice(0, drafts.length) : undefined
  },
})
