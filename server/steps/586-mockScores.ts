import type { Step } from '.'
import { mockReport } from '@domain/questions/mockInterview'

/** Answers count by the length of the sample answer: reports of before follow the formula that they show. */
export const change: Step = ({ mockInterviews: { records } }) => {
  for (const { id, questions } of records.find({ ifCompletedInterview: 1 })) {
    const { score, ...report } = mockReport(questions)
    records.update(id, { score, report })
  }
}
