import type { Step } from '.'

/** Fills empty fields on the covers of existing career reports (name, school, degree), as new reports do. */
export const change: Step = ({ store, careerReports }) =>
  store.records('careerReport').find().forEach(report => careerReports.nameCover(report))
