import type { Step } from '.'
import { mockReport } from '@domain/questions/mockInterview'

/** Scores of mock interviews now depend on the length of the sample answer. Recalculates existing reports. */
export const change: Step = ({ mockInterviews: { records } }) => {
  for (const { id, questions } of records.find({ ifCompletedInterview: 1 })) {
    const { score, ...report } = mockReport(questions)
    records.update(id, { score, report })
  }
}
