import type { Step } from '.'

/** Grades without a `rankingType` are grade points: the form shows this type by default, but didn't store it. */
export const change: Step = ({ resumes: { entries } }) => {
  entries.find({ section: 'education' })
    .filter(({ my, rankingType = '' }) => my && rankingType === '')
    .forEach(school => entries.updateQuietly(school, { rankingType: 1 }))
}
