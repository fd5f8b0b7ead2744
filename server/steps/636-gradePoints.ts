import type { Step } from '.'

/** Grades without a `rankingType` are grade points: the form shows this type by default, but didn't store it. */
export const change: Step = ({ resumes: { items } }) => {
  items.find({ section: 'education' })
    .filter(({ my, rankingType = '' }) => my && rankingType === '')
    .forEach(school => items.updateQuietly(school, { rankingType: 1 }))
}
