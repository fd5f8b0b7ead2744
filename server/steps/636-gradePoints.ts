import type { Step } from '.'

/** Marks of a school that nobody called a rank are grade points, as the form says. */
export const change: Step = ({ resumes: { items } }) => {
  items.find({ section: 'education' })
    .filter(({ my, rankingType = '' }) => my && rankingType === '')
    .forEach(school => items.updateQuietly(school, { rankingType: 1 }))
}
