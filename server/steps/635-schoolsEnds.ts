import type { Step } from '.'

/** Schools that were given an end while 至今 stood there have ended. */
export const change: Step = ({ resumes: { items } }) => {
  items.find({ section: 'education', ifNow: 1 })
    .filter(({ endTime }) => endTime)
    .forEach(school => items.updateQuietly(school, { ifNow: 0 }))
}
