import type { Step } from '.'

/** Covers of career reports are named after their owner as soon as the report is written. */
export const change: Step = ({ store, careerReports }) =>
  store.records('careerReport').find().forEach(report => careerReports.nameCover(report))
