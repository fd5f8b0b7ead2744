import type { Step } from '.'

/** The app ignored end dates that were entered for current education entries (至今). Now the end date counts. */
export const change: Step = ({ resumes: { entries } }) => {
  entries.find({ section: 'education', ifNow: 1 })
    .filter(({ endTime }) => endTime)
    .forEach(school => entries.updateQuietly(school, { ifNow: 0 }))
}
